/*
 * Lists skills under the heading of their app and lets the user either pick one or open its page.
 * Both actions sit side by side in a row, because a link may not be nested inside a button. The
 * component keeps no state: the caller decides what a pick or a followed link leads to.
 */
import { ChevronRight } from 'lucide-react';
import { Link } from 'react-router';
import { useApps } from '#/ui/app/knownApps.ts';
import type { PickedSkill } from '../shared/handoff.ts';
import { type ChatSkill, formatDayMonth, ownSkillCaption, skillPath } from './records.ts';
import styles from './SkillChoiceList.module.css';
import { SkillIcon } from './SkillIcon.tsx';
import { groupSkillsByApp } from './skillApps.ts';

interface SkillChoiceListProps {
  skills: readonly ChatSkill[];
  /**
   * Receives just the name and title, not the whole skill record.
   */
  onPick: (skill: PickedSkill) => void;
  /** Called when the link to a skill's page is followed. */
  onOpen?: (() => void) | undefined;
}

export function SkillChoiceList({ skills, onPick, onOpen }: SkillChoiceListProps) {
  // The order of groups and of skills within them is taken from groupSkillsByApp as it comes. A
  // skill without a date of last use shows "Not used".
  return groupSkillsByApp(useApps().appRegistry, skills).map((group) => (
    <section key={group.id} className={styles.group}>
      <h2 className={styles.app}>{group.label}</h2>
      {group.skills.map((skill) => (
        <div key={skill.name} className={styles.row}>
          <button
            type="button"
            className={styles.pick}
            onClick={() => onPick({ name: skill.name, title: skill.title })}
          >
            <SkillIcon skill={skill} />
            <span className={styles.title}>
              {skill.title}
              {skill.source === 'yours' && <small>{ownSkillCaption(skill)}</small>}
            </span>
            <small>{formatDayMonth(skill.last_used_at) || 'Not used'}</small>
          </button>
          <Link
            className={styles.open}
            to={skillPath(skill.name)}
            aria-label={`Open ${skill.title}`}
            onClick={onOpen}
          >
            <ChevronRight size={16} aria-hidden="true" />
          </Link>
        </div>
      ))}
    </section>
  ));
}
