import { recordSender } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  fitnessGet,
  fitnessRoot,
  useFitnessQuery,
  useFitnessSave,
} from '#/apps/health/shared/fitness.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { useExerciseToday, workoutsScope } from '../client.ts';
import type { PlanWeek, SessionFields } from '../records.ts';
import { sessionFields, withFinished, withSessions } from './rules.ts';

export interface Plan {
  sessions: SessionFields[];
}

const planUrl = `${fitnessRoot}/plan`;

const changePlan = recordSender(
  'fitness/plan',
  (_: Edit<Plan>) => ({
    read: async () => ({ sessions: (await fitnessGet<Plan>('/plan')).sessions.map(sessionFields) }),
    put: (data) => ({ url: planUrl, method: 'PUT', data }),
  }),
  { aboutOf: () => planUrl },
);

/** The plan is sent whole, and each of its sessions gets a new id by that. */
export const useChangePlan = (options?: SaveOptions<Edit<Plan>>) =>
  useFitnessSave(changePlan, { scope: workoutsScope, ...options });

/** The plan's sessions, by their contents: each change gives them new ids. */
export function usePlan() {
  const { data, ...read } = useFitnessQuery<Plan>('/plan');
  const { sent } = useOnTheirWay();
  const [change] = sent<Edit<Plan>>(planUrl).slice(-1);
  const sessions = data && (change?.to ?? data).sessions.map(sessionFields);
  return { ...read, data: sessions && { sessions } };
}

/** The week with the plan as it will be, and today's workouts. */
export function usePlanWeek(monday: string) {
  const params = { week_start: monday, tz: deviceTimeZone() };
  const { data, ...read } = useFitnessQuery<PlanWeek>('/plan/week', params);
  const [change] = useOnTheirWay().sent<Edit<Plan>>(planUrl).slice(-1);
  const today = useExerciseToday().data;
  if (!data) return { ...read, data };
  const planned = change ? withSessions(data, change.to.sessions) : data;
  const days = planned.days.map(({ date, sessions }) => ({
    date,
    sessions: date === today?.date ? withFinished(sessions, today.workouts) : sessions,
  }));
  const all = days.flatMap(({ sessions }) => sessions);
  const completed = all.filter((one) => one.completed_workout_id).length;
  return { ...read, data: { days, planned: all.length, completed } };
}
