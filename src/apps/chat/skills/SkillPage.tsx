/*
 * Shows one skill with its description, instructions and a summary of its uses. On a wide screen
 * the versions and edit buttons sit in the header; on a narrow one the edit link floats over the
 * page and follows the scrolling. The skill's view is keyed by its name, so state such as an
 * expanded text is not carried to another skill.
 */
import { Pencil } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import { useApps } from '#/ui/app/knownApps.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import parts from './parts.module.css';
import { type ChatSkill, ownSkillCaption, skillPath, sourceWords, trimUseWhen } from './records.ts';
import { SkillBody } from './SkillBody.tsx';
import { OneSkill } from './SkillFrame.tsx';
import styles from './SkillPage.module.css';
import { SkillUsesSummary } from './SkillUsesSummary.tsx';
import { SkillVersionsButton } from './SkillVersionsButton.tsx';
import { skillApp } from './skillApps.ts';

/** One skill: its text and how often it was used. */
export const SkillPage = () => (
  <OneSkill>{(skill) => <Skill key={skill.name} skill={skill} />}</OneSkill>
);

/**
 * Skills that the user wrote get their own caption, while shipped and overridden ones show their
 * source and app.
 */
function Skill({ skill }: { skill: ChatSkill }) {
  const narrow = useNarrowScreen();
  const app = skillApp(useApps().appRegistry, skill.app).label;
  return (
    <>
      <PageHeader
        eyebrow={
          !narrow && (
            <>
              <Link to="/chat/skills" className={styles.up}>
                Skills
              </Link>
              {` · ${app}`}
            </>
          )
        }
        title={skill.title}
        summary={
          <>
            <span className={parts.dot} data-filled={skill.source !== 'ostrel'} />
            {skill.source === 'yours'
              ? ownSkillCaption(skill)
              : `${sourceWords(skill.source)} · ${app}`}
          </>
        }
        actions={
          !narrow && (
            <>
              <SkillVersionsButton name={skill.name} />
              <EditLink name={skill.name} />
            </>
          )
        }
      />
      <div className={styles.columns}>
        <div className={styles.text}>
          <p className={styles.when}>
            <strong>Chat uses it when</strong> {trimUseWhen(skill.description)}
          </p>
          <SkillBody body={skill.body} />
        </div>
        <SkillUsesSummary skill={skill} desktop={!narrow} />
      </div>
      {narrow && <FloatingEditLink name={skill.name} />}
    </>
  );
}

/**
 * With asChild the link itself takes the look of the button, so no link is nested in a button.
 */
function EditLink({ name }: { name: string }) {
  return (
    <Button asChild>
      <Link to={skillPath(name, 'edit')}>
        <Pencil size={16} aria-hidden="true" />
        Edit
      </Link>
    </Button>
  );
}

/**
 * Distance in pixels from the top or bottom within which the floating link stays visible whatever
 * the direction.
 */
const nearAnEnd = 24;

/** Hidden while the user scrolls down. */
function FloatingEditLink({ name }: { name: string }) {
  const place = useRef<HTMLDivElement>(null);
  const [isShown, setShown] = useState(true);
  useEffect(() => {
    let lastTop = 0;
    // Scroll events of an element do not bubble, so the listener on the document has to capture
    // them.
    const follow = ({ target }: Event) => {
      // When the page itself scrolls, the target is the document, which is no Element and has no
      // scrollTop.
      const scroller = target instanceof Element ? target : document.documentElement;
      // Ignores scrolling areas that do not hold the link, such as a wide code block scrolled
      // sideways.
      if (!scroller.contains(place.current)) return;
      const { scrollTop: top, scrollHeight, clientHeight } = scroller;
      const left = scrollHeight - clientHeight - top;
      // With a scrollHeight of 2000, a clientHeight of 800 and a top of 1190, 10 pixels are left,
      // so the link shows even though the user is scrolling down.
      setShown(top < lastTop || top <= nearAnEnd || left <= nearAnEnd);
      lastTop = top;
    };
    document.addEventListener('scroll', follow, { capture: true, passive: true });
    // The capture flag must match the one used when adding, or the listener would stay.
    return () => document.removeEventListener('scroll', follow, { capture: true });
  }, []);
  return (
    <div ref={place} className={styles.floating} data-away={!isShown || undefined}>
      <EditLink name={name} />
    </div>
  );
}
