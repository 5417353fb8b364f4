import { formatClockTime } from '#/ui/dates/dates.ts';
import type { LevelReading } from '../../records.ts';
import { type FeelingLevel, levelWord } from '../records.ts';

export const leftAtText = (reading: LevelReading | undefined): string | undefined =>
  reading && `as you left it at ${formatClockTime(reading.started_at)}`;

/** Appended to another text; empty if the level had no value before. */
export const wasText = (level: FeelingLevel, before: LevelReading | undefined): string =>
  before
    ? ` · was ${levelWord(level, before.details.value)} at ${formatClockTime(before.started_at)}`
    : '';
