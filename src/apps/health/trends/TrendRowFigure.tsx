/*
 * Writes the figure beside a row's chart, with its unit, its detail and the change since the
 * previous range. The kind of row decides where the detail goes: in place of the number, next to
 * it, or on a line below.
 */
import { ArrowDown, ArrowUp } from 'lucide-react';
import { DurationText } from '#/ui/dates/DurationText.tsx';
import { countText } from '../figures.ts';
import { hasDecimal, type TrendFigure, type TrendRow } from './rows.ts';
import styles from './TrendsGrid.module.css';

export interface TrendRowFigureProps {
  row: TrendRow;
  figure: TrendFigure;
  change: number | null;
  /** Whether the figure is that of a selected day or week. */
  selected: boolean;
}

export function TrendRowFigure({ row, figure, change, selected }: TrendRowFigureProps) {
  const { number, unit, detail } = figure;
  const isDuration = unit === 'duration';
  // Always a string, since the change's `aria-label` can't hold the element that `written` returns
  // for a duration.
  const plain = (value: number) => (hasDecimal(row) ? value.toFixed(1) : countText(value));
  const written = (value: number) => (isDuration ? <DurationText minutes={value} /> : plain(value));
  // A medicine's detail replaces both number and unit. A `null` number still shows as a dash,
  // whatever the detail.
  const word = row.kind === 'medicine' && detail;
  // The sign is shown by the arrow and by "Up" or "Down", so the amount itself is written without
  // it: -3 is a down arrow and 3.
  const Arrow = (change ?? 0) > 0 ? ArrowUp : ArrowDown;
  return (
    <div className={styles.figure} aria-live={selected ? 'polite' : undefined}>
      <div className={styles.reading}>
        <strong>{number === null ? '—' : word || written(number)}</strong>{' '}
        {number !== null && !isDuration && !word && <small>{unit}</small>}
        {row.kind === 'needed' && detail && (
          <small className={styles.names} title={detail}>
            {detail}
          </small>
        )}
        {change !== null && (
          <small
            className={styles.change}
            role="img"
            aria-label={`${change > 0 ? 'Up' : 'Down'} ${plain(Math.abs(change))} from the previous range`}
          >
            <Arrow size={11} aria-hidden="true" />
            {written(Math.abs(change))}
          </small>
        )}
      </div>
      {(row.kind === 'sleep' || row.kind === 'heart') && (
        <small className={styles.detail} aria-hidden={!detail}>
          {detail}
        </small>
      )}
    </div>
  );
}
