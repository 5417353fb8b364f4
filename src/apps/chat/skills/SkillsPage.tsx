/*
 * Shows the skills next to the box that starts a new one, and accepts dropped files on the whole
 * section. One read of the list feeds either a choice list on a narrow screen or cards grouped by
 * app on a wider one, and both lead to the page of the picked skill. The narrow layout also turns
 * the drop off and leaves out the sentences about bars and dropping.
 */
import type { CSSProperties } from 'react';
import { Link, useNavigate } from 'react-router';
import { useApps } from '#/ui/app/knownApps.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useSkillsWithUses } from './client.ts';
import { MakeSkillBox } from './MakeSkillBox.tsx';
import parts from './parts.module.css';
import {
  type ChatSkill,
  formatDayMonth,
  ownSkillCaption,
  skillDescriptionText,
  skillPath,
} from './records.ts';
import { SkillChoiceList } from './SkillChoiceList.tsx';
import { SkillFrame } from './SkillFrame.tsx';
import { SkillIcon } from './SkillIcon.tsx';
import styles from './SkillsPage.module.css';
import { groupSkillsByApp } from './skillApps.ts';
import { useSkillDropImport } from './useSkillDropImport.ts';
import { WeeklyUseBars } from './WeeklyUseBars.tsx';

/** All skills of the assistant, and the two ways to add one. */
export function SkillsPage() {
  const navigate = useNavigate();
  const narrow = useNarrowScreen();
  // Hooks cannot be called conditionally, so the width goes in as a flag. For data-over, the false
  // of isOver is turned into undefined: React would write a false data attribute out as "false",
  // and a selector for its mere presence would still match.
  const drop = useSkillDropImport(!narrow);
  return (
    <SkillFrame>
      <section
        aria-label="Skills"
        className={styles.page}
        data-over={drop.isOver || undefined}
        {...drop.handlers}
      >
        <div className={styles.intro}>
          <p>
            Chat loads one when your request matches it.
            {!narrow && ' Bars are uses per week, last 8 weeks.'}
          </p>
          <MakeSkillBox />
          <p className={parts.note}>
            Opens a chat that writes the skill and saves it.
            {!narrow && ' A SKILL.md file or folder dropped here is saved as it is.'}
          </p>
          {drop.result && <Notice tone={drop.failed ? 'error' : 'info'}>{drop.result}</Notice>}
        </div>
        <Loaded
          read={useSkillsWithUses()}
          loading="Loading skills…"
          failed="Could not load skills."
          canRetry
        >
          {(skills) =>
            narrow ? (
              <div>
                <SkillChoiceList skills={skills} onPick={({ name }) => navigate(skillPath(name))} />
              </div>
            ) : (
              <div className={styles.groups}>
                <SkillCards skills={skills} />
              </div>
            )
          }
        </Loaded>
      </section>
    </SkillFrame>
  );
}

/**
 * A component of its own, so that useApps is called only for the wide layout and not inside the
 * render function of Loaded. Each group hands its number of cards to the stylesheet as --skills,
 * and the cast is there because CSSProperties does not know custom properties.
 */
function SkillCards({ skills }: { skills: ChatSkill[] }) {
  return groupSkillsByApp(useApps().appRegistry, skills).map((group) => (
    <section
      key={group.id}
      className={styles.group}
      style={{ '--skills': group.skills.length } as CSSProperties}
    >
      <h2 className={parts.label}>{group.label}</h2>
      <div className={styles.cards}>
        {group.skills.map((skill) => (
          <SkillCard key={skill.name} skill={skill} />
        ))}
      </div>
    </section>
  ));
}

function SkillCard({ skill }: { skill: ChatSkill }) {
  // A missing or unreadable date gives an empty string, and the card then says "Not used yet". The
  // date decides this and not total_uses, which covers eight weeks: a skill last used three months
  // ago has a total of 0 but still shows its last day.
  const lastUse = formatDayMonth(skill.last_used_at);
  return (
    <Link to={skillPath(skill.name)} className={styles.card}>
      <div className={styles.head}>
        <SkillIcon skill={skill} />
        <div>
          <strong>{skill.title}</strong>
          {skill.source === 'yours' && <small>{ownSkillCaption(skill)}</small>}
        </div>
      </div>
      <p className={styles.description}>{skillDescriptionText(skill.description)}</p>
      <div className={styles.uses}>
        <WeeklyUseBars counts={skill.weekly_counts} small />
        <span>{plural(skill.total_uses, 'use')}</span>
        <small>{lastUse ? `Last ${lastUse}` : 'Not used yet'}</small>
      </div>
    </Link>
  );
}
