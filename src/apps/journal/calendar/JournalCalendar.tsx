/*
 * Shows a month in a popover, with marks for what was written each day, either to open a day or to
 * choose a range. JournalCalendar keeps only whether the popover is open; Month keeps the month in
 * view and derives the grid, counts and labels from it. The range belongs to the parent: Month
 * reports each press through onChoose and learns from the range it gets back whether a start or an
 * end is due next.
 */
import { type ReactElement, type ReactNode, useState } from 'react';
import { Link } from 'react-router';
import { addMonths, monthGridDays, monthStart } from '#/ui/dates/calendar.ts';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import grid from '#/ui/page/MonthGrid.module.css';
import { MonthGrid } from '#/ui/page/MonthGrid.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { useJournalDays } from '../client.ts';
import { longDayLabel } from '../days.ts';
import shared from '../journal.module.css';
import { dayPath } from '../paths.ts';
import type { JournalDay } from '../records.ts';
import styles from './calendar.module.css';

/**
 * Days are ISO dates, so they can be compared as text. Without an end, only the first of the two
 * days has been chosen.
 */
export interface DayRange {
  start: string;
  end?: string;
}

interface JournalCalendarProps {
  journal: string;
  trigger: ReactElement;
  /** If given, the user selects a range of days. Otherwise, each day links to its page. */
  onChoose?: ((day: string) => void) | undefined;
  range?: DayRange | undefined;
}

export function JournalCalendar({ trigger, ...props }: JournalCalendarProps) {
  const [open, setOpen] = useState(false);
  return (
    <Popover
      open={open}
      onOpenChange={setOpen}
      trigger={trigger}
      title={props.onChoose ? 'Choose date range' : 'Journal month'}
      hideTitle
      align="end"
      modal
      asSheet={false}
    >
      <Month {...props} onClose={() => setOpen(false)} />
    </Popover>
  );
}

type MonthProps = Omit<JournalCalendarProps, 'trigger'> & { onClose: () => void };

function Month({ journal, range, onChoose, onClose }: MonthProps) {
  const today = useToday();
  // The range sets the month only on the first render. Later changes to it don't move the calendar
  // away from where the user is.
  const [month, setMonth] = useState(monthStart(range?.start ?? today));
  const days = monthGridDays(month);
  // Asks for the whole grid and not just the month, since the days of adjacent months show their
  // marks too.
  const counts = useJournalDays(journal, days[0] ?? month, days.at(-1) ?? month);
  const name = deviceDateText(month, { month: 'long', year: 'numeric' });
  // True between the two presses of a choice. With no range, or with a complete one, the next
  // press is a new start.
  const needsEnd = range !== undefined && !range.end;

  // needsEnd dates from before the press, so the press that gives the end closes the popover and
  // the one that gives the start leaves it open. The day is passed on as pressed, without a check
  // that the end follows the start.
  const choose = (day: string) => {
    onChoose?.(day);
    if (needsEnd) onClose();
  };
  // Also turns to the present month, since the popover stays open after a start and the chosen day
  // might otherwise be out of view.
  const chooseToday = () => {
    setMonth(monthStart(today));
    choose(today);
  };
  const cell = (day: string): ReactNode => {
    // A day that isn't in the counts has no entries, and so has each day until the counts have
    // loaded.
    const { entry_count = 0, draft_reflection_count = 0 } =
      counts.data?.find(({ date }) => date === day) ?? {};
    const unfinished = draft_reflection_count > 0 ? ', unfinished reflection' : '';
    // Shared by the link and the button. There are at most three dots, so 5 entries look like 3,
    // but the label gives the true number because the marks are hidden from assistive technology.
    // Future days and those of adjacent months are muted yet can still be pressed. Number drops
    // the leading zero, so "03" shows as 3.
    const look = {
      className: grid.day,
      'aria-label': `${longDayLabel(day)}, ${entry_count} entries${unfinished}`,
      'aria-current': day === today && ('date' as const),
      'data-muted': day > today || monthStart(day) !== month,
      children: (
        <>
          {Number(day.slice(8))}
          <span className={styles.marks} aria-hidden="true">
            {[1, 2, 3].map((dot) => dot <= entry_count && <i key={dot} className={styles.dot} />)}
            {unfinished && <i className={styles.ring} />}
          </span>
        </>
      ),
    };
    if (!onChoose) return <Link {...look} to={dayPath(day)} onClick={onClose} />;
    // Both ends are included. While the end is missing the start stands in for it, so just that
    // one day shows as pressed.
    const isChosen = range !== undefined && range.start <= day && day <= (range.end ?? range.start);
    return <button {...look} type="button" aria-pressed={isChosen} onClick={() => choose(day)} />;
  };

  return (
    <div className={styles.month}>
      <div className={styles.ends}>
        <h2 className={styles.name} aria-live="polite">
          {name}
        </h2>
        <PeriodNav
          label="Month"
          previous={{ label: 'Previous month', onClick: () => setMonth(addMonths(month, -1)) }}
          next={{ label: 'Next month', onClick: () => setMonth(addMonths(month, 1)) }}
        />
      </div>
      <MonthGrid label={name} days={days}>
        {cell}
      </MonthGrid>
      <div className={styles.ends}>
        <p className={shared.quiet} aria-live="polite">
          {onChoose && (needsEnd ? 'Choose an end date' : 'Choose a start date')}
          {!onChoose && counts.data && monthTotals(counts.data, month)}
        </p>
        {onChoose ? (
          <Button variant="link" size="sm" onClick={chooseToday}>
            Today
          </Button>
        ) : (
          <Button asChild variant="link" size="sm">
            <Link to={dayPath(today)} onClick={onClose}>
              Today
            </Link>
          </Button>
        )}
      </div>
      {/* Below all that can be pressed. */}
      {counts.isError && <Notice tone="error">Could not load calendar entries.</Notice>}
    </div>
  );
}

/** Excludes the days of adjacent months, which the grid shows too. */
function monthTotals(days: readonly JournalDay[], month: string): string {
  // A day that has only a draft isn't counted. Days with 2, 0 and 1 entries give "3 entries · 2
  // days".
  const written = days.filter((day) => monthStart(day.date) === month && day.entry_count > 0);
  const entries = written.reduce((sum, day) => sum + day.entry_count, 0);
  return `${entries} entries · ${written.length} days`;
}
