/*
 * Turns episodes into rows of one day each, with the minutes the episode covers and the medicines
 * taken for it that day.
 */
import { minuteOfDay } from '#/ui/dates/clock.ts';
import { type Moment, toIsoDate } from '#/ui/dates/dates.ts';
import type { Episode } from '../records.ts';
import type { Remedy, RemedyUse } from '../remedies/records.ts';
import { episodeCoversDay, episodeDays } from './episodeTime.ts';

/** One day of one episode; `from` and `to` are minutes since midnight. */
export interface HourRow {
  episode: Episode;
  day: string;
  from: number;
  /**
   * 1440 if the episode goes on past midnight.
   */
  to: number;
  medicines: RemedyUse[];
}

/** Newest day first, and within a day the latest start. Long episodes only have rows in the period. */
export function hourRows(
  episodes: readonly Episode[],
  uses: readonly RemedyUse[],
  remedies: readonly Remedy[],
  now: Moment,
  { from, to }: { from?: string; to?: string } = {},
): HourRow[] {
  // Uuids of the remedies that are linked to a medicine; uses of other remedies are left out.
  const medicines = new Set(remedies.flatMap((one) => (one.medicine_uuid ? one.uuid : [])));
  const rowsOf = (episode: Episode) => {
    const taken = uses.filter(
      (use) => use.episode_uuid === episode.uuid && medicines.has(use.remedy_uuid),
    );
    // Taken before the period is applied, so that the start and end times stay with the episode's
    // real first and last day. For one from 22:00 to 06:00 the next day, the rows are 1320–1440
    // and 0–360, and a period beginning on the second day still gives 0–360.
    const days = episodeDays(episode, now);
    return days
      .filter((day) => (!from || day >= from) && (!to || day <= to))
      .filter((day) => day === days[0] || episodeCoversDay(episode, day))
      .map((day) => ({
        episode,
        day,
        from: day === days[0] ? minuteOfDay(episode.started_at) : 0,
        to: day === days.at(-1) ? minuteOfDay(episode.ended_at ?? now) : 1440,
        medicines: taken.filter((use) => toIsoDate(use.used_at) === day),
      }));
  };
  const startOf = (row: HourRow) => Date.parse(row.episode.started_at);
  return episodes
    .flatMap(rowsOf)
    .sort((one, other) => other.day.localeCompare(one.day) || startOf(other) - startOf(one));
}
