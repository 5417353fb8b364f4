import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { isTimeZone, toZonedWallClock } from '#/ui/dates/clock.ts';
import { clockOf, type PlanSession, type ReminderFields, type SessionFields } from '../records.ts';

export const everyDay = 127;

export const hasWeekday = (mask: number, weekday: number) => (mask & (1 << weekday)) !== 0;

export function weekdayMaskText(mask: number): string {
  if (mask === everyDay) return 'Every day';
  if (mask === 31) return 'Weekdays';
  return weekdayShortNames.filter((_, weekday) => hasWeekday(mask, weekday)).join(', ');
}

/** The fields of a session that are sent. */
export const sessionFields = ({
  weekday,
  routine_id,
  time_of_day,
  label,
}: SessionFields): SessionFields => ({
  weekday,
  routine_id,
  time_of_day: time_of_day && clockOf(time_of_day),
  label,
});

const says = (session: SessionFields) => JSON.stringify(sessionFields(session));

/** Saving the plan changes the ids, so a session is also found by its contents. */
export function withoutSession<Session extends PlanSession>(
  sessions: Session[],
  removed: PlanSession,
): Session[] {
  const found =
    sessions.find(({ uuid }) => uuid === removed.uuid) ??
    sessions.find((one) => says(one) === says(removed));
  return sessions.filter((one) => one !== found);
}

const twoHours = 7_200_000;

/** Whether a meal was eaten within two hours of the reminder, in the reminder's timezone. */
export function mealReminderDone(
  { time_of_day, timezone }: Pick<ReminderFields, 'time_of_day' | 'timezone'>,
  meals: readonly { eaten_at: string }[],
  day: string,
): boolean {
  if (!isTimeZone(timezone)) return false;
  const due = Date.parse(`${day}T${clockOf(time_of_day)}Z`);
  return meals.some(
    ({ eaten_at }) =>
      Math.abs(Date.parse(`${toZonedWallClock(eaten_at, timezone)}Z`) - due) <= twoHours,
  );
}
