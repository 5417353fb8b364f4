/*
 * Edits a draft of one stored weekly schedule, reads it back, and compares either the saved fields
 * or the message of the refusal.
 */
import { expect, test } from 'vitest';
import type { FollowUpSchedule } from './records.ts';
import { draftOfSchedule, type ScheduleDraft, scheduleOfDraft } from './scheduleDraft.ts';

/**
 * Starts at 08:00 on a Monday in Berlin, which is still at UTC+1 on that date.
 */
const weekly: FollowUpSchedule = {
  frequency: 'weekly',
  every: 1,
  interval_unit: 'hours',
  weekdays: [0],
  monthly_mode: 'date',
  month_day: null,
  ordinal: 1,
  weekday: null,
  starts_at: '2026-03-09T07:00:00.000Z',
  ends_at: null,
  max_runs: 4,
  timezone: 'Europe/Berlin',
};

/**
 * The fixed `now` is midnight UTC, so a delay of 2 hours must start at 02:00 UTC.
 */
const edited = (change: Partial<ScheduleDraft>) =>
  scheduleOfDraft({ ...draftOfSchedule(weekly), ...change }, Date.parse('2026-01-01T00:00Z'));

// A new time zone keeps the local time: 08:00 in Lisbon is 08:00 UTC. On 25 October 02:30 occurs
// twice in Berlin, and the earlier one counts.
test.each<[Partial<ScheduleDraft>, Partial<FollowUpSchedule>]>([
  [{}, weekly],
  [{ timezone: 'Europe/Lisbon' }, { starts_at: '2026-03-09T08:00:00.000Z' }],
  [{ start: '2026-10-25T02:30' }, { starts_at: '2026-10-25T00:30:00.000Z' }],
  [
    { frequency: 'once', every: '0', count: '' },
    { every: 1, max_runs: null },
  ],
  [{ frequency: 'once', isDelayed: true, delay: '2' }, { starts_at: '2026-01-01T02:00:00.000Z' }],
])('%j is saved as %j', (change, schedule) => {
  expect(edited(change).schedule).toMatchObject(schedule);
});

// Rows with two mistakes pin which check wins. On 29 March the clocks in Berlin skip 02:30.
test.each<[Partial<ScheduleDraft>, string]>([
  [{ every: '1.5' }, 'Every must be between 1 and 365.'],
  [{ every: '0', weekdays: [] }, 'Choose at least one weekday.'],
  [{ count: '0', weekdays: [] }, 'Enter a positive run count.'],
  [{ frequency: 'once', isDelayed: true, delay: '0' }, 'Enter a positive delay.'],
  [{ ends: 'date', end: '2026-03-09T08:00', every: '' }, 'The end must be after the start.'],
  [{ ends: 'date' }, 'Enter a valid date and time.'],
  [{ start: '2026-03-29T02:30' }, 'This local time does not exist'],
  [{ timezone: '' }, 'Enter a valid timezone and date.'],
  [{ timezone: 'Europe/Atlantis' }, 'Europe/Atlantis'],
  [{ frequency: 'monthly', monthDay: '32' }, 'Day of month must be between 1 and 31.'],
])('%j is refused with %s', (change, problem) => {
  expect(edited(change).problem).toContain(problem);
});
