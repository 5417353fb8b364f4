/*
 * Answers shopping questions mostly with cards, which a step returns as shopping blocks, followed
 * by a short sentence. One script records the chat on a single thing and shows its options, one
 * shows the month, and three more come from the showing factory, which differ only in pattern,
 * filter, kind of card and words. Apart from that link to the chat, the scripts just read.
 */
import { formatPriceWhole } from '#/apps/shopping/prices.ts';
import { isRuledOut, type ShoppingThing } from '#/apps/shopping/records.ts';
import type { ThingBlock } from '#/ui/app/reply.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Months } from '../../shopping/months.ts';
import { Things } from '../../shopping/things.ts';
import { call, type Script, say, think } from '../script.ts';

/**
 * The draft names its thing by this path, and the uuid in it is the key for the lookup.
 */
const thingAddress = /\bShopping: \/shopping\/([\da-f-]{36})/;

/** Replies to the draft from "Research in chat", and links the chat to the thing. */
const research: Script = {
  fits: ({ text }) => thingAddress.test(text),
  *reply({ services, owner, chatId, text }) {
    const id = thingAddress.exec(text)?.[1] ?? '';
    const things = new Things(services, owner);
    yield think('I cannot look into shops. What is saved about it is all that I can show.');
    const step = yield call('read_shopping_thing', { thing_id: id }, () => {
      // The change replaces the whole list, so the earlier chats are included. The Set keeps this
      // chat from being listed twice when the draft is sent again.
      const chats = new Set([...things.get(id).chat_session_ids, chatId]);
      return cardsOf([things.change(id, { chat_session_ids: [...chats] })], 'options');
    });
    if (step?.status !== 'ok') return void (yield say(`I could not read that. ${step?.error}`));
    const { title, options } = things.get(id);
    // Options that are ruled out are still stored, but not counted: five options with two ruled
    // out are three open ones.
    const open = options.filter((option) => !isRuledOut(option)).length;
    yield say(`**${title}** has ${plural(open, 'open option')}. I have no internet to find more.`);
  },
};

/**
 * What sets one showing script apart: asks recognises the message, among picks the things, show is
 * the kind of card, and words is said below the cards if there are any.
 */
interface Showing {
  example: string;
  asks: RegExp;
  show: ThingBlock['show'];
  among: (thing: ShoppingThing) => boolean;
  words: string;
}

/** Shows the last three updated things of a kind. */
const showing = ({ example, asks, show, among, words }: Showing): Script => ({
  example,
  fits: ({ text }) => asks.test(text),
  *reply({ services, owner }) {
    // Filters before it cuts, so the three are the latest of their kind and not what is left of
    // the latest three overall.
    const things = new Things(services, owner)
      .list()
      .filter(among)
      .sort((one, other) => other.updated_at.localeCompare(one.updated_at))
      .slice(0, 3);
    yield call('read_shopping_list', {}, () => cardsOf(things, show));
    yield say(things.length > 0 ? words : 'Shopping has nothing of that kind yet.');
  },
});

const month: Script = {
  example: 'How is my shopping this month?',
  fits: ({ text }) => /\bshopping\b.*\bmonth\b/i.test(text),
  *reply({ services, owner }) {
    // The card is given the same month that the sums belong to, so the two agree.
    const { month: first, bought, planned } = new Months(services, owner).get();
    yield call('read_shopping_month', { month: first }, () => ({
      output: { shopping_blocks: [{ show: 'month', month: first }] },
    }));
    yield say(
      `You have bought for **${formatPriceWhole(bought)}**, and ${formatPriceWhole(planned)} more is planned.`,
    );
  },
};

export const shoppingScripts = [
  research,
  month,
  showing({
    example: 'What am I shopping for?',
    asks: /\bwhat am i shopping for\b/i,
    show: 'options',
    among: ({ stage }) => stage === 'looking',
    words: 'These are the things you looked for last.',
  }),
  showing({
    example: 'What must my things to buy be like?',
    asks: /\bwhat must\b.*\bto buy\b/i,
    show: 'lines',
    // Narrower than the first showing: the thing must be a need as well as still being looked for.
    among: ({ kind, stage }) => kind === 'need' && stage === 'looking',
    words: 'This is what each of them must be.',
  }),
  showing({
    example: 'What did I buy lately?',
    asks: /\bwhat (did i buy|have i bought)\b/i,
    show: 'purchase',
    among: ({ stage }) => stage === 'bought',
    words: 'These are your latest purchases.',
  }),
];

/**
 * Builds the result of a step, one block for each thing in the given order. An empty list gives a
 * step without cards, and the caller puts that into words.
 */
export function cardsOf(things: ShoppingThing[], show: ThingBlock['show']) {
  const blocks = things.map(
    ({ uuid, title }): ThingBlock => ({ show, thing_id: uuid, title, option_ids: [] }),
  );
  return { output: { shopping_blocks: blocks } };
}
