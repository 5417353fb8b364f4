/*
 * Draws a role's pay range as a bar on a common scale, next to the amount in words. Both ends of
 * the range and the user's own pay go through `payScalePercent`, which makes bars of different
 * roles comparable. When there is no pay to show, or its currency differs from the scale's, the
 * track is hatched and has no range.
 */
import { classes } from '#/ui/kit/classes.ts';
import look from './jobs.module.css';
import styles from './PayBar.module.css';
import type { JobsProfile, ListedRole } from './records.ts';
import { offeredPayText, payScalePercent, payText } from './texts.ts';

interface PayBarProps {
  job: Pick<ListedRole, 'pay_min' | 'pay_max' | 'pay_currency' | 'pay_note'>;
  /** Provides the user's current pay and the currency of the scale. */
  profile?: Pick<JobsProfile, 'pay_now' | 'pay_currency'> | undefined;
  /**
   * Adds the figures under the track and a note explaining the scale or the tick. It also places
   * the amount as `stacked` does.
   */
  scale?: boolean;
  stacked?: boolean;
  /**
   * Moves the amount up beside the heading and leaves out the note that `scale` would add.
   */
  heading?: string;
  emptyLabel?: string;
}

/** A role's pay on a scale shared by all roles, with a mark for the user's current pay. */
export function PayBar({
  job,
  profile,
  scale = false,
  stacked = false,
  heading,
  emptyLabel = 'not posted',
}: PayBarProps) {
  const { pay_now: now = null, pay_currency: currency = null } = profile ?? {};
  const pay = offeredPayText(job);
  // A currency missing on either side counts as agreement; only two known, different currencies
  // suppress the range.
  const agree = !currency || !job.pay_currency || currency === job.pay_currency;
  // Each end falls back to the other. With a minimum of 60,000 and no maximum, both get the same
  // percentage and the width is 0%.
  const low = payScalePercent(job.pay_min ?? job.pay_max ?? 0);
  const high = payScalePercent(job.pay_max ?? job.pay_min ?? 0);
  const amount = (
    <span className={styles.amount}>
      {pay?.lead}
      {pay ? <span className={styles.value}>{pay.text}</span> : emptyLabel}
    </span>
  );
  // The tick depends only on the user's own pay, so it also stands on a hatched track. The `min()`
  // in the range's position keeps its start at least 4px from the right edge.
  return (
    <div className={styles.pay}>
      {heading && (
        <div className={look.spread}>
          <h2 className={look.heading}>{heading}</h2>
          {amount}
        </div>
      )}
      <div className={scale || stacked ? styles.above : styles.beside}>
        <div aria-hidden="true">
          <div className={classes(styles.track, !(pay && agree) && styles.hatched)}>
            {pay && agree && (
              <span
                className={styles.range}
                style={{ left: `min(${low}%, 100% - 4px)`, width: `${high - low}%` }}
              />
            )}
            {now !== null && (
              <span className={styles.tick} style={{ left: `${payScalePercent(now)}%` }} />
            )}
          </div>
          {scale && (
            <div className={styles.scale}>
              {['40k', '70', '100', '130k'].map((mark) => (
                <span key={mark}>{mark}</span>
              ))}
            </div>
          )}
        </div>
        {!heading && amount}
      </div>
      {scale && !heading && (
        <p className={styles.note}>
          {now === null
            ? 'Yearly pay, 40 to 130 thousand.'
            : `The tick is your ${payText(now, currency)}.`}
        </p>
      )}
      {pay && !agree && (
        <p className={styles.note}>
          Range in {job.pay_currency}; the scale is in {currency}.
        </p>
      )}
      {job.pay_note && <p className={styles.note}>{job.pay_note}</p>}
    </div>
  );
}
