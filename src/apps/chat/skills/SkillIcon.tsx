/*
 * Draws the icon of a skill's app, exposes the skill's source to the stylesheet as a data
 * attribute, and adds a marker with a spoken label when the user overrides the skill.
 */
import { useApps } from '#/ui/app/knownApps.ts';
import type { ChatSkill } from './records.ts';
import styles from './SkillIcon.module.css';
import { skillApp } from './skillApps.ts';

export function SkillIcon({ skill }: { skill: Pick<ChatSkill, 'app' | 'source'> }) {
  const Icon = skillApp(useApps().appRegistry, skill.app).icon;
  return (
    <span className={styles.tile} data-source={skill.source}>
      <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
      {skill.source === 'override' && (
        <span
          className={styles.marker}
          role="img"
          aria-label="Your override"
          title="Your override"
        />
      )}
    </span>
  );
}
