/*
 * Describes the bodies, and the one query, that the shopping routes accept. The routes hand these
 * schemas to `readBody` and `readQuery`, and pass the outcome on to the classes for things,
 * purchases, months and preferences. The small schemas at the top are shared, so a limit changed
 * there changes in several bodies at once. Rules that need stored records, such as whether an
 * option belongs to a thing, are left to those classes.
 */
import * as z from 'zod/mini';
import { chosenStages } from '#/apps/shopping/records.ts';
import { parseHttpUrl } from '#/platform/addresses.ts';
import * as field from '../schemas.ts';

/**
 * A price without a currency is taken as euros: an amount of 12.50 alone becomes 12.50 EUR.
 */
const price = z.object({ amount: field.amount, currency: z._default(field.currency, 'EUR') });
const count = z.int().check(z.gte(1), z.lte(1e9));
const kind = z.enum(['item', 'need']);
const id = field.text(100);
const link = field
  .text(2083)
  .check(z.refine((text) => parseHttpUrl(text) !== undefined, 'This is not a web address'));
const remark = z.nullable(field.text(2000));
const listOf = <T extends z.ZodMiniType>(entry: T) => z.array(entry).check(z.maxLength(200));

export const newOption = z.object({
  name: field.name(255),
  shop: z.optional(field.text(255)),
  link: z.optional(link),
});

export const newThing = z.object({
  title: field.name(255),
  kind,
  initial_option: z.nullable(newOption),
});

/**
 * The nullable fields must still be present: null clears them, while a missing key is refused.
 * Keys that are not listed here, such as options and purchases, are dropped, so saving a thing
 * cannot overwrite them.
 */
export const thing = z.object({
  title: field.name(255),
  kind,
  stage: z.enum([...chosenStages, 'bought']),
  icon: field.icon,
  quantity: z.nullable(
    z
      .object({ minimum: count, maximum: count, unit: field.text(40) })
      .check(z.refine(({ minimum, maximum }) => minimum <= maximum, 'The most is below the least')),
  ),
  amount: z.nullable(price),
  your_price: z.nullable(price),
  lines: listOf(
    z.object({ label: field.text(80), value: field.text(1000), origin: field.text(80) }),
  ),
  not_like: listOf(field.name(1000)),
  top_question: remark,
  top_question_reason: remark,
  no_prices_reason: remark,
  search_url: z.nullable(link),
  search_shop: z.nullable(field.text(255)),
  chat_session_ids: listOf(id),
});

export const stage = z.object({ stage: z.enum(chosenStages) });
export const answer = z.object({ answer: z.enum(['not_yet', 'keep_looking', 'later', 'drop']) });
export const yourPrice = z.object({ price: z.nullable(price) });
export const favourite = z.object({ favourite: z.boolean() });
export const ruleOut = z.object({ reason: remark });

/**
 * `account_id` must be sent, with null for a purchase outside Wallet.
 */
export const purchase = z.object({
  what: field.name(255),
  option_id: z.nullable(id),
  quantity: z.nullish(count),
  paid: z.nullable(price),
  shop: field.text(100),
  on: field.day,
  account_id: z.nullable(z.int()),
  note: z.optional(remark),
  send_back_until: z.nullish(field.day),
  source_chat: z.nullish(id),
});

/**
 * Months are compared and stored as texts, so each needs one spelling: 2026-03-01 passes,
 * 2026-03-09 does not.
 */
const month = field.day.check(z.endsWith('-01', 'This is not the first day of a month'));
export const monthQuery = z.object({ month: z.optional(month) });
export const monthAmount = z.object({ month, amount: price });

export const preference = z.object({
  group: z.enum(['size', 'shop', 'brand', 'owned']),
  label: field.name(255),
  value: field.text(1000),
  words: remark,
  sentiment: z.nullable(z.enum(['liked', 'avoided'])),
  source: z.enum(['you', 'bought', 'chat']),
  source_date: z.nullish(field.day),
  source_chat: z.nullish(id),
});
