import { useQuery } from '@tanstack/react-query';
import { serverPath } from '#/api/serverPath.ts';
import {
  healthQuery,
  inZone,
  sendHealth,
  tellHealth,
  useHealthQuery,
  useHealthUserId,
} from '../client.ts';
import type {
  KeptMedicine,
  NewRemedy,
  NewRemedyUse,
  Remedy,
  RemedyOutcome,
  RemedyUse,
  TreatmentPlanItem,
  TreatmentSchedule,
} from './records.ts';

export const symptomRemediesQuery = (userId: string, symptom: string | undefined) =>
  healthQuery<Remedy[]>(userId, symptom ? serverPath`/symptoms/${symptom}/remedies` : null);

export const useSymptomRemedies = (symptom: string | undefined) =>
  useQuery(symptomRemediesQuery(useHealthUserId(), symptom));

export const createRemedy = (symptom: string, remedy: NewRemedy) =>
  sendHealth<Remedy>('POST', serverPath`/symptoms/${symptom}/remedies`, remedy);

/** Null makes it a remedy that is taken when needed. */
export const saveTreatmentSchedule = (
  symptom: string,
  remedy: string,
  schedule: TreatmentSchedule | null,
) => tellHealth('PUT', serverPath`/symptoms/${symptom}/remedies/${remedy}/schedule`, { schedule });

export const keepRemedyAsMedicine = (symptom: string, remedy: string, medicine: KeptMedicine) =>
  tellHealth(
    'POST',
    serverPath`/symptoms/${symptom}/remedies/${remedy}/medicine`,
    medicine,
    inZone(),
  );

const usesPath = (symptom: string) => serverPath`/symptoms/${symptom}/uses`;
const pathOfUse = (symptom: string, use: string) => serverPath`/symptoms/${symptom}/uses/${use}`;

export const remedyUsesQuery = (userId: string, symptom: string | undefined) =>
  healthQuery<RemedyUse[]>(userId, symptom ? usesPath(symptom) : null, inZone());

export const useRemedyUses = (symptom: string | undefined) =>
  useQuery(remedyUsesQuery(useHealthUserId(), symptom));

export const createRemedyUse = (symptom: string, use: NewRemedyUse) =>
  tellHealth('POST', usesPath(symptom), use, inZone());

/** Made from the revision of the `use` given, whatever was read since. */
export const updateRemedyUse = (
  symptom: string,
  use: RemedyUse,
  change: Partial<Pick<RemedyUse, 'used_at' | 'helped'>>,
) =>
  tellHealth(
    'PATCH',
    pathOfUse(symptom, use.uuid),
    { expected_revision: use.revision, ...change },
    inZone(),
  );

export const setRemedyHelped = (symptom: string, use: RemedyUse, helped: RemedyOutcome) =>
  updateRemedyUse(symptom, use, { helped });

export const deleteRemedyUse = (symptom: string, use: string) =>
  tellHealth('DELETE', pathOfUse(symptom, use));

export const useTreatmentPlan = (symptom: string | undefined, day: string) =>
  useHealthQuery<TreatmentPlanItem[]>(
    symptom ? serverPath`/symptoms/${symptom}/plan/days/${day}` : null,
    inZone(),
  );

export const markTreatment = (
  { symptom_uuid, remedy, day, time }: TreatmentPlanItem,
  status: TreatmentPlanItem['status'],
) =>
  tellHealth(
    'PUT',
    serverPath`/symptoms/${symptom_uuid}/remedies/${remedy.uuid}/marks/${day}/${time}`,
    { status },
    inZone(),
  );
