/*
 * Describes measurements and weight goals, and turns the typed text of a measurement into the
 * values to save. The types of plain fields are what gets sent; the full records add an id or
 * computed figures to them. `measurementOf` gives a complete set of fields or null, so its caller
 * never gets a half-valid one.
 */
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { typedNumber } from '../shared/typedNumber.ts';

export interface BodyMeasurement {
  uuid: string;
  weight_kg: number;
  measured_at: string;
  notes: string | null;
  body_fat_pct: number | null;
  waist_cm: number | null;
  chest_cm: number | null;
  hips_cm: number | null;
}
export type MeasurementFields = Omit<BodyMeasurement, 'uuid'>;

export interface GoalFields {
  start_weight_kg: number;
  target_weight_kg: number;
  start_date: string;
  target_date: string;
}

export interface WeightGoal extends GoalFields {
  latest_weight_kg: number;
  change_kg: number;
  /** Below 0 while there is weight to lose. */
  remaining_kg: number;
  percent: number;
  required_kg_per_week: number;
  observed_kg_per_week: number | null;
}

export const goalFields = ({
  start_weight_kg,
  target_weight_kg,
  start_date,
  target_date,
}: GoalFields): GoalFields => ({ start_weight_kg, target_weight_kg, start_date, target_date });

export type MeasurementDraft = Record<keyof MeasurementFields, string>;

/** What the form would save, or null while any of its fields is invalid. `stored` is its time so far. */
export function measurementOf(
  draft: MeasurementDraft,
  now: number,
  stored?: string,
): MeasurementFields | null {
  const weight = typedNumber(draft.weight_kg) ?? 0;
  const moment = localDateTimeToInstant(draft.measured_at, { stored });
  const optional = {
    body_fat_pct: typedNumber(draft.body_fat_pct),
    waist_cm: typedNumber(draft.waist_cm),
    chest_cm: typedNumber(draft.chest_cm),
    hips_cm: typedNumber(draft.hips_cm),
  };
  // The range is negated as a whole so that NaN fails it too. 0 and 1000 are refused, 999.9
  // passes, and a moment equal to `now` is still accepted.
  if (!(weight > 0 && weight < 1000) || !moment || Date.parse(moment) > now) return null;
  // `Number.isNaN` converts nothing, so an optional field without a number passes and only NaN
  // stops the save. Body fat of exactly 100 is allowed.
  if (Object.values(optional).some(Number.isNaN) || (optional.body_fat_pct ?? 0) > 100) return null;
  return { weight_kg: weight, measured_at: moment, notes: draft.notes || null, ...optional };
}
