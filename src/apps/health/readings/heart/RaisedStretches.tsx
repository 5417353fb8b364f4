/*
 * Lists raised stretches with their time and peak in one flat list, in the order of the days
 * given. A day without measures yields undefined, which React doesn't render.
 */
import { formatDayLabel } from '#/ui/dates/dates.ts';
import section from '../../ChartSection.module.css';
import { Muted } from '../../ChartSection.tsx';
import type { HealthDay } from '../../records.ts';
import { stretchText } from '../last24Hours.ts';

/** With several days, each stretch shows its own. */
export function RaisedStretches({ days }: { days: readonly HealthDay[] }) {
  // The date prefix depends on how many days are passed in, not on how many of them have
  // stretches.
  return (
    <ul className={section.list}>
      {days.flatMap(({ date, timezone, measures }) =>
        measures?.raised.map((stretch) => (
          <li key={stretch.started_at}>
            <strong>
              {days.length > 1 && `${formatDayLabel(date)} · `}
              {stretchText(stretch, timezone)}
            </strong>{' '}
            <Muted>Peak {stretch.peak} bpm</Muted>
          </li>
        )),
      )}
    </ul>
  );
}
