/*
 * Builds the short texts for a remedy's name, its schedule and its status. The status line reuses
 * the schedule text and leaves out whatever the treatment lacks.
 */
import { weekdayOf, weekdayShortNames } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import type { Remedy, TreatmentPlanItem, TreatmentSchedule } from './records.ts';

/** "Ibuprofen 400 mg", of a remedy or a medicine. */
export const nameWithStrength = ({ name, strength }: Pick<Remedy, 'name' | 'strength'>): string =>
  strength ? `${name} ${strength}` : name;

export function scheduleText({ mode, every, weekdays }: TreatmentSchedule): string {
  // Index 0 is Monday, so [2, 4] gives "Wed, Fri", in the order stored; `every` plays no part in
  // this mode.
  if (mode === 'weekdays') return weekdays.map((day) => weekdayShortNames[day]).join(', ');
  return every === 1 ? 'Every day' : `Every ${every} days`;
}

/** Of a treatment that is not due: "Every 2 days · done yesterday · Tue 09:00" */
export function treatmentStatusText(item: TreatmentPlanItem): string {
  const { remedy, day, time, last_done, next_due } = item;
  // A missing schedule or date leaves a null, which the filter drops before joining, so no stray
  // separator appears. The time shows only along with a next due day.
  return [
    remedy.schedule && scheduleText(remedy.schedule),
    last_done && `done ${last_done === addDays(day, -1) ? 'yesterday' : weekdayName(last_done)}`,
    next_due && `${weekdayName(next_due)} ${time}`,
  ]
    .filter(Boolean)
    .join(' · ');
}

const weekdayName = (day: string) => weekdayShortNames[weekdayOf(day)];
