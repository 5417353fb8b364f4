/*
 * Renders the parts that `splitMinutes` gives for a number of minutes; a unit occurs at most once
 * among them, so it can serve as the key.
 */
import { Fragment } from 'react';
import styles from './DurationText.module.css';
import { splitMinutes } from './dates.ts';

/** "1h 5m", with the units in smaller type. */
export function DurationText({ minutes }: { minutes: number }) {
  return (
    <span className={styles.duration}>
      {splitMinutes(minutes).map(({ value, unit }, index) => (
        <Fragment key={unit}>
          {index > 0 && ' '}
          {value}
          <span className={styles.unit}>{unit}</span>
        </Fragment>
      ))}
    </span>
  );
}
