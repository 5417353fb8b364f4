/*
 * Fills the sample with made-up watch readings. Days on which the watch is worn become sleep and
 * day records, which are stored by the same `storeReadings` as a real upload. Nothing may lie in
 * the future, so unfinished sleep is left out and today's readings stop at the present.
 */
import { boundsOfDay } from '../../days.ts';
import type { Health } from '../area.ts';
import { later, type SampleCalendar, type SampleDay } from '../sampleCalendar.ts';
import type { UploadedSleep } from './bodies.ts';
import { madeUpDay, madeUpNight } from './madeUpReadings.ts';
import { storeReadings } from './uploads.ts';

/** In days ago: nights with a long break in the middle. */
const brokenNights = [3, 16, 30];

export function writeSampleReadings(health: Health, { days, isPast }: SampleCalendar): void {
  const worn = days.filter((day) => day.wearsWatch);
  storeReadings(health, {
    sleep: worn.flatMap(sleepOf).filter(({ ended_at }) => isPast(ended_at)),
    days: worn.map((day) => {
      const { start, end } = boundsOfDay(day.date, health.zone);
      // Looked up in all days, not just the worn ones, because the next night may begin before
      // this day ends. The last day has no next one.
      const tomorrow = days[days.indexOf(day) + 1];
      return madeUpDay({
        date: day.date,
        start,
        until: isPast(end) ? end : health.now,
        sleep: [day.night, day.nap ?? [], tomorrow?.night ?? []].flat(),
        run: day.run,
        walk: day.daysAgo === 0 ? morningWalk(start) : null,
      });
    }),
  });
}

/** Along the quay, from 07:00 to 07:35. */
const morningWalk = (dayStart: string) => ({
  started_at: later(dayStart, 420),
  ended_at: later(dayStart, 455),
});

function sleepOf({ night, nap, daysAgo }: SampleDay): UploadedSleep[] {
  const { started_at, ended_at } = night;
  // The parts leave a gap from minute 215 to minute 250. These 35 minutes are short enough for
  // `sleepsOf` to merge both parts into one night.
  const parts = brokenNights.includes(daysAgo)
    ? [
        { started_at, ended_at: later(started_at, 215) },
        { started_at: later(started_at, 250), ended_at },
      ]
    : [night];
  return [...parts.map(madeUpNight), ...(nap ? [nap] : [])];
}
