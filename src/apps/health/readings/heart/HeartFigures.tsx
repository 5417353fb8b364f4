/*
 * Shows heart figures as text in two forms: a row of low, average and high, and a single value for
 * a heading. Both accept null measures and put a dash where a figure is missing, so callers need
 * no check of their own.
 */
import { Activity, ArrowDownToLine, ArrowUpToLine } from 'lucide-react';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { Muted } from '../../ChartSection.tsx';
import type { DayMeasures, HeartReading } from '../../records.ts';
import styles from './heart.module.css';

/**
 * `as const` keeps each `figure` a literal key, so that `measures?.[figure]` type-checks. The
 * order here is the order on screen.
 */
const figures = [
  { word: 'low', Icon: ArrowDownToLine, figure: 'heart_rate_min' },
  { word: 'average', Icon: Activity, figure: 'heart_rate_avg' },
  { word: 'high', Icon: ArrowUpToLine, figure: 'heart_rate_max' },
] as const;

export function HeartFigures({ measures }: { measures: DayMeasures | null }) {
  return (
    <fieldset className={styles.figures} aria-label="Heart rate figures">
      {figures.map(({ word, Icon, figure }) => (
        <span key={word}>
          <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
          <strong>{measures?.[figure] ?? '—'}</strong> <Muted>{word}</Muted>
        </span>
      ))}
    </fieldset>
  );
}

interface HeartValueProps {
  measures: DayMeasures | null;
  latest: HeartReading | null | undefined;
  zone: string;
}

/** The latest reading with its time, or else the day's range. */
export function HeartValue({ measures, latest, zone }: HeartValueProps) {
  // Without a latest reading, 48 and 131 give "48–131". Two missing ends collapse into one dash.
  const low = measures?.heart_rate_min ?? '—';
  const high = measures?.heart_rate_max ?? '—';
  return (
    <>
      {latest?.bpm ?? (low === '—' && high === '—' ? low : `${low}–${high}`)}
      <Muted> bpm{latest && ` · ${formatClockTime(latest.at, zone)}`}</Muted>
    </>
  );
}
