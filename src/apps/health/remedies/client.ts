import { useQuery } from '@tanstack/react-query';
import { keptWrite } from '#/api/keptWrites.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import {
  deleteHealth,
  getHealth,
  healthQuery,
  inZone,
  sendHealth,
  tellHealth,
  useHealthMutation,
  useHealthQuery,
} from '../client.ts';
import type {
  KeptMedicine,
  NewRemedy,
  NewRemedyUse,
  Remedy,
  RemedyUse,
  TreatmentPlanItem,
  TreatmentSchedule,
} from './records.ts';

export const symptomRemediesQuery = (symptom: string | undefined) =>
  healthQuery<Remedy[]>(symptom ? serverPath`/symptoms/${symptom}/remedies` : null);

export const useSymptomRemedies = (symptom: string | undefined) =>
  useQuery(symptomRemediesQuery(symptom));

export const createRemedy = (symptom: string, remedy: NewRemedy) =>
  sendHealth<Remedy>('POST', serverPath`/symptoms/${symptom}/remedies`, remedy);

/** Finds a new remedy that was saved although its answer was lost. */
export const useRemedyMade = (symptom: string) =>
  madeIn(symptomRemediesQuery(symptom), (remedies: Remedy[], sent: NewRemedy) =>
    remedies.filter((one) =>
      'action' in sent ? one.name === sent.action : one.medicine_uuid === sent.medicine_uuid,
    ),
  );

/** Null makes it a remedy that is taken when needed. */
export const saveTreatmentSchedule = (
  symptom: string,
  remedy: string,
  schedule: TreatmentSchedule | null,
) => tellHealth('PUT', serverPath`/symptoms/${symptom}/remedies/${remedy}/schedule`, { schedule });

/** Applies the changes to a treatment's schedule to the schedule as the server has it. */
export const changeTreatmentSchedule = (
  symptom: string,
  remedy: string,
  edit: Edit<TreatmentSchedule>,
) =>
  onNewest<TreatmentSchedule, unknown>({
    read: async () => {
      const remedies = await getHealth<Remedy[]>(serverPath`/symptoms/${symptom}/remedies`);
      return remedies.find(({ uuid }) => uuid === remedy)?.schedule ?? edit.from;
    },
    put: (schedule) => saveTreatmentSchedule(symptom, remedy, schedule),
  })(edit);

export const keepRemedyAsMedicine = (symptom: string, remedy: string, medicine: KeptMedicine) =>
  tellHealth(
    'POST',
    serverPath`/symptoms/${symptom}/remedies/${remedy}/medicine`,
    medicine,
    inZone(),
  );

export const useKeepAsMedicine = (symptom: string, remedy: string, onSaved: () => void) =>
  useHealthMutation((medicine: KeptMedicine) => keepRemedyAsMedicine(symptom, remedy, medicine), {
    medicineWrite: true,
    madeIn: madeIn(symptomRemediesQuery(symptom), (remedies): unknown[] =>
      remedies.filter((one) => one.uuid === remedy && one.medicine_uuid),
    ),
    onSaved,
  });

const usesPath = (symptom: string) => serverPath`/symptoms/${symptom}/uses`;
const pathOfUse = (symptom: string, use: string) => serverPath`/symptoms/${symptom}/uses/${use}`;

export const remedyUsesQuery = (symptom: string | undefined) =>
  healthQuery<RemedyUse[]>(symptom ? usesPath(symptom) : null, inZone());

export const useRemedyUses = (symptom: string | undefined) => useQuery(remedyUsesQuery(symptom));

export const createRemedyUse = keptWrite(
  'health/add-remedy-use',
  ({ symptom, use }: { symptom: string; use: NewRemedyUse }) =>
    tellHealth('POST', usesPath(symptom), use, inZone()),
  async ({ symptom, use }) => {
    const uses = await getHealth<RemedyUse[]>(usesPath(symptom), inZone());
    return uses.find(({ used_at }) => Date.parse(used_at) === Date.parse(use.used_at ?? ''));
  },
);

export interface UseCorrection {
  symptom: string;
  /** The correction is based on this revision, whatever was loaded since. */
  use: Pick<RemedyUse, 'uuid' | 'revision'>;
  /** Null removes the use. */
  change: Partial<Pick<RemedyUse, 'used_at' | 'helped'>> | null;
}

export const correctRemedyUse = keptWrite(
  'health/correct-remedy-use',
  ({ symptom, use, change }: UseCorrection) =>
    change
      ? tellHealth(
          'PATCH',
          pathOfUse(symptom, use.uuid),
          { expected_revision: use.revision, ...change },
          inZone(),
        )
      : deleteHealth(pathOfUse(symptom, use.uuid)),
);

export const useTreatmentPlan = (symptom: string | undefined, day: string) =>
  useHealthQuery<TreatmentPlanItem[]>(
    symptom ? serverPath`/symptoms/${symptom}/plan/days/${day}` : null,
    inZone(),
  );

export interface TreatmentMark extends Pick<TreatmentPlanItem, 'day' | 'time' | 'status'> {
  symptom: string;
  remedy: string;
}

export const markTreatment = keptWrite(
  'health/mark-treatment',
  ({ symptom, remedy, day, time, status }: TreatmentMark) =>
    tellHealth(
      'PUT',
      serverPath`/symptoms/${symptom}/remedies/${remedy}/marks/${day}/${time}`,
      { status },
      inZone(),
    ),
);
