/*
 * Fills a user's shopping list with sample things in many states: undecided, ready, put off,
 * dropped and bought. It writes through the same classes as the routes, so purchases also reach
 * Wallet, and dates are counted back from today to keep the sample fresh. The accounts of Wallet
 * must exist beforehand, or the purchases are written without expenses. Small helpers supply the
 * usual fields, and each call overrides what differs.
 */
import type { PreferenceBody } from '#/apps/shopping/preferences/records.ts';
import { type PurchaseBody, type ShoppingOption, yourLink } from '#/apps/shopping/records.ts';
import { addMonths } from '#/ui/dates/calendar.ts';
import type { Sample } from '../family.ts';
import { sampleDays } from '../sampling.ts';
import { Wallet } from '../wallet/wallet.ts';
import { Months } from './months.ts';
import { Preferences } from './preferences.ts';
import { Purchases } from './purchases.ts';
import { drawProduct, type Shape } from './samplePictures.ts';
import { type StoredThing, Things } from './things.ts';

/** Fixed ids, so that an address can refer to a thing of the sample. */
export const sampleThingId = (number: number) =>
  `5a3b1e00-0000-4000-8000-${String(900 + number).padStart(12, '0')}`;

const euros = (amount: string) => ({ amount, currency: 'EUR' });
/**
 * One wish for the thing. `origin` tells where it came from, here the user unless stated
 * otherwise.
 */
const must = (label: string, value: string, origin = 'you') => ({ label, value, origin });
/**
 * What an option offers for a wish with the same label, and whether that fits, is not met or is
 * unknown.
 */
const has = (label: string, words: string, state = 'fits') => ({ label, words, state });

/** What the flat at the harbour still needs, and what has been bought for it. */
export const writeSampleShopping: Sample = (services, userId) => {
  // `at` and `day` take a number of days ago, so a negative number lies in the future.
  const { at, day, today } = sampleDays(services);
  const things = new Things(services, userId);
  const accounts = new Wallet(services.store, userId).accounts();
  // Null if the user has no account of this name; purchases are then kept without an expense.
  const everyday = accounts.find(({ name }) => name === 'Everyday')?.id ?? null;

  // `rest` is spread last, so it can replace any default, even the price. The link is built from
  // the names: Harbour Goods becomes the host name harbourgoods under `.example`, a reserved
  // ending that leads to no real shop.
  const option = (
    name: string,
    amount: string,
    shop: string,
    picture: [Shape, number],
    rest: Partial<ShoppingOption> = {},
  ) =>
    things.newOption({
      name,
      shop,
      price: euros(amount),
      price_read_at: at(1, '18:10'),
      price_source: 'page',
      link: `https://${shop.toLowerCase().replace(/\W/g, '')}.example/${encodeURIComponent(name)}`,
      photo_url: drawProduct(...picture),
      created_at: at(9, '19:00'),
      ...rest,
    });
  // One moment serves for creation, update and stage, as if the thing had not been touched since.
  // `thing` comes last and may override it.
  const add = (number: number, daysAgo: number, thing: Parameters<Things['add']>[0]) => {
    const then = at(daysAgo, '00:30');
    return things.add({
      uuid: sampleThingId(number),
      created_at: then,
      updated_at: then,
      stage_since: then,
      ...thing,
    });
  };
  // The first option is the picked one; its id must be among the options, which this guarantees.
  const picked = (one: ShoppingOption, ...others: ShoppingOption[]) =>
    ({
      stage: 'ready',
      options: [one, ...others],
      picked_option: one.uuid,
    }) satisfies Partial<StoredThing>;
  // Buys the first option of the thing, so the order of the options decides what is bought. A
  // thing without options is bought under its title, with no price.
  const buy = (thing: StoredThing, daysAgo: number, rest: Partial<PurchaseBody> = {}) => {
    const [first] = thing.options;
    new Purchases(services, userId).add(thing.uuid, {
      what: first?.name ?? thing.title,
      option_id: first?.uuid ?? null,
      paid: first?.price ?? null,
      shop: first?.shop ?? '',
      on: day(daysAgo),
      account_id: everyday,
      ...rest,
    });
  };
  /** So that the month has purchases on any day on which the sample is written. */
  const thisMonth = (daysAgo: number) => Math.min(daysAgo, Number(today.slice(8)) - 1);

  // The first three labels repeat those of the lamp's wishes, so that each answer can be matched
  // to its wish. The shade is extra.
  const lamp = (height: string, dimmer: ReturnType<typeof has>, shade: string) => [
    has('Height', height),
    has('Light', 'Warm white'),
    dimmer,
    has('Shade', shade),
  ];
  // Shows a choice that is still open. Of the options, one is the favourite, one leaves a wish
  // unknown, one fails a wish and has a price in pounds, and two are ruled out: one for its three
  // legs, one because 139.00 is above the amount of 120.
  add(1, 2, {
    title: 'Floor lamp for the reading corner',
    kind: 'need',
    icon: 'icon:lamp',
    amount: euros('120'),
    lines: [
      must('Height', '1.4 to 1.7 m'),
      must('Light', 'Warm white'),
      must('Dimmer', 'Down to a glow'),
    ],
    not_like: ['Chrome', 'Three legs'],
    top_question: 'Does the Fennick take a dimmable bulb?',
    top_question_reason: 'It is the cheapest of the three, and its page does not say.',
    options: [
      option('Orla Arc, 1.6 m', '109.00', 'Harbour Goods', ['lamp', 28], {
        state: 'favourite',
        shop_count: 3,
        description: 'Oak stem with a heavy foot',
        liked_note: 'Matches the table',
        lines: lamp('1.6 m', has('Dimmer', 'Foot dimmer'), 'Linen'),
      }),
      option('Fennick Reader, 1.5 m', '74.50', 'Lampwright', ['lamp', 150], {
        lines: lamp('1.5 m', has('Dimmer', '', 'unknown'), 'Linen'),
      }),
      option('Tolvan Studio, 1.45 m', '82.00', 'Pennywick', ['lamp', 220], {
        price: { amount: '82.00', currency: 'GBP' },
        lines: lamp('1.45 m', has('Dimmer', 'On or off only', 'not_met'), 'Paper'),
      }),
      option('Brume Tripod', '95.00', 'Harbour Goods', ['lamp', 340], {
        state: 'ruled_out',
        ruled_out_reason: 'Three legs take too much floor',
      }),
      option('Halden Tall', '139.00', 'Lampwright', ['lamp', 60], {
        state: 'ruled_out',
        ruled_out_reason: 'Over the amount',
      }),
    ],
  });
  // Days ago and price in euros, oldest first. The last pair has to agree with the option below,
  // which costs 189 and was read one day ago.
  const readings = [
    [130, '219'],
    [104, '209'],
    [81, '229'],
    [55, '199'],
    [33, '205'],
    [12, '194'],
    [1, '189'],
  ] as const;
  // The wished price of 170 is below every reading, the lowest being 189, so the wish is still
  // unfulfilled.
  add(2, 6, {
    title: 'Sorrel Q45 headphones',
    kind: 'item',
    your_price: euros('170'),
    lines: [must('Colour', 'Slate blue')],
    options: [
      option('Sorrel Q45 headphones', '189', 'Wavecrest Audio', ['headphones', 215], {
        shop_count: 4,
        price_readings: readings.map(([daysAgo, amount]) => ({
          price: euros(amount),
          read_at: at(daysAgo, '18:10'),
          shop: 'Wavecrest Audio',
          source: 'page',
        })),
      }),
    ],
  });
  // The picked jacket costs more but meets both wishes; the cheaper one has no hood.
  add(3, 4, {
    title: 'Rain jacket for cycling',
    kind: 'need',
    amount: euros('130'),
    lines: [must('Size', 'M', 'your sizes'), must('Hood', 'Fits over a helmet')],
    ...picked(
      option('Skerry Shell', '89.90', 'Northmoor', ['jacket', 45], {
        lines: [has('Size', 'M'), has('Hood', 'Fits over a helmet')],
      }),
      option('Dunlin Light', '64.00', 'Spoke and Bell', ['jacket', 190], {
        lines: [has('Size', 'M'), has('Hood', 'No hood', 'not_met')],
      }),
    ),
  });
  // One pack of 6 already covers the minimum. At 17.50 a bulb comes to about 2.92.
  add(4, 1, {
    title: 'Warm light bulbs',
    kind: 'need',
    quantity: { minimum: 6, maximum: 8, unit: 'bulbs' },
    lines: [must('Socket', 'E27')],
    ...picked(
      option('Glimmet E27, pack of 6', '17.50', 'Harbour Goods', ['bulb', 42], {
        pack_size: 6,
        pack_unit: 'a bulb',
        lines: [has('Socket', 'E27')],
      }),
    ),
  });
  // A thing without options, for which nothing has been found yet.
  add(5, 34, {
    title: 'Balcony chair',
    kind: 'need',
    icon: 'icon:armchair',
    amount: euros('60'),
    lines: [must('Folds', 'Flat'), must('Weather', 'Can stay outside')],
  });
  // This option is made with `newOption` directly, because `option` would give it a price and a
  // picture, and the point here is that no price is known.
  add(6, 3, {
    title: 'Blackout curtains',
    kind: 'need',
    icon: 'icon:blinds',
    quantity: { minimum: 2, maximum: 2, unit: 'panels' },
    lines: [must('Drop', '245 cm'), must('Colour', 'Sand or grey')],
    no_prices_reason: 'They are made to measure: the shop names a price only for a width.',
    search_shop: 'Loomhouse',
    search_url: 'https://loomhouse.example/search?q=blackout',
    options: [
      things.newOption({
        name: 'loomhouse.example',
        shop: 'loomhouse.example',
        link: 'https://loomhouse.example/night',
        description: yourLink,
        created_at: at(3, '00:30'),
      }),
    ],
  });
  // Put off, so it does not count towards the plans of the month, which take only things that are
  // ready.
  add(7, 15, {
    title: 'Cabin bag for Lisbon',
    kind: 'need',
    stage: 'later',
    icon: 'icon:luggage',
    amount: euros('90'),
    lines: [must('Size', '55 × 40 × 20 cm')],
  });
  add(8, 27, { title: 'Bread maker', kind: 'need', stage: 'dropped' });

  // The stored thing is kept in a variable, because `buy` needs its id and its options.
  const kettle = add(9, 14, {
    title: 'Kettle',
    kind: 'need',
    lines: [must('Holds', '1.2 litres'), must('Body', 'Steel')],
    options: [
      option('Marlow Quiet', '44.90', 'Harbour Goods', ['kettle', 170]),
      option('Tindra Glass', '39.00', 'Pennywick', ['kettle', 265]),
    ],
  });
  // Bought for 44.90, the price of the first option. On the 2nd of a month, `thisMonth(3)` gives 1
  // day ago, and on the 1st it gives 0, so the purchase never slips into the month before. It can
  // be sent back for eleven more days.
  buy(kettle, thisMonth(3), { send_back_until: day(-11) });
  const socks = add(10, 45, {
    title: 'Wool socks',
    kind: 'need',
    lines: [must('Size', '41', 'your sizes')],
    options: [option('Northmoor Trail socks', '32.00', 'Northmoor', ['sock', 12])],
  });
  // No month has 36 days, so this purchase lies in an earlier one and leaves the current sum
  // alone.
  buy(socks, 36, { quantity: 3, note: 'Warm, and they dry overnight' });
  const cable = add(11, 10, {
    title: 'Extension lead, 5 m',
    kind: 'item',
    options: [option('Extension lead, 5 m', '12.95', 'Quay Hardware', ['cable', 100])],
  });
  // Together with the kettle, this makes 57.85 bought in the current month.
  buy(cable, thisMonth(6));
  const boxes = add(12, 20, {
    title: 'Moving boxes',
    kind: 'need',
    icon: 'icon:package',
    quantity: { minimum: 20, maximum: 25, unit: '' },
  });
  // Without options there is no price, and no account is named either, so this purchase gets no
  // expense in Wallet. Its date is not held within the month, so it may fall in the one before.
  buy(boxes, 17, { shop: 'Quay Hardware', account_id: null });

  // Set two months back to show that an amount carries on: the current month has none of its own
  // and finds this one.
  new Months(services, userId).setAmount(addMonths(today, -2), euros('250'));

  const preferences = new Preferences(services, userId);
  // By default a preference comes from the user and has neither words nor a sentiment; `rest`
  // replaces these where needed.
  const prefer = (
    group: PreferenceBody['group'],
    label: string,
    value: string,
    rest: Partial<PreferenceBody> = {},
  ) =>
    preferences.add({ group, label, value, words: null, sentiment: null, source: 'you', ...rest });
  prefer('size', 'Jackets', 'M', { words: 'L when a jumper goes under it' });
  // The same day as the purchase of the socks above, which were size 41. Change both together.
  prefer('size', 'Shoes', '41', { source: 'bought', source_date: day(36) });
  prefer('shop', 'Harbour Goods', 'For the flat', {
    sentiment: 'liked',
    source: 'bought',
    source_date: day(thisMonth(3)),
  });
  prefer('shop', 'Pennywick', 'Ships from abroad', { source: 'chat', source_date: day(9) });
  prefer('brand', 'Northmoor', 'Outdoor clothes', { sentiment: 'liked', words: 'Lasts for years' });
  prefer('brand', 'Voltik', 'Chargers', {
    sentiment: 'avoided',
    words: 'Two broke in a year',
    source: 'chat',
    source_date: day(21),
  });
  // Repeats the name and the day of the kettle purchase, so these must change along with it.
  prefer('owned', 'Kettle', 'Marlow Quiet', { source: 'bought', source_date: day(thisMonth(3)) });
};
