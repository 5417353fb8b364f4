/*
 * Turns the waits between reminders, in minutes, into clock times for one dose, and checks that a
 * single step is a whole number from 1 to 240.
 */
import { clockToMinutes, minutesToClock } from '#/ui/dates/clock.ts';

export const mostSteps = 6;
export const longestStep = 240;

export const isSnoozeStep = (minutes: number): boolean =>
  Number.isInteger(minutes) && minutes >= 1 && minutes <= longestStep;

/** When an unanswered dose rings, and when its last call comes. */
export function ringTimes(steps: readonly number[], due = '14:00') {
  const rings: string[] = [];
  let minute = clockToMinutes(due);
  // Steps of 10 and 20 from 14:00 ring at 14:00 and 14:10, with the last call at 14:30.
  for (const step of steps) {
    rings.push(minutesToClock(minute));
    minute += step;
  }
  return { due, rings, lastCall: minutesToClock(minute) };
}
