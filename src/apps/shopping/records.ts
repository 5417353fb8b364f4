import { isUnsaved } from '#/platform/randomId.ts';
import { formatShortDateEnGb, monthNames } from '#/ui/dates/dates.ts';
import { dotted } from '#/ui/kit/texts.ts';

/** A decimal number as text, with a point. The default currency is the euro. */
export interface PriceAmount {
  amount: string;
  currency?: string | undefined;
}

export const thingStageLabels = {
  looking: 'Looking',
  ready: 'Ready to buy',
  later: 'Later',
  bought: 'Bought',
  dropped: 'Dropped',
} as const;
export type ThingStage = keyof typeof thingStageLabels;

/** "bought" can't be chosen: it results from a purchase. */
export const chosenStages = ['looking', 'ready', 'later', 'dropped'] as const;
export type ChosenStage = (typeof chosenStages)[number];

/** An "item" is one exact product; a "need" is anything that meets its requirements. */
export type ThingKind = 'item' | 'need';
export type QuestionAnswer = 'not_yet' | 'keep_looking' | 'later' | 'drop';

export interface ShoppingThing {
  uuid: string;
  title: string;
  kind: ThingKind;
  stage: ThingStage;
  icon: string | null;
  quantity: ShoppingQuantity | null;
  /** The most that the user wants to pay. */
  amount: PriceAmount | null;
  lines: ShoppingThingLine[];
  not_like: string[];
  options: ShoppingOption[];
  /** The latest one comes last. */
  purchases: ShoppingPurchase[];
  picked_option: string | null;
  waiting_question: 'bought' | 'still' | null;
  stage_since: string;
  top_question: string | null;
  top_question_reason: string | null;
  no_prices_reason: string | null;
  search_url: string | null;
  search_shop: string | null;
  your_price: PriceAmount | null;
  chat_session_ids: string[];
  created_at: string;
  updated_at: string;
}

export interface ShoppingQuantity {
  minimum: number;
  maximum: number;
  unit: string;
}

export interface ShoppingThingLine {
  label: string;
  value: string;
  /** "you", "your sizes", or another text from the server. */
  origin: string;
}

export interface ShoppingOption {
  uuid: string;
  name: string;
  /** "favourite", "ruled_out" or "bought". Any other value means an ordinary option. */
  state: string;
  picked: boolean;
  price: PriceAmount | null;
  price_read_at: string | null;
  /** "typed" if the user entered it. Any other value means that it was read from a shop. */
  price_source: string | null;
  shop: string | null;
  shop_count: number | null;
  link: string | null;
  photo_url: string | null;
  description: string | null;
  lines: ShoppingOptionLine[];
  liked_note: string | null;
  ruled_out_reason: string | null;
  pack_size: number | null;
  pack_unit: string | null;
  created_at: string;
  price_readings: ShoppingPriceReading[];
}

export interface ShoppingOptionLine {
  label: string;
  /** "fits" or "not_met". Any other value means unknown. */
  state: string;
  words: string;
}

export interface ShoppingPriceReading {
  price: PriceAmount;
  read_at: string;
  shop: string;
  source: string;
}

export interface PurchaseBody {
  what: string;
  option_id: string | null;
  /** Defaults to 1. */
  quantity?: number | null | undefined;
  /** The total for all of them. */
  paid: PriceAmount | null;
  shop: string;
  on: string;
  account_id: number | null;
  note?: string | null | undefined;
  send_back_until?: string | null | undefined;
  source_chat?: string | null | undefined;
}

export interface ShoppingPurchase extends PurchaseBody {
  uuid: string;
  thing_id: string;
  account_name: string;
  /** The id of its transaction in Wallet. */
  expense_id: number | string | null;
}

export interface ShoppingMonth {
  /** The first day of the month. */
  month: string;
  amount: PriceAmount | null;
  bought: PriceAmount;
  planned: PriceAmount;
  left: number | null;
  things: ShoppingMonthThing[];
  purchases: ShoppingPurchase[];
}

export interface ShoppingMonthThing {
  thing_id: string;
  title: string;
  amount: PriceAmount;
}

export interface NewThing {
  title: string;
  kind: ThingKind;
  initial_option: NewOption | null;
}

export interface NewOption {
  name: string;
  link?: string | undefined;
  shop?: string | undefined;
}

/** The name of an option that the user added by its link. */
export const yourLink = 'Your link';

/** A new thing while it is on its way. */
export function listedThing(
  { initial_option: option, ...thing }: NewThing,
  uuid: string,
): ShoppingThing {
  const now = new Date().toISOString();
  return {
    stage: 'looking',
    ...{ icon: null, quantity: null, amount: null, your_price: null, waiting_question: null },
    ...{ lines: [], not_like: [], purchases: [], chat_session_ids: [] },
    ...{ picked_option: null, top_question: null, top_question_reason: null },
    ...{ no_prices_reason: null, search_url: null, search_shop: null },
    ...{ stage_since: now, created_at: now, updated_at: now },
    ...thing,
    uuid,
    options: option ? [listedOption(option, uuid)] : [],
  };
}

/** A new option while it is on its way. */
export const listedOption = ({ name, link, shop }: NewOption, uuid: string): ShoppingOption => ({
  ...{ uuid, name, link: link ?? null, shop: shop ?? null, state: 'found', picked: false },
  ...{ price: null, price_read_at: null, price_source: null, shop_count: null, photo_url: null },
  ...{ description: link ? yourLink : null, lines: [], liked_note: null, ruled_out_reason: null },
  ...{ pack_size: null, pack_unit: null, price_readings: [] },
  created_at: new Date().toISOString(),
});

/** A new purchase while it is on its way. */
export const listedPurchase = (
  body: PurchaseBody & Pick<ShoppingPurchase, 'thing_id'>,
  uuid: string,
): ShoppingPurchase => ({ ...body, uuid, account_name: '', expense_id: null });

/** A thing is bought once: until the server has listed that, no screen offers it again. */
export const isBeingBought = ({ purchases }: ShoppingThing) =>
  purchases.some(({ uuid }) => isUnsaved(uuid));

/** The server may omit empty lists, but the screens rely on them. */
export function withAllLists(thing: ShoppingThing): ShoppingThing {
  return {
    ...thing,
    lines: thing.lines ?? [],
    not_like: thing.not_like ?? [],
    purchases: thing.purchases ?? [],
    chat_session_ids: thing.chat_session_ids ?? [],
    options: thing.options.map((option) => ({
      ...option,
      lines: option.lines ?? [],
      price_readings: option.price_readings ?? [],
    })),
  };
}

export function thingUpdateBody(thing: ShoppingThing) {
  const { uuid, options, purchases, picked_option, ...dated } = thing;
  const { created_at, updated_at, stage_since, waiting_question, ...body } = dated;
  return body;
}
export type ThingBody = ReturnType<typeof thingUpdateBody>;

export function purchaseUpdateBody(purchase: ShoppingPurchase): PurchaseBody {
  const { uuid, thing_id, expense_id, account_name, ...body } = purchase;
  return { ...body, quantity: body.quantity ?? 1 };
}

export const thingPath = (uuid: string) => `/shopping/${encodeURIComponent(uuid)}`;

export const isRuledOut = (option: ShoppingOption) => option.state === 'ruled_out';

export const pickedOption = (thing: Pick<ShoppingThing, 'options' | 'picked_option'>) =>
  thing.options.find(({ uuid }) => uuid === thing.picked_option);

/** The option that represents the thing: the picked one or, for an item, the first one. */
export const shownOption = (thing: Pick<ShoppingThing, 'kind' | 'options' | 'picked_option'>) =>
  pickedOption(thing) ?? (thing.kind === 'item' ? thing.options[0] : undefined);

export const thingKindLabel = (kind: ThingKind) =>
  kind === 'need' ? 'Any that fits' : 'Exactly this';

export const lineValues = (thing: ShoppingThing, most?: number) =>
  dotted(...thing.lines.slice(0, most).map(({ value }) => value));

/** "2 or 3 pairs" */
export function formatQuantityRange({ quantity }: ShoppingThing): string {
  if (!quantity) return '';
  const { minimum, maximum, unit } = quantity;
  const count = minimum === maximum ? `${minimum}` : `${minimum} or ${maximum}`;
  return unit ? `${count} ${unit}` : count;
}

export const purchaseText = ({ quantity, what }: ShoppingPurchase) => `${quantity ?? 1} × ${what}`;

export const shortDate = (dayOrInstant: string) => formatShortDateEnGb(dayOrInstant);

export const shoppingMonthName = (day: string) => monthNames[Number(day.slice(5, 7)) - 1] ?? day;

export const optionOfLink = ({ hostname, href }: URL): NewOption => ({
  name: hostname,
  shop: hostname,
  link: href,
});
