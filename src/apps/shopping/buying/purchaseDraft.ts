import { toIsoDate } from '#/ui/dates/dates.ts';
import { currencyOf, parseAmount, parseCount } from '../prices.ts';
import {
  type PurchaseBody,
  type ShoppingOption,
  type ShoppingPurchase,
  type ShoppingThing,
  shownOption,
} from '../records.ts';

export type PurchaseDraft = ReturnType<typeof startPurchase>;

export function startPurchase(thing: ShoppingThing, purchase?: ShoppingPurchase) {
  // An edited purchase keeps its own option, since the picked one may not be what was bought.
  const base = purchase
    ? thing.options.find(({ uuid }) => uuid === purchase.option_id)
    : shownOption(thing);
  const price = purchase?.paid ?? base?.price;
  const quantity = purchase ? purchase.quantity : (thing.quantity?.minimum ?? base?.pack_size);
  return {
    option_id: purchase?.option_id ?? base?.uuid ?? null,
    what: purchase?.what ?? base?.name ?? thing.title,
    quantity: String(quantity ?? 1),
    paid: price?.amount ?? '',
    currency: currencyOf(price),
    shop: purchase?.shop ?? base?.shop ?? '',
    on: purchase?.on ?? toIsoDate(),
    account_id: purchase?.account_id ?? null,
  };
}

/** The fields that are filled in when an option is chosen. Without an option, something else was bought. */
export const fieldsOfOption = (option?: ShoppingOption): Partial<PurchaseDraft> => ({
  option_id: option?.uuid ?? null,
  what: option?.name ?? '',
  paid: option?.price?.amount ?? '',
  currency: currencyOf(option?.price),
  shop: option?.shop ?? '',
});

/** Undefined while the draft is incomplete or invalid. */
export function purchaseBody({ currency, ...draft }: PurchaseDraft): PurchaseBody | undefined {
  const what = draft.what.trim();
  const quantity = parseCount(draft.quantity);
  const amount = parseAmount(draft.paid);
  if (!what || !quantity || (draft.paid.trim() && !amount)) return undefined;
  return { ...draft, what, quantity, paid: amount ? { amount, currency } : null };
}
