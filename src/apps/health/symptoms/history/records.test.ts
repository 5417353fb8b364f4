/*
 * Checks the date arithmetic behind the history: range starts, ticks, bar positions, and rows for
 * flares without a place.
 */
import { expect, test } from 'vitest';
import {
  type Flare,
  flareBar,
  flareDayLabel,
  historyRangeStart,
  historySpan,
  historyTicks,
  type SymptomHistory,
  timelineRows,
} from './records.ts';

// September has no 31st, so six months before 31 March falls back to the 30th.
test.each([
  ['6m', '2026-03-31', '2025-09-30'],
  ['6m', '2028-08-31', '2028-02-29'],
  ['6m', '2026-03-09', '2025-09-09'],
  ['1y', '2026-03-09', '2026-01-01'],
  ['all', '2026-03-09', undefined],
] as const)('%s up to %s begins on %s', (range, to, from) => {
  expect(historyRangeStart(range, to)).toBe(from);
});

// Up to 4 February the span is exactly 400 days and still monthly: 13 months, of which every
// second gives 7 ticks. One more day makes it yearly.
test.each([
  ['2026-01-31', 6, 'Feb'],
  ['2026-02-04', 7, 'Feb'],
  ['2026-02-05', 1, '2026'],
])('from New Year 2025 to %s there are %i ticks, the first %s', (to, count, first) => {
  const span = historySpan({ from: '2025-01-01', to });
  const ticks = historyTicks(span.from, span.to);
  expect([ticks.length, ticks[0]?.label]).toEqual([count, first]);
});

// The span is ten days, so a day is 10%. The last case would be at 99.6% with a width of 0.07%,
// and meets both limits.
test.each([
  ['2026-02-01T00:00Z', '2026-03-03T00:00Z', { left: 0, width: 20 }],
  ['2026-03-06T00:00Z', null, { left: 50, width: 50 }],
  ['2026-03-10T23:00Z', '2026-03-10T23:10Z', { left: 99, width: 0.7 }],
])('the bar from %s to %s stays within the timeline', (started_at, ended_at, bar) => {
  const span = historySpan({ from: '2026-03-01', to: '2026-03-10' });
  expect(flareBar({ started_at, ended_at }, span)).toEqual(bar);
});

test('a flare without a place has its own row, and is labelled with its local day', () => {
  const neck = { key: 'neck', name: 'Neck' };
  const placeless = { place: null, started_at: '2026-03-08T23:30:00Z' } as Flare;
  const history = { places: [neck], flares: [{ place: neck }, placeless] } as SymptomHistory;
  expect(timelineRows(history, 'Flares').at(1)).toEqual({
    key: '',
    name: 'Flares',
    flares: [placeless],
  });
  // 23:30 UTC on the 8th is already the 9th here, so this needs a time zone ahead of UTC.
  expect(flareDayLabel(placeless)).toBe('Mon 9 Mar');
});
