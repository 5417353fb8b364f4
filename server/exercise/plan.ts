/*
 * Holds a user's weekly sessions and reminders and compares them with what was recorded on a given
 * day. The plan is one record that is replaced as a whole, while reminders are stored one by one.
 * For a day or a week, the workouts that started within the day's bounds in the given time zone
 * are matched to the sessions of that weekday. Nothing about the outcome is stored: it is worked
 * out again at each request.
 */
import { randomUUID } from 'node:crypto';
import {
  clockOf,
  type FitnessReminder,
  type FitnessToday,
  type PlanSession,
  type PlanWeek,
  type ReminderFields,
  type SessionFields,
  type WeekSession,
} from '#/apps/exercise/records.ts';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { boundsOfDay, weekdayFromMonday } from '../days.ts';
import { found, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { Body } from './body.ts';
import { Library } from './library.ts';
import { type StoredWorkout, Workouts } from './workouts.ts';

/**
 * Must accept times with and without seconds, because changing a reminder passes its stored time
 * through here again.
 */
const withSeconds = (time: string) => `${clockOf(time)}:00`;
/**
 * A missing time counts as '24', which sorts after '23:59:00', so sessions without a time come
 * last.
 */
const byTime = (a: { time_of_day: string | null }, b: { time_of_day: string | null }) =>
  (a.time_of_day ?? '24').localeCompare(b.time_of_day ?? '24');

/** A user's weekly plan and reminders, and how each day went. */
export class Plan {
  private readonly library: Library;
  private readonly workouts: Workouts;
  private readonly body: Body;
  private readonly plan: Records<{ sessions: PlanSession[] }>;
  private readonly stored: Records<FitnessReminder>;

  constructor(services: Services, userId: string) {
    this.library = new Library(services, userId);
    this.workouts = new Workouts(services, userId);
    this.body = new Body(services, userId);
    this.plan = services.store.records('exercise-plan', userId);
    this.stored = services.store.records('exercise-reminders', userId);
  }

  sessions(): PlanSession[] {
    return this.plan.get('plan')?.sessions ?? [];
  }

  /** Every session gets a new id. */
  replace(given: SessionFields[]) {
    // Each routine is looked up before the save, so an unknown one leaves the old plan in place.
    for (const session of given) this.library.routine(session.routine_id);
    // A session without a time keeps its null, as the && passes it on unchanged.
    const sessions = given.map((session) => ({
      ...session,
      uuid: randomUUID(),
      time_of_day: session.time_of_day && withSeconds(session.time_of_day),
    }));
    return this.plan.save('plan', { sessions });
  }

  week(monday: string, zone: string): PlanWeek {
    const days = daysFrom(monday, 7).map((date) => ({
      date,
      sessions: this.sessionsOn(date, this.workoutsOn(date, zone)),
    }));
    // These are planned sessions, so a workout that matches none of them raises neither count.
    const all = days.flatMap(({ sessions }) => sessions);
    return {
      days,
      planned: all.length,
      completed: all.filter((one) => one.completed_workout_id).length,
    };
  }

  today(date: string, zone: string): FitnessToday {
    const workouts = this.workoutsOn(date, zone);
    const { start, end } = boundsOfDay(date, zone);
    // Nothing here looks for meals or custom events, so reminders of these two kinds stay
    // unsatisfied. A weigh-in has to fall before the end of the day, as the list is asked for by
    // its start alone.
    const met = {
      workout: workouts.some(({ status }) => status === 'completed'),
      weigh_in: this.body.measurements(start).some(({ measured_at }) => measured_at < end),
      meal: false,
      custom: false,
    };
    // The workout in progress is looked up without regard to the date, so one begun yesterday
    // still appears. Reminders are picked by a bit mask: weekdays 0b101 matches weekday 2, because
    // 5 & (1 << 2) is 4, but not weekday 1, where the result is 0.
    return {
      date,
      workouts,
      in_progress_workout: this.workouts.running() ?? null,
      planned_sessions: this.sessionsOn(date, workouts),
      reminders: this.reminders()
        .filter(({ enabled, weekdays }) => enabled && weekdays & (1 << weekdayFromMonday(date)))
        .map((reminder) => ({ ...reminder, satisfied: met[reminder.kind] })),
    };
  }

  reminders(): FitnessReminder[] {
    return this.stored.list().sort(byTime);
  }

  addReminder(fields: ReminderFields): FitnessReminder {
    return this.saveReminder({ ...fields, uuid: randomUUID() });
  }

  changeReminder(id: string, changes: Partial<ReminderFields>): FitnessReminder {
    // The changes are laid over the stored reminder, so fields they leave out keep their values.
    return this.saveReminder({ ...found(this.stored.get(id), 'Reminder'), ...changes });
  }

  removeReminder(id: string): void {
    this.stored.remove(found(this.stored.get(id), 'Reminder').uuid);
  }

  private saveReminder(reminder: FitnessReminder) {
    return this.stored.save(reminder.uuid, {
      ...reminder,
      time_of_day: withSeconds(reminder.time_of_day),
    });
  }

  private workoutsOn(date: string, zone: string): StoredWorkout[] {
    const { start, end } = boundsOfDay(date, zone);
    // The start belongs to the day and the end to the next, so a workout at midnight is counted
    // once. One that runs past midnight belongs to the day it began. The times are compared as
    // text, which needs the same ISO form on both sides.
    return this.workouts.list().filter(({ started_at }) => started_at >= start && started_at < end);
  }

  /** A completed workout counts for one session of its routine: the day's first for the earliest. */
  private sessionsOn(date: string, workouts: StoredWorkout[]): WeekSession[] {
    // The list comes newest first, so it is reversed to offer the earliest workout first. The
    // filter has already made a new array, so the caller's order is untouched.
    const unused = new Set(workouts.filter(({ status }) => status === 'completed').reverse());
    return this.sessions()
      .filter(({ weekday }) => weekday === weekdayFromMonday(date))
      .sort(byTime)
      .map(({ uuid, routine_id, time_of_day, label }) => {
        // With sessions of one routine at 08:00 and 18:00 and a single workout, the 08:00 session
        // gets it, whatever the hour of the workout. The sort above has to come first for this.
        const done = [...unused].find((workout) => workout.routine_id === routine_id);
        // Taken out so that a second session of the same routine can't claim it too.
        if (done) unused.delete(done);
        return { uuid, routine_id, time_of_day, label, completed_workout_id: done?.uuid ?? null };
      });
  }
}
