import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { toIsoDate, toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { appDisplayName, type EntryBody, type TimeEntry } from '../records.ts';
import type { AppSession } from './sessions.ts';

/** `start` and `end` are local wall clocks; an empty end keeps the entry running. */
export interface EntryDraft {
  category_id: string;
  start: string;
  end: string;
  note: string;
}

export function draftForDay(day: string, now = Date.now()): EntryDraft {
  if (day !== toIsoDate(now))
    return { category_id: '', start: `${day}T09:00`, end: `${day}T10:00`, note: '' };
  const end = now - (now % 300_000);
  return {
    category_id: '',
    start: toLocalDateTimeValue(end - 1_800_000),
    end: toLocalDateTimeValue(end),
    note: '',
  };
}

export function entryToDraft({ category_id, started_at, ended_at, note }: TimeEntry): EntryDraft {
  return {
    category_id,
    start: toLocalDateTimeValue(started_at),
    end: ended_at ? toLocalDateTimeValue(ended_at) : '',
    note,
  };
}

export function sessionToDraft({ apps, start, end }: AppSession): EntryDraft {
  return {
    category_id: apps[0]?.category_id ?? '',
    start: toLocalDateTimeValue(start),
    end: toLocalDateTimeValue(end),
    note: apps.slice(0, 3).map(appDisplayName).join(', '),
  };
}

/** The instants that a draft was made from, with their seconds. */
export type ExactTimes = Pick<EntryBody, 'started_at' | 'ended_at'>;

/** What to send, or the first problem. */
export function readEntryDraft(
  draft: EntryDraft,
  exact?: ExactTimes,
): { body: EntryBody; problem?: never } | { problem: string; body?: never } {
  const started_at = localDateTimeToInstant(draft.start, { stored: exact?.started_at });
  const ended_at =
    localDateTimeToInstant(draft.end, { stored: exact?.ended_at, after: started_at }) ?? null;
  if (!draft.category_id) return { problem: 'Choose a category.' };
  if (!started_at) return { problem: 'Enter a start time.' };
  if (draft.end && !ended_at) return { problem: 'Enter a valid end time.' };
  if (ended_at && Date.parse(ended_at) <= Date.parse(started_at))
    return { problem: 'The end must be after the start.' };
  return {
    body: { category_id: draft.category_id, started_at, ended_at, note: draft.note.trim() },
  };
}
