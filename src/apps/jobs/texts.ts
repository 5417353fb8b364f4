/*
 * Words the fields of a listed role for display: its place, next step, fit, standing and pay.
 * Where a field is missing, a text leaves that part out, uses a fallback or is undefined, so
 * callers must be ready for no text at all. The pay texts all build on one amount format and one
 * currency lookup, whose symbols are cached for as long as the module lives.
 */
import { deviceDateText, toIsoDate } from '#/ui/dates/dates.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { type ListedRole, standingLabels } from './records.ts';

export const namesOf = (named: readonly { name: string }[]): string =>
  named.map(({ name }) => name).join(', ');

/** For a value that the server stores as null if there is none. */
export const textOrNull = (text: string): string | null => text || null;

/** "3 Feb", in the device's language. */
export const formatShortDate = (dayOrInstant: string): string =>
  deviceDateText(dayOrInstant, { day: 'numeric', month: 'short' });

/**
 * Keeps one decimal even for whole scores, so 7 becomes "7.0". Without a score the result is
 * undefined.
 */
export const fitText = ({ fit_score }: ListedRole) => fit_score?.toFixed(1);

/**
 * A standing that has no label is shown as it is stored.
 */
export const standingLabel = ({ standing }: ListedRole): string =>
  standingLabels[standing] ?? standing;

export const roleAtCompany = (job: ListedRole) => `${job.title} at ${job.company_name}`;

export function placeText({ location, work_mode, location_note }: ListedRole): string {
  // A work mode that the location already names isn't repeated, whatever its case: "Remote, UK"
  // with the mode "remote" shows the location alone.
  const namesMode = work_mode && location?.toLowerCase().includes(work_mode.toLowerCase());
  return dotted(location, !namesMode && work_mode, location_note) || 'Place not posted';
}

/** "Write to Ines, 3 Feb"; undefined for a closed role or a step without a day. */
export function nextStepText(job: ListedRole): string | undefined {
  if (!job.next_action_due || job.closed_reason) return undefined;
  return `${job.next_action || 'Next step'}, ${formatShortDate(job.next_action_due)}`;
}

/**
 * ISO dates sort correctly as text. The comparison is strict, so a step due today isn't late yet.
 */
export const isLate = ({ next_action_due, closed_reason }: ListedRole): boolean =>
  Boolean(next_action_due && !closed_reason && next_action_due < toIsoDate());

/** The scale is the same for all roles and currencies: 40,000 to 130,000 a year. */
export const payScalePercent = (amount: number): number =>
  Math.min(100, Math.max(0, ((amount - 40_000) / 90_000) * 100));

/** "£52.5k", "£800" */
export function payText(amount: number, currency?: string | null): string {
  return currencySymbol(currency) + shortAmount(amount);
}

/** "£50–65k", "£500–£900" */
function payRangeText(low: number, high: number, currency?: string | null): string {
  // An amount below 1,000 has no "k" that the two ends could share, so both are written in full
  // with their symbols.
  if (low < 1000 || high < 1000) return `${payText(low, currency)}–${payText(high, currency)}`;
  // Drops the "k" of the low end, since the high end carries it: "£50k" loses its last character
  // and "65k" follows, which gives "£50–65k".
  return `${payText(low, currency).slice(0, -1)}–${shortAmount(high)}`;
}

/** The offered pay and the word before it; undefined if no pay is posted. */
export function offeredPayText({
  pay_min,
  pay_max,
  pay_currency,
}: Pick<ListedRole, 'pay_min' | 'pay_max' | 'pay_currency'>) {
  // Compares with null and not for truthiness, so a pay of 0 counts as posted.
  if (pay_min === null) {
    return pay_max === null ? undefined : { lead: 'up to ', text: payText(pay_max, pay_currency) };
  }
  if (pay_max === null) return { lead: 'from ', text: payText(pay_min, pay_currency) };
  if (pay_min === pay_max) return { lead: '', text: payText(pay_min, pay_currency) };
  return { lead: '', text: payRangeText(pay_min, pay_max, pay_currency) };
}

/**
 * Sets a maximum of decimals and no minimum, so 52,500 gives "52.5k" but 50,000 gives "50k".
 */
const oneDecimal = new Intl.NumberFormat('en-GB', { maximumFractionDigits: 1 });
const shortAmount = (amount: number) =>
  amount < 1000 ? oneDecimal.format(amount) : `${oneDecimal.format(amount / 1000)}k`;

const symbols = new Map<string, string>();

function currencySymbol(currency: string | null | undefined): string {
  // Intl.NumberFormat throws a RangeError for a currency that isn't three letters. Such a text is
  // put before the amount as it is, and a missing currency gives an empty string.
  if (!currency || !/^[a-z]{3}$/i.test(currency)) return currency ?? '';
  // Reads the symbol from the parts of a formatted zero, but only the first time a code is met,
  // since creating a formatter is slow.
  const symbol =
    symbols.get(currency) ??
    new Intl.NumberFormat('en-GB', { style: 'currency', currency, currencyDisplay: 'narrowSymbol' })
      .formatToParts(0)
      .find(({ type }) => type === 'currency')?.value ??
    currency;
  symbols.set(currency, symbol);
  return symbol;
}
