import * as z from 'zod/mini';
import { isCalendarDay } from '#/ui/dates/dates.ts';

/** Fields that all families validate in the same way. Import them with `import * as field`. */

/** Years that every screen can display and calculate with. */
const isOfOurTime = (text: string) => /^(19|2[01])\d\d-/.test(text);

/** `2026-03-09`, if it exists in the calendar. */
export const day = z
  .string()
  .check(z.refine((text) => isOfOurTime(text) && isCalendarDay(text), 'This is not a day'));

/** An instant with its offset. It is converted to UTC, so that stored ones can be compared as texts. */
export const instant = z.pipe(
  z.iso
    .datetime({ offset: true, error: 'This is not a moment' })
    .check(z.refine(isOfOurTime, 'This is not a moment')),
  z.transform((text) => new Date(text).toISOString()),
);

/** `07:30` */
export const clockTime = z
  .string()
  .check(z.regex(/^([01]\d|2[0-3]):[0-5]\d$/, 'This is not a time of day'));

/** `Europe/Lisbon` */
export const zone = z.string().check(z.refine(isZone, 'This time zone is not known'));

/** Money as a text with at most two decimals: 0 or more, and small enough to be summed exactly. */
export const amount = z
  .string()
  .check(z.regex(/^0*\d{1,12}(\.\d{1,2})?$/, 'Enter an amount such as 12.50'), z.maxLength(32));

export const currency = z.string().check(z.regex(/^[A-Z]{3}$/, 'This is not a currency'));

/** Weights, counts and other measures: 0 or more, and small enough to be summed. */
export const quantity = z
  .number()
  .check(z.gte(0, 'This cannot be below 0'), z.lte(1e9, 'This number is too large'));

/** The name of a record: trimmed, and not blank. */
export const name = (longest = 200) =>
  z
    .string()
    .check(
      z.trim(),
      z.minLength(1, 'This text is missing'),
      z.maxLength(longest, 'This text is too long'),
    );

/** Free text, kept as it was typed. */
export const text = (longest = 10_000) =>
  z.string().check(z.maxLength(longest, 'This text is too long'));

/** The name of an icon, not the picture itself; null for none. */
export const icon = z.nullable(z.string().check(z.maxLength(200, 'This is not an icon')));

/** An index in the palette; null for none. */
export const color = z.nullable(z.int().check(z.gte(0), z.lte(255)));

const knownZones = new Set<string>();

function isZone(timeZone: string): boolean {
  if (knownZones.has(timeZone)) return true;
  try {
    knownZones.add(new Intl.DateTimeFormat('en', { timeZone }).resolvedOptions().timeZone);
    return true;
  } catch {
    return false;
  }
}
