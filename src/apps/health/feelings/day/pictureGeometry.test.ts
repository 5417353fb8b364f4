import { expect, test } from 'vitest';
import { hourTicks } from '../drawing/hourTicks.ts';
import type { FeelingDay } from '../records.ts';
import {
  countsText,
  nameWithin,
  pictureGeometry,
  pictureTicks,
  spreadLabels,
} from './pictureGeometry.ts';

const at = (time: string, date = '2026-03-09') => Date.parse(`${date}T${time}`);
const labels = (ticks: { label: string }[]) => ticks.map(({ label }) => label).join(' ');

test.each([
  ['07:00', '12:00', false, '07:00 08:00 09:00 10:00 11:00 12:00'],
  ['07:00', '12:01', false, '07:00 09:00 11:00'],
  ['06:20', '23:00', false, '07:00 11:00 15:00 19:00 23:00'],
  ['07:00', '10:30', true, '07:00 08:00 09:00 now'],
])('the hours from %s to %s', (start, end, withNow, shown) => {
  expect(labels(hourTicks(at(start), at(end), withNow))).toBe(shown);
});

test('"now" replaces an hour that is too close', () => {
  expect(labels(pictureTicks(at('07:00'), at('10:00'), at('08:12'), 352))).toBe(
    '07:00 09:00 10:00 now',
  );
});

test('today covers at least three hours; an earlier day includes its first moment', () => {
  const day = {
    date: '2026-03-09',
    window: { start: '2026-03-09T07:00', end: '2026-03-10T00:00' },
    moments: [{ at: '2026-03-09T05:00' }],
    levels: [],
  } as unknown as FeelingDay;
  expect(pictureGeometry(day, at('08:00'), 350)).toMatchObject({
    start: at('07:00'),
    end: at('10:00'),
  });
  expect(pictureGeometry(day, at('08:00', '2026-03-10'), 350).start).toBe(at('05:00'));
});

test('overlapping labels are moved apart, long names shortened, and counts of 0 left out', () => {
  const spread = spreadLabels([
    { x: 0, y: 50 },
    { x: 0, y: 50 },
    { x: 110, y: 50 },
  ]);
  expect(spread.map(({ y }) => y)).toEqual([50, 63, 50]);
  expect(nameWithin(70, 'Energy')).toBe('Energy');
  expect(nameWithin(70, 'Energy at work')).toBe('Energy at…');
  expect(countsText({ later: 1, pressed: 0, told: 2 })).toBe('2 told · 1 later');
});
