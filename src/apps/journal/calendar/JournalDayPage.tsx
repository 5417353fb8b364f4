/*
 * Shows one calendar day of the journal, with links to the days around it and a way to add a note.
 * The day comes from the route, or is today if the route names none, and it is checked before
 * anything is derived from it. The outer component draws the header, while the inner one reads the
 * day's entries and holds whether the composer is open. A note written here gets local noon of
 * that day as its time.
 */
import { NotebookPen } from 'lucide-react';
import { useState } from 'react';
import { useParams } from 'react-router';
import { addDays, isCalendarDay, localNoon } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { PageHeader } from '#/ui/page/PageHeader.tsx';
import { PeriodNav } from '#/ui/page/PeriodNav.tsx';
import { CaptureComposer } from '../capture/CaptureComposer.tsx';
import { useEntryForm } from '../capture/useCapture.ts';
import { useDayEntries } from '../client.ts';
import { journalDayLabel } from '../days.ts';
import { useJournalId } from '../JournalLayout.tsx';
import { dayPath, journalCrumb, journalPath } from '../paths.ts';
import { TodayLink } from '../TodayLink.tsx';
import { CompactEntryRow } from './CompactEntryRow.tsx';

export function JournalDayPage() {
  const today = useToday();
  const { date: day = today } = useParams();
  // The date is part of the address and can be any text, so addDays, localNoon and the read of the
  // entries must come after this check.
  if (!isCalendarDay(day)) {
    return (
      <PageFrame narrow>
        <Notice tone="error">
          Choose a valid day. <TodayLink />
        </Notice>
      </PageFrame>
    );
  }
  const label = journalDayLabel(day);
  return (
    <PageFrame narrow breadcrumbs={[journalCrumb, { label }]}>
      <PageHeader
        title={label}
        eyebrow="Journal"
        back={{ to: journalPath, label: 'Today' }}
        actions={
          <PeriodNav
            label="Day"
            previous={{ label: 'Previous day', to: dayPath(addDays(day, -1)) }}
            next={{ label: 'Next day', to: dayPath(addDays(day, 1)), disabled: day >= today }}
          />
        }
      />
      <DayEntries key={day} day={day} />
    </PageFrame>
  );
}

function DayEntries({ day }: { day: string }) {
  const journal = useJournalId();
  const read = useDayEntries(journal, day);
  // Must be the same string on each render, since the draft of the note is kept under it. A time
  // made from the clock would lose the draft.
  const occurredAt = localNoon(day).toISOString();
  // Open from the start if the form for this day reports hasMore. useState takes just the first
  // value, so the parent's key={day} is needed to decide this afresh for each day.
  const [isAdding, setIsAdding] = useState(useEntryForm(occurredAt).hasMore);
  const empty = (
    <EmptyState
      icon={NotebookPen}
      title="Nothing on this day"
      action={
        !isAdding && <Button onClick={() => setIsAdding(true)}>Add a note for this day</Button>
      }
    />
  );
  return (
    <>
      <Loaded read={read} loading="Loading entries…" failed="Could not load this day.">
        {(entries) =>
          entries.length === 0
            ? empty
            : entries.map((entry) => (
                <CompactEntryRow key={entry.id} journal={journal} entry={entry} day={day} />
              ))
        }
      </Loaded>
      {isAdding && (
        <div ref={focusBox} style={{ display: 'contents' }}>
          <CaptureComposer journal={journal} occurredAt={occurredAt} />
        </div>
      )}
    </>
  );
}

/**
 * Defined outside the component so that the ref stays the same function: React would call an
 * inline one after each render, and pull the focus back each time. React passes null when the box
 * is removed.
 */
function focusBox(composer: HTMLElement | null): void {
  composer?.querySelector('textarea')?.focus();
}
