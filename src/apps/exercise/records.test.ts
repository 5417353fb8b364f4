/*
 * Tests the rules for exercise records, plans and routine drafts as plain functions, without
 * rendering or requests. The cases centre on the edges: invalid or empty input, limits, equal
 * entries and times with or without seconds.
 */
import { expect, test } from 'vitest';
import { mealReminderDone, weekdayMaskText, withoutSession, withSessions } from './plan/rules.ts';
import { knownByExercise, setFieldText, setFieldValue, setSummary } from './records.ts';
import { copyOf, draftsOf, isSound, newDraft, targetOf } from './routines/drafts.ts';

// The comma in the first row is a decimal one: 1.005 km are 1005 m. Whole fields refuse it, since
// 1,000 seconds would otherwise be read as 1.
test.each([
  ['distance_m', '1,005', 1005],
  ['weight_kg', ' 62.5', 62.5],
  ['weight_kg', '', null],
  ['weight_kg', '-1', Number.NaN],
  ['weight_kg', 'heavy', Number.NaN],
  ['reps', '8.5', Number.NaN],
  ['duration_seconds', '1,000', Number.NaN],
] as const)('%s typed as "%s" stores %s', (field, text, stored) => {
  // `toBe` compares with `Object.is`, so an expected NaN matches NaN.
  expect(setFieldValue(field, text)).toBe(stored);
});

test('a set is shown in kilometres, with only the values that it has', () => {
  const empty = { reps: null, weight_kg: null, distance_m: null, duration_seconds: null };
  expect(setFieldText('distance_m', 2500)).toBe('2.5');
  expect(setSummary(empty)).toBe('Empty set');
  expect(setSummary({ ...empty, distance_m: 2500, duration_seconds: 1200 })).toBe(
    '2.5 km × 1,200 s',
  );
});

test('a routine may have an exercise twice: each of the two is edited by itself', () => {
  // Both entries get the same `uuid`, as `knownByExercise` takes it from the exercise. The drafts'
  // keys must therefore differ by something else.
  const target = targetOf(newDraft('squat'));
  const routine = { name: 'Legs', description: null, exercises: knownByExercise([target, target]) };
  const [one, other] = draftsOf({ ...routine, uuid: 'legs' });
  expect(one?.key).not.toBe(other?.key);
});

test.each([
  [{}, true],
  [{ sets: '' }, false],
  [{ sets: '101' }, false],
  [{ rest: 'x' }, false],
  [{ distance_m: '0,' }, true],
])('a target with %o can be saved: %s', (typed, sound) => {
  expect(isSound(targetOf({ ...newDraft('a'), ...typed }))).toBe(sound);
});

test('a copy’s name is cut to the limit', () => {
  // 126 characters leave two of the 128 allowed, for a space and the first letter of the suffix.
  const name = 'a'.repeat(126);
  expect(copyOf({ uuid: 'r', name, description: null, exercises: [] }).name).toBe(`${name} c`);
});

test('the texts for sets of weekdays', () => {
  // 96 is 32 + 64, bits 5 and 6; 0 has no bits and gives an empty text.
  expect([127, 31, 96, 0].map(weekdayMaskText)).toEqual(['Every day', 'Weekdays', 'Sat, Sun', '']);
});

// Paris is one hour ahead of UTC on this date: 09:30 and 13:30 are 10:30 and 14:30 there, both
// just two hours from 12:30 and still counted. 09:29 is a minute too far, and an unknown timezone
// is never done.
test.each([
  ['Europe/Paris', '09:30', true],
  ['Europe/Paris', '13:30', true],
  ['Europe/Paris', '09:29', false],
  ['Atlantis', '11:30', false],
])('a reminder at 12:30 in %s is done with a meal at %s UTC: %s', (timezone, time, done) => {
  const meals = [{ eaten_at: `2026-03-09T${time}:00Z` }];
  expect(mealReminderDone({ time_of_day: '12:30:00', timezone }, meals, '2026-03-09')).toBe(done);
});

test('a week shows each session of the changed plan once, with what is known of it', () => {
  const session = { weekday: 1, routine_id: 'r', time_of_day: '18:00', label: null };
  // Has seconds in its time, yet must match “18:00”, because times are cut before they are
  // compared.
  const done = { ...session, uuid: 'a', time_of_day: '18:00:00', completed_workout_id: 'w' };
  // The index is the weekday: an empty Monday, then the Tuesday with the session.
  const week = {
    planned: 1,
    completed: 1,
    days: [[], [done]].map((sessions, day) => ({ date: `2026-03-0${day + 2}`, sessions })),
  };
  const early = { ...session, time_of_day: '07:00' };
  const sessions = withSessions(week, [session, session, early]).days[1]?.sessions;
  // The known session uses up one of the two equal ones and keeps its workout; the second is added
  // as new, followed by the early one.
  expect(sessions).toMatchObject([{ completed_workout_id: 'w' }, session, early]);
  expect(withoutSession([session, session, early], done)).toEqual([session, early]);
});
