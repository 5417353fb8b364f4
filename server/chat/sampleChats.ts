/*
 * Writes an owner's sample chats through the same functions that store real ones, but with dates
 * in the past. The inner function begin opens a chat and returns helpers that share one clock, so
 * the order of the calls sets the times of the messages. The short chats come from a table, the
 * longer ones are spelled out with finished tool steps that no script has played. Files, a
 * shopping thing and a wallet expense are looked up in the store, so their samples have to be
 * written first.
 */
import type { ChatItem, ChatSession, ChatToolStep } from '#/apps/chat/records.ts';
import { found, Refusal, type Sample, type Services } from '../family.ts';
import { asAt, sampleDays } from '../sampling.ts';
import { sampleThingId } from '../shopping/sample.ts';
import { Things } from '../shopping/things.ts';
import { Wallet } from '../wallet/wallet.ts';
import { addChatEvent, changeChat, chatsOf, createChat } from './chats.ts';
import { chatFilesOf, recordOf } from './files.ts';
import { addQuestion } from './question.ts';
import { endedStep, failedStep, startedStep, type Written } from './reply.ts';
import { addAnswer } from './runs.ts';
import { shortChats } from './sampleTalks.ts';
import { cardsOf } from './scripts/shopping.ts';

/** About twenty chats from five weeks, in every state that a chat can have. */
export const writeSampleChats: Sample = (services, owner) => {
  const { store, now } = services;
  const { at } = sampleDays(services);
  const minutesAgo = (minutes: number) =>
    new Date(now().getTime() - minutes * 60_000).toISOString();
  // The result follows the order of the stored files, not of the names. A name that is not stored
  // is left out without an error, and no names give an empty list.
  const filesNamed = (...names: string[]) =>
    chatFilesOf(store, owner)
      .list()
      .filter(({ name }) => names.includes(name))
      .map(recordOf);

  const begin = (title: string, created_at: string, given: Partial<ChatSession> = {}) => {
    const { id } = createChat(services, owner, { title, created_at, ...given });
    // The clock of this one chat. Created at 18:40:00, it dates the first question 18:40:45 and
    // the answer 18:40:52.
    let time = Date.parse(created_at);
    // Moves the clock as well as reading it, so each call makes everything after it later.
    const after = (seconds: number) => {
      time += seconds * 1000;
      return new Date(time).toISOString();
    };
    return {
      id,
      after,
      ask: (content: string, files = filesNamed()) =>
        addQuestion(services, owner, id, { content, files, skill: null }, after(45)),
      answer: (written: Partial<Written>) => addAnswer(services, owner, id, written, after(7)),
    };
  };

  for (const [daysAgo, title, question, content, given] of shortChats) {
    // The remainder spreads the chats over the hours from 10 to 20: 36 days ago gives 10 + 3, so
    // 13:15, and 20 days ago gives 19:15. A talk without a state passes undefined, which becomes
    // the empty default.
    const chat = begin(title, at(daysAgo, `${10 + (daysAgo % 11)}:15`), given);
    chat.ask(question);
    chat.answer({ content });
  }

  const flat = begin('The flat at the harbour', at(6, '18:40'), { pinned: true });
  // These names must be spelled exactly as in the sample files, or the question has no
  // attachments.
  const sent = filesNamed('Rental agreement.pdf', 'Harbour at dusk.png');
  flat.ask('This is the flat! Is there anything in the agreement that I should worry about?', sent);
  // This answer holds only reasoning and the steps that read the files; the text follows as an
  // answer of its own.
  flat.answer({
    reasoning: 'The usual traps are the deposit, the notice and costs on top of the rent.',
    activity: sent.map(({ id, path }) =>
      step('read', { path }, chatFilesOf(store, owner).get(id)?.page_texts.join('\n\n') ?? ''),
    ),
  });
  flat.answer({
    content: `Nothing in it is unusual. What it costs:

| | Amount | When |
| --- | --- | --- |
| Rent | 890.00 | by the third working day |
| Heating and water | 120.00 | monthly, in advance |
| Deposit | 1,780.00 | may be paid in three parts |

Two things to keep in mind:

- **Notice is three months**, in writing. Check the old flat's notice, or you pay for both.
- **Bicycles stand in the yard.** Plan for a good lock.

And that is a fine view.`,
  });
  const deep = { model_id: 'ostrel-deep' };
  // addAnswer takes the model from the chat at the time of the call. Changing it here leaves the
  // two answers above with the earlier model and affects only those below.
  changeChat(store, owner, flat.id, deep);
  // Four days on the chat's clock: from 18:40:59 six days ago to the same time two days ago, the
  // age of the moving list.
  addChatEvent(services, owner, flat.id, {
    ...{ kind: 'model', actor: 'user', detail: { label: 'Ostrel Deep' } },
    created_at: flat.after(4 * 86_400),
  });
  flat.ask('I have signed. Make me a list for the move.');
  // The item in the step is what links the answer to the file, since addAnswer collects the items
  // of all steps.
  flat.answer({
    activity: filesNamed('Moving list.md').map((file) =>
      step('write', { path: file.path }, file, {
        ...{ kind: 'file', action: 'created', id: file.id, title: file.name },
        href: `/chat/files/${file.id}`,
      }),
    ),
  });
  flat.answer({ content: 'Congratulations! The list is ready. Giving notice comes first.' });

  const lamps = begin('Three floor lamps', at(2, '20:15'));
  lamps.ask('Show me the floor lamps for the reading corner side by side.');
  // Taking two seconds from the chat's clock puts this change between the question at 20:15:45 and
  // the answer at 20:15:54. It also links the thing back to this chat.
  const lamp = new Things(asAt(services, lamps.after(2)), owner).change(sampleThingId(1), {
    chat_session_ids: [lamps.id],
  });
  // Built by the function that belongs to the shopping scripts, so the card here has the same
  // shape as theirs.
  const { output: cards } = cardsOf([lamp], 'options');
  lamps.answer({ activity: [step('read_shopping_thing', { thing_id: lamp.uuid }, cards)] });
  lamps.answer({ content: 'Here they are. The Orla Arc is the one you like best so far.' });

  // Counted back from now and not set to an hour of the day, so this chat stays a few hours old
  // whenever the sample is written.
  const weather = begin('When to go to Lisbon', minutesAgo(190), { unread: true });
  weather.ask('May or September for Lisbon? I want to walk a lot and swim a little.');
  weather.answer({
    reasoning: 'Walking wants mild days, swimming a warm sea. Both are worth looking up.',
    content: 'I will look up the usual weather first.',
    activity: [
      step('web_search', { query: 'Lisbon average temperature by month' }, { results }),
      step('read_page', { url: results[0].url }, { ...results[0], text: climate }),
    ],
  });
  weather.answer({
    content: `**Late September.** The heat is over, and the sea is at its warmest.

\`\`\`chart
${JSON.stringify(temperatures)}
\`\`\`

May is a little better for the hills, but the water is three degrees colder.`,
  });

  const receipts = begin('Two receipts', minutesAgo(75));
  // The first expense in the wallet's list, so that the chat speaks of a transaction that is
  // really there.
  const booked = new Wallet(store, owner).transactions().find(({ kind }) => kind === 'expense');
  const title = booked?.description ?? 'Lunch';
  // Started separately because failedStep, unlike the step helper, needs a step that has begun.
  // The refusal is only passed to it, not thrown.
  const paint = startedStep('record_transaction', { title: 'Wall paint', account: 'Moving' });
  receipts.ask(`Put “${title}” into Wallet, and 38.90 for wall paint from the Moving account.`);
  receipts.answer({
    activity: [
      step('get_wallet_overview', {}, { accounts: ['Everyday', 'Cash', 'Travel card'] }),
      step('record_transaction', { title }, booked?.amount ?? {}, {
        ...{ kind: 'transaction', action: 'created', id: String(booked?.id), title },
        href: '/wallet',
      }),
      failedStep(paint, new Refusal(404, 'There is no account called Moving.')),
    ],
  });
  receipts.answer({
    content: `“${title}” is in. The paint is not: you have no account called Moving. Shall I take Everyday?`,
  });
  // Set by hand: only storeReply derives 'waiting' from a closing question mark, and these answers
  // do not pass through it.
  changeChat(store, owner, receipts.id, { status: 'waiting' });

  // Its reply starts when the chats are first requested.
  begin('A room in Alfama', minutesAgo(1), { status: 'working' }).ask(
    'Look for a quiet room in Alfama for two weeks in September. Take your time.',
  );
};

/** For samples that add to these chats. */
export function sampleChatTitled({ store }: Services, owner: string, title: string): ChatSession {
  // Titles are compared exactly, so renaming a chat above also means changing the samples that ask
  // for it.
  const chats = chatsOf(store, owner).list();
  return found(
    chats.find((chat) => chat.title === title),
    title,
  );
}

/**
 * The last number grows with the tool's name and is the same on every run: 580 for 'read', 1000
 * for 'web_search'.
 */
const step = (name: string, input: object, output: unknown, item?: ChatItem): ChatToolStep =>
  endedStep(startedStep(name, input), { output, item }, 300 + name.length * 70);

/**
 * As a constant tuple, results[0] is known to exist, so the steps above can use it without a
 * check.
 */
const results = [
  {
    title: 'Lisbon through the year',
    url: 'https://climate.example/portugal/lisbon',
    snippet: 'Air and sea temperatures, hours of sun and days of rain for every month.',
  },
  {
    title: 'The best months for walking in Lisbon',
    url: 'https://walks.example/lisbon/seasons',
    snippet: 'Seven hills are kinder in spring and early autumn than in August.',
  },
] as const;

const climate = 'Summers are dry and warm. The Atlantic stays cool, and is warmest in September.';

/**
 * Each series needs one value per label, seven here. The reply relies on them: the sea has 16 in
 * May and 19 in September, the three degrees it mentions.
 */
const temperatures = {
  type: 'line',
  title: 'Lisbon, usual temperatures',
  unit: '°C',
  labels: ['Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct'],
  series: [
    { name: 'Afternoon', values: [20, 22, 26, 28, 29, 26, 22] },
    { name: 'Sea', values: [15, 16, 18, 18, 19, 19, 18] },
  ],
};
