/*
 * Lists an option's doubtful requirements with an icon for each, followed by the note on what is
 * liked. Requirements that fit are left out, so a card without marks has nothing against it that
 * is known.
 */
import { Contrast, ThumbsUp, X } from 'lucide-react';
import look from '../look.module.css';
import type { ShoppingOption } from '../records.ts';
import styles from './OptionFitMarks.module.css';

/** The requirements that an option doesn't meet or that are unknown, and what the user likes about it. */
export function OptionFitMarks({ option: { lines, liked_note } }: { option: ShoppingOption }) {
  // Every state but fits ends up here, and all except not_met are shown as not known.
  const doubts = lines.filter(({ state }) => state !== 'fits');
  if (doubts.length === 0 && !liked_note) return null;
  return (
    <span className={styles.marks}>
      {doubts.map(({ label, state, words }) => (
        <span key={label}>
          {state === 'not_met' ? (
            <X size={12} className={look.unwanted} role="img" aria-label="Does not fit" />
          ) : (
            <Contrast size={12} className={styles.unknown} role="img" aria-label="Not known" />
          )}{' '}
          {words || label}
        </span>
      ))}
      {liked_note && (
        <span>
          <ThumbsUp size={12} className={look.liked} aria-hidden="true" /> {liked_note}
        </span>
      )}
    </span>
  );
}
