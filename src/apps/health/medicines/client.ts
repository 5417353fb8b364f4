import { type QueryKey, useMutationState, useQuery } from '@tanstack/react-query';
import { requestDeletion } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import {
  change,
  create,
  createRecord,
  mergeIntoNewest,
  recordSender,
  remove,
} from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { idsIn, newRecord } from '#/api/recognition.ts';
import {
  attempt,
  changeSender,
  drawnAs,
  gotNoAnswer,
  isSetSince,
  listedIn,
  sender,
  setting,
} from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { dayTimeToDate, toIsoDate } from '#/ui/dates/dates.ts';

import {
  getHealth,
  healthQueryKeys,
  healthUrl,
  healthUrlInZone,
  inZone,
  symptomsScope,
  useHealthChanges,
  useHealthSave,
  withNew,
} from '../client.ts';
import { asMarked, remedyUsesQuery } from '../remedies/client.ts';
import type { RemedyUse } from '../remedies/records.ts';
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
  soundSchedule,
} from './records.ts';

export const medicineQueryKeys = {
  all: ['health', 'medicines'],
  query: (userId: string, path: string, params: object = {}) =>
    ['health', 'medicines', userId, path, params] as const,
  mutation: healthQueryKeys.medicineSave,
} as const;

const medicinePath = (uuid: string) => serverPath`/${uuid}`;
const dayPath = (day: string) => serverPath`/days/${day}`;

/** `withNew` are those that are being added: nothing can be taken or planned of them yet. */
export function useMedicines({ withNew = false } = {}) {
  const { data, ...read } = useAsLeft(medicineQuery<Medicine[]>('', inZone()), medicinesAsLeft);
  return { ...read, data: withNew ? data : data?.filter(({ uuid }) => !isUnsaved(uuid)) };
}

const medicinesAsLeft = (read: Medicine[], { list }: OnTheirWay) =>
  list<Medicine, MedicineFields & { stock?: number }>(read, {
    at: healthUrl('/medicines'),
    made: ({ id: uuid, values: { stock = null, ...fields } }) => ({
      ...fields,
      ...unsavedMedicine,
      uuid,
      stock,
    }),
    inOrder: newLast,
  });

const unsavedMedicine = {
  unit: { one: '', many: '' },
  ...{ days_left: null, runs_out_on: null, low: false, weekly_taken: 0 },
};

export const useMedicine = (uuid: string) =>
  useAsLeft(medicineQuery<MedicineWithHistory>(uuid ? medicinePath(uuid) : null, inZone()));

/** With its corrected doses, and what was ticked. */
export const useMedicineDay = (day: string) => useAsLeft(medicineDayQuery(day), dayAsLeft);

function dayAsLeft(read: MedicineDay, onTheirWay: OnTheirWay): MedicineDay {
  const day = onTheirWay.everywhere(read);
  return {
    ...day,
    doses: day.doses.map((dose) => onTheirWay.changed(dose, scheduledDoseUrl(dose)) ?? dose),
    flare: asMarked(day.flare, onTheirWay),
  };
}

export const medicineDayQuery = (day: string) => medicineQuery<MedicineDay>(dayPath(day), inZone());

export const useMedicineSettings = () => useQuery(medicineQuery<MedicineSettings>('/settings'));

/** Stale after only 30 s, since doses are also answered in the phone's notifications. */
const medicineQuery = <T>(path: string | null, params?: object) => ({
  ...userQuery(
    (user) => medicineQueryKeys.query(user, path ?? '/', params),
    ({ signal }) => getHealth<T>(`/medicines${path}`, params, signal),
    path !== null,
  ),
  staleTime: 30_000,
});

const ofMedicines = {
  mutationKey: medicineQueryKeys.mutation,
  reasonOf: medicineRefusalText,
};

/** A save after which the phone's alarms are updated. */
const useMedicineSave = appSave({ changes: healthQueryKeys.all, ...ofMedicines });

const urlOf = (path: string) => healthUrlInZone(`/medicines${path}`);

/** What its changes are about, and its doses: each takes from the stock, and a count holds for those before it. */
const medicineUrl = (uuid: string) => healthUrl(`/medicines${medicinePath(uuid)}`);

const readMedicine = (uuid: string) =>
  getHealth<MedicineWithHistory>(`/medicines${medicinePath(uuid)}`, inZone());

type MedicineEdit = Edit<Partial<MedicineFields>>;

const changeMedicine = recordSender(
  'medicines/change-fields',
  ({ uuid }: MedicineEdit & { uuid: string }) => ({
    read: async () => editableMedicineFields(await readMedicine(uuid)),
    put: (data) => ({ url: urlOf(medicinePath(uuid)), method: 'PUT', data: soundSchedule(data) }),
  }),
  { aboutOf: ({ uuid }) => urlOf(medicinePath(uuid)) },
);

/** Adds a medicine, or changes the one that is given. */
export const useSaveMedicine = (
  medicine: Medicine | undefined,
  options: SaveOptions<Edit<MedicineFields & { stock?: number }>, Medicine>,
) =>
  useMedicineSave(
    ({ from, to }: Edit<MedicineFields & { stock?: number }>) =>
      medicine
        ? changeMedicine({ uuid: medicine.uuid, from, to })
        : listedIn(
            medicineQuery<Medicine[]>('', inZone()),
            create<Medicine>({
              url: urlOf(''),
              data: soundSchedule(to),
              // A stock is not among the fields of a change.
              changedBy: to.stock === undefined ? `PUT ${urlOf('/{uuid}')}` : undefined,
            }),
          ),
    {
      ifFailed: ({ to }) => `Could not save ${to.name}.`,
      ...options,
    },
  );

/** The small edits on a medicine's page. Each is shown at once, and sent in its turn. */
export const useMedicineChanges = (medicine: MedicineWithHistory) =>
  useHealthChanges(
    medicine,
    (edit: MedicineEdit) => changeMedicine({ uuid: medicine.uuid, ...edit }),
    {
      ...ofMedicines,
      mutationKey: [...medicineQueryKeys.mutation, medicine.uuid],
      of: medicineQuery(medicinePath(medicine.uuid), inZone()).queryKey,
      draw: (shown, { to }) => ({ ...shown, ...to }),
      ifFailed: `Could not save your last change of ${medicine.name}.`,
    },
  );

export const useDeleteMedicine = (uuid: string, onSaved: () => void) =>
  useMedicineSave(() => remove(medicineUrl(uuid)), {
    deletes: medicineQuery(medicinePath(uuid)).queryKey,
    onSaved,
  });

const stockUrl = (uuid: string) => urlOf(`${medicinePath(uuid)}/stock`);

const addPack = sender(
  'medicines/add-pack',
  async ({ uuid, amount }: { uuid: string; amount: number }, memory) => {
    const data = { kind: 'pack', amount };
    const changesOf = ({ stock_changes = [] }: Partial<MedicineWithHistory>) =>
      stock_changes.map((change) => ({ ...change, uuid: change.at }));
    const readList = async () => changesOf(await readMedicine(uuid));
    const made = await createRecord<Medicine>({ url: stockUrl(uuid), data, readList }, memory);
    const medicine = await readMedicine(uuid).catch(() => made);
    // One change answers for one save, and the answer to the request doesn't tell which it made.
    memory.newIds = idsIn([newRecord(changesOf(medicine), data, memory.knownIds ?? [])]);
    return medicine;
  },
  ({ uuid }) => urlOf(medicinePath(uuid)),
);

export const useAddPack = (
  medicine: MedicineWithHistory,
  options: SaveOptions<number, Medicine>,
) => {
  const { uuid, name, stock, stock_changes } = medicine;
  // A change of the stock is told by its instant.
  const knownIds = stock_changes.map(({ at }) => at);
  return useMedicineSave(
    (amount: number) =>
      // How long it lasts, the server says.
      drawnAs({ ...addPack({ uuid, amount }), knownIds }, medicineUrl(uuid), {
        stock: (stock ?? 0) + amount,
      }),
    {
      // Doesn't wait for the refetch, after which the preview would count the pack twice.
      waitsForReads: false,
      ifFailed: `Could not save the stock of ${name}.`,
      ...options,
    },
  );
};

/** How many are left; null if they are not counted. */
type CountEdit = Edit<Pick<Medicine, 'stock'>>;

/**
 * A count holds for the user's doses and packs before it, and each dose takes from the stock: only another count, or
 * another pack, is a change from elsewhere. What came after a count that is tried again is not in it.
 */
const correctCount = recordSender<CountEdit & { uuid: string }, Pick<Medicine, 'stock'>>(
  'medicines/correct-count',
  ({ uuid, from }, { pressedAt = 0, knownIds: ownPacks = [], isBehind }) => ({
    read: async () => {
      const medicine = await readMedicine(uuid);
      const isOther = ({ at }: StockChange) =>
        Date.parse(at) >= pressedAt && !ownPacks.includes(at);
      const isChanged = isBehind || medicine.stock_changes.some(isOther);
      return isChanged ? medicine : { ...medicine, ...from };
    },
    put: ({ stock: amount }) => ({
      url: stockUrl(uuid),
      method: 'POST',
      data: { kind: 'correction', amount },
    }),
    setsFields: true,
  }),
  { aboutOf: ({ uuid }) => urlOf(medicinePath(uuid)) },
);

/** Counts are sent in order while they are typed, so that the last one wins. */
export const useCorrectCount = (medicine: Medicine, options?: SaveOptions<CountEdit, Medicine>) =>
  useMedicineSave(
    // The list of saves adds to these ids what the user's own packs have made.
    (edit: CountEdit) => ({ ...correctCount({ uuid: medicine.uuid, ...edit }), knownIds: [] }),
    {
      changes: medicineQueryKeys.all,
      waitsForReads: false,
      ifFailed: `Could not save the count of ${medicine.name}.`,
      ...options,
    },
  );

const dosesUrl = () => urlOf('/doses');

const doseUrl = (uuid: string) => healthUrl(serverPath`/medicines/doses/${uuid}`);

const readDay = (day: string) => getHealth<MedicineDay>(`/medicines${dayPath(day)}`, inZone());

type Turn = Pick<MedicineDose, 'status'>;

interface TurnedDose extends Pick<MedicineDose, 'day' | 'time'>, Edit<Turn> {
  medicine_uuid: string;
  taken_at?: string | undefined;
}

/** Takes a scheduled dose, or takes that back: earlier versions have kept only which one it was then. */
const turnDose = changeSender(
  'medicines/untake-dose',
  ({ from = { status: 'taken' }, to = { status: 'pending' }, ...place }: TurnedDose, memory) => {
    const read = async () => {
      const { doses } = await readDay(place.day);
      return doses.find(
        ({ medicine, time }) => medicine.uuid === place.medicine_uuid && time === place.time,
      );
    };
    const put = async ({ status }: Turn) => {
      const data = { ...place, status };
      if (status === 'taken')
        return attempt(memory, { url: dosesUrl(), method: 'PUT', data, pressedAt: 'taken_at' });
      // It may have been taken a moment ago, and its list not read since.
      const uuid = (await read())?.uuid;
      return uuid && requestDeletion(doseUrl(uuid));
    };
    return mergeIntoNewest<Turn, unknown>({ read, put, setsFields: true }, { from, to }, memory);
  },
  { aboutOf: ({ medicine_uuid }) => medicineUrl(medicine_uuid) },
);

/** Names a scheduled dose, which has no id before it is taken. */
const scheduledDoseUrl = ({ medicine, day, time }: MedicineDose) =>
  `${medicineUrl(medicine.uuid)}/doses/${day} ${time}`;

export const useTurnDose = () =>
  useMedicineSave(
    ({ dose, on }: { dose: MedicineDose; on: boolean }) => {
      const { medicine, day, time, status } = dose;
      // A dose of an earlier day counts as taken at its scheduled time.
      const isEarlier = day < toIsoDate();
      const moment = isEarlier ? dayTimeToDate(day, time ?? '12:00') : new Date();
      const taken_at = moment.toISOString();
      const to: Turn = { status: on ? 'taken' : 'pending' };
      const call = turnDose({
        ...{ medicine_uuid: medicine.uuid, day, time },
        ...(isEarlier && { taken_at }),
        from: { status },
        to,
      });
      // Of one dose only the last turn counts.
      const url = scheduledDoseUrl(dose);
      return { ...drawnAs(call, url, { ...to, taken_at }), sets: [url] };
    },
    {
      // A morning has many doses, and each medicine on view is a read of its own.
      spares: (read, { dose }) => isApartFromDose(read, dose),
      ifFailed: ({ dose }) => `Could not save the dose of ${dose.medicine.name}.`,
    },
  );

/** A new dose without a set time. */
const newDose = (
  medicine_uuid: string,
  day: string,
  taken?: { amount: number; taken_at: string },
) =>
  ({
    url: dosesUrl(),
    method: 'PUT',
    data: { medicine_uuid, day, time: null, status: 'taken', ...taken },
    listed: { url: urlOf(dayPath(day)), part: 'as_needed' },
    shown: { medicine: { uuid: medicine_uuid }, ...taken },
  }) as const;

/** A remedy for a symptom with exactly one open episode. */
interface UsedRemedy {
  symptom: string;
  remedy_uuid: string;
  episode_uuid: string;
}

const newDoseKey = (uuid: string) => [...medicineQueryKeys.mutation, 'new dose', uuid];

/**
 * Today's doses of a medicine that are on their way, after the `count` that are there; `next` is the place of one more.
 * They are counted: one that the server adds for the use of a remedy has an id that its save never learns.
 */
export function useNewDoses(uuid: string, count: number) {
  const additions = useMutationState({
    filters: { mutationKey: newDoseKey(uuid), status: 'pending' },
    select: ({ mutationId: id, options, state: { submittedAt: pressedAt } }) => ({
      id,
      place: Number(options.mutationKey?.at(-1)),
      pressedAt,
    }),
  }).filter(({ place }) => place > count);
  return { additions, next: count + additions.length + 1 };
}

/** Using a remedy also counts as a dose, which the server adds. `place` is the `next` of `useNewDoses`. */
export function useLogDose(medicine: Medicine, use?: UsedRemedy, place = 1) {
  const { uuid, name } = medicine;
  return useHealthSave(
    () => {
      const today = toIsoDate();
      if (!use) {
        const call = create({ ...newDose(uuid, today), pressedAt: 'taken_at' });
        return listedIn(medicineDayQuery(today), { ...call, about: medicineUrl(uuid) });
      }
      const { symptom, ...data } = use;
      const url = healthUrlInZone(serverPath`/symptoms/${symptom}/uses`);
      return listedIn(remedyUsesQuery(symptom), create({ url, data, pressedAt: 'used_at' }));
    },
    {
      scope: use && symptomsScope,
      mutationKey: [...newDoseKey(uuid), place],
      // It is there, though its day may not be read again.
      store: (answer, _sent, cache) => {
        let dose = { ...(answer as MedicineDose), medicine };
        if (use) {
          const used = answer as RemedyUse | undefined;
          // The answer need not tell which dose was added.
          if (!used?.dose_uuid) return;
          dose = { ...dose, uuid: used.dose_uuid, taken_at: used.used_at };
          const { queryKey } = remedyUsesQuery(use.symptom);
          cache.setQueryData(queryKey, (uses) => uses && withNew(uses, used));
        }
        cache.setQueryData(
          medicineDayQuery(toIsoDate()).queryKey,
          (day) => day && { ...day, as_needed: withNew(day.as_needed, dose) },
        );
      },
      ifFailed: `Could not log ${name}.`,
    },
  );
}

/**
 * Whether a query doesn't depend on a scheduled dose: other medicines, the settings, remedies and uses.
 */
function isApartFromDose(read: QueryKey, { medicine }: MedicineDose): boolean {
  const path = String(read.at(-2));
  if (read[1] !== 'medicines') return /^\/symptoms\/[^/]+\/(remedies|uses)$/.test(path);
  return /^\/[^/]+$/.test(path) && path !== medicinePath(medicine.uuid);
}

type Taken = Pick<MedicineDose, 'taken_at'>;

interface MovedDose extends Edit<Taken> {
  url: string;
  /** The day whose list has it. Earlier versions did not keep it. */
  loggedOn?: string;
  medicine_uuid: string;
  amount: number;
}

/** Logs a dose anew and deletes the old one. If that is refused, the old one remains. */
const moveDose = changeSender(
  'medicines/move-dose',
  async ({ url, loggedOn, medicine_uuid, amount, from, to }: MovedDose, memory, once) => {
    const hasBegun = memory.parts?.length;
    // The next correction finds the dose as it was.
    if (!hasBegun && isSetSince(memory, [`${url}/taken_at`])) return;
    // One that was moved or removed elsewhere is not logged anew.
    const read = async () => {
      if (!loggedOn || hasBegun) return from;
      const { doses, as_needed } = await readDay(loggedOn);
      return [...doses, ...as_needed].find(({ uuid }) => doseUrl(String(uuid)) === url);
    };
    const put = async () => {
      const taken_at = String(to.taken_at);
      const dose = newDose(medicine_uuid, toIsoDate(taken_at), { amount, taken_at });
      const { uuid } = await once(taken_at, () => createRecord<MedicineDose>(dose, memory));
      await requestDeletion(url).catch(async (failure) => {
        // Without an answer, the next attempt goes on from here.
        if (!gotNoAnswer(failure)) {
          await requestDeletion(doseUrl(String(uuid)));
          memory.parts = [];
        }
        throw failure;
      });
    };
    await mergeIntoNewest<Taken, void>({ read, put }, { from, to }, memory);
  },
);

/** Moves a logged dose to another time; null removes it. */
export const useCorrectDose = ({ uuid, medicine, amount, day, taken_at }: MedicineDose) =>
  useMedicineSave(
    (to: string | null) => {
      const url = doseUrl(String(uuid));
      if (!to) return setting(remove(url), ['taken_at']);
      const edit = { from: { taken_at }, to: { taken_at: to } };
      const dose = { url, loggedOn: day, medicine_uuid: medicine.uuid, amount };
      const call = drawnAs(moveDose({ ...dose, ...edit }), url, edit.to);
      // Like what is added: a dose that was logged anew is not one that was just taken.
      return { ...call, about: medicineUrl(medicine.uuid) };
    },
    {
      scope: medicineUrl(medicine.uuid),
      source: `dose-${uuid}`,
      ifFailed: `Could not correct the dose of ${medicine.name}.`,
    },
  );

export const useMedicineSettingsChanges = (settings: MedicineSettings) =>
  useHealthChanges(
    settings,
    (edit: Edit<Partial<MedicineSettings>>) =>
      change({ url: healthUrl('/medicines/settings'), method: 'PUT', ...edit }),
    {
      ...ofMedicines,
      mutationKey: [...medicineQueryKeys.mutation, 'settings'],
      of: medicineQuery('/settings').queryKey,
      draw: (shown, { to }) => ({ ...shown, ...to }),
      ifFailed: 'Could not save the reminder settings.',
    },
  );
