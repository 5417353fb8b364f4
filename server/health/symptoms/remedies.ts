/*
 * Keeps the remedies of a symptom, which are either medicines or plain actions, and records their
 * uses. Remedies are read together with the current medicine data, while uses and doses go through
 * the shared intake functions. Outcomes aren't stored with a remedy but counted from its uses when
 * an answer is built. Schedules are kept here too, though deciding what is due on a day happens
 * elsewhere.
 */
import { randomUUID } from 'node:crypto';
import type { MedicineFields } from '#/apps/health/medicines/records.ts';
import type { Episode } from '#/apps/health/records.ts';
import type { Remedy, RemedyUse } from '#/apps/health/remedies/records.ts';
import { found } from '../../family.ts';
import type { Health } from '../area.ts';
import { allUses, type StoredUse, saveIntake } from '../intakes.ts';
import { addAsNeededMedicine, storedMedicines } from '../medicines/stored.ts';
import { isInFuture, refuse } from '../refusals.ts';
import { isSavedPlace, type StoredSymptom } from './symptoms.ts';

/** It stores the name of its medicine, since it may outlive the medicine. */
export interface StoredRemedy
  extends Pick<Remedy, 'uuid' | 'name' | 'strength' | 'medicine_uuid' | 'schedule'> {
  symptom_uuid: string;
  /** The amount of the medicine per use. */
  amount: number;
  /** An instant: nothing was due before its day, which depends on the user's time zone. */
  scheduled_since: string | null;
}

const stored = ({ store, userId }: Health) =>
  store.records<StoredRemedy>('health-remedies', userId);

const save = (health: Health, remedy: StoredRemedy) => stored(health).save(remedy.uuid, remedy);

/** With the current data of their medicines. The remedy of a deleted medicine becomes an action. */
export function remediesOf(health: Health, symptom: StoredSymptom): StoredRemedy[] {
  return stored(health)
    .list()
    .filter((remedy) => remedy.symptom_uuid === symptom.uuid)
    .map((remedy) => {
      const medicine = storedMedicines(health).get(remedy.medicine_uuid ?? '');
      // The stored name and strength are the fallback once the medicine is gone. A renamed
      // medicine shows its new name here without the remedy being saved again.
      const { name, strength } = medicine ?? remedy;
      return { ...remedy, name, strength, medicine_uuid: medicine?.uuid ?? null };
    });
}

/**
 * Searches within the symptom, so a remedy of another symptom counts as not found.
 */
export const remedyNamed = (health: Health, symptom: StoredSymptom, uuid: string) =>
  found(
    remediesOf(health, symptom).find((remedy) => remedy.uuid === uuid),
    'Remedy',
  );

/** Oldest first. */
export const usesOf = (health: Health, symptom: StoredSymptom): StoredUse[] =>
  allUses(health)
    .filter((use) => use.symptom_uuid === symptom.uuid)
    .sort((one, other) => Date.parse(one.used_at) - Date.parse(other.used_at));

/**
 * The uses must be oldest first, because the last answer becomes the latest outcome. Uses without
 * an answer still count as uses: yes, no answer, partly gives a use count of 3, one yes, one
 * partly, and partly as the latest.
 */
export function withOutcomes(remedy: StoredRemedy, uses: readonly RemedyUse[]): Remedy {
  const { uuid, name, strength, medicine_uuid, schedule } = remedy;
  const own = uses.filter((use) => use.remedy_uuid === uuid);
  const answers = own.flatMap((use) => use.helped ?? []);
  const outcomes = { yes: 0, partly: 0, no: 0, unsure: 0 };
  for (const answer of answers) outcomes[answer] += 1;
  return {
    uuid,
    name,
    strength,
    medicine_uuid,
    action: medicine_uuid ? null : name,
    schedule,
    outcomes,
    use_count: own.length,
    latest_outcome: answers.at(-1) ?? null,
  };
}

/** The symptom's remedy for a medicine or an action, which is created if there is none. */
export function remedyFor(
  health: Health,
  symptom: StoredSymptom,
  choice: { medicine_uuid: string } | { action: string },
): StoredRemedy {
  const { uuid, name, strength } =
    'action' in choice
      ? { uuid: null, name: choice.action, strength: null }
      : found(storedMedicines(health).get(choice.medicine_uuid), 'Medicine');
  // Actions have a null medicine, so the name tells them apart, and "cool cloth" finds "Cool
  // cloth". An action can also match a remedy whose medicine was deleted.
  const known = remediesOf(health, symptom).find(
    (remedy) => remedy.medicine_uuid === uuid && remedy.name.toLowerCase() === name.toLowerCase(),
  );
  return (
    known ??
    save(health, {
      uuid: randomUUID(),
      symptom_uuid: symptom.uuid,
      medicine_uuid: uuid,
      name,
      strength,
      amount: 1,
      schedule: null,
      scheduled_since: null,
    })
  );
}

/**
 * By default a changed schedule keeps its first start, so the plans of earlier days don't vanish.
 * Pass another start to schedule into the past.
 */
export function saveSchedule(
  health: Health,
  symptom: StoredSymptom,
  remedy: StoredRemedy,
  schedule: Remedy['schedule'],
  since = remedy.scheduled_since ?? health.now,
): StoredRemedy {
  // Places already in the schedule stay allowed, so it can still be edited after one of them is no
  // longer saved for the symptom.
  const isKnown = (key: string) =>
    isSavedPlace(symptom, key) || remedy.schedule?.places?.includes(key);
  // Compared with false because the result is undefined when there is no schedule or it has no
  // places, and both are fine.
  if (schedule?.places?.every(isKnown) === false) refuse('unknown_place');
  // Removing the schedule also clears its start, so a later one begins afresh.
  return save(health, { ...remedy, schedule, scheduled_since: schedule && since });
}

/** The previous uses become doses of the new medicine. */
export function keepAsMedicine(
  health: Health,
  remedy: StoredRemedy,
  { amount, ...fields }: Pick<MedicineFields, 'name' | 'strength' | 'form'> & { amount: number },
): StoredRemedy {
  const { uuid: medicine_uuid, name, strength } = addAsNeededMedicine(health, fields);
  // The remedy keeps its uuid, so its schedule, marks and outcomes stay connected while the uses
  // gain a dose.
  for (const use of allUses(health)) {
    if (use.remedy_uuid === remedy.uuid)
      saveIntake(health, { use, takes: { medicine_uuid, amount } });
  }
  return save(health, { ...remedy, medicine_uuid, name, strength, amount });
}

/**
 * The use of an action is saved without a dose. The time is checked before anything is stored.
 */
export function addUse(
  health: Health,
  { uuid, symptom_uuid, medicine_uuid, amount }: StoredRemedy,
  used_at: string,
  episode: Episode | null = null,
  helped: RemedyUse['helped'] = null,
): StoredUse {
  checkUseTime(health, used_at, episode);
  return saveIntake(health, {
    use: { symptom_uuid, remedy_uuid: uuid, episode_uuid: episode?.uuid ?? null, used_at, helped },
    takes: medicine_uuid ? { medicine_uuid, amount } : undefined,
  });
}

/** Compares minutes, because the screens show and edit times without seconds. */
export function checkUseTime(health: Health, usedAt: string, episode: Episode | null): void {
  // Cuts an instant after its minutes. A flare that started at 08:15:40 therefore accepts a use
  // entered as 08:15, which a full comparison would refuse as too early.
  const minuteOf = (instant: string) => instant.slice(0, 16);
  if (isInFuture(health, usedAt)) refuse('used_at_in_future');
  if (episode && minuteOf(usedAt) < minuteOf(episode.started_at)) refuse('used_at_before_episode');
  if (episode?.ended_at && minuteOf(usedAt) > minuteOf(episode.ended_at)) {
    refuse('used_at_after_episode');
  }
}
