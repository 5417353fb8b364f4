/*
 * Shows a month grid with the days of a symptom's episodes marked, and buttons to page back
 * through earlier months. Paging changes an offset, which gives the month to load and to draw. The
 * grid is a single image to assistive technology, so its days are also told in its label.
 */
import { useState } from 'react';
import { addMonths, monthEnd, monthGridDays } from '#/ui/dates/calendar.ts';
import { formatDayLabel, formatMonthLabel } from '#/ui/dates/dates.ts';
import { classes } from '#/ui/kit/classes.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import grid from '#/ui/page/MonthGrid.module.css';
import { MonthGrid } from '#/ui/page/MonthGrid.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import type { Episode } from '../../records.ts';
import { useSymptomEpisodes } from '../client.ts';
import { coveredDays } from '../episodeTime.ts';
import look from '../symptoms.module.css';
import styles from './SymptomPage.module.css';

/** The days with an episode, in the month of the selected day or an earlier one. */
export function EpisodeMonthCalendar({ symptomUuid, day }: { symptomUuid: string; day: string }) {
  // Zero or negative, counted in months from the month of `day`.
  const [offset, setOffset] = useState(0);
  const month = addMonths(day, offset);
  const read = useSymptomEpisodes(symptomUuid, month, monthEnd(month));
  return (
    <section aria-label="Episode month" className={look.stack}>
      <div className={styles.monthHead}>
        <h2 aria-live="polite">{formatMonthLabel(month)}</h2>
        <PeriodNav
          label="Months"
          previous={{ label: 'Previous month', onClick: () => setOffset(offset - 1) }}
          next={{
            label: 'Next month',
            disabled: offset === 0,
            // Being disabled at offset 0 is what keeps this from passing the selected day's month.
            onClick: () => setOffset(offset + 1),
          }}
        />
      </div>
      <Loaded read={read} loading="Loading month…" failed="Could not load this month.">
        {({ episodes }) => <Month month={month} viewed={day} episodes={episodes} />}
      </Loaded>
    </section>
  );
}

function Month({
  month,
  viewed,
  episodes,
}: {
  month: string;
  /**
   * The selected day, after which days are muted.
   */
  viewed: string;
  episodes: Episode[];
}) {
  const days = monthGridDays(month);
  // The grid can hold days of the neighbouring months, which are left blank. Comparing "2026-03"
  // is enough to tell them apart.
  const isInMonth = (day: string) => day.startsWith(month.slice(0, 7));
  // ISO days sort as text. Days after the viewed one are left out, so the label doesn't claim
  // "none" for them; in an earlier month all days remain.
  const lived = days.filter((day) => isInMonth(day) && day <= viewed);
  const marked = coveredDays(episodes, lived);
  const told = lived.map(
    (day) => `${formatDayLabel(day)}: ${marked.includes(day) ? 'episode' : 'none'}`,
  );
  return (
    <MonthGrid
      kind="img"
      initials
      label={`${formatMonthLabel(month)}. ${told.join('; ')}`}
      days={days}
      className={styles.month}
    >
      {(day) =>
        isInMonth(day) && (
          <span
            className={classes(grid.day, marked.includes(day) && styles.episodeDay)}
            aria-current={day === viewed ? 'date' : undefined}
            data-muted={day > viewed}
          >
            {Number(day.slice(8))}
          </span>
        )
      }
    </MonthGrid>
  );
}
