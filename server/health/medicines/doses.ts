/*
 * Joins the planned times of medicines with the recorded doses, for a day's list and for the
 * trends, and records new doses. An index of the records is built first and handed to the
 * functions that need it, so that many days and medicines share one read. The index is a snapshot:
 * after a dose is saved, it has to be built again to show that dose.
 */
import type {
  MedicineDay,
  MedicineDose,
  MedicineForm,
  MedicineUnit,
} from '#/apps/health/medicines/records.ts';
import { toZonedWallClock } from '#/ui/dates/clock.ts';
import { Refusal } from '../../family.ts';
import type { Health, TrendsShare } from '../area.ts';
import { allDoses, type StoredDose, saveIntake } from '../intakes.ts';
import { isInFuture, todayOf } from '../refusals.ts';
import type { DoseBody } from './bodies.ts';
import { answersOn, plannedBefore, plannedTimes } from './schedule.ts';
import { type StoredMedicine, storedMedicines } from './stored.ts';

export const unitOf: Record<MedicineForm, MedicineUnit> = {
  tablet: { one: 'tablet', many: 'tablets' },
  capsule: { one: 'capsule', many: 'capsules' },
  softgel: { one: 'softgel', many: 'softgels' },
  drops: { one: 'drop', many: 'drops' },
  other: { one: 'dose', many: 'doses' },
};

/** The recorded doses, indexed once per request. */
export function recordedDoses(health: Health) {
  // Medicine uuid, then day, then the doses of that day.
  const byMedicine = new Map<string, Map<string, StoredDose[]>>();
  for (const dose of allDoses(health)) {
    const days = byMedicine.get(dose.medicine_uuid) ?? new Map<string, StoredDose[]>();
    // `Map.set` returns the map, so this line also files a day map that was only just created.
    byMedicine.set(dose.medicine_uuid, days.set(dose.day, [...(days.get(dose.day) ?? []), dose]));
  }
  return {
    // A medicine or day without records gives an empty list, so callers need no check.
    on: ({ uuid }: StoredMedicine, day: string) => byMedicine.get(uuid)?.get(day) ?? [],
    of: ({ uuid }: StoredMedicine) => [...(byMedicine.get(uuid)?.values() ?? [])].flat(),
  };
}

export type Recorded = ReturnType<typeof recordedDoses>;

/** The planned doses of a day with their records, including records for times no longer in the schedule. */
export function dosesOn(medicine: StoredMedicine, day: string, recorded: Recorded): MedicineDose[] {
  const { uuid, name, strength, form } = medicine;
  const planned = plannedTimes(medicine, day);
  const stored = recorded.on(medicine, day);
  // A dose taken at 08:00 before the time was moved to 09:00 is found under 09:00 here too, so
  // 09:00 isn't listed as open.
  const answers = answersOn(medicine, day, stored);
  const open = planned
    .filter(({ time }) => !answers.has(time))
    .map(({ time, amount }) => ({ ...nothingRecorded, time, amount }));
  const previousOf = (time: string) => {
    // The time before may be on an earlier day, so its answers are worked out from that day's
    // records.
    const before = plannedBefore(medicine, day, time);
    if (!before) return null;
    const dose = answersOn(medicine, before.day, recorded.on(medicine, before.day)).get(
      before.time,
    );
    return { ...before, status: dose?.status ?? ('pending' as const) };
  };
  // Records keep the time under which they were stored. If the schedule no longer has that time,
  // no slot matches and `until` is null.
  return [...stored, ...open]
    .map(({ time, ...dose }) => ({
      uuid: dose.uuid,
      medicine: { uuid, name, strength, unit: unitOf[form] },
      day,
      time,
      status: dose.status,
      until: planned.find((slot) => slot.time === time)?.until ?? null,
      taken_at: dose.taken_at,
      amount: dose.amount,
      previous: time ? previousOf(time) : null,
    }))
    .sort(inOrderOfTheDay);
}

const nothingRecorded = { uuid: null, status: 'pending', taken_at: null } as const;

/**
 * Clock times sort as strings. Doses without a time come first, among themselves by when they were
 * taken.
 */
const inOrderOfTheDay = (one: MedicineDose, other: MedicineDose) =>
  (one.time ?? '').localeCompare(other.time ?? '') ||
  (one.time ? 0 : (one.taken_at ?? '').localeCompare(other.taken_at ?? ''));

export const medicinesByName = (health: Health) =>
  storedMedicines(health)
    .list()
    .toSorted((one, other) => one.name.localeCompare(other.name));

export function medicineDay(health: Health, day: string): MedicineDay {
  const recorded = recordedDoses(health);
  // The sort is stable, so medicines due at the same time stay in the order of their names.
  const doses = medicinesByName(health)
    .flatMap((medicine) => dosesOn(medicine, day, recorded))
    .sort(inOrderOfTheDay);
  return {
    doses: doses.filter(({ time }) => time),
    as_needed: doses.filter(({ time }) => !time),
    flare: health.areas.flatMap((area) => area.treatments?.(health, day) ?? []),
  };
}

export function recordDose(health: Health, medicine: StoredMedicine, body: DoseBody) {
  const { day, status, time = null, taken_at = health.now } = body;
  // Without a planned time there is nothing to skip.
  if (!time && status !== 'taken') throw new Refusal(422, 'invalid_status');
  if (day > todayOf(health) || isInFuture(health, taken_at)) {
    throw new Refusal(422, 'A dose cannot be recorded ahead of its time.');
  }
  // This also finds recorded times that have left the schedule, so such a dose can still be
  // changed. Without a time nothing is found, and the amount falls back to 1 unless the body has
  // one.
  const known = dosesOn(medicine, day, recordedDoses(health)).find(
    (dose) => time && dose.time === time,
  );
  if (time && !known) throw new Refusal(422, 'not_scheduled');
  const { uuid } = saveIntake(health, {
    dose: {
      medicine_uuid: medicine.uuid,
      day,
      time,
      status,
      taken_at: status === 'taken' ? taken_at : null,
      amount: body.amount ?? known?.amount ?? 1,
    },
  });
  // The index from before the save lacks this dose, so a new one is built.
  return dosesOn(medicine, day, recordedDoses(health)).find((dose) => dose.uuid === uuid);
}

/**
 * The index and the wall clock are taken once, and the returned `day` function uses them for each
 * date it is asked about.
 */
export function medicinesTrend(health: Health): TrendsShare {
  const medicines = medicinesByName(health);
  const recorded = recordedDoses(health);
  const wallClock = toZonedWallClock(health.now, health.zone);
  const scheduleOn = (medicine: StoredMedicine, date: string) => {
    const doses = recorded.on(medicine, date).filter(({ time }) => time);
    // Doses later today have not been missed.
    const answers = answersOn(medicine, date, doses);
    // Both sides are local date and time as text. At 10:30, an unanswered 09:00 counts as planned
    // and 20:00 doesn't yet.
    const open = plannedTimes(medicine, date).filter(
      ({ time }) => !answers.has(time) && `${date}T${time}` <= wallClock,
    );
    // If 08:00 was taken and then moved to 09:00, with 20:00 still ahead, nothing is open: planned
    // is 0 + 1 and taken is 1.
    const planned = open.length + doses.length;
    const taken = doses.filter(({ status }) => status === 'taken').length;
    return planned > 0 ? { medicine_uuid: medicine.uuid, planned, taken } : [];
  };
  // A medicine that is now taken as needed stays in the list if it once had a schedule, because
  // its earlier days still count.
  const wasScheduled = (medicine: StoredMedicine) =>
    [medicine, ...(medicine.earlier ?? [])].some(({ kind }) => kind === 'scheduled');
  return {
    lists: { medicines: medicines.filter(wasScheduled).map(({ uuid, name }) => ({ uuid, name })) },
    day: ({ date }) => ({
      medicines: medicines.flatMap((medicine) => scheduleOn(medicine, date)),
      as_needed: medicines
        .filter((medicine) => recorded.on(medicine, date).some(({ time }) => !time))
        .map(({ name }) => name),
    }),
  };
}
