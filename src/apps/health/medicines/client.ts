import { type QueryKey, useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import {
  getHealth,
  type HealthMutationOptions,
  healthQueryKeys,
  inZone,
  sendHealth,
  tellHealth,
  useHealthMutation,
  useHealthUserId,
} from '../client.ts';
import {
  editableMedicineFields,
  type Medicine,
  type MedicineDay,
  type MedicineDose,
  type MedicineFields,
  type MedicineSettings,
  type MedicineWithHistory,
  type StockChange,
} from './records.ts';

export const medicineQueryKeys = {
  all: ['health', 'medicines'],
  query: (userId: string, path: string, params: object = {}) =>
    ['health', 'medicines', userId, path, params] as const,
  mutation: healthQueryKeys.medicineWrite,
} as const;

const medicinePath = (uuid: string) => serverPath`/${uuid}`;
const dayPath = (day: string) => serverPath`/days/${day}`;

export const useMedicines = () => useMedicineQuery<Medicine[]>('', inZone());

export const useMedicine = (uuid: string) =>
  useMedicineQuery<MedicineWithHistory>(uuid ? medicinePath(uuid) : null, inZone());

export const useMedicineDay = (day: string) =>
  useMedicineQuery<MedicineDay>(dayPath(day), inZone());

export const useMedicineSettings = () => useMedicineQuery<MedicineSettings>('/settings');

/** Fresh for only 30 s: doses are also answered in the phone's notifications. */
function useMedicineQuery<T>(path: string | null, params: object = {}) {
  const userId = useHealthUserId();
  return useQuery({
    queryKey: medicineQueryKeys.query(userId, path ?? '/', params),
    queryFn: ({ signal }) => getHealth<T>(`/medicines${path}`, params, signal),
    enabled: userId !== '' && path !== null,
    staleTime: 30_000,
  });
}

/** A write that is tried at once, and after which the phone's alarms follow. */
export function useMedicineMutation<Sent = void, Answered = unknown>(
  request: (sent: Sent) => Promise<Answered>,
  options: HealthMutationOptions<Sent, Answered> = {},
) {
  return useHealthMutation(request, {
    single: true,
    medicineWrite: true,
    networkMode: 'always',
    ...options,
  });
}

export const createMedicine = (body: MedicineFields & { stock?: number }) =>
  sendHealth<Medicine>('POST', '/medicines', body, inZone());

export const updateMedicine = (uuid: string, body: MedicineFields) =>
  sendHealth<Medicine>('PUT', `/medicines${medicinePath(uuid)}`, body, inZone());

const quickChanges = { changes: healthQueryKeys.all, mutationKey: medicineQueryKeys.mutation };

/** The small edits of a medicine's page: each is shown at once and builds on the one before. */
export function useMedicineChanges(medicine: MedicineWithHistory) {
  return useQuickChanges(medicine, {
    ...quickChanges,
    key: medicineQueryKeys.query(useHealthUserId(), medicinePath(medicine.uuid), inZone()),
    whole: {
      read: () =>
        getHealth<MedicineWithHistory>(`/medicines${medicinePath(medicine.uuid)}`, inZone()),
      put: async (changed) => ({
        ...changed,
        ...(await updateMedicine(changed.uuid, editableMedicineFields(changed))),
      }),
    },
    failedAfterLeaving: `Could not save your last change of ${medicine.name}.`,
  });
}

export const deleteMedicine = (uuid: string) =>
  tellHealth('DELETE', `/medicines${medicinePath(uuid)}`);

export const useDeleteMedicine = (uuid: string, onSaved: () => void) =>
  useMedicineMutation(() => deleteMedicine(uuid), {
    deletes: medicineQueryKeys.query(useHealthUserId(), medicinePath(uuid)),
    onSaved,
  });

export const addStockChange = (uuid: string, kind: StockChange['kind'], amount: number | null) =>
  sendHealth<Medicine>('POST', serverPath`/medicines/${uuid}/stock`, { kind, amount }, inZone());

/** Counts that are sent as they are typed: in their order, so that the last one holds. */
export const useTypedCounts = ({ uuid, name }: Medicine) =>
  useHealthMutation((amount: number | null) => addStockChange(uuid, 'correction', amount), {
    medicineWrite: true,
    networkMode: 'always',
    scope: `medicine-count-${uuid}`,
    changes: medicineQueryKeys.all,
    waitsForReads: false,
    failedAfterLeaving: () => ({
      message: `Could not save the count of ${name}.`,
      key: `medicine-count-${uuid}`,
    }),
  });

export interface TakenDose {
  medicine_uuid: string;
  day: string;
  time: string | null;
  /** Without it, the server takes the moment of the request. */
  taken_at?: string | undefined;
  amount?: number;
}

export const saveDose = (dose: TakenDose) =>
  sendHealth<{ dose: MedicineDose }>(
    'PUT',
    '/medicines/doses',
    { ...dose, status: 'taken' },
    inZone(),
  );

export const deleteDose = (uuid: string) =>
  tellHealth('DELETE', serverPath`/medicines/doses/${uuid}`);

/** The reads that a scheduled dose is no part of: other medicines, the settings, remedies and uses. */
export function isApartFromDose(read: QueryKey, { medicine }: MedicineDose): boolean {
  const path = String(read.at(-2));
  if (read[1] !== 'medicines') return /^\/symptoms\/[^/]+\/(remedies|uses)$/.test(path);
  return /^\/[^/]+$/.test(path) && path !== medicinePath(medicine.uuid);
}

/** A logged dose is moved by saving a new one and deleting the old; a failure leaves one of them. */
export async function moveDose(old: MedicineDose & { uuid: string }, to: string): Promise<void> {
  const { dose } = await saveDose({
    medicine_uuid: old.medicine.uuid,
    day: toIsoDate(to),
    time: null,
    amount: old.amount,
    taken_at: to,
  });
  try {
    await deleteDose(old.uuid);
  } catch (failure) {
    const wasRefused = failure instanceof ApiError && failure.status < 500;
    if (!wasRefused) {
      // It may have been deleted all the same. While that is not known, the new one has to stay.
      const day = await getHealth<MedicineDay>(`/medicines${dayPath(old.day)}`, inZone());
      if (!day.as_needed.some(({ uuid }) => uuid === old.uuid)) return;
    }
    if (dose.uuid) await deleteDose(dose.uuid).catch(() => {});
    throw failure;
  }
}

export const saveMedicineSettings = (settings: MedicineSettings) =>
  tellHealth('PUT', '/medicines/settings', settings);

export function useMedicineSettingsChanges(settings: MedicineSettings) {
  return useQuickChanges(settings, {
    ...quickChanges,
    key: medicineQueryKeys.query(useHealthUserId(), '/settings'),
    whole: {
      read: () => getHealth<MedicineSettings>('/medicines/settings'),
      put: async (changed) => {
        await saveMedicineSettings(changed);
        return changed;
      },
    },
    failedAfterLeaving: 'Could not save the reminder settings.',
  });
}
