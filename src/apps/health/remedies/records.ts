import type { FlareLevel } from '#/platform/phoneServices.ts';

/** Something taken or done for a symptom: a medicine, or an action in the user's words. */
export interface Remedy {
  uuid: string;
  name: string;
  strength: string | null;
  medicine_uuid: string | null;
  action: string | null;
  /** With a schedule it is a treatment; without one it is taken when needed. */
  schedule: TreatmentSchedule | null;
  outcomes: Record<RemedyOutcome, number>;
  use_count: number;
  latest_outcome: RemedyOutcome | null;
}

export type RemedyOutcome = 'no' | 'partly' | 'yes' | 'unsure';

export interface RemedyUse {
  uuid: string;
  remedy_uuid: string;
  episode_uuid: string | null;
  used_at: string;
  helped: RemedyOutcome | null;
  revision: number;
  /** The dose that was recorded for the use of a medicine. */
  dose_uuid: string | null;
}

/** A medicine or an action that isn't a remedy of the symptom yet becomes one. */
export type NewRemedyUse = RemedyChoice & { episode_uuid?: string; used_at?: string };
export type RemedyChoice = { remedy_uuid: string } | NewRemedy;
export type NewRemedy = { medicine_uuid: string } | { action: string };

/** The medicine that an action is turned into. */
export interface KeptMedicine {
  name: string;
  strength: string | null;
  form: string;
  /** For each recorded use. */
  amount: number;
}

export interface TreatmentSchedule {
  mode: 'every' | 'weekdays';
  /** Days from one due day to the next. */
  every: number;
  /** 0 is Monday. */
  weekdays: number[];
  times: string[];
  /** The keys of the places that it is for; null for any place. */
  places: string[] | null;
  stop_after_days: number | null;
  /** Null means the same as the symptom's other reminders. */
  reminder_level: FlareLevel | null;
}

/** One time of one treatment on a day of a flare. */
export interface TreatmentPlanItem {
  symptom_uuid: string;
  symptom_name: string;
  episode_word: string;
  flare_day: number;
  remedy: Remedy;
  day: string;
  time: string;
  due: boolean;
  places: { name: string }[];
  status: 'done' | null;
  /** The open episodes that it is for. */
  episode_uuids: string[];
  last_done: string | null;
  next_due: string | null;
}
