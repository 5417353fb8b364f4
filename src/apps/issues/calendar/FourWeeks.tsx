/*
 * Shows a strip of days as buttons, with the entries of the selected day, or of the whole strip,
 * listed below. The parent owns the selection: a press reports the day through `onSelect`, and the
 * new `selected` comes back as a prop. Buttons and list both draw on `within`, so they agree on
 * what belongs to the strip.
 */
import { formatDayLabel } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import grid from '#/ui/page/MonthGrid.module.css';
import { MonthGrid } from '#/ui/page/MonthGrid.tsx';
import look from '../issues.module.css';
import type { DatedIssue } from '../records.ts';
import styles from './calendar.module.css';
import { DatedEntryRow } from './DatedEntryRow.tsx';
import entryStyles from './entries.module.css';

interface FourWeeksProps {
  days: string[];
  today: string;
  entries: DatedIssue[];
  /** Whether the entries have loaded, so that an empty list means that there are none. */
  isKnown: boolean;
  selected: string | undefined;
  /**
   * Gets undefined when the selection is to be cleared, by pressing the selected day again or the
   * button for all four weeks.
   */
  onSelect: (day: string | undefined) => void;
}

export function FourWeeks({ days, today, entries, isKnown, selected, onSelect }: FourWeeksProps) {
  // The parent may pass entries from outside the strip. A missing date becomes '', which is none
  // of the days.
  const within = entries.filter(({ scheduled_on }) => days.includes(scheduled_on ?? ''));
  const on = (day: string) => within.filter(({ scheduled_on }) => scheduled_on === day);
  const dayButton = (day: string) => {
    const ofDay = on(day);
    // One stripe for each different state, not for each entry: two ready visits and a done one
    // give two stripes. Tasks get none, though the button's label counts them.
    const stripes = new Set(ofDay.filter(({ task_for }) => !task_for).map(({ state }) => state));
    // `every` is true for an empty list, so without the length check days with no entries would be
    // struck through.
    const isCancelled = ofDay.length > 0 && ofDay.every(({ state }) => state === 'cancelled');
    return (
      <button
        type="button"
        className={grid.day}
        aria-label={
          formatDayLabel(day) +
          (ofDay.length ? ` · ${plural(ofDay.length, 'entry', 'entries')}` : '')
        }
        aria-current={day === today ? 'date' : undefined}
        aria-pressed={day === selected}
        onClick={() => onSelect(day === selected ? undefined : day)}
      >
        <span className={classes(isCancelled && look.struck)}>{Number(day.slice(8))}</span>
        <span className={styles.stripes}>
          {[...stripes].map((state) => (
            <span key={state} className={entryStyles.state} data-state={state} />
          ))}
        </span>
      </button>
    );
  };
  // The message about nothing dated depends on the whole strip, not on the selected day, and waits
  // for `isKnown` so that it doesn't appear while the entries load.
  return (
    <>
      <MonthGrid label="Four-week calendar" days={days} initials>
        {dayButton}
      </MonthGrid>
      {selected && (
        <Button
          variant="ghost"
          size="sm"
          className={look.start}
          onClick={() => onSelect(undefined)}
        >
          All four weeks
        </Button>
      )}
      <div>
        <ul className={classes(look.list, entryStyles.rows)} aria-label="Calendar entries">
          {(selected ? on(selected) : within).map((entry) => (
            <li key={entry.id}>
              <DatedEntryRow entry={entry} />
            </li>
          ))}
        </ul>
        {isKnown && within.length === 0 && (
          <p className={look.muted}>Nothing dated in these four weeks.</p>
        )}
      </div>
    </>
  );
}
