import type { ReactNode } from 'react';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import styles from './Drawing.module.css';

export interface DrawingProps {
  /** In the drawing's own units; it takes the width of its place. */
  width: number;
  height: number;
  /** All that it shows, in words. */
  label: string;
  /** A group holds `DayRow`s. */
  role?: 'img' | 'group';
  children: ReactNode;
}

/** A chart that keeps its proportions, and its letters their size. */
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

/** One day across a drawing, chosen as a button is. */
export function DayRow({ date, y, height, selected, onSelect, children }: DayRowProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: a drawing cannot hold a button.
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
