/**
 * Doses of medicines and uses of remedies. The use of a medicine is both at once, so symptoms and
 * medicines only write them through `saveIntake` and `removeIntake`.
 */

import { randomUUID } from 'node:crypto';
import type { RemedyUse } from '#/apps/health/remedies/records.ts';
import { dayIn } from '../days.ts';
import type { Health } from './area.ts';

export interface StoredDose {
  uuid: string;
  medicine_uuid: string;
  day: string;
  /** The scheduled time; null for a dose taken as needed. */
  time: string | null;
  status: 'taken' | 'skipped';
  taken_at: string | null;
  amount: number;
}

export interface StoredUse extends RemedyUse {
  symptom_uuid: string;
}

const doses = ({ store, userId }: Health) => store.records<StoredDose>('health-doses', userId);
const uses = ({ store, userId }: Health) => store.records<StoredUse>('health-uses', userId);

export const allDoses = (health: Health) => doses(health).list();
export const allUses = (health: Health) => uses(health).list();
export const findDose = (health: Health, uuid: string) => doses(health).get(uuid);
export const findUse = (health: Health, uuid: string) => uses(health).get(uuid);

interface DoseIntake {
  dose: Omit<StoredDose, 'uuid'>;
}

interface UseIntake {
  /** With a uuid, this is the next revision of that use. */
  use: Omit<StoredUse, 'uuid' | 'revision' | 'dose_uuid'> & { uuid?: string };
  /** For a remedy that is a medicine: creates a dose for the use, unless it has one. */
  takes?: Pick<StoredDose, 'medicine_uuid' | 'amount'> | undefined;
}

/** A scheduled dose replaces the one with the same day and time. The dose of a use moves with the use. */
export function saveIntake(health: Health, intake: DoseIntake): StoredDose;
export function saveIntake(health: Health, intake: UseIntake): StoredUse;
export function saveIntake(health: Health, intake: DoseIntake | UseIntake) {
  return 'dose' in intake ? saveDose(health, intake) : saveUse(health, intake);
}

/** Removes a dose together with its use, whichever of them is given. */
export function removeIntake(health: Health, intake: { dose: StoredDose } | { use: StoredUse }) {
  const doseUuid = 'dose' in intake ? intake.dose.uuid : intake.use.dose_uuid;
  const use =
    'use' in intake ? intake.use : allUses(health).find((use) => use.dose_uuid === doseUuid);
  if (doseUuid) doses(health).remove(doseUuid);
  if (use) uses(health).remove(use.uuid);
}

/** For a deleted medicine. The uses in a symptom's history stay, without their doses. */
export function forgetDosesOf(health: Health, medicineUuid: string): void {
  for (const dose of allDoses(health)) {
    if (dose.medicine_uuid === medicineUuid) doses(health).remove(dose.uuid);
  }
  for (const use of allUses(health)) {
    if (use.dose_uuid && !findDose(health, use.dose_uuid)) {
      uses(health).save(use.uuid, { ...use, dose_uuid: null });
    }
  }
}

function saveDose(health: Health, { dose }: DoseIntake): StoredDose {
  // The id contains the position in the schedule, so the dose to replace is found without a search.
  const uuid = dose.time ? `${dose.medicine_uuid}_${dose.day}_${dose.time}` : randomUUID();
  return doses(health).save(uuid, { ...dose, uuid });
}

function saveUse(health: Health, { use, takes }: UseIntake): StoredUse {
  const { uuid = randomUUID(), used_at } = use;
  const before = findUse(health, uuid);
  const doseBefore = before?.dose_uuid ? findDose(health, before.dose_uuid) : undefined;
  const dose = doseBefore ?? (takes && { ...takes, uuid: randomUUID() });
  if (dose && doseBefore?.taken_at !== used_at) {
    const day = dayIn(used_at, health.zone);
    doses(health).save(dose.uuid, { ...dose, day, time: null, status: 'taken', taken_at: used_at });
  }
  const revision = (before?.revision ?? 0) + 1;
  return uses(health).save(uuid, { ...use, uuid, revision, dose_uuid: dose?.uuid ?? null });
}
