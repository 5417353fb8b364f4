import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { isTimeZone, toZonedWallClock } from '#/ui/dates/clock.ts';
import {
  clockOf,
  type PlanWeek,
  type ReminderFields,
  type SessionFields,
  type WeekSession,
  type Workout,
} from '../records.ts';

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

type Timed = Pick<SessionFields, 'time_of_day'>;

/** Those without a time come last. */
export const byTime = (one: Timed, other: Timed) =>
  clockOf(one.time_of_day ?? '24').localeCompare(clockOf(other.time_of_day ?? '24'));

/** Only one of two that are the same. */
export function withoutSession(sessions: SessionFields[], removed: SessionFields): SessionFields[] {
  const found = sessions.findIndex((one) => says(one) === says(removed));
  return sessions.filter((_, at) => at !== found);
}

/** A finished workout fulfils a session of its routine, also before the server says so. */
export function withFinished(
  sessions: readonly WeekSession[],
  workouts: readonly Workout[],
): WeekSession[] {
  const left = workouts.filter(
    ({ uuid, status }) =>
      status === 'completed' && !sessions.some((one) => one.completed_workout_id === uuid),
  );
  return sessions.map((session) => {
    const at = left.findIndex(({ routine_id }) => routine_id === session.routine_id);
    if (session.completed_workout_id || at < 0) return session;
    const [done] = left.splice(at, 1);
    return { ...session, completed_workout_id: done?.uuid ?? null };
  });
}

/** The week with these sessions instead, of which it knows some. */
export function withSessions(week: PlanWeek, sessions: readonly SessionFields[]): PlanWeek {
  const days = week.days.map(({ date, sessions: before }, weekday) => {
    const left = [...before];
    const planned = sessions.filter((one) => one.weekday === weekday);
    const shown = planned.map((session): WeekSession => {
      const at = left.findIndex((one) => says({ ...one, weekday }) === says(session));
      const [known] = at < 0 ? [] : left.splice(at, 1);
      return known ?? { ...session, uuid: says(session), completed_workout_id: null };
    });
    return { date, sessions: shown.sort(byTime) };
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
