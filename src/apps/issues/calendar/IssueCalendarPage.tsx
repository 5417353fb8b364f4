/*
 * Holds the calendar's position and selected day, reads the dated issues around it and the
 * appointments to book, and hands them to the layout that fits the screen. Everything follows from
 * `anchor`: the strip, the month's grid and the range that is queried. Both reads are narrowed by
 * project on the server, then by the page's filters through `scopedIds`. Moving to another period
 * replaces the view, which changes the range and so the query.
 */
import { useMemo, useState } from 'react';
import { addMonths, daysFrom, mondayOf, monthGridDays } from '#/ui/dates/calendar.ts';
import { addDays, formatMonthLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useDatedIssues, useIssuesToBook } from '../client.ts';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { filterIssues } from '../planning/filters.ts';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import type { DatedIssue } from '../records.ts';
import { CalendarMonth } from './CalendarMonth.tsx';
import { DatedEntryRow } from './DatedEntryRow.tsx';
import entryStyles from './entries.module.css';
import { FourWeeks } from './FourWeeks.tsx';

/** All dated issues: in a month's grid or, on narrow screens, in a strip of four weeks. */
export function IssueCalendarPage() {
  const { inProject, params, project } = useIssuesLayout();
  const today = toIsoDate(useNow());
  // Anchor and selection are set together, so that a step or "Today", which pass the anchor alone,
  // also drop the selected day. Selecting a day passes the current anchor along to stay in place.
  const [{ anchor, selected }, setView] = useState<{ anchor: string; selected?: string }>({
    anchor: today,
  });
  const isNarrow = useNarrowScreen();

  const strip = daysFrom(mondayOf(anchor), 28);
  // Covers both layouts, so that crossing the narrow width needs no other read. The strip can run
  // past the month: from Monday 31 March it reaches 27 April. Sorting puts the earliest day first
  // and the latest last, whichever list they come from.
  const days = [...strip, ...monthGridDays(anchor)].sort();
  const dated = useDatedIssues(days[0] ?? anchor, days.at(-1) ?? anchor, project);
  const toBook = useIssuesToBook(project);
  // The calendar's entries are matched by id against the filtered issues of the layout, so an
  // entry that isn't among `inProject` stays hidden.
  const scopedIds = useMemo(
    () => new Set(filterIssues(inProject, params).map(({ id }) => id)),
    [inProject, params],
  );
  const passing = (entries: DatedIssue[] = []) => entries.filter(({ id }) => scopedIds.has(id));
  const unbooked = passing(toBook.data);

  // `count` is signed, -1 for back and 1 for forward. On narrow screens it moves by 28 days from
  // the Monday, so that successive strips neither overlap nor leave a gap.
  const step = (word: string, count: number) => ({
    label: `${word} ${isNarrow ? 'four weeks' : 'month'}`,
    onClick: () =>
      setView({
        anchor: isNarrow ? addDays(mondayOf(anchor), 28 * count) : addMonths(anchor, count),
      }),
  });
  // Reads both again, even if just one of them failed.
  const readAgain = () => [dated, toBook].map((read) => read.refetch());

  return (
    <>
      <IssuesPageHeader quiet title="Calendar" subtitle={formatMonthLabel(anchor)}>
        <PeriodNav
          label="Calendar"
          previous={step('Previous', -1)}
          today={{ label: 'Today', onClick: () => setView({ anchor: today }) }}
          next={step('Next', 1)}
        />
      </IssuesPageHeader>
      {(dated.isError || toBook.isError) && (
        <ReadFailure action={{ label: 'Try again', run: readAgain }}>
          Could not load the calendar.
        </ReadFailure>
      )}
      {isNarrow ? (
        <FourWeeks
          days={strip}
          today={today}
          entries={passing(dated.data)}
          isKnown={dated.data !== undefined}
          selected={selected}
          onSelect={(day) => setView({ anchor, selected: day })}
        />
      ) : (
        <CalendarMonth anchor={anchor} today={today} entries={passing(dated.data)} />
      )}
      {unbooked.length > 0 && (
        <section className={look.stack} aria-label="Appointments to book">
          <h2 className={look.heading}>Appointments to book</h2>
          <div className={entryStyles.rows}>
            {unbooked.map((entry) => (
              <DatedEntryRow key={entry.id} entry={entry} />
            ))}
          </div>
        </section>
      )}
      {/* Below all else, which would otherwise jump at every change of month. */}
      {(dated.isPending || toBook.isPending) && <LoadingLine>Loading calendar…</LoadingLine>}
    </>
  );
}
