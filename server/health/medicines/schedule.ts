import type { MedicineTime } from '#/apps/health/medicines/records.ts';
import { clockToMinutes } from '#/ui/dates/clock.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { daysBetween, weekdayFromMonday } from '../../days.ts';
import type { StoredDose } from '../intakes.ts';
import type { Schedule, StoredMedicine } from './stored.ts';

/** The times at which a medicine is due on a day, by the schedule that was valid then. */
export function plannedTimes(medicine: StoredMedicine, day: string): MedicineTime[] {
  const { starts_on, earlier } = medicine;
  const schedule = earlier?.find(({ before }) => day < before) ?? medicine;
  // The days between the end of a course and its resumption have no doses.
  const isOver = [medicine, schedule].some(({ ends_on }) => ends_on && day > ends_on);
  if (day < starts_on || isOver) return [];
  const { days, times, paused } = schedule;
  const isOneOfItsDays =
    days.mode === 'daily' ||
    (days.mode === 'weekdays'
      ? days.weekdays.includes(weekdayFromMonday(day))
      : daysBetween(starts_on, day) % days.every === 0);
  return isOneOfItsDays && !paused ? times : [];
}

/**
 * The recorded doses of a day by the planned times that they answer. One that was taken before its time was moved, on
 * that day, answers the new time: nobody is to take a second.
 */
export function answersOn(medicine: StoredMedicine, day: string, recorded: readonly StoredDose[]) {
  const answers = new Map(recorded.map((dose) => [dose.time, dose]));
  const earlier = medicine.earlier?.find(({ before }) => before === day);
  if (!earlier) return answers;
  const planned = plannedTimes(medicine, day).map(({ time }) => time);
  const before = earlier.times.map(({ time }) => time);
  // One at a time that was planned only for a while stands for the nearest of those before that wasn't taken.
  const added = recorded.flatMap(({ time }) => (time && !before.includes(time) ? time : []));
  for (const time of added) {
    const [instead] = before
      .filter((one) => answers.get(one)?.status !== 'taken')
      .sort((one, other) => apart(one, time) - apart(other, time));
    if (instead) before.splice(before.indexOf(instead), 1);
  }
  const left = [...before, ...added].filter((time) => !planned.includes(time)).sort();
  const open = planned.filter((time) => !answers.has(time) && !before.includes(time)).sort();
  // One just after midnight was the evening's before: this evening's is still to come.
  if (left[0] && left[0] < '03:00' && (open.at(-1) ?? '') >= '19:00') {
    left.shift();
    open.pop();
  }
  // As many as before were moved in their order. Otherwise the nearest ones belong together, whether taken or not.
  const moves = left
    .flatMap((from, at) => open.map((to, place) => ({ from, to, isInOrder: at === place })))
    .filter(({ isInOrder }) => isInOrder || left.length !== open.length)
    .sort((one, other) => apart(one.from, one.to) - apart(other.from, other.to));
  const moved = new Set<string>();
  for (const { from, to } of moves) {
    if (moved.has(from) || moved.has(to)) continue;
    moved.add(from).add(to);
    const dose = answers.get(from);
    if (dose?.status === 'taken') answers.set(to, dose);
  }
  return answers;
}

const apart = (time: string, other: string) =>
  Math.abs(clockToMinutes(time) - clockToMinutes(other));

const longestInterval = 60;

/** The scheduled time just before this one. */
export function plannedBefore(medicine: StoredMedicine, day: string, time: string) {
  for (let back = 0; back <= longestInterval; back += 1) {
    const then = addDays(day, -back);
    const last = plannedTimes(medicine, then).findLast((slot) => back > 0 || slot.time < time);
    if (last) return { day: then, time: last.time };
  }
  return null;
}

/** The `earlier` schedules of a medicine that is edited today. */
export function earlierSchedules(medicine: StoredMedicine, edited: Schedule, today: string) {
  const { earlier = [] } = medicine;
  const isSame = JSON.stringify(scheduleOf(medicine)) === JSON.stringify(scheduleOf(edited));
  const isKept = earlier.some(({ before }) => before >= today);
  return isSame || isKept ? earlier : [...earlier, { ...scheduleOf(medicine), before: today }];
}

const scheduleOf = ({ kind, days, times, paused, ends_on }: Schedule): Schedule => ({
  kind,
  days,
  times,
  paused,
  ends_on,
});
