export type MedicineForm = 'tablet' | 'capsule' | 'softgel' | 'drops' | 'other';

/** What an edit sends, always all of it. Amounts go in quarters. */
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
  /** By time; empty for an as-needed medicine. */
  times: MedicineTime[];
  reminders: { snooze: boolean; last_call: boolean };
  /** Of the last pack added. */
  pack_size: number | null;
  /** A scheduled medicine warns so many days before it runs out. */
  low_days: number;
  /** An as-needed one warns when so many are left. */
  low_count: number | null;
  /** At most so many in any seven days. */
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
  unit: { one: string; many: string };
  /** Null while it is not counted. */
  stock: number | null;
  days_left: number | null;
  runs_out_on: string | null;
  low: boolean;
  weekly_taken: number;
}
