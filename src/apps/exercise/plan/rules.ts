import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { isTimeZone, toZonedWallClock } from '#/ui/dates/clock.ts';
import { clockOf, type PlanWeek, type ReminderFields, type SessionFields } from '../records.ts';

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

/** Only one of two that are the same. */
export function withoutSession(sessions: SessionFields[], removed: SessionFields): SessionFields[] {
  const found = sessions.findIndex((one) => says(one) === says(removed));
  return sessions.filter((_, at) => at !== found);
}

/** The week with these sessions instead: those it knows stay as they are, new ones come last. */
export function withSessions(week: PlanWeek, sessions: readonly SessionFields[]): PlanWeek {
  const days = week.days.map(({ date, sessions: before }, weekday) => {
    const coming = sessions.filter((one) => one.weekday === weekday);
    const staying = before.filter((session) => {
      const at = coming.findIndex((one) => says(one) === says({ ...session, weekday }));
      return at >= 0 && coming.splice(at, 1);
    });
    const added = coming.map((one) => ({ ...one, uuid: says(one), completed_workout_id: null }));
    return { date, sessions: [...staying, ...added] };
  });
  return { ...week, days };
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
