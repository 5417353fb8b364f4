import type { ComponentPropsWithRef } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import styles from './StackedBar.module.css';

export interface BarSegment {
  name: string;
  value: number;
  color: string;
}

interface StackedBarProps extends Omit<ComponentPropsWithRef<'span'>, 'children'> {
  segments: BarSegment[];
  /** The value of the whole bar, if it is more than the sum of the segments: the rest stays empty. */
  total?: number;
  /** Omit it if the same figures are shown beside the bar. */
  label?: string;
}

/** Shares of a total, side by side. The caller's style may set a `height`. */
export function StackedBar({ segments, total = 0, label, className, ...rest }: StackedBarProps) {
  const drawn = segments.filter(({ value }) => value > 0);
  const sum = drawn.reduce((sum, { value }) => sum + value, 0);
  const whole = Math.max(total, sum);
  return (
    <span
      {...rest}
      {...(label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true })}
      className={classes(styles.bar, className)}
    >
      {drawn.map(({ name, value, color }) => (
        <span key={name} style={{ width: `${(value / whole) * 100}%`, backgroundColor: color }} />
      ))}
    </span>
  );
}

/** The legend's colour mark, for beside a segment's name. */
export function SegmentMark({ color }: Pick<BarSegment, 'color'>) {
  return <span aria-hidden="true" className={styles.mark} style={{ backgroundColor: color }} />;
}
