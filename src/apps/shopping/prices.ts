/*
 * Converts, formats and checks prices, and picks the price and summary to show for a thing.
 * Amounts travel as decimal text; sums and comparisons go through whole cents, and all formatting
 * ends in withDecimals. Typed text is either turned into a valid value or into undefined. The
 * labels for things and options rely on hasFullPrice, so a price without its source, shop or date
 * isn't shown as an option's price.
 */
import { formatShortDateEnGb } from '#/ui/dates/dates.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { currencyFormat } from '#/ui/money/money.ts';
import {
  formatQuantityRange,
  isRuledOut,
  lineValues,
  type PriceAmount,
  pickedOption,
  type ShoppingOption,
  type ShoppingThing,
  thingKindLabel,
} from './records.ts';

export const currencyOf = (price: PriceAmount | null | undefined) => price?.currency || 'EUR';

/**
 * Rounding is needed because 1.15 * 100 gives 114.99999999999999 in floating point.
 */
export const centsOf = ({ amount }: PriceAmount) => Math.round(Number(amount) * 100);

/**
 * Expects whole cents. For one of 6 at 2.50 in total, formatPriceEach rounds 41.67 to 42, which
 * becomes "0.42" here.
 */
export const priceOfCents = (cents: number, currency: string): PriceAmount => ({
  amount: (cents / 100).toFixed(2),
  currency,
});

/** "€12", "€12.50" */
export const formatPrice = (price: PriceAmount) =>
  withDecimals(price, Number.isInteger(Number(price.amount)) ? 0 : 2);

/** "€12.00" */
export const formatPriceCents = (price: PriceAmount) => withDecimals(price, 2);

/** "€13" for 12.50 */
export const formatPriceWhole = (price: PriceAmount) => withDecimals(price, 0);

/** The price of a single one. */
export const formatPriceEach = (price: PriceAmount, count: number) =>
  formatPriceCents(priceOfCents(Math.round(centsOf(price) / count), currencyOf(price)));

/**
 * Formats a zero just to take the sign out of its parts. Without a formatter for the currency, its
 * code is returned.
 */
export function currencySign(currency: string): string {
  const parts = currencyFormat(currency, 'en-IE')?.formatToParts(0);
  return parts?.find(({ type }) => type === 'currency')?.value ?? currency;
}

/** Converts an amount with a decimal point or comma to the format of the server. Undefined if invalid. */
export function parseAmount(typed: string): string | undefined {
  // Only the first comma is replaced. "2,5" becomes "2.5", but "1,234" becomes "1.234" and is
  // refused for its three decimals, so a thousands separator isn't mistaken for a decimal one.
  const amount = typed.trim().replace(',', '.');
  return /^\d{1,12}(\.\d{1,2})?$/.test(amount) ? amount : undefined;
}

/** A whole number of at least 1. */
export function parseCount(typed: string): number | undefined {
  return /^\d{1,9}$/.test(typed.trim()) && Number(typed) >= 1 ? Number(typed) : undefined;
}

export const amountHint = 'Enter an amount such as 12.50.';
export const countHint = 'Enter a whole number of at least 1.';

type PricedOption = ShoppingOption & { price: PriceAmount; price_read_at: string; shop: string };

/** A price is only used if it is known where and when it was found. */
export function hasFullPrice(option: ShoppingOption): option is PricedOption {
  // The type guard lets callers use price, shop and price_read_at without null checks.
  return Boolean(option.price && option.price_read_at && option.price_source && option.shop);
}

/** "Harbour Goods · 3 shops · read 3 Feb" */
export function priceSourceLabel(option: ShoppingOption): string {
  if (!hasFullPrice(option)) return 'No prices yet';
  const { shop, shop_count, price_source, price_read_at } = option;
  // The year is shown only if it isn't the current one.
  const isOld = new Date(price_read_at).getFullYear() !== new Date().getFullYear();
  const how = price_source === 'typed' ? 'You typed it' : 'read';
  return dotted(
    shop,
    shop_count != null && `${shop_count} shops`,
    `${how} ${formatShortDateEnGb(price_read_at, isOld)}`,
  );
}

/** The price of the picked option, else the most the user would pay, else the cheapest option that fits. */
export function thingPriceToShow(
  thing: ShoppingThing,
): { value: string; note?: string } | undefined {
  const picked = pickedOption(thing);
  // A picked option that is ruled out or lacks a full price doesn't end the search: the user's
  // maximum comes next.
  if (picked && !isRuledOut(picked) && hasFullPrice(picked)) {
    return { value: formatPrice(picked.price) };
  }
  if (thing.amount) return { value: formatPrice(thing.amount), note: 'up to' };
  const prices = thing.options
    .filter(hasFullPrice)
    .filter((option) => !isRuledOut(option) && fitsWholly(option, thing))
    .map(({ price }) => price)
    .sort((one, other) => centsOf(one) - centsOf(other));
  // Amounts in different currencies can't be ranked, so €20 and £9 together give no price at all.
  if (!prices[0] || new Set(prices.map(currencyOf)).size > 1) return undefined;
  return { value: formatPrice(prices[0]), note: 'from' };
}

/**
 * Strict on both sides: each line of the option must fit, and each requirement of the thing needs
 * a line with the same label. A requirement that the option says nothing about therefore rules out
 * its price.
 */
const fitsWholly = ({ lines }: ShoppingOption, thing: ShoppingThing) =>
  lines.every(({ state }) => state === 'fits') &&
  thing.lines.every(({ label }) => lines.some((line) => line.label === label));

/** "Any that fits · 2 or 3 pairs · up to €40" */
export function thingSummaryLine(thing: ShoppingThing): string {
  const { kind, stage, quantity, amount } = thing;
  const isBought = stage === 'bought';
  // Once bought, the requirements replace the quantity. Before that, they appear only for a need
  // that has neither a quantity nor an amount.
  return dotted(
    thingKindLabel(kind),
    isBought ? lineValues(thing, 2) : formatQuantityRange(thing),
    amount && `up to ${formatPrice(amount)}`,
    kind === 'need' && !isBought && !quantity && !amount && lineValues(thing, 2),
  );
}

function withDecimals(price: PriceAmount, decimals: number): string {
  const currency = currencyOf(price);
  const format = currencyFormat(currency, 'en-IE', decimals);
  // "coins" has no formatter, so 3 of them read "3 coins".
  return format?.format(Number(price.amount)) ?? `${price.amount} ${currency}`;
}
