/*
 * Turns a medicine's stock, pack size and run-out forecast into the words and figures shown about
 * them. The days left and the run-out date are read from the medicine as given; only the text for
 * a new pack works out a date itself, from the daily total. An uncounted stock is null and is kept
 * apart from 0, which means that none is left.
 */
import { addDays, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import { plural } from '#/ui/kit/plural.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { amountText, amountWithUnit, numberText, unitWord } from '../amounts.ts';
import type { Medicine, MedicineUnit, StockChange } from '../records.ts';
import { dailyTotal, dailyTotalText } from '../scheduleTexts.ts';

const daysCountText = (days: number) => plural(days, 'day');

export function stockCountText(stock: number | null, unit: MedicineUnit): string {
  if (stock === null) return 'Not counted';
  return stock <= 0 ? 'None left' : amountWithUnit(stock, unit);
}

/** The stock as a medicine's row shows it. */
export function stockSummary(medicine: Medicine): { count: string; note?: string } {
  const { stock, unit, kind, days_left, runs_out_on, low } = medicine;
  // Past this point the stock is above zero, so the notes below need not handle an empty or
  // uncounted one.
  if (stock === null || stock <= 0) return { count: stockCountText(stock, unit) };
  const count = amountText(stock);
  if (kind === 'as_needed' || days_left === null) return { count, note: unitWord(stock, unit) };
  if (lastsBeyondEnd(medicine)) return { count, note: 'enough' };
  // The weekday is added only when the stock is low: 6 days left until 13 March 2026 then reads "6
  // days · Fri".
  const weekday = low && runs_out_on && formatDayLabel(runs_out_on).slice(0, 3);
  return { count, note: dotted(daysCountText(days_left), weekday) };
}

/**
 * Running out on the last day itself is still enough. A low stock never counts as enough, whatever
 * the dates say.
 */
const lastsBeyondEnd = ({ ends_on, runs_out_on, low, stock }: Medicine): boolean =>
  ends_on !== null && runs_out_on !== null && !low && stock !== null && runs_out_on >= ends_on;

export function runOutText(medicine: Medicine): { day: string; rest: string } | null {
  const { days_left, runs_out_on, stock } = medicine;
  if (days_left === null || runs_out_on === null || stock === null) return null;
  const total = dailyTotalText(medicine);
  const rest = `${daysCountText(days_left)} ${total ? `at ${total}` : 'left'}`;
  return { day: formatDayLabel(runs_out_on), rest };
}

export function lastPackText(changes: readonly StockChange[], unit: MedicineUnit, today: string) {
  // This takes the first pack in the list, so it is the last one added only if the changes come
  // newest first.
  const pack = changes.find(({ kind, amount }) => kind === 'pack' && amount !== null);
  if (!pack || pack.amount === null) return null;
  const day = toIsoDate(pack.at);
  const when = day === today ? 'today' : `on ${formatDayLabel(day)}`;
  return `Last pack: ${amountWithUnit(pack.amount, unit)} ${when}`;
}

export function lowWarningText({ kind, low_days, low_count, unit }: Medicine): string | null {
  if (kind === 'scheduled') return `warns ${daysCountText(low_days)} before it runs out`;
  return low_count === null ? null : `warns at ${amountWithUnit(low_count, unit)}`;
}

export function stockPercent({ stock, pack_size }: Medicine): number | null {
  if (stock === null || pack_size === null || pack_size <= 0) return null;
  // Held between 0 and 100, because a stock can be below zero or larger than one pack: 12.5 of 30
  // gives 42, and 40 of 30 gives 100.
  return Math.min(100, Math.max(0, Math.round((stock / pack_size) * 100)));
}

export function afterSavingText(medicine: Medicine, pack: number, today = toIsoDate()): string {
  // An uncounted stock starts from 0, while a negative one is made up first: -1 and a pack of 30
  // give 29.
  const stock = (medicine.stock ?? 0) + pack;
  const count = stockCountText(stock, medicine.unit);
  const total = dailyTotal(medicine);
  // A date needs a fixed daily amount, so medicines taken as needed, at intervals or on certain
  // weekdays get the count alone.
  if (!total || medicine.paused || stock <= 0) return `After saving: ${count}.`;
  // Only full days count: 41 tablets at 2 a day last 20 days, not 20.5.
  const until = formatDayLabel(addDays(today, Math.floor(stock / total)));
  return `After saving: ${count}, enough until ${until}.`;
}

/**
 * The medicine's own pack size comes first, and the Set keeps it from appearing twice: 60 gives
 * 60, 30, 120.
 */
export const packSizeChoices = ({ pack_size }: Medicine): number[] => [
  ...new Set([...(pack_size ? [pack_size] : []), 30, 60, 120]),
];

/** The initial text of the input for a count. */
export const typedStock = ({ stock }: Pick<Medicine, 'stock'>): string =>
  stock === null ? '' : numberText(Math.max(0, stock));
