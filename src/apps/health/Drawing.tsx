import type { ReactNode } from 'react';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import styles from './Drawing.module.css';

export interface DrawingProps {
  /** In the chart's own units: it scales to the width of its container. */
  width: number;
  height: number;
  /** A description of everything it shows. */
  label: string;
  /** "group" if it contains `DayRow`s. */
  role?: 'img' | 'group';
  children: ReactNode;
}

/** A chart that scales with its container, while its text keeps its size. */
export function Drawing({ width, height, label, role = 'img', children }: DrawingProps) {
  const [ref, drawnWidth] = useElementWidth();
  return (
    <svg
      ref={ref}
      className={styles.drawing}
      viewBox={`0 0 ${width} ${height}`}
      role={role}
      aria-label={label}
      fontSize={Math.min(18, (11 * width) / drawnWidth)}
    >
      {children}
    </svg>
  );
}

export interface DayRowProps {
  date: string;
  y: number;
  height: number;
  selected: boolean;
  onSelect: (date: string) => void;
  children: ReactNode;
}

/** One day's row in a `Drawing`, which can be selected like a button. */
export function DayRow({ date, y, height, selected, onSelect, children }: DayRowProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: an SVG can't contain a button.
    <g
      role="button"
      tabIndex={0}
      className={styles.row}
      aria-label={`Select ${formatDayLabel(date)}`}
      aria-pressed={selected}
      onClick={() => onSelect(date)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' && event.key !== ' ') return;
        event.preventDefault();
        onSelect(date);
      }}
    >
      <rect className={styles.ground} x={-4} y={y} width="101%" height={height} rx={4} />
      {children}
    </g>
  );
}
