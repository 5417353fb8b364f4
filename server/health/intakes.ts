/**
 * What was taken: doses of medicines, and uses of remedies. The use of a medicine is both at once,
 * so symptoms and medicines write them only through `saveIntake` and `removeIntake`.
 */

import { randomUUID } from 'node:crypto';
import type { RemedyUse } from '#/apps/health/remedies/records.ts';
import { dayIn } from '../days.ts';
import type { Health } from './area.ts';

export interface StoredDose {
  uuid: string;
  medicine_uuid: string;
  day: string;
  /** The time of its schedule; null for one taken as needed. */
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
  /** With a uuid, it is the next revision of that use. */
  use: Omit<StoredUse, 'uuid' | 'revision' | 'dose_uuid'> & { uuid?: string };
  /** Of a remedy that is a medicine: gives the use its dose, unless it has one. */
  takes?: Pick<StoredDose, 'medicine_uuid' | 'amount'> | undefined;
}

/** A scheduled dose replaces the one of its day and time. The dose of a use moves with the use. */
export function saveIntake(health: Health, intake: DoseIntake): StoredDose;
export function saveIntake(health: Health, intake: UseIntake): StoredUse;
export function saveIntake(health: Health, intake: DoseIntake | UseIntake) {
  return 'dose' in intake ? saveDose(health, intake) : saveUse(health, intake);
}

/** A dose and the use that it stands for go together, whichever of them is named. */
export function removeIntake(health: Health, intake: { dose: StoredDose } | { use: StoredUse }) {
  const doseUuid = 'dose' in intake ? intake.dose.uuid : intake.use.dose_uuid;
  const use =
    'use' in intake ? intake.use : allUses(health).find((use) => use.dose_uuid === doseUuid);
  if (doseUuid) doses(health).remove(doseUuid);
  if (use) uses(health).remove(use.uuid);
}

/** For a medicine that is deleted. What a symptom remembers of it stays, without the doses. */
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
  // Named after its place in the schedule, a dose finds the one it replaces without a search.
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
