/*
 * Describes the bodies that the wallet's routes accept, built from the field checks that the
 * server shares. The types are inferred from the same schemas, so code that takes a checked body
 * follows any change made here.
 */
import * as z from 'zod/mini';
import { isValidWalletAmount } from '#/apps/wallet/records.ts';
import * as field from '../schemas.ts';

const decoration = { icon: field.icon, color: field.color };
/**
 * Zero is refused here; the direction of the money comes from kind, not from a sign.
 */
const amount = field.amount.check(z.refine(isValidWalletAmount, 'Enter an amount above 0'));
/** Savings are dated at noon without a time zone: in UTC, that is the same day everywhere. */
const timestamp = z.pipe(
  z.pipe(
    z.string(),
    z.transform((text) => (text.endsWith('T12:00:00') ? `${text}Z` : text)),
  ),
  field.instant,
);

export const newAccount = z.object({
  name: field.name(100),
  currency: field.currency,
  account_type: z.enum(['bank', 'cash', 'credit']),
  ...decoration,
});
export type NewAccount = z.infer<typeof newAccount>;

export const newGoal = z.object({
  name: field.name(32),
  currency: field.currency,
  amount,
  ...decoration,
});
export type NewGoal = z.infer<typeof newGoal>;

export const newCategory = z.object({ account_id: z.int(), name: field.name(32) });

/**
 * A timestamp of 2026-03-09T12:00:00 reaches field.instant with a Z added; one with an offset is
 * passed on as it is. Whether the ids exist is left to Wallet.
 */
export const entry = z.object({
  account_id: z.int(),
  kind: z.enum(['expense', 'income', 'transfer']),
  amount,
  description: field.name(255),
  timestamp,
  destination_id: z.optional(z.int()),
  category_id: z.optional(z.int()),
});
export type Entry = z.infer<typeof entry>;
