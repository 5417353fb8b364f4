/*
 * Draws a compact label with the title of a picked skill, and a button to take it off when the
 * caller can handle that.
 */
import { Sparkles, X } from 'lucide-react';
import type { PickedSkill } from '../shared/handoff.ts';
import styles from './SkillChip.module.css';

interface SkillChipProps {
  skill: PickedSkill;
  /**
   * Without it the chip has no button and only shows the title.
   */
  onRemove?: (() => void) | undefined;
}

/** The skill that a message is sent with. */
export function SkillChip({ skill, onRemove }: SkillChipProps) {
  return (
    <span className={styles.chip}>
      <Sparkles size={14} aria-hidden="true" />
      <span className={styles.title}>{skill.title}</span>
      {onRemove && (
        <button
          type="button"
          className={styles.remove}
          aria-label={`Remove ${skill.title}`}
          onClick={onRemove}
        >
          <X size={14} aria-hidden="true" />
        </button>
      )}
    </span>
  );
}
