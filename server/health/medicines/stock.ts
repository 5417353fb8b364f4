/*
 * Works out how much of a medicine is left and when it will run out. No running total is stored:
 * changeStock appends counts and packs to a log kept per medicine, and supplyOf replays that log
 * against the recorded doses on request. From the resulting stock it walks through the coming
 * days' plan to find the day on which the supply falls short.
 */
import type { Medicine, StockChange } from '#/apps/health/medicines/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import type { Health } from '../area.ts';
import type { StoredDose } from '../intakes.ts';
import { todayOf } from '../refusals.ts';
import { type Recorded, recordedDoses } from './doses.ts';
import { answersOn, plannedTimes } from './schedule.ts';
import { type StoredMedicine, storedMedicines } from './stored.ts';

interface StoredChange extends StockChange {
  /** Doses recorded before it although their time isn't earlier: a count has already deducted them. */
  after: string[];
}

const stored = ({ store, userId }: Health) =>
  store.records<{ changes: StoredChange[] }>('health-medicine-stock', userId);

/** Oldest first. */
export const stockChangesOf = (health: Health, { uuid }: StoredMedicine) =>
  stored(health).get(uuid)?.changes ?? [];

export const forgetStockOf = (health: Health, { uuid }: StoredMedicine) =>
  stored(health).remove(uuid);

export function changeStock(
  health: Health,
  medicine: StoredMedicine,
  change: StockChange,
): StoredMedicine {
  // These doses are known when the change is entered, so stockOf must not deduct them again. A
  // count of 10 stamped 08:00 stays 10 if the 08:00 dose was recorded before it, but drops if that
  // dose is recorded afterwards.
  const after = takenSince(recordedDoses(health).of(medicine), change.at).map(({ uuid }) => uuid);
  const changes = [...stockChangesOf(health, medicine), { ...change, after }];
  stored(health).save(medicine.uuid, { changes });
  if (change.kind !== 'pack') return medicine;
  return storedMedicines(health).save(medicine.uuid, { ...medicine, pack_size: change.amount });
}

type Supply = Pick<Medicine, 'stock' | 'days_left' | 'runs_out_on' | 'low'>;

export function supplyOf(health: Health, medicine: StoredMedicine, recorded: Recorded): Supply {
  const stock = stockOf(stockChangesOf(health, medicine), recorded.of(medicine));
  const unknown = { stock, days_left: null, runs_out_on: null, low: false };
  // The stock is still reported, but without a forecast or a warning.
  if (stock === null || medicine.paused) return unknown;
  if (medicine.kind === 'as_needed') {
    return { ...unknown, low: medicine.low_count !== null && stock <= medicine.low_count };
  }
  const today = todayOf(health);
  const days_left = daysItLasts(medicine, stock, today, recorded);
  if (days_left === null) return unknown;
  const runs_out_on = addDays(today, days_left);
  // A supply that lasts beyond the final day of a course isn't low, however few days are left.
  // Running out on the final day itself still counts.
  const outlastsCourse = medicine.ends_on !== null && runs_out_on > medicine.ends_on;
  return { stock, days_left, runs_out_on, low: !outlastsCourse && days_left <= medicine.low_days };
}

/** The last count, or the first pack, plus later packs minus the doses since. */
function stockOf(changes: readonly StoredChange[], doses: StoredDose[]): number | null {
  let start: StoredChange | undefined;
  let stock = 0;
  for (const change of changes) {
    // A correction discards what came before it, and one without an amount makes the stock unknown
    // until the next amount. A correction to 10 and then a pack of 20 give 30, minus the doses
    // since the correction.
    if (change.kind === 'correction' || !start) {
      start = change.amount === null ? undefined : change;
      stock = 0;
    }
    stock += change.amount ?? 0;
  }
  if (!start) return null;
  const { at, after } = start;
  return stock - amountOf(takenSince(doses, at).filter(({ uuid }) => !after.includes(uuid)));
}

/**
 * Includes doses taken at the instant itself. Instants are compared as text, so they must share
 * one format.
 */
export const takenSince = (doses: StoredDose[], instant: string) =>
  doses.filter(({ taken_at }) => taken_at !== null && taken_at >= instant);

export const amountOf = (doses: readonly { amount: number }[]) =>
  doses.reduce((sum, { amount }) => sum + amount, 0);

const farthestDay = 3 * 365;

/** Days until the first one whose doses exceed the stock; a course is treated as if it had no end. */
function daysItLasts(medicine: StoredMedicine, stock: number, today: string, recorded: Recorded) {
  if (medicine.ends_on !== null && medicine.ends_on < today) return null;
  // Without an end, the plan goes on past the course, which lets supplyOf tell whether the stock
  // outlasts it.
  const endless = { ...medicine, ends_on: null };
  let left = stock;
  for (let days = 0; days <= farthestDay; days += 1) {
    const day = addDays(today, days);
    const answers = answersOn(endless, day, recorded.on(medicine, day));
    const needed = amountOf(plannedTimes(endless, day).filter(({ time }) => !answers.has(time)));
    left -= needed;
    // With 5 in stock and 2 needed daily, 3, 1 and then -1 are left, so the result is 2. A day
    // without a needed dose isn't reported, even if the stock is already negative.
    if (needed > 0 && left < 0) return days;
  }
  return null;
}
