/*
 * Holds the texts of sixteen small conversations as plain data, without any code that runs on them
 * here. The sample chats loop over the table and turn each row into a stored chat with one
 * question and one answer. Rows run from the oldest to the newest and no two share a day, so the
 * chats are also created in that order. Titles are all different, which matters because other
 * samples can look up a chat by its title and get the first match. The answers are Markdown, with
 * line breaks written as escapes.
 */
import type { ChatSession } from '#/apps/chat/records.ts';

/**
 * A row is read by position, so the order of these five parts matters more than their labels. The
 * days must be a whole number, since the hour is calculated from them and put into a time as text:
 * 5 gives 15:15, while 2.5 would give the unusable 12.5:15. The state is spread over the new
 * chat's fields last and would win over the title or date. It also has to name any special status
 * itself: the talk about salary ends with a question, but is waiting only because its row says so.
 */
type Talk = [
  daysAgo: number,
  title: string,
  question: string,
  answer: string,
  state?: Partial<ChatSession>,
];

/** The sample's chats with one question and one reply. */
export const shortChats: Talk[] = [
  [
    36,
    'First steps',
    'What can you help me with?',
    'With whatever you keep here: notes, meals, money, health. Just ask in your own words.',
    { read_only: true, status: 'settled' },
  ],
  [
    31,
    'A present for Sam',
    'Sam turns forty and has everything. Ideas under 50?',
    'Give a day in place of a thing: a bread-baking class, or the ferry out and lunch on the island.',
    { status: 'archived' },
  ],
  [
    27,
    'Flats to view',
    'What should I check at a viewing?',
    '- Open the taps and the windows.\n- Look behind furniture on outside walls.\n- Ask for last year’s heating bill.\n- Come back in the evening, and listen.',
    { status: 'archived' },
  ],
  [
    23,
    'Sourdough that stays flat',
    'My sourdough spreads out in the oven. Why?',
    'Most likely it rose for too long. Stop when the dough has grown by half, and let it rest in the fridge overnight.',
    { status: 'settled' },
  ],
  [
    20,
    'Which bicycle for the quay',
    'Six kilometres to town, flat, a lot of cobbles. What kind of bicycle?',
    'A city bicycle with **tyres of 42 mm or more** and hub gears. Wide tyres do more for cobbles than a sprung fork, and 450 is enough for a good used one. You will want a rain jacket too: it is in Shopping.',
  ],
  [
    17,
    'My CV, shorter',
    'My CV has three pages. What goes?',
    'Keep the last ten years in detail and give everything earlier one line. For each role, three results in place of a list of duties.',
    { status: 'settled' },
  ],
  [
    14,
    'Headaches after short nights',
    'I seem to get a headache whenever I sleep badly. How do I find out if that is true?',
    'Record both for four weeks, also on good days. Then compare the days after fewer than six hours with the rest. If the headaches become more frequent or change, show the record to a doctor.',
  ],
  [
    12,
    'Saving for Lisbon',
    'I need 1,800 by September. How much is that a month?',
    'With six months to go it is **300 a month**, less whatever you have put aside. Move it on pay day, before it can become something else.',
  ],
  [
    10,
    'Giving notice',
    'Write a short notice for my old flat.',
    '> Dear Ms Halden,\n>\n> I hereby give notice on my flat at 4 Mill Lane for the earliest possible date. Please confirm that date in writing, and suggest a day for handing over the keys.\n\nSend it so that you can prove it arrived.',
    { status: 'settled' },
  ],
  [
    8,
    'Portuguese for two weeks',
    'Teach me five phrases that I will really use.',
    '| Say | It means |\n| --- | --- |\n| Bom dia | Good morning |\n| Um café, por favor | A coffee, please |\n| Quanto custa? | How much is it? |\n| Onde fica…? | Where is…? |\n| A conta, por favor | The bill, please |',
  ],
  [
    7,
    'Sorting photos by day',
    'How do I list my photos by the day they were changed?',
    'In the folder, run:\n\n```sh\nls -lt *.jpg\n```\n\nThe newest come first; add `-r` to turn that round.',
    { status: 'settled' },
  ],
  [
    5,
    'What to ask for',
    'They want my salary expectation before the first talk. What do I say?',
    'Name a range whose lower end you would gladly take, and say that it depends on the role’s scope. What do you earn now?',
    { status: 'waiting' },
  ],
  [
    4,
    'Emptying the freezer',
    'Peas, spinach and two fillets of cod have to go before the move.',
    'Poach the cod in a pan of peas and stock tonight. The spinach goes into a lentil curry tomorrow, which is better still the day after.',
  ],
  [
    3,
    'Interview on Thursday',
    'Give me three good questions to ask at the end of an interview.',
    '1. What would I have to achieve for you to be glad in a year that you chose me?\n2. What did the team last change its mind about?\n3. Why is the role open?',
    { pinned: true },
  ],
  [
    2,
    'Plants for a windy balcony',
    'The balcony faces west, over the water. What survives there?',
    'Thrift, lavender, rosemary and grasses all take wind and salt. Use low, heavy pots, and water in the morning.',
  ],
  [
    1,
    'How many boxes',
    'Two rooms, a lot of books. How many boxes?',
    'About **twenty** ordinary ones, and a small one for every metre of books. Fill the big ones only so far that you can still lift them.',
    { unread: true },
  ],
];
