import { randomUUID } from 'node:crypto';
import type { MedicineFields } from '#/apps/health/medicines/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import type { Health } from '../area.ts';
import { todayOf } from '../refusals.ts';

/** The stock and everything derived from it are computed on request. */
export interface StoredMedicine extends MedicineFields {
  uuid: string;
  /** Oldest first. An edit applies from its day on, and doesn't change the plan before it. */
  earlier?: (Schedule & { before: string })[];
}

export type Schedule = Pick<MedicineFields, 'kind' | 'days' | 'times' | 'paused' | 'ends_on'>;

export const storedMedicines = ({ store, userId }: Health) =>
  store.records<StoredMedicine>('health-medicines', userId);

/** Creates the medicine for a symptom's remedy that is kept as one. */
export function addAsNeededMedicine(
  health: Health,
  fields: Pick<StoredMedicine, 'name' | 'strength' | 'form'> & Partial<StoredMedicine>,
): StoredMedicine {
  const medicines = storedMedicines(health);
  const medicine: StoredMedicine = {
    uuid: randomUUID(),
    color: medicines.list().length % 8,
    kind: 'as_needed',
    days: { mode: 'daily' },
    starts_on: todayOf(health),
    ends_on: null,
    paused: false,
    times: [],
    reminders: { snooze: true, last_call: true },
    pack_size: null,
    low_days: 7,
    low_count: null,
    weekly_limit: null,
    ...fields,
  };
  return medicines.save(medicine.uuid, medicine);
}

/** The sample's headache tablets, added by the first area whose sample needs them. */
export function samplePainkiller(health: Health): StoredMedicine {
  const uuid = '5a3b1e00-0000-4000-8000-000000000400';
  return (
    storedMedicines(health).get(uuid) ??
    addAsNeededMedicine(health, {
      uuid,
      name: 'Ibuprofen',
      strength: '400 mg',
      form: 'tablet',
      color: 4,
      starts_on: addDays(todayOf(health), -365),
      pack_size: 20,
      low_count: 4,
      weekly_limit: 4,
    })
  );
}
