/*
 * Builds the body of a time entry, either for a blank day or from a recorded session, and takes it
 * through the edit form and back. `entryToDraft` turns instants into local date-time text, and
 * `readEntryDraft` turns that text into instants again and refuses values that do not form an
 * entry. A missing end is null in a body and an empty string in a draft.
 */
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { dayTimeToDate, toIsoDate, toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { appDisplayName, type EntryBody } from '../records.ts';
import type { AppSession } from './sessions.ts';

export function newEntryFor(day: string, now = Date.now()): EntryBody {
  const isToday = day === toIsoDate(now);
  // Rounds down to a full five minutes: at 10:07:30 the remainder is 2 min 30 s, so the entry ends
  // at 10:05 and starts at 09:35. Other days get a fixed hour, 09:00 to 10:00.
  const end = isToday ? now - (now % 300_000) : dayTimeToDate(day, '10:00').getTime();
  const start = isToday ? end - 1_800_000 : dayTimeToDate(day, '09:00').getTime();
  return {
    category_id: '',
    started_at: new Date(start).toISOString(),
    ended_at: new Date(end).toISOString(),
    note: '',
  };
}

export function entryOfSession({ apps, start, end }: AppSession): EntryBody {
  // The first app is the one used longest, so it gives the category. Without an app or a category
  // this is '', which `readEntryDraft` refuses until one is chosen.
  return {
    category_id: apps[0]?.category_id ?? '',
    started_at: start,
    ended_at: end,
    note: apps.slice(0, 3).map(appDisplayName).join(', '),
  };
}

export interface EntryDraft {
  category_id: string;
  /** Two local times, kept together: one alone would give the entry another length later on. */
  period: {
    start: string;
    /** If it is empty, the entry keeps running. */
    end: string;
  };
  note: string;
}

export function entryToDraft({ category_id, started_at, ended_at, note }: EntryBody): EntryDraft {
  return {
    category_id,
    period: {
      start: toLocalDateTimeValue(started_at),
      end: ended_at ? toLocalDateTimeValue(ended_at) : '',
    },
    note,
  };
}

/** The data to send, or the first problem. `exact` has the original times with their seconds. */
export function readEntryDraft(
  { category_id, period, note }: EntryDraft,
  exact: Pick<EntryBody, 'started_at' | 'ended_at'>,
): { body: EntryBody; problem?: never } | { problem: string; body?: never } {
  const started_at = localDateTimeToInstant(period.start, { stored: exact.started_at });
  const ended_at =
    localDateTimeToInstant(period.end, { stored: exact.ended_at, after: started_at }) ?? null;
  if (!category_id) return { problem: 'Choose a category.' };
  if (!started_at) return { problem: 'Enter a start time.' };
  // An empty end passes and is sent as null. Only text that gives no instant is a problem.
  if (period.end && !ended_at) return { problem: 'Enter a valid end time.' };
  // Compares milliseconds, and an end equal to the start is refused too.
  if (ended_at && Date.parse(ended_at) <= Date.parse(started_at))
    return { problem: 'The end must be after the start.' };
  return {
    body: { category_id, started_at, ended_at, note: note.trim() },
  };
}
