/*
 * Draws a medicine's weekly limit as a row of pips that fill up, with the same amounts in words,
 * since the pips are hidden from screen readers.
 */
import { classes } from '#/ui/kit/classes.ts';
import { amountText } from './amounts.ts';
import type { Medicine } from './records.ts';
import styles from './WeeklyLimitStrip.module.css';

/**
 * A higher limit gets this many pips and an ellipsis; the words still give the full amount.
 */
const mostPips = 30;

export interface WeeklyLimitStripProps {
  medicine: Pick<Medicine, 'weekly_limit' | 'weekly_taken'>;
}

/** Shows how much of a medicine's weekly limit is used; nothing for a medicine without one. */
export function WeeklyLimitStrip({ medicine }: WeeklyLimitStripProps) {
  const { weekly_limit: limit, weekly_taken: taken } = medicine;
  // Lets a limit of 0 through, which a test for truth would not.
  if (typeof limit !== 'number') return null;
  // Taking exactly the limit already counts as reached.
  const isReached = taken >= limit;
  // Each pip stands for one unit and fills by what is left after those before it. With a limit of
  // 4 and 2.5 taken, the widths are 100%, 100%, 50% and 0%. A limit of 2.5 is rounded up to 3
  // pips.
  const pips = Array.from({ length: Math.min(mostPips, Math.ceil(limit)) }, (_pip, index) => index);
  return (
    <div className={classes(styles.strip, isReached && styles.reached)}>
      <span className={styles.pips} aria-hidden="true">
        {pips.map((pip) => (
          <span key={pip} className={styles.pip}>
            <span style={{ width: `${Math.min(1, Math.max(0, taken - pip)) * 100}%` }} />
          </span>
        ))}
        {limit > mostPips && '…'}
      </span>
      <span>
        {amountText(taken)} of {amountText(limit)} this week
        {isReached && ' · ask your doctor before more'}
      </span>
    </div>
  );
}
