/*
 * Lets the user pick a span of days in a calendar and passes it on as `since` and `until` bounds.
 * The first chosen day is only kept here; the second completes the range and calls `onChange`.
 */
import { useState } from 'react';
import { deviceDateText } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { type DayRange, JournalCalendar } from '../calendar/JournalCalendar.tsx';
import { dayBounds } from '../days.ts';
import type { JournalSearchFilters } from '../records.ts';

interface DateRangeChipProps {
  journal: string;
  onChange: (dates: Pick<JournalSearchFilters, 'since' | 'until'>) => void;
}

export function DateRangeChip({ journal, onChange }: DateRangeChipProps) {
  const [range, setRange] = useState<DayRange>();
  const choose = (day: string) => {
    // A click on a complete range starts a new one. The parent isn't told, so it keeps the earlier
    // dates until the second click.
    if (!range || range.end) return setRange({ start: day });
    // ISO days sort as strings: 2026-03-09 followed by 2026-03-05 becomes 5 to 9 March. The same
    // day twice gives a range of one day.
    const [start, end] = day < range.start ? [day, range.start] : [range.start, day];
    setRange({ start, end });
    onChange({ since: dayBounds(start).since, until: dayBounds(end).until });
  };
  const clear = () => {
    setRange(undefined);
    // Without either key, a parent that rebuilds its dates from this object loses both bounds.
    onChange({});
  };
  return (
    <>
      <JournalCalendar
        journal={journal}
        range={range}
        onChoose={choose}
        trigger={
          <Button variant="ghost" size="sm">
            {range?.end ? `${dateText(range.start)} – ${dateText(range.end)}` : 'Any time'} ▾
          </Button>
        }
      />
      {range && (
        <Button variant="ghost" size="sm" onClick={clear}>
          Clear dates
        </Button>
      )}
    </>
  );
}

const dateText = (day: string) =>
  deviceDateText(day, { day: 'numeric', month: 'short', year: 'numeric' });
