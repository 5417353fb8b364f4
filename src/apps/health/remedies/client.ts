/*
 * Reads and saves the remedies of a symptom, their schedules, their uses and the day's ticks. The
 * read hooks pass the server's answer through a draw function that adds the changes still on their
 * way. The two sides meet by URL: a saving names the URL that it is about, and the draw function
 * looks under the same one, which is why both build it from the same path helpers. The savings
 * share one scope, symptomsScope.
 */
import { useIsMutating } from '@tanstack/react-query';
import { useCallback } from 'react';
import { create, createRecord, mergeIntoNewest, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { isAlike } from '#/api/recognition.ts';
import { attempt, changeSender, drawnAs, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  getHealth,
  healthQuery,
  healthQueryKeys,
  healthUrl,
  healthUrlInZone,
  inZone,
  symptomsScope,
  useHealthSave,
} from '../client.ts';
import { changeVersion } from '../versions.ts';
import type {
  KeptMedicine,
  NewRemedy,
  NewRemedyUse,
  Remedy,
  RemedyChoice,
  RemedyUse,
  TreatmentPlanItem,
  TreatmentSchedule,
} from './records.ts';
import { nameWithStrength } from './treatmentTexts.ts';

const remediesPath = (symptom: string) => serverPath`/symptoms/${symptom}/remedies`;

/**
 * Without a symptom the path is null, so that no URL is built around "undefined".
 */
export const symptomRemediesQuery = (symptom: string | undefined) =>
  healthQuery<Remedy[]>(symptom ? remediesPath(symptom) : null);

/** With what was just taken or planned for the first time. Such a medicine has no name here. */
export function useSymptomRemedies(symptom: string | undefined) {
  // Unsaved remedies come from two places: treatments being added, and uses being recorded of
  // something that is not a remedy yet.
  const draw = useCallback(
    (read: Remedy[], { list, added }: OnTheirWay) => {
      const remedies = list<Remedy, NewTreatment>(read, {
        at: healthUrl(remediesPath(String(symptom))),
        // The same shape that useSaveTreatment draws: the chosen action or medicine together with
        // its schedule.
        made: ({ id, values }) => unsavedRemedy(id, values),
        inOrder: newLast,
      });
      // Adding them one after the other lets a second use of the same new medicine find the remedy
      // drawn for the first, so it is listed once.
      const uses = added<RemedyChoice>(healthUrl(usesPath(String(symptom))), []);
      // Its own id, not that of the use: the answer need not tell the remedy's.
      return uses.reduce((all, { values, id }) => withRemedy(all, values, `new-${id}`), remedies);
    },
    [symptom],
  );
  return useAsLeft(symptomRemediesQuery(symptom), draw);
}

type NewTreatment = NewRemedy & Partial<Scheduled>;

/**
 * Keeps just what identifies a new remedy, so that a schedule or a time among the values plays no
 * part in the comparison below.
 */
const remedyOf = (chosen: NewRemedy) =>
  'action' in chosen ? { action: chosen.action } : { medicine_uuid: chosen.medicine_uuid };

/**
 * A known remedy is found by its id, a new one by its action or medicine.
 */
const remedyIn = (remedies: readonly Remedy[], chosen: RemedyChoice) =>
  remedies.find((one) =>
    'remedy_uuid' in chosen ? one.uuid === chosen.remedy_uuid : isAlike(one, remedyOf(chosen)),
  );

/** The remedies with the one that was used, which may be new. */
const withRemedy = (all: Remedy[], used: RemedyChoice, uuid: string) =>
  remedyIn(all, used) ? all : [...all, unsavedRemedy(uuid, used as NewRemedy)];

/**
 * The nulls must come before remedyOf, which overwrites one of them: the action "Rest" gives the
 * name and action "Rest" and leaves medicine_uuid null. The counts start at 0, as nothing has been
 * recorded of it yet.
 */
const unsavedRemedy = (uuid: string, values: NewTreatment): Remedy => ({
  ...{ uuid, name: 'action' in values ? values.action : '', strength: null },
  ...{ medicine_uuid: null, action: null, ...remedyOf(values), schedule: values.schedule ?? null },
  ...{ outcomes: { no: 0, partly: 0, yes: 0, unsure: 0 }, use_count: 0, latest_outcome: null },
});

type Scheduled = Pick<Remedy, 'schedule'>;

/** Of a remedy, or of a new one. Without a schedule it is taken when needed. */
export type TreatmentEdit = Edit<Scheduled> & { choice?: NewRemedy | undefined };

/**
 * Merged as one value. Field by field, the mode of one edit could end up with the weekdays of
 * another.
 */
const wholes = ['days'];

/** The days of a schedule, which mean something only together, apart from the rest. */
const inParts = ({ schedule }: Scheduled | ScheduledInParts): ScheduledInParts => {
  // No schedule, or one already split, passes unchanged, so it does no harm that both the hook and
  // the sender call this.
  if (!schedule || 'days' in schedule) return { schedule } as ScheduledInParts;
  // Moves mode, every and weekdays under "days" and leaves the other fields beside it; inWhole
  // puts them back.
  const { mode, every, weekdays, ...others } = schedule;
  return { schedule: { days: { mode, every, weekdays }, ...others } };
};

const inWhole = ({ schedule }: Scheduled | ScheduledInParts): Scheduled => {
  if (!schedule || !('days' in schedule)) return { schedule };
  const { days, ...others } = schedule;
  return { schedule: { ...others, ...days } };
};

type Days = Pick<TreatmentSchedule, 'mode' | 'every' | 'weekdays'>;
interface ScheduledInParts {
  schedule: ({ days: Days } & Omit<TreatmentSchedule, keyof Days>) | null;
}

/**
 * What an edit belongs to. An existing treatment has a remedy id, a new one the choice from which
 * the remedy is made.
 */
interface Treated {
  symptom: string;
  remedy: string | undefined;
  choice: NewRemedy | undefined;
}

/**
 * Saves in up to two steps: a new choice first becomes a remedy, then the schedule is merged into
 * the newest one and sent.
 */
const saveTreatment = changeSender(
  'health/treatment',
  async ({ symptom, remedy, choice, from, to }: Edit<ScheduledInParts> & Treated, memory, once) => {
    const url = healthUrl(remediesPath(symptom));
    const add = (data: NewRemedy) => createRecord<Remedy>({ url, data }, memory);
    // The schedule's URL contains the remedy's id, so a new remedy has to be created first. The
    // choice as text is the key for that step, separate from the sending of the schedule.
    const uuid = choice
      ? (await once(JSON.stringify(choice), () => add(choice))).uuid
      : String(remedy);
    return mergeIntoNewest<ScheduledInParts, unknown>(
      {
        // The schedule is taken from the list of remedies. A remedy that is no longer there counts
        // as having none.
        read: async () => {
          const remedies = await getHealth<Remedy[]>(remediesPath(symptom));
          return inParts({ schedule: remedies.find((one) => one.uuid === uuid)?.schedule ?? null });
        },
        // The split form exists just for merging; the server gets the schedule flat again.
        put: (data) =>
          attempt(memory, {
            url: url + serverPath`/${uuid}/schedule`,
            method: 'PUT',
            data: inWhole(data),
          }),
        wholes,
      },
      { from: inParts(from), to: inParts(to) },
      memory,
    );
  },
  {
    wholes,
    // A new treatment has no id yet, so it is about the list itself, where useSymptomRemedies
    // looks for additions.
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
    ({ choice, from, to }: TreatmentEdit) => {
      const edit = { from: inParts(from), to: inParts(to) };
      const call = saveTreatment({ symptom, remedy, choice, ...edit });
      // Drawn with the flat schedule from the edit, not the split one, since this is what the
      // screens and unsavedRemedy read.
      const drawn = drawnAs(call, call.about, { ...choice, ...to });
      return remedy ? drawn : listedIn(symptomRemediesQuery(symptom), drawn);
    },
    { scope: symptomsScope, ...options },
  );

/**
 * Begins with the key of all medicine saves, so that a filter on that key, which matches by
 * prefix, includes it. The remedy's id at the end tells one remedy from another.
 */
const keepingKey = (remedy: string) => [...healthQueryKeys.medicineSave, 'keep', remedy];

/** Whether a remedy is being kept as a medicine, from whichever screen: once is enough. */
export const useIsBeingKept = (remedy: string) =>
  useIsMutating({ mutationKey: keepingKey(remedy) }) > 0;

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
    { scope: symptomsScope, mutationKey: keepingKey(remedy), ...options },
  );

const usesPath = (symptom: string) => serverPath`/symptoms/${symptom}/uses`;

export const remedyUsesQuery = (symptom: string | undefined) =>
  healthQuery<RemedyUse[]>(symptom ? usesPath(symptom) : null, inZone());

export function useRemedyUses(symptom: string | undefined) {
  // These include the unsaved remedies, so the first use of a new medicine can point to the remedy
  // drawn for it.
  const remedies = useSymptomRemedies(symptom).data;
  const draw = useCallback(
    (read: RemedyUse[], { list }: OnTheirWay) =>
      list<RemedyUse, NewRemedyUse>(read, {
        at: healthUrl(usesPath(String(symptom))),
        // If the remedy is not found, the use's own id fills the field. Without a chosen time, the
        // moment of the press counts as the time used.
        made: ({ id: uuid, values: use, pressedAt }) => ({
          ...{ uuid, helped: null, revision: 0, dose_uuid: null },
          remedy_uuid: remedyIn(remedies ?? [], use)?.uuid ?? uuid,
          episode_uuid: use.episode_uuid ?? null,
          used_at: use.used_at ?? new Date(pressedAt).toISOString(),
        }),
        inOrder: newLast,
      }),
    [symptom, remedies],
  );
  return useAsLeft(remedyUsesQuery(symptom), draw);
}

type RecordedUse = NewRemedyUse & { symptom: string; besides?: object };

/**
 * A use shows only the id of its remedy, which a new one gets from the server. Earlier versions have kept its time
 * among what was chosen.
 */
const recordUse = sender(
  'health/record-use',
  ({ symptom, used_at, besides = { used_at }, ...data }: RecordedUse, memory) => {
    // Joins each use with its remedy, so that an entry shows the action or medicine that was
    // chosen and not just an id. The use is spread last because both have a uuid, and the entry
    // must keep that of the use.
    const readList = async () => {
      const remedies = await getHealth<Remedy[]>(remediesPath(symptom));
      const uses = await getHealth<RemedyUse[]>(usesPath(symptom), inZone());
      return uses.map((use) => ({
        ...remedies.find(({ uuid }) => uuid === use.remedy_uuid),
        ...use,
      }));
    };
    // The request's URL carries the zone, but the one that the saving is about does not, as
    // useRemedyUses looks it up without.
    const url = healthUrlInZone(usesPath(symptom));
    return createRecord<RemedyUse | undefined>({ url, data, besides, readList }, memory);
  },
  ({ symptom }) => healthUrl(usesPath(symptom)),
);

/** A medicine or an action that isn't a remedy of the symptom yet becomes one. */
export const useRecordUse = (symptom: string, options?: SaveOptions<NewRemedyUse>) =>
  useHealthSave(
    (use: NewRemedyUse) => {
      // The time travels apart from the choice, as the sender expects. The drawing still gets the
      // whole use, with its time.
      const { used_at, ...chosen } = use;
      const call = recordUse({ symptom, ...chosen, besides: { used_at } });
      return listedIn(remedyUsesQuery(symptom), drawnAs(call, call.about, use));
    },
    {
      scope: symptomsScope,
      mutationKey: healthQueryKeys.medicineSave,
      // Its uses are found by its id, and may be read before it.
      store: (answer, used, cache) =>
        cache.setQueryData(symptomRemediesQuery(symptom).queryKey, (all) =>
          all && answer?.remedy_uuid ? withRemedy(all, used, answer.remedy_uuid) : all,
        ),
      ifFailed: 'Could not record what you took.',
      ...options,
    },
  );

export type UseCorrection = Partial<Pick<RemedyUse, 'used_at' | 'helped'>>;

/**
 * The use as it was on screen, with its revision, and the fields to change in it.
 */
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
          // The newest version is looked up in the list of uses.
          const uses = await getHealth<RemedyUse[]>(usesPath(symptom), inZone());
          // If it was deleted elsewhere, the server says so.
          return uses.find(({ uuid }) => uuid === from.uuid) ?? from;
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
      // A correction goes through the versioned change, a removal directly. Both concern the URL
      // of this one use.
      const { uuid } = from;
      return to
        ? correctUse({ symptom, uuid, from, to })
        : remove(healthUrl(usesPath(symptom) + serverPath`/${uuid}`));
    },
    { scope: symptomsScope, ...options },
  );

export const useTreatmentPlan = (symptom: string | undefined, day: string) =>
  useAsLeft(
    healthQuery<TreatmentPlanItem[]>(
      symptom ? serverPath`/symptoms/${symptom}/plan/days/${day}` : null,
      inZone(),
    ),
    asMarked,
  );

/** The treatments of a day as they were ticked. */
export const asMarked = (items: TreatmentPlanItem[], { changed }: OnTheirWay) =>
  items.map((item) => changed(item, healthUrl(markPath(item))) ?? item);

/**
 * Identifies one tick by symptom, remedy, day and time. Saving and drawing both use it, so a
 * remedy due at 08:00 and 20:00 has two independent ticks.
 */
const markPath = ({ symptom_uuid, remedy, day, time }: TreatmentPlanItem) =>
  remediesPath(symptom_uuid) + serverPath`/${remedy.uuid}/marks/${day}/${time}`;

export function useMarkTreatment(item: TreatmentPlanItem) {
  const { remedy } = item;
  const path = markPath(item);
  // The status is drawn at the URL without the zone, where asMarked looks for it. Just the marks
  // of medicines count as medicine saves; those of other remedies get no key.
  return useHealthSave(
    (status: TreatmentPlanItem['status']) =>
      drawnAs(setValues('PUT', healthUrlInZone(path), { status }), healthUrl(path), { status }),
    {
      scope: symptomsScope,
      mutationKey: remedy.medicine_uuid ? healthQueryKeys.medicineSave : undefined,
      ifFailed: `Could not save whether ${nameWithStrength(remedy)} was done.`,
    },
  );
}
