import { useQuery } from '@tanstack/react-query';
import { create, createRecord, mergeIntoNewest, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { attempt, changeSender, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useAdditions } from '#/api/useAdditions.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  getHealth,
  healthQuery,
  healthQueryKeys,
  healthUrl,
  healthUrlInZone,
  inZone,
  symptomsScope,
  useHealthQuery,
  useHealthSave,
} from '../client.ts';
import { changeVersion } from '../versions.ts';
import type {
  KeptMedicine,
  NewRemedy,
  NewRemedyUse,
  Remedy,
  RemedyUse,
  TreatmentPlanItem,
  TreatmentSchedule,
} from './records.ts';
import { nameWithStrength } from './treatmentTexts.ts';

const remediesPath = (symptom: string) => serverPath`/symptoms/${symptom}/remedies`;

export const symptomRemediesQuery = (symptom: string | undefined) =>
  healthQuery<Remedy[]>(symptom ? remediesPath(symptom) : null);

export const useSymptomRemedies = (symptom: string | undefined) =>
  useQuery(symptomRemediesQuery(symptom));

type Scheduled = Pick<Remedy, 'schedule'>;

/** Of a remedy, or of a new one. Without a schedule it is taken when needed. */
export type TreatmentEdit = Edit<Scheduled> & { choice?: NewRemedy | undefined };

const wholes = ['days'];

/** The days of a schedule, which mean something only together, apart from the rest. */
const inParts = ({ schedule }: Scheduled | ScheduledInParts): ScheduledInParts => {
  if (!schedule || 'days' in schedule) return { schedule } as ScheduledInParts;
  const { mode, every, weekdays, ...others } = schedule;
  return { schedule: { days: { mode, every, weekdays }, ...others } };
};

type Days = Pick<TreatmentSchedule, 'mode' | 'every' | 'weekdays'>;
interface ScheduledInParts {
  schedule: ({ days: Days } & Omit<TreatmentSchedule, keyof Days>) | null;
}

interface Treated {
  symptom: string;
  remedy: string | undefined;
  choice: NewRemedy | undefined;
}

const saveTreatment = changeSender(
  'health/treatment',
  async ({ symptom, remedy, choice, from, to }: Edit<ScheduledInParts> & Treated, memory, once) => {
    const url = healthUrl(remediesPath(symptom));
    const add = (data: NewRemedy) => createRecord<Remedy>({ url, data }, memory);
    const uuid = choice
      ? (await once(JSON.stringify(choice), () => add(choice))).uuid
      : String(remedy);
    return mergeIntoNewest<ScheduledInParts, unknown>(
      {
        read: async () => {
          const remedies = await getHealth<Remedy[]>(remediesPath(symptom));
          return inParts({ schedule: remedies.find((one) => one.uuid === uuid)?.schedule ?? null });
        },
        put: ({ schedule }) => {
          const { days, ...others } = schedule ?? {};
          const data = { schedule: schedule && { ...days, ...others } };
          return attempt(memory, { url: url + serverPath`/${uuid}/schedule`, method: 'PUT', data });
        },
        wholes,
      },
      { from: inParts(from), to: inParts(to) },
      memory,
    );
  },
  {
    wholes,
    aboutOf: ({ symptom, remedy }) =>
      healthUrl(remediesPath(symptom) + (remedy ? serverPath`/${remedy}` : '')),
  },
);

/** Without a remedy it adds a treatment. */
export const useSaveTreatment = (
  symptom: string,
  remedy: string | undefined,
  options: SaveOptions<TreatmentEdit>,
) =>
  useHealthSave(
    ({ choice, from, to }: TreatmentEdit) =>
      listedIn(
        symptomRemediesQuery(symptom),
        saveTreatment({ symptom, remedy, choice, from: inParts(from), to: inParts(to) }),
      ),
    { scope: symptomsScope, ...options },
  );

/** Turns a remedy in the user's own words into a medicine. */
export const useKeepAsMedicine = (
  symptom: string,
  remedy: string,
  options: SaveOptions<KeptMedicine>,
) =>
  useHealthSave(
    (data: KeptMedicine) =>
      create({
        url: healthUrlInZone(remediesPath(symptom) + serverPath`/${remedy}/medicine`),
        data,
        listed: { url: healthUrl('/medicines') },
        shown: { name: data.name, strength: data.strength },
      }),
    { scope: symptomsScope, mutationKey: healthQueryKeys.medicineSave, ...options },
  );

const usesPath = (symptom: string) => serverPath`/symptoms/${symptom}/uses`;

export const remedyUsesQuery = (symptom: string | undefined) =>
  healthQuery<RemedyUse[]>(symptom ? usesPath(symptom) : null, inZone());

export const useRemedyUses = (symptom: string | undefined) => useQuery(remedyUsesQuery(symptom));

/** A use shows only the id of its remedy, which a new one gets from the server. */
const recordUse = sender(
  'health/record-use',
  ({ symptom, used_at, ...data }: NewRemedyUse & { symptom: string }, memory) => {
    const readList = async () => {
      const remedies = await getHealth<Remedy[]>(remediesPath(symptom));
      const uses = await getHealth<RemedyUse[]>(usesPath(symptom), inZone());
      return uses.map((use) => ({
        ...remedies.find(({ uuid }) => uuid === use.remedy_uuid),
        ...use,
      }));
    };
    const url = healthUrlInZone(usesPath(symptom));
    return createRecord({ url, data, besides: { used_at }, readList }, memory);
  },
  ({ symptom }) => healthUrl(usesPath(symptom)),
);

/** A medicine or an action that isn't a remedy of the symptom yet becomes one. */
export const useRecordUse = (symptom: string, options?: SaveOptions<NewRemedyUse>) =>
  useHealthSave(
    (use: NewRemedyUse) => listedIn(remedyUsesQuery(symptom), recordUse({ symptom, ...use })),
    {
      scope: symptomsScope,
      mutationKey: healthQueryKeys.medicineSave,
      ifFailed: 'Could not record what you took.',
      ...options,
    },
  );

/** One more use of a listed remedy, with those that are on their way; `count` is how many it has already. */
export function useAddUse(symptom: string, remedy_uuid: string, count: number) {
  const key = [...healthQueryKeys.medicineSave, 'new use', remedy_uuid];
  const { additions, next } = useAdditions<NewRemedyUse>(key, count);
  const recording = useRecordUse(symptom, { mutationKey: [...key, next] });
  return { recording, additions, next };
}

export type UseCorrection = Partial<Pick<RemedyUse, 'used_at' | 'helped'>>;

interface CorrectedUse {
  symptom: string;
  uuid: string;
  from: RemedyUse;
  to: UseCorrection;
}

const correctUse = changeSender(
  'health/correct-use',
  ({ symptom, from, to }: CorrectedUse, memory) =>
    changeVersion(
      {
        url: healthUrlInZone(usesPath(symptom) + serverPath`/${from.uuid}`),
        from,
        to,
        read: async () => {
          const uses = await getHealth<RemedyUse[]>(usesPath(symptom), inZone());
          const use = uses.find(({ uuid }) => uuid === from.uuid);
          if (!use) throw new Error('This was deleted somewhere else.');
          return use;
        },
      },
      memory,
    ),
  { aboutOf: ({ symptom, uuid }) => healthUrl(usesPath(symptom) + serverPath`/${uuid}`) },
);

/** Null removes the use. */
export const useCorrectUse = (
  symptom: string,
  from: RemedyUse,
  options: SaveOptions<UseCorrection | null>,
) =>
  useHealthSave(
    (to: UseCorrection | null) => {
      const { uuid } = from;
      return to
        ? correctUse({ symptom, uuid, from, to })
        : remove(healthUrl(usesPath(symptom) + serverPath`/${uuid}`));
    },
    { scope: symptomsScope, ...options },
  );

export const useTreatmentPlan = (symptom: string | undefined, day: string) =>
  useHealthQuery<TreatmentPlanItem[]>(
    symptom ? serverPath`/symptoms/${symptom}/plan/days/${day}` : null,
    inZone(),
  );

export const useMarkTreatment = ({ symptom_uuid, remedy, day, time }: TreatmentPlanItem) =>
  useHealthSave(
    (status: TreatmentPlanItem['status']) => {
      const path = remediesPath(symptom_uuid) + serverPath`/${remedy.uuid}/marks/${day}/${time}`;
      return setValues('PUT', healthUrlInZone(path), { status });
    },
    {
      scope: symptomsScope,
      mutationKey: remedy.medicine_uuid ? healthQueryKeys.medicineSave : undefined,
      ifFailed: `Could not save whether ${nameWithStrength(remedy)} was done.`,
    },
  );
