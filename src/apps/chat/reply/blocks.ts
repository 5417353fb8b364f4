/*
 * Turns the raw outputs of tool steps into checked blocks for the cards, and keeps the list of
 * changes from repeating what a card shows. Each reader first matches the tool's name, then passes
 * the output through `outputOf`, which answers with nothing unless the step succeeded and its data
 * fits the schema. Shopping blocks are then merged across steps, while company and viewing blocks
 * stay one per step. The `without…` filters must receive the same blocks or steps as the cards, or
 * a change could appear twice or not at all.
 */
import * as z from 'zod/mini';
import { parseHttpUrl } from '#/platform/addresses.ts';
import {
  type CompanyTrackingBlock,
  companyShelves,
  type ShoppingBlock,
  type WatchRecommendation,
} from '#/ui/app/reply.ts';
import type { ChatToolStep } from '../records.ts';
import type { SavedChange } from './changes.ts';
import { parseToolData } from './toolOutput.ts';
import { bareToolName } from './tools.ts';
import type { AssistantTurn } from './turns.ts';

/** One invalid block discards all blocks of its step. */
export function shoppingBlocksOfStep(step: ChatToolStep): ShoppingBlock[] {
  if (!shoppingTools.includes(bareToolName(step.name))) return [];
  return outputOf(step, shoppingOutput)?.shopping_blocks ?? [];
}

/**
 * The full name has to match here, so a prefixed `x__show_companies` gives no block, unlike the
 * shopping tools, whose prefix is removed first.
 */
export function jobsBlockOfStep(step: ChatToolStep): CompanyTrackingBlock | undefined {
  return jobsTools.includes(step.name) ? outputOf(step, jobsOutput) : undefined;
}

export function watchRecommendationOfStep(step: ChatToolStep): WatchRecommendation | undefined {
  return step.name === 'recommend_watch' ? outputOf(step, watchOutput)?.recommendation : undefined;
}

/**
 * `safeParse` doesn't throw on a misfit but leaves `data` undefined, so malformed output costs the
 * card and not the whole reply.
 */
const outputOf = <T>({ status, output }: ChatToolStep, shape: z.ZodMiniType<T>) =>
  status === 'ok' ? shape.safeParse(parseToolData(output)).data : undefined;

/**
 * For an item this is the bare id, because `withoutShownThings` compares it with the id of a
 * change. The `month:` prefix keeps months apart from items.
 */
export const shoppingBlockKey = (block: ShoppingBlock) =>
  block.show === 'month' ? `month:${block.month}` : block.thing_id;

/** One block per item or month: the last one, with the options of all. */
export function mergeShoppingBlocks(steps: readonly ChatToolStep[]): ShoppingBlock[] {
  // A `Map` keeps the place of a key when its value is replaced, so a card stays where its item
  // first appeared.
  const blocks = new Map<string, ShoppingBlock>();
  for (const block of steps.flatMap(shoppingBlocksOfStep)) {
    const key = shoppingBlockKey(block);
    // Earlier options come first and duplicates fall out: a block with options a and b, followed
    // by one with b and c, ends with a, b and c.
    const option_ids = [...new Set([blocks.get(key), block].flatMap(optionsOf))];
    blocks.set(key, block.show === 'month' ? block : { ...block, option_ids });
  }
  return [...blocks.values()];
}

const optionsOf = (block?: ShoppingBlock) =>
  block && block.show !== 'month' ? block.option_ids : [];

/** A card replaces the row of its change, except for a failed save, which only the row shows. */
export function withoutShownThings(changes: SavedChange[], blocks: readonly ShoppingBlock[]) {
  const shown = blocks.map(shoppingBlockKey);
  return changes.filter(
    ({ item, failed }) => failed || item?.kind !== 'shopping_thing' || !shown.includes(item.id),
  );
}

/**
 * Drops the rows of companies that a shelving card already covers. A change may also stand for a
 * whole shelf, with an id such as `shelf:watch`, so that form is added to the ids. Failed changes
 * stay, as above.
 */
export function withoutShelvedCompanies(changes: SavedChange[], steps: readonly ChatToolStep[]) {
  const shown = steps
    .map(jobsBlockOfStep)
    .filter((block) => block?.kind === 'jobs_shelved')
    .flatMap(({ company_uuids, shelf }) => [...company_uuids, `shelf:${shelf}`]);
  return changes.filter(
    ({ item, failed }) => failed || item?.kind !== 'job_company' || !shown.includes(item.id),
  );
}

/** What "Copy reply" copies, as Markdown. */
export function replyCopyText({ steps, content, items }: AssistantTurn): string {
  const recommendations = steps
    .flatMap((step) => watchRecommendationOfStep(step) ?? [])
    .map(({ title: { name, source_url }, reason }) =>
      [source_url ? `[${name}](${source_url})` : name, reason].join('\n'),
    );
  const links = items.map(({ title, href }) => `[${title}](${href})`);
  // Blank parts are removed before joining, so a reply without text leaves no gap between its
  // recommendations and its links.
  return [...recommendations, content, ...links].filter(Boolean).join('\n\n');
}

const shoppingTools = [
  'read_shopping_list',
  'record_shopping_purchase',
  'set_shopping_purchase_price',
  'read_shopping_month',
  'read_shopping_thing',
  'save_shopping_thing',
  'save_shopping_options',
  'rule_out_shopping_option',
  'pick_shopping_option',
];

/**
 * A month has to be given as its first day: `2026-03-01` fits, `2026-03-09` doesn't.
 */
const shoppingOutput = z.object({
  shopping_blocks: z.array(
    z.union([
      z.object({
        show: z.enum(['options', 'lines', 'purchase']),
        thing_id: z.guid(),
        title: z.string(),
        option_ids: z.array(z.guid()),
      }),
      z.object({ show: z.literal('month'), month: z.string().check(z.regex(/^\d{4}-\d\d-01$/)) }),
    ]),
  ),
});

const jobsTools = ['show_companies', 'show_sorting', 'shelve_companies', 'show_breakdown'];

const shelf = z.enum(companyShelves);
const anyText = z.nullish(z.string());
/**
 * An empty list is invalid, so the block is refused and no card without entries is drawn.
 */
const some = <T extends z.ZodMiniType>(entry: T) => z.array(entry).check(z.minLength(1));
const company = { company_uuid: z.string(), note: anyText };

/**
 * The `kind` in the data decides the shape, not the tool: each of the four tools may answer with
 * any of these.
 */
const jobsOutput = z.union([
  z.object({
    kind: z.literal('jobs_companies'),
    title: z.string(),
    why: anyText,
    rule_uuid: anyText,
    rule_name: anyText,
    companies: some(z.object({ ...company, ticked: z._default(z.boolean(), true) })),
    offered_shelves: some(shelf),
  }),
  z.object({
    kind: z.literal('jobs_sorting'),
    title: z.string(),
    companies: some(z.object({ ...company, suggested_shelf: shelf })),
  }),
  z.object({
    kind: z.literal('jobs_shelved'),
    company_uuids: some(z.string()),
    shelf,
    why: anyText,
    suggested_rule: z.nullish(
      z.object({
        name: z.string(),
        looks_for: z.string(),
        kind: z.enum(['never', 'not_my_kind', 'need_job']),
      }),
    ),
  }),
  z.object({ kind: z.literal('jobs_breakdown'), shelf }),
]);

const words = z.string().check(z.minLength(1));
/**
 * The default covers a missing list only; `null` is still invalid and would cost the whole
 * recommendation.
 */
const texts = z._default(z.array(z.string()), () => []);
/** With an invalid address, a card loses its picture or link, but is still shown. */
const webAddress = z.pipe(
  anyText,
  z.transform((text) => (text && /^https?:\/\//i.test(text) && parseHttpUrl(text) ? text : null)),
);

const watchOutput = z.object({
  recommendation: z.object({
    title: z.object({
      name: words,
      kind: z.enum(['movie', 'tv', 'anime']),
      year: z.nullish(z.int()),
      cover_url: webAddress,
      source_url: webAddress,
      genres: texts,
      cast: texts,
    }),
    reason: words,
    resolved: z.boolean(),
  }),
});
