/*
 * Turns stored sleep events into nights and naps. `sleepsOf` sorts the events, merges close
 * neighbours into one sleep and adds up its minutes. `nightsOf` does that once for all events and
 * returns a function that picks the sleeps of a given day, so one result can serve many days. The
 * longest sleep that passes `isNight` is the night; the others are naps.
 */
import {
  eventsOfType,
  type SleepEvent,
  type SleepNight,
  type SleepStage,
} from '#/apps/health/records.ts';
import type { Health, LivedDay } from '../area.ts';
import { allEvents, byStart } from '../events.ts';

/** A user who is awake for longer than this has got up. */
const longestBreak = 120;
const shortestNight = 120;

const minutesFrom = (from: string, to: string) => (Date.parse(to) - Date.parse(from)) / 60_000;

/** The night that ended on a day, and the other sleep of that day. */
export function nightsOf(health: Health) {
  const sleeps = sleepsOf(eventsOfType(allEvents(health), 'sleep'));
  return ({ start, end }: LivedDay) => {
    // The end decides the day, with `start` included and `end` excluded, so a sleep across
    // midnight belongs to the day of waking. Times are compared as text, which needs one common
    // format.
    const ended = sleeps.filter(({ ended_at }) => ended_at >= start && ended_at < end);
    const [night = null] = ended
      .filter(isNight)
      .sort((one, other) => other.asleep_minutes - one.asleep_minutes);
    const segments = ended.flatMap((sleep) => sleep.segments);
    return { night, naps: ended.filter((sleep) => sleep !== night), segments };
  };
}

export const isNight = (sleep: SleepNight) => sleep.asleep_minutes >= shortestNight;

/** Merges sleep events that are separated by short breaks only. */
export function sleepsOf(events: SleepEvent[]): SleepNight[] {
  const sleeps: { started_at: string; ended_at: string; breaks: number; parts: SleepEvent[] }[] =
    [];
  for (const event of events.toSorted(byStart)) {
    const { started_at } = event;
    const ended_at = event.ended_at ?? started_at;
    const last = sleeps.at(-1);
    if (last && minutesFrom(last.ended_at, started_at) <= longestBreak) {
      // An overlapping event gives a negative gap, which must not reduce the breaks.
      last.breaks += Math.max(0, minutesFrom(last.ended_at, started_at));
      // An event that lies within the previous one must not shorten the sleep.
      if (ended_at > last.ended_at) last.ended_at = ended_at;
      last.parts.push(event);
    } else {
      sleeps.push({ started_at, ended_at, breaks: 0, parts: [event] });
    }
  }
  return sleeps.map(({ started_at, ended_at, breaks, parts }) => {
    const spans = parts.flatMap(({ details }) => details.stage_spans ?? []);
    const minutesIn = (stage: SleepStage) =>
      Math.round(
        spans
          .filter((span) => span.stage === stage)
          .reduce((sum, span) => sum + minutesFrom(span.started_at, span.ended_at), 0),
      );
    // Time awake is the gaps between parts plus the awake spans within them: 23:00 to 07:00 with a
    // gap of 20 minutes and 15 awake gives 35 awake and 445 asleep.
    const awake_minutes = Math.round(breaks) + minutesIn('awake');
    const stages = {
      deep_minutes: minutesIn('deep'),
      rem_minutes: minutesIn('rem'),
      light_minutes: minutesIn('light'),
    };
    return {
      started_at,
      ended_at,
      asleep_minutes: Math.max(0, Math.round(minutesFrom(started_at, ended_at)) - awake_minutes),
      awake_minutes,
      details: spans.length > 0 ? { stages } : {},
      segments: parts,
    };
  });
}
