/*
 * Keeps one user's weight measurements and a single weight goal, and works out progress from them.
 * `goal` reads both: the newest measurement gives the change and the rest to go, and `weeklyPace`
 * compares the two ends of a list that must be newest first. Nothing derived is stored, so a
 * corrected measurement shows in the next answer.
 */
import { randomUUID } from 'node:crypto';
import type {
  BodyMeasurement,
  GoalFields,
  MeasurementFields,
  WeightGoal,
} from '#/apps/health/body/records.ts';
import { boundsOfDay, dayIn, daysBetween } from '../days.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';

/** How far a device's clock may be ahead of the server's. */
const leeway = 5 * 60_000;
const rounded = (value: number) => Math.round(value * 100) / 100;

/** A user's measurements and weight goal. */
export class Body {
  private readonly now: () => Date;
  private readonly stored: Records<BodyMeasurement>;
  private readonly goals: Records<GoalFields>;

  constructor(services: Services, userId: string) {
    this.now = () => services.now();
    this.stored = services.store.records('exercise-measurements', userId);
    this.goals = services.store.records('exercise-goal', userId);
  }

  /** Newest first. */
  measurements(from = ''): BodyMeasurement[] {
    // Compares text, so `from` must have the form of the stored times; the empty default lets all
    // pass. The sort is stable, so reversing first puts the later of two equal times in the list
    // ahead.
    return this.stored
      .list()
      .filter(({ measured_at }) => measured_at >= from)
      .reverse()
      .sort((a, b) => Date.parse(b.measured_at) - Date.parse(a.measured_at));
  }

  /** Creates a measurement, or updates the one with this id. */
  measure(fields: MeasurementFields, id?: string): BodyMeasurement {
    const uuid = id === undefined ? randomUUID() : found(this.stored.get(id), 'Measurement').uuid;
    if (Date.parse(fields.measured_at) > this.now().getTime() + leeway) {
      throw new Refusal(422, 'A measurement cannot be in the future.');
    }
    return this.stored.save(uuid, { ...fields, uuid });
  }

  removeMeasurement(id: string): void {
    this.stored.remove(found(this.stored.get(id), 'Measurement').uuid);
  }

  goal(zone: string): WeightGoal {
    const goal = found(this.goals.get('active'), 'Goal');
    const all = this.measurements();
    // If fewer than two fall in this span, the pace below uses the two newest of all.
    const since = this.measurements(boundsOfDay(goal.start_date, zone).start);
    const latest = all[0]?.weight_kg ?? goal.start_weight_kg;
    const change = latest - goal.start_weight_kg;
    // Works for loss and gain alike: from 80 to 70 with 77 now, -3 / -10 gives 0.3, so 30 percent.
    // `setGoal` refuses equal weights, which would divide by zero here.
    const share = change / (goal.target_weight_kg - goal.start_weight_kg);
    const remaining = share >= 1 ? 0 : goal.target_weight_kg - latest;
    // On or after the target date this stays 1, so the division below never meets zero or a
    // negative number.
    const daysLeft = Math.max(1, daysBetween(dayIn(this.now(), zone), goal.target_date));
    return {
      ...goal,
      latest_weight_kg: latest,
      change_kg: rounded(change),
      remaining_kg: rounded(remaining),
      percent: rounded(100 * Math.min(1, Math.max(0, share))),
      required_kg_per_week: rounded((remaining / daysLeft) * 7),
      observed_kg_per_week: weeklyPace(since.length > 1 ? since : all.slice(0, 2)),
    };
  }

  setGoal(goal: GoalFields): void {
    if (goal.start_weight_kg === goal.target_weight_kg)
      throw new Refusal(422, 'The target must differ from the start weight.');
    if (goal.target_date <= goal.start_date)
      throw new Refusal(422, 'The target date must be after the start.');
    this.goals.save('active', goal);
  }

  abandonGoal(): void {
    this.goals.remove('active');
  }
}

/** From the oldest to the newest measurement. Two on the same day count as one day apart. */
function weeklyPace([newest, ...older]: BodyMeasurement[]): number | null {
  const oldest = older.at(-1);
  if (!newest || !oldest) return null;
  // 80 kg to 79 kg over 14 days gives -0.5 a week.
  const days = Math.max(1, daysBetween(oldest.measured_at, newest.measured_at));
  return rounded(((newest.weight_kg - oldest.weight_kg) / days) * 7);
}
