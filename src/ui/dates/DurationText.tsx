import { Fragment } from 'react';
import styles from './DurationText.module.css';
import { splitMinutes } from './dates.ts';

export interface DurationTextProps {
  minutes: number;
  /** Inside the `<text>` of a drawing. */
  inDrawing?: boolean;
}

/** "1h 5m", with smaller units. */
export function DurationText({ minutes, inDrawing = false }: DurationTextProps) {
  const Span = inDrawing ? 'tspan' : 'span';
  return (
    <Span className={styles.duration}>
      {splitMinutes(minutes).map(({ value, unit }, index) => (
        <Fragment key={unit}>
          {index > 0 && ' '}
          {value}
          <Span className={styles.unit}>{unit}</Span>
        </Fragment>
      ))}
    </Span>
  );
}
