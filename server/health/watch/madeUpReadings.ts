import type { SleepStage } from '#/apps/health/records.ts';
import type { UploadedDay, UploadedSleep } from './bodies.ts';

/** Generated watch readings, for the sample and the stand-in phone. */

/** An uploaded day has one value for every five minutes. */
export const slotLength = 5 * 60_000;

interface Stretch {
  started_at: string;
  ended_at: string;
}

export interface DayPlan {
  date: string;
  start: string;
  /** The end of the day, or the current time. */
  until: string;
  /** Includes the night that starts on this day. */
  sleep: Stretch[];
  run: Stretch | null;
  walk?: Stretch | null;
}

/** A number from 0 to just below 1, always the same for the same time. */
export function chanceAt(time: number): number {
  const scrambled = Math.sin((time / 60_000) * 12.9898) * 43_758.5453;
  return scrambled - Math.floor(scrambled);
}

const instantOf = (time: number) => new Date(time).toISOString();

/** Cycles of about an hour and a half: deep sleep early in the night, REM sleep towards the morning. */
export function madeUpNight({ started_at, ended_at }: Stretch): UploadedSleep {
  const end = Date.parse(ended_at);
  const stage_spans = [];
  for (let at = Date.parse(started_at), cycle = 0; at < end; cycle++) {
    const stages: [SleepStage, minutes: number][] = [
      ['light', 24],
      ['deep', Math.max(4, 36 - cycle * 9)],
      ['light', 22],
      ['rem', 10 + cycle * 6],
      ['awake', 5],
    ];
    for (const [stage, minutes] of stages) {
      if (at >= end) break;
      const next = Math.min(end, at + Math.ceil(minutes * (0.6 + 0.8 * chanceAt(at))) * 60_000);
      stage_spans.push({ stage, started_at: instantOf(at), ended_at: instantOf(next) });
      at = next;
    }
  }
  return { started_at, ended_at, stage_spans };
}

export function madeUpDay({
  date,
  start,
  until,
  sleep,
  run,
  walk,
}: DayPlan): Required<UploadedDay> {
  const first = Date.parse(start);
  const during = (stretches: Stretch[]) => {
    const times = stretches.map((one) => [Date.parse(one.started_at), Date.parse(one.ended_at)]);
    return (at: number) => times.some(([from = 0, to = 0]) => at >= from && at < to);
  };
  const isAsleep = during(sleep);
  const isRunning = during(run ? [run] : []);
  const isWalking = during(walk ? [walk] : []);
  const liveliness = chanceAt(first);

  const length = Math.ceil((Date.parse(until) - first) / slotLength);
  const slots = Array.from({ length }, (_, index): [bpm: number, steps: number] => {
    const at = first + index * slotLength;
    const chance = chanceAt(at);
    const resting = 50 + 5 * liveliness;
    if (isAsleep(at)) return [resting + 8 * chance, 0];
    if (isRunning(at)) return [136 + 26 * chance, 760 + 80 * chance];
    // A walk takes a quarter of an hour.
    const walks =
      isWalking(at) || chanceAt(at - (index % 3) * slotLength + 1) < 0.04 + 0.07 * liveliness;
    const awake = resting + 11 + 4 * Math.sin((index / 288 - 0.35) * 2 * Math.PI);
    return walks
      ? [awake + 12 + 12 * chance, 260 + 160 * chance]
      : [awake + 11 * chance, 50 * chance ** 3];
  });

  const sessions = Object.entries({ walking: walk, running: run }).flatMap(([kind, stretch]) =>
    stretch && stretch.ended_at <= until ? { kind, ...stretch } : [],
  );
  return {
    day: date,
    started_at: start,
    heart_rate: slots.map(([bpm]) => Math.round(bpm)),
    steps: slots.map(([, steps]) => Math.round(steps)),
    untimed_steps: 0,
    exercise_sessions: sessions.map(({ kind, started_at, ended_at }) => ({
      external_id: `${kind}-${date}`,
      kind,
      started_at,
      minutes: Math.round((Date.parse(ended_at) - Date.parse(started_at)) / 60_000),
    })),
  };
}
