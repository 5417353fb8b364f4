/*
 * Shows a line for each skill that a reply loaded, linking to the page of that skill and saying
 * whether the user had picked it.
 */
import { BookOpen, ChevronRight } from 'lucide-react';
import { Link } from 'react-router';
import type { LoadedSkill } from '../records.ts';
import { skillPath } from '../skills/records.ts';
import styles from './SkillsLoadedRow.module.css';

export function SkillsLoadedRow({ skills }: { skills: readonly LoadedSkill[] }) {
  // Returning early avoids an empty styled box. The names serve as keys below, so they must be
  // unique within `skills`.
  if (skills.length === 0) return null;
  return (
    <div className={styles.skills}>
      {skills.map(({ name, title, picked }) => (
        <Link key={name} className={styles.skill} to={skillPath(name)}>
          <BookOpen size={16} strokeWidth={1.75} aria-hidden="true" />
          <span>
            Skill loaded: <strong>{title}</strong>
            {picked && ' · you picked it'}
          </span>
          <ChevronRight size={14} aria-hidden="true" />
        </Link>
      ))}
    </div>
  );
}
