import type { TreatmentPlanItem } from '../remedies/records.ts';

export type MedicineForm = 'tablet' | 'capsule' | 'softgel' | 'drops' | 'other';

/** What an edit sends, always complete. Amounts are in steps of a quarter. */
export interface MedicineFields {
  name: string;
  /** Free text such as "400 mg". */
  strength: string | null;
  form: MedicineForm;
  /** An index into the eight category colours, taken modulo 8. */
  color: number;
  kind: 'scheduled' | 'as_needed';
  days: MedicineDays;
  starts_on: string;
  /** The last day of a course. */
  ends_on: string | null;
  paused: boolean;
  /** Sorted by time; empty for an as-needed medicine. */
  times: MedicineTime[];
  reminders: { snooze: boolean; last_call: boolean };
  /** The size of the last pack added. */
  pack_size: number | null;
  /** How many days before it runs out a scheduled medicine shows a warning. */
  low_days: number;
  /** The remaining count at which an as-needed medicine shows a warning. */
  low_count: number | null;
  /** The maximum in any seven days. */
  weekly_limit: number | null;
}

/** Weekday 0 is Monday; an interval counts from `starts_on`. */
export type MedicineDays =
  | { mode: 'daily' }
  | { mode: 'weekdays'; weekdays: number[] }
  | { mode: 'interval'; every: number };

export interface MedicineTime {
  time: string;
  amount: number;
  /** The end of the window in which the dose can be taken. */
  until: string | null;
  /** When the phone rings for it as an alarm. */
  critical_at: string | null;
}

export interface Medicine extends MedicineFields {
  uuid: string;
  unit: MedicineUnit;
  /** Null while it is not counted. */
  stock: number | null;
  days_left: number | null;
  runs_out_on: string | null;
  low: boolean;
  weekly_taken: number;
}

export interface MedicineUnit {
  one: string;
  many: string;
}

/** The answer to a request for a single medicine. */
export interface MedicineWithHistory extends Medicine {
  /** The last 14 days, oldest first. */
  history: { day: string; doses: MedicineDose[] }[];
  /** Newest first. */
  stock_changes: StockChange[];
}

/** A pack adds its amount; a correction sets the stock, or stops the counting if its amount is null. */
export interface StockChange {
  kind: 'pack' | 'correction';
  amount: number | null;
  at: string;
}

/** "missed" occurs only in a medicine's history. */
export type DoseStatus = 'pending' | 'taken' | 'skipped' | 'missed';

export interface MedicineDose {
  /** Null while nothing is recorded for it. */
  uuid: string | null;
  medicine: Pick<Medicine, 'uuid' | 'name' | 'strength' | 'unit'>;
  day: string;
  /** Null for one that was logged without a set time. */
  time: string | null;
  status: DoseStatus;
  until: string | null;
  taken_at: string | null;
  amount: number;
  previous: PreviousDose | null;
}

/** The scheduled dose before another one. */
export interface PreviousDose {
  day: string;
  time: string;
  status: DoseStatus;
}

export interface MedicineDay {
  doses: MedicineDose[];
  as_needed: MedicineDose[];
  flare: TreatmentPlanItem[];
}

export interface MedicineSettings {
  /** Minutes between one ring and the next. */
  snooze_steps: number[];
  alarm_sentence: string;
  low_stock_time: string;
  /** On the lock screen and on the watch. */
  show_names: boolean;
}

export const defaultSnoozeSteps: readonly number[] = [10, 20, 40];

export function editableMedicineFields(medicine: MedicineFields): MedicineFields {
  const { name, strength, form, color, kind, days, starts_on, ends_on, paused, times } = medicine;
  const { reminders, pack_size, low_days, low_count, weekly_limit } = medicine;
  const schedule = { kind, days, starts_on, ends_on, paused, times };
  const limits = { pack_size, low_days, low_count, weekly_limit };
  return { name, strength, form, color, reminders, ...schedule, ...limits };
}

/** As the server accepts it, also if two devices have moved a dose to the same time. */
export function soundSchedule<Fields extends MedicineFields>(medicine: Fields): Fields {
  const { kind, times } = medicine;
  if (kind === 'as_needed')
    return { ...medicine, times: [], days: { mode: 'daily' }, ends_on: null };
  const byTime = new Map(times.map((dose) => [dose.time, dose]));
  const sorted = [...byTime.values()].sort((one, other) => one.time.localeCompare(other.time));
  return { ...medicine, times: sorted };
}

export const isRunningLow = ({ low, stock }: Medicine): boolean => low && stock !== null;

export const dosesOf = (doses: readonly MedicineDose[] | undefined, { uuid }: { uuid: string }) =>
  doses?.filter((dose) => dose.medicine.uuid === uuid) ?? [];

/** In display order. */
export const medicineGroups = ['Every day', 'Course', 'As needed', 'Paused'] as const;

export function medicineGroup({ paused, kind, ends_on }: Medicine) {
  if (paused) return 'Paused';
  if (kind === 'as_needed') return 'As needed';
  return ends_on ? 'Course' : 'Every day';
}
