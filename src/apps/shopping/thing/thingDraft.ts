/*
 * Converts between a thing and the text draft of its edit form. `draftOfThing` fills the draft,
 * and `fieldsOf` checks it and converts it back, with `quantityOf` handling the three quantity
 * fields.
 */
import { currencyOf, parseAmount, parseCount } from '../prices.ts';
import type { ShoppingThing, ThingBody } from '../records.ts';

export type ThingDraft = ReturnType<typeof draftOfThing>;
type Edited = Pick<ThingBody, 'title' | 'amount' | 'quantity' | 'lines' | 'not_like'>;

/**
 * Each line's first index becomes its lasting key, which the form uses to tell rows apart.
 */
export const draftOfThing = ({ title, amount, quantity, lines, not_like }: ShoppingThing) => ({
  title,
  amount: amount?.amount ?? '',
  currency: currencyOf(amount),
  minimum: String(quantity?.minimum ?? ''),
  maximum: String(quantity?.maximum ?? ''),
  unit: quantity?.unit ?? '',
  lines: lines.map((line, key) => ({ key, line })),
  notLike: not_like.join('\n'),
});

/** The fields that an edit sends, or undefined while the draft is invalid. */
export function fieldsOf(draft: ThingDraft): Edited | undefined {
  const title = draft.title.trim();
  // Null clears the amount, while undefined marks text that can't be parsed and makes the whole
  // draft invalid.
  const amount = draft.amount.trim() ? parseAmount(draft.amount) : null;
  const quantity = quantityOf(draft);
  if (!title || amount === undefined || quantity === undefined) return undefined;
  return {
    title,
    amount: amount === null ? null : { amount, currency: draft.currency },
    quantity,
    lines: draft.lines
      .map(({ line }) => line)
      .filter(({ label, value }) => label.trim() && value.trim()),
    not_like: draft.notLike
      .split('\n')
      .map((entry) => entry.trim())
      .filter(Boolean),
  };
}

/** Null for no quantity, undefined for an invalid one. */
export function quantityOf(draft: ThingDraft) {
  if (!draft.minimum.trim()) return null;
  const minimum = parseCount(draft.minimum);
  // A blank maximum repeats the minimum, so "2" alone means 2 to 2.
  const maximum = parseCount(draft.maximum.trim() || draft.minimum);
  // The falsy checks reject 0 as well as text that isn't a count.
  if (!minimum || !maximum || maximum < minimum) return undefined;
  return { minimum, maximum, unit: draft.unit };
}
