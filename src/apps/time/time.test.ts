/*
 * Checks the pure helpers behind the time pages: formatting, names, week comparison, sessions,
 * entry drafts and recorder attention. Most cases sit right at a limit, so a small change to
 * rounding or comparison shows up here.
 */
import { expect, test, vi } from 'vitest';
import { formatLongDate } from '#/ui/dates/formatLongDate.ts';
import { entryToDraft, readEntryDraft } from './day/entryDraft.ts';
import { groupAppSessions, topTitleByApp } from './day/sessions.ts';
import { deviceDateLabel, formatClock, formatHoursShort, formatTracked } from './formats.ts';
import { needsRecordingAttention } from './recording/useRecorderCheck.ts';
import { appDisplayName } from './records.ts';
import { weekSummaryText } from './week/week.ts';

/**
 * Takes a time with or without seconds. The trailing Z makes it UTC, so the expected values depend
 * on the zone only where a test sets one.
 */
const at = (time: string) => `2026-03-09T${time}Z`;

// Negative time is shown as zero and started minutes are cut off: 59 seconds are 0m. The short
// form rounds to a tenth: 3900 / 3600 = 1.083, so 1.1h.
test.each([
  [-5, '0m', '0m'],
  [59, '0m', '0m'],
  [3600, '1h 00m', '1h'],
  [3900, '1h 05m', '1.1h'],
])('%i seconds are shown as %s and %s', (seconds, long, short) => {
  expect([formatTracked(seconds), formatHoursShort(seconds)]).toEqual([long, short]);
});

test('after a journey, times and days are those of the new place', () => {
  // 20:05 UTC is 21:05 on the 9th in Berlin, but 01:35 on the 10th in Kolkata. Both zones run in
  // one test so that a formatter which remembers the first zone fails on the second.
  for (const [zone, minutes, day] of [
    ['Europe/Berlin', ':05', '9'],
    ['Asia/Kolkata', ':35', '10'],
  ] as const) {
    vi.stubEnv('TZ', zone);
    for (const label of [formatClock, deviceDateLabel])
      expect(label(at('20:05'))).toContain(minutes);
    expect(formatLongDate(at('20:05'))).toBe(`March ${day}, 2026`);
  }
  vi.unstubAllEnvs();
});

test.each([
  ['org.gnome.Terminal.desktop', 'Terminal'],
  ['code-oss', 'Code oss'],
  ['..', '..'],
])('the app %s is called %s', (app_id, name) => {
  expect(appDisplayName({ app_id, app_name: app_id })).toBe(name);
});

// The hour is compared with 0, 3541 and 3660 seconds. With nothing to compare there is no ending,
// a difference of 59 seconds counts as the same, and 60 seconds is the first that is named.
test.each([
  [0, ''],
  [3541, ' · the same as the week before'],
  [3660, ' · 1m less than the week before'],
])('an hour compared to %i seconds', (total_seconds, end) => {
  expect(weekSummaryText({ total_seconds: 3600 }, { total_seconds })).toBe(`1h 00m tracked${end}`);
});

// The gap from 09:10 to 09:14 is joined, while 09:20 to 09:25 is exactly five minutes and splits.
// In the second case the short inner segment must not pull the session's end back to 09:11, or
// 10:01 would start a new session.
test.each([
  [
    'a pause of five minutes splits',
    '09:00-09:10 09:14-09:20 09:25-09:30',
    '09:00-09:20 09:25-09:30',
  ],
  ['a segment inside another does not', '09:00-10:00 09:10-09:11 10:01-10:05', '09:00-10:05'],
])('%s', (_name, given, expected) => {
  const segments = given.split(' ').map((range) => ({
    source: 'desktop',
    app_id: 'a',
    app_name: null,
    app_icon: null,
    category_id: null,
    started_at: at(range.slice(0, 5)),
    ended_at: at(range.slice(6)),
  }));
  const sessions = groupAppSessions({ entries: [], desktop: [], segments });
  expect(
    sessions.map(({ start, end }) => `${start.slice(11, 16)}-${end.slice(11, 16)}`).join(' '),
  ).toBe(expected);
});

test('unchanged times are sent exactly as stored, even within the same minute', () => {
  // Both times fall in 09:00, so only the seconds put the end after the start. They must survive
  // the trip through the draft.
  const body = { category_id: 'c', started_at: at('09:00:10'), ended_at: at('09:00:40'), note: '' };
  const entry = { ...body, id: 'e', source: 'manual', revision: 1 };
  const draft = entryToDraft(entry);
  expect(readEntryDraft(draft, entry).body).toEqual(body);
  expect(
    readEntryDraft({ ...draft, period: { ...draft.period, end: '' } }, entry).body?.ended_at,
  ).toBe(null);
  // Here the stored times do not match the draft, so its own times count, and the end is no longer
  // after the start.
  expect(readEntryDraft(draft, { started_at: '', ended_at: null }).problem).toBe(
    'The end must be after the start.',
  );
});

// A title alone does not call for attention, as 'unsupported' shows, and an unknown state does so
// even without one.
test.each([
  ['unsupported', 'One step left', false],
  ['battery-setup', '', false],
  ['starting', 'Allow usage access', true],
  ['never-heard-of', '', true],
])('%s, “%s” needs attention: %s', (state, title, needs) => {
  expect(needsRecordingAttention({ status: { state }, title })).toBe(needs);
});

test('an app’s title is the one shown longest during the session, and never an ignored one', () => {
  const span = (title: string, from: string, to: string) => ({
    app_id: 'a',
    title,
    ignored: title === 'Secret',
    started_at: at(from),
    ended_at: at(to),
  });
  // Only time inside the session counts. Early lasts 65 minutes but just 5 of them fall after
  // 09:00, Inbox adds up to 4 + 4 = 8, and the 41 minutes of Secret are ignored.
  const desktop = [
    span('Early', '08:00', '09:05'),
    span('Inbox', '09:05', '09:09'),
    span('Secret', '09:09', '09:50'),
    span('Inbox', '09:50', '09:54'),
  ];
  expect(topTitleByApp(desktop, { start: at('09:00'), end: at('10:00') }).get('a')).toBe('Inbox');
});
