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
  const timesOf = (times: readonly MedicineTime[]) => times.map(({ time }) => time);
  const taken = recorded.flatMap(({ time, status }) => (status === 'taken' && time) || []);
  // What was taken at a time that was planned only for a while stands for one of those before.
  const done = [...nearestOf(taken, timesOf(earlier.times)).values()];
  const open = timesOf(earlier.times).filter((time) => !done.includes(time));
  const planned = timesOf(plannedTimes(medicine, day));
  // What is still to take has its own time, or also another's if there are fewer now.
  const isFewer = planned.length < earlier.times.length;
  const kept = open.filter((time) => isFewer || planned.includes(time));
  const moved = nearestOf([...taken, ...kept], planned);
  for (const dose of recorded) {
    const time = dose.status === 'taken' && dose.time && moved.get(dose.time);
    if (time) answers.set(time, dose);
  }
  return answers;
}

/** The nearest of the planned times for each of these, none twice. One nearly a day later is another dose's. */
function nearestOf(times: readonly string[], planned: readonly string[]) {
  const nearest = new Map<string, string>();
  const pairs = times
    .flatMap((time) =>
      planned.map((to) => ({ time, to, later: clockToMinutes(to) - clockToMinutes(time) })),
    )
    .filter(({ later }) => later < 20 * 60)
    .sort((one, next) => Math.abs(one.later) - Math.abs(next.later));
  for (const { time, to } of pairs) {
    if (!nearest.has(time) && ![...nearest.values()].includes(to)) nearest.set(time, to);
  }
  return nearest;
}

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
