import { weekdayOf } from '#/ui/dates/calendar.ts';
import type { Services } from '../family.ts';
import { sampleDays, seededRandom } from '../sampling.ts';

/**
 * The ten weeks from which every area generates its sample, so that the trends are consistent: a short
 * night, then a headache, a tablet, more coffee, less water and little energy.
 */
export type SampleCalendar = ReturnType<typeof sampleCalendar>;

/** Today is generated up to its end: each area leaves out what isn't past by `isPast`. */
export interface SampleDay {
  date: string;
  daysAgo: number;
  weekend: boolean;
  /** The night that ended on this day. */
  night: Stretch & { short: boolean };
  nap: Stretch | null;
  run: Stretch | null;
  /** Today's is still open, and started at least two hours ago. */
  headache: { started_at: string; ended_at: string | null; peak: number; tablet_at: string } | null;
  /** From 0 to 100. */
  energy: number;
  waterMl: number;
  coffees: number;
  wearsWatch: boolean;
}

interface Stretch {
  started_at: string;
  ended_at: string;
}

// In days ago. Not every short night causes a headache, and one headache has no such cause.
const shortNights = [0, 5, 12, 13, 20, 27, 33, 41, 48, 55, 63];
const headaches = [0, 5, 12, 20, 27, 37, 41, 55, 63];
const naps = [5, 13, 33];
const withoutWatch = 9;

export function sampleCalendar(services: Services) {
  const dates = sampleDays(services);
  const twoHoursAgo = services.now().getTime() - 120 * 60_000;
  const thisMorning = new Date(
    Math.min(Date.parse(dates.at(0, '07:40')), twoHoursAgo),
  ).toISOString();

  function liveDay(daysAgo: number): SampleDay {
    const { between, chance } = seededRandom(`health day ${daysAgo}`);
    const around = (time: string, minutes: number) =>
      later(dates.at(daysAgo, time), between(-minutes, minutes));
    const date = dates.day(daysAgo);
    const weekend = weekdayOf(date) >= 5;
    const short = shortNights.includes(daysAgo);
    const aches = headaches.includes(daysAgo);
    const up = short ? around('06:20', 15) : around(weekend ? '08:35' : '06:55', 20);
    const inBed = short ? between(280, 330) : between(435, 480) + (weekend ? 30 : 0);
    const runs = [1, 5].includes(weekdayOf(date)) && !short && !aches && chance(0.85);

    const onset = daysAgo > 0 ? around('12:00', 200) : thisMorning;
    return {
      date,
      daysAgo,
      weekend,
      night: { started_at: later(up, -inBed), ended_at: up, short },
      nap: naps.includes(daysAgo) ? lasting(around('16:30', 20), between(25, 45)) : null,
      run: runs ? lasting(around(weekend ? '10:30' : '18:15', 20), between(28, 48)) : null,
      headache: aches
        ? {
            started_at: onset,
            ended_at: daysAgo > 0 ? later(onset, between(110, 340)) : null,
            peak: between(4, 8),
            tablet_at: later(onset, between(25, 50)),
          }
        : null,
      energy: (short ? between(28, 42) : between(56, 76)) + (runs ? 8 : 0) - (aches ? 8 : 0),
      waterMl: 250 * (aches ? between(4, 6) : between(6, 9) + (runs ? 2 : 0)),
      coffees: short ? between(3, 4) : between(weekend ? 0 : 1, 2),
      wearsWatch: daysAgo !== withoutWatch,
    };
  }

  return { ...dates, days: Array.from({ length: 70 }, (_, index) => liveDay(69 - index)) };
}

/** The instant so many minutes after another. */
export const later = (instant: string, minutes: number): string =>
  new Date(Date.parse(instant) + minutes * 60_000).toISOString();

const lasting = (started_at: string, minutes: number): Stretch => ({
  started_at,
  ended_at: later(started_at, minutes),
});
