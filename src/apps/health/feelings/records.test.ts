/*
 * Pins down the edges of the word ranges and the choice of the reading that precedes a moment.
 */
import { expect, test } from 'vitest';
import type { LevelReading } from '../records.ts';
import { dayOverallWord, levelWord, previousLevelReadings } from './records.ts';

// The values sit on both sides of each border: 33 and 34, then 66 and 67.
test.each([
  [33, 'Drained', 'rough'],
  [34, 'half', 'fine'],
  [66, 'half', 'fine'],
  [67, 'Full', 'good'],
])('%d is called %s and %s', (value, ofLevel, ofDay) => {
  expect(levelWord({ low_word: 'Drained', high_word: 'Full' }, value)).toBe(ofLevel);
  expect(dayOverallWord(value)).toBe(ofDay);
});

test("a level's value before a moment is neither the moment's own nor a later one", () => {
  const reading = (time: string, value: number, moment_uuid?: string) =>
    ({
      started_at: `2026-03-09T${time}Z`,
      details: { level_uuid: 'energy', value, moment_uuid },
    }) as LevelReading;
  // Of the two readings at 09:00 the first listed wins, because a later one must be strictly newer
  // to replace it. The one at 10:00 is the moment's own, and the one at 11:00 comes after it.
  const dots = [
    reading('08:00', 1),
    reading('09:00', 2),
    reading('09:00', 3),
    reading('10:00', 4, 'own'),
  ];
  const moment = { uuid: 'own', at: '2026-03-09T10:00Z' };
  const previous = previousLevelReadings(moment, [reading('11:00', 5)], [{ dots }]);
  expect(previous.get('energy')?.details.value).toBe(2);
});
