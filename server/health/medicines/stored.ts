import { randomUUID } from 'node:crypto';
import type { MedicineFields } from '#/apps/health/medicines/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import type { Health } from '../area.ts';
import { todayOf } from '../refusals.ts';

/** Stock and what follows from it are worked out when a medicine is read. */
export interface StoredMedicine extends MedicineFields {
  uuid: string;
  /** Oldest first. An edit holds from its day on, and leaves what was planned until then. */
  earlier?: (Schedule & { before: string })[];
}

export type Schedule = Pick<MedicineFields, 'kind' | 'days' | 'times' | 'paused' | 'ends_on'>;

export const storedMedicines = ({ store, userId }: Health) =>
  store.records<StoredMedicine>('health-medicines', userId);

/** What a symptom's remedy becomes when it is kept as a medicine. */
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

/** The sample's tablets against headaches, added by whichever area's sample comes first. */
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
