import { recordSender } from '#/api/calls.ts';
import { type Edit, merged } from '#/api/merging.ts';
import { type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  fitnessGet,
  fitnessQuery,
  fitnessRoot,
  useFitnessSave,
} from '#/apps/health/shared/fitness.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { routinesScope } from '../client.ts';
import type { PlanWeek, SessionFields } from '../records.ts';
import { sessionFields, withSessions } from './rules.ts';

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
  useFitnessSave(changePlan, { scope: routinesScope, ...options });

export const usePlan = () => useAsLeft(fitnessQuery<Plan>('/plan'), planAsLeft, planUrl);

/** Without the ids that were read: what is sent has none, and the same session is to be found by what it says. */
const planAsLeft = ({ sessions }: Plan, { sent }: OnTheirWay) =>
  sent<Edit<Plan>>(planUrl).reduce<Plan>((plan, { from, to }) => merged(from, to, plan), {
    sessions: sessions.map(sessionFields),
  });

/** The week with the sessions that were added and removed; all its figures are the server's. */
export const usePlanWeek = (monday: string) =>
  useAsLeft(
    fitnessQuery<PlanWeek>('/plan/week', { week_start: monday, tz: deviceTimeZone() }),
    weekAsLeft,
    planUrl,
  );

/** It may be newer than the plan. */
const weekAsLeft = (read: PlanWeek, onTheirWay: OnTheirWay) => {
  const sessions = read.days.flatMap((day, weekday) =>
    day.sessions.map((session) => ({ ...session, weekday })),
  );
  return withSessions(read, planAsLeft({ sessions }, onTheirWay).sessions);
};
