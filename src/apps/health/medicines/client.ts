import { type QueryKey, useQuery } from '@tanstack/react-query';
import { ApiError } from '#/api/ApiError.ts';
import type { WriteRequest } from '#/api/appData.ts';
import { keptWrite, lastingWrite } from '#/api/keptWrites.ts';
import { madeIn } from '#/api/lostAnswers.ts';
import { type Edit, onNewest } from '#/api/newest.ts';
import { useQuickChanges } from '#/api/quickChanges.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { useToday } from '#/ui/dates/useNow.ts';
import {
  deleteHealth,
  getHealth,
  type HealthMutationOptions,
  healthQueryKeys,
  inZone,
  sendHealth,
  tellHealth,
  useHealthMutation,
} from '../client.ts';
import { instantIfWaited, type Press } from '../press.ts';
import { createRemedyUse } from '../remedies/client.ts';
import { medicineRefusalText } from './medicineErrorText.ts';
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

export const medicineDayQuery = (day: string) => medicineQuery<MedicineDay>(dayPath(day), inZone());

export const useMedicineSettings = () => useMedicineQuery<MedicineSettings>('/settings');

const useMedicineQuery = <T>(path: string | null, params?: object) =>
  useQuery(medicineQuery<T>(path, params));

/** Stale after only 30 s, since doses are also answered in the phone's notifications. */
const medicineQuery = <T>(path: string | null, params?: object) => ({
  ...userQuery(
    (user) => medicineQueryKeys.query(user, path ?? '/', params),
    ({ signal }) => getHealth<T>(`/medicines${path}`, params, signal),
    path !== null,
  ),
  staleTime: 30_000,
});

/** A write after which the phone's alarms are updated. */
export function useMedicineMutation<Sent = void, Answered = unknown>(
  request: WriteRequest<Sent, Answered>,
  options: HealthMutationOptions<Sent, Answered> = {},
) {
  return useHealthMutation(request, {
    single: true,
    medicineWrite: true,
    reasonOf: medicineRefusalText,
    ...options,
  });
}

/** Finds a new medicine that was saved although its answer was lost. */
export const useMedicineMade = () =>
  madeIn(
    medicineQuery<Medicine[]>('', inZone()),
    (all: Medicine[], { to }: Edit<Pick<Medicine, 'name'>>) =>
      all.filter(({ name }) => name === to.name.trim()),
  );

export const createMedicine = (body: MedicineFields & { stock?: number }) =>
  sendHealth<Medicine>('POST', '/medicines', body, inZone());

/** Reads a medicine from the server, and writes it back. */
export const medicineRecord = (uuid: string) => ({
  read: () => getHealth<MedicineWithHistory>(`/medicines${medicinePath(uuid)}`, inZone()),
  put: async (medicine: MedicineWithHistory): Promise<MedicineWithHistory> => {
    const fields = editableMedicineFields(medicine);
    const path = `/medicines${medicinePath(uuid)}`;
    return { ...medicine, ...(await sendHealth<Medicine>('PUT', path, fields, inZone())) };
  },
});

export const medicineScope = (uuid: string) => `medicine-${uuid}`;

const quickChanges = {
  changes: healthQueryKeys.all,
  mutationKey: medicineQueryKeys.mutation,
  reasonOf: medicineRefusalText,
};

const changeMedicine = lastingWrite('medicines/change', (edit: Edit<MedicineWithHistory>) =>
  onNewest(medicineRecord(edit.to.uuid))(edit),
);

/** The small edits on a medicine's page. Each is shown at once, and builds on the previous one. */
export const useMedicineChanges = (medicine: MedicineWithHistory) =>
  useQuickChanges(medicine, {
    ...quickChanges,
    key: medicineQuery(medicinePath(medicine.uuid), inZone()).queryKey,
    whole: medicineRecord(medicine.uuid),
    kept: changeMedicine,
    scope: medicineScope(medicine.uuid),
    failedAfterLeaving: `Could not save your last change of ${medicine.name}.`,
  });

export const deleteMedicine = (uuid: string) => deleteHealth(`/medicines${medicinePath(uuid)}`);

export const useDeleteMedicine = (uuid: string, onSaved: () => void) =>
  useMedicineMutation(() => deleteMedicine(uuid), {
    deletes: medicineQuery(medicinePath(uuid)).queryKey,
    onSaved,
  });

export const addStockChange = (uuid: string, kind: StockChange['kind'], amount: number | null) =>
  sendHealth<Medicine>('POST', serverPath`/medicines/${uuid}/stock`, { kind, amount }, inZone());

/** Adds a pack, or corrects the count. */
export const useStockChange = (
  { uuid, name }: Medicine,
  kind: StockChange['kind'],
  onSaved: (medicine: Medicine) => void,
) =>
  useMedicineMutation((amount: number | null) => addStockChange(uuid, kind, amount), {
    madeIn: madeIn(
      medicineQuery<MedicineWithHistory>(medicinePath(uuid), inZone()),
      // A change is identified by its instant, which replaces the uuid of the resulting medicine.
      (medicine: MedicineWithHistory, amount): Medicine[] =>
        medicine.stock_changes
          .filter((change) => change.kind === kind && change.amount === amount)
          .map(({ at }) => ({ ...medicine, uuid: at })),
    ),
    // Doesn't wait for the refetch, after which the preview would count the pack twice.
    waitsForReads: false,
    onSaved: (_sent, medicine) => onSaved(medicine),
    failedAfterLeaving: () => ({ message: `Could not save the stock of ${name}.` }),
  });

/** Saves counts while they are typed, in order, so that the last one wins. */
export const useTypedCounts = ({ uuid, name }: Medicine) =>
  useHealthMutation((amount: number | null) => addStockChange(uuid, 'correction', amount), {
    medicineWrite: true,
    reasonOf: medicineRefusalText,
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
  /** Defaults to the time of the request. */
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

interface AsNeededDose {
  medicine_uuid: string;
  /** Set if it is a remedy for a symptom with exactly one open episode. */
  use?: { symptom: string; remedy_uuid: string; episode_uuid: string } | undefined;
  press: Press;
}

/** Using a remedy also counts as a dose, which the server adds. */
export const logDose = keptWrite(
  'medicines/log-dose',
  async ({ medicine_uuid, use, press }: AsNeededDose): Promise<unknown> => {
    const at = instantIfWaited(press);
    if (use) {
      const { symptom, ...taken } = use;
      return createRemedyUse({ symptom, use: { ...taken, used_at: at } });
    }
    return saveDose({ medicine_uuid, day: toIsoDate(at ?? Date.now()), time: null, taken_at: at });
  },
  async ({ medicine_uuid, press }) => {
    const path = `/medicines${dayPath(toIsoDate(press.at))}`;
    const { as_needed } = await getHealth<MedicineDay>(path, inZone());
    return as_needed.find(
      ({ medicine, taken_at }) =>
        medicine.uuid === medicine_uuid && Date.parse(taken_at ?? '') === press.at,
    );
  },
);

/** It can wait for the network, since the press includes its time. */
export const useLogDose = ({ name }: Medicine) => {
  const today = medicineDayQuery(useToday());
  return useMedicineMutation(logDose, {
    failedAfterLeaving: () => ({ message: `Could not log ${name}.` }),
    madeIn: madeIn(
      today,
      (day: MedicineDay, { medicine_uuid }) =>
        day.as_needed.filter(({ medicine }) => medicine.uuid === medicine_uuid),
      ({ medicine_uuid }) => medicine_uuid,
    ),
  });
};

export const deleteDose = (uuid: string) => deleteHealth(serverPath`/medicines/doses/${uuid}`);

/**
 * Whether a query doesn't depend on a scheduled dose: other medicines, the settings, remedies and uses.
 */
export function isApartFromDose(read: QueryKey, { medicine }: MedicineDose): boolean {
  const path = String(read.at(-2));
  if (read[1] !== 'medicines') return /^\/symptoms\/[^/]+\/(remedies|uses)$/.test(path);
  return /^\/[^/]+$/.test(path) && path !== medicinePath(medicine.uuid);
}

/** Moves a logged dose by saving a new one and deleting the old. If that fails, one of them remains. */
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
      // It may have been deleted all the same. Until that is known, the new one has to stay.
      const day = await getHealth<MedicineDay>(`/medicines${dayPath(old.day)}`, inZone());
      if (!day.as_needed.some(({ uuid }) => uuid === old.uuid)) return;
    }
    if (dose.uuid) await deleteDose(dose.uuid).catch(() => {});
    throw failure;
  }
}

export const saveMedicineSettings = (settings: MedicineSettings) =>
  tellHealth('PUT', '/medicines/settings', settings);

const medicineSettingsRecord = {
  read: () => getHealth<MedicineSettings>('/medicines/settings'),
  put: async (changed: MedicineSettings) => {
    await saveMedicineSettings(changed);
    return changed;
  },
};

const changeMedicineSettings = lastingWrite('medicines/settings', onNewest(medicineSettingsRecord));

export const useMedicineSettingsChanges = (settings: MedicineSettings) =>
  useQuickChanges(settings, {
    ...quickChanges,
    key: medicineQuery('/settings').queryKey,
    whole: medicineSettingsRecord,
    kept: changeMedicineSettings,
    failedAfterLeaving: 'Could not save the reminder settings.',
  });
