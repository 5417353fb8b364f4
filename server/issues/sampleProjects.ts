/*
 * Describes four example projects as plain data, with their issues nested as a tree. Nothing here
 * holds an id or a calendar date: times are whole days counted back or forward from a day that the
 * reader of the data chooses, so the examples keep their age whenever they are used. In each
 * project `begun` is larger than every `done` and `cancelled` in it, which keeps an issue from
 * being closed before its project began. Keep that true when adding entries.
 */
import type { IssuePriority } from '#/apps/issues/records.ts';
import type { ProjectForm } from './bodies.ts';

/**
 * Only the name is required. `done` and `cancelled` count backwards and `due` counts forwards, so
 * `done: 3` is three days in the past and `due: 9` is nine days ahead; `due: 0` is the day itself.
 */
export interface SampleIssue {
  name: string;
  /**
   * Of these three names only 'Epic' is among the types that setup.ts gives to a user at the
   * start; the other two need a type of that name to be added.
   */
  type?: 'Epic' | 'Repair' | 'Idea';
  priority?: IssuePriority;
  description?: string;
  /** This many days ago. */
  done?: number;
  /**
   * Counted like `done`. No entry sets both, as an issue ends in one way or the other.
   */
  cancelled?: number;
  /** Its column on the board. */
  board?: 'waiting' | 'begun' | 'finished';
  /** In this many days. */
  due?: number;
  /**
   * Children have the same shape, so a tree may be of any depth. 'Get thirty boxes' is on the
   * third level.
   */
  under?: SampleIssue[];
}

/**
 * The form fields are the same ones that `saveProject` takes; `begun` and `issues` come on top and
 * are not part of a project form.
 */
export interface SampleProject extends ProjectForm {
  /** This many days ago. */
  begun: number;
  issues: SampleIssue[];
}

/**
 * The order of the entries matters. Counting from 1 and taking each parent before its children,
 * number 12 is 'Hand back the old keys' and number 14 is 'Measure the living room', which is what
 * #FLAT-12 and #FLAT-14 in the descriptions mean. An entry added or moved before them shifts these
 * numbers, and the texts must then follow.
 */
export const harbourFlat: SampleProject = {
  name: 'Harbour flat',
  key: 'FLAT',
  icon: 'icon:house',
  color: 6,
  begun: 170,
  issues: [
    {
      name: 'Move to the harbour',
      type: 'Epic',
      priority: 'high',
      board: 'begun',
      description:
        '# Why\nMore light, and ten minutes to the water.\n\n# Done when\nThe last box is flat and #FLAT-12 is done.',
      under: [
        {
          name: 'Pack the old flat',
          board: 'begun',
          under: [
            { name: 'Get thirty boxes', done: 16 },
            { name: 'Pack the books', done: 1, board: 'finished' },
            { name: 'Pack the kitchen', board: 'waiting', due: 9 },
            { name: 'Clear the cellar', priority: 'low' },
          ],
        },
        {
          name: 'Book a van for moving day',
          priority: 'urgent',
          board: 'begun',
          due: 0,
          description:
            'Two offers are left:\n\n- **Kranich Transporte:** €340, with two helpers\n- **Blue Cart:** €190, without\n\nThe sofa decides: see #FLAT-14.',
        },
        { name: 'Sign the lease', priority: 'high', done: 38 },
        { name: 'Pay the deposit', priority: 'high', done: 31 },
        { name: 'Have the post forwarded', board: 'waiting' },
        { name: 'Register the new address' },
        { name: 'Hand back the old keys', due: 22 },
      ],
    },
    {
      name: 'Make it a home',
      type: 'Epic',
      under: [
        {
          name: 'Measure the living room',
          board: 'begun',
          description: 'The sofa is 212 cm long. Does it fit under the window?',
        },
        { name: 'Paint the bedroom', board: 'waiting', priority: 'low' },
        { name: 'Order the internet line', done: 3, board: 'finished', priority: 'high' },
        { name: 'Find a lamp for the hall', priority: 'low' },
        { name: 'Herbs on the balcony', type: 'Idea', priority: 'low' },
      ],
    },
    { name: 'The kitchen tap drips', type: 'Repair', priority: 'high', board: 'waiting' },
    { name: 'Rent a storage room', cancelled: 2, board: 'finished' },
    { name: 'Fill the holes in the old walls', type: 'Repair' },
    { name: 'Give notice on the old flat', priority: 'urgent', done: 66 },
    { name: 'View the flat on Rope Lane', done: 74 },
    { name: 'Gather the papers for landlords', done: 101 },
    { name: 'Work out what rent I can carry', done: 143 },
  ],
};

/**
 * The closed issues are not sorted by age: the list runs back to 321 days and then starts again at
 * 11. Code that needs them by date has to sort them itself.
 */
export const everyday: SampleProject = {
  name: 'Everyday',
  key: 'DAY',
  icon: 'icon:sun',
  color: 3,
  begun: 360,
  issues: [
    {
      name: 'Two weeks in Lisbon',
      type: 'Epic',
      description: '# Why\nSun, tiles and no laptop.\n\n# Done when\nAll is booked and paid.',
      under: [
        { name: 'Choose the weeks', done: 24 },
        { name: 'Renew the passport', priority: 'high', board: 'begun' },
        { name: 'Compare night trains and flights' },
        { name: 'Find a room near the river' },
        { name: 'Learn fifty words of Portuguese', type: 'Idea', priority: 'low' },
      ],
    },
    { name: 'Hand in the tax return', priority: 'high', due: 40 },
    { name: 'Try out three bicycles', priority: 'low' },
    { name: 'Back up the photos', done: 9 },
    { name: 'Update the CV', priority: 'high', done: 45 },
    { name: 'Ask for a reference letter', done: 52 },
    { name: 'The zip of the winter coat', type: 'Repair', done: 87 },
    { name: 'Change the electricity contract', done: 94 },
    { name: 'Cancel the magazine', priority: 'low', done: 122 },
    { name: 'Sell the old desk', done: 129 },
    { name: 'Sort the insurance papers', done: 158 },
    { name: 'Join a choir', type: 'Idea', cancelled: 190 },
    { name: 'A present for Mum', done: 236 },
    { name: 'Renew the library card', priority: 'low', done: 321 },
    { name: 'Take the glass and the old cables away', priority: 'low', done: 11 },
    { name: 'Have photos taken for the passport', done: 20 },
    { name: 'Open a savings account', done: 59 },
    { name: 'The bicycle light flickers', type: 'Repair', done: 62 },
    { name: 'Return the drill to Mira', priority: 'low', done: 96 },
    { name: 'Find a cheaper phone plan', done: 125 },
    { name: 'Plan the weekend on the island', done: 212 },
    { name: 'Frame the two prints', type: 'Idea', priority: 'low', done: 268 },
  ],
};

/**
 * The key is given and not derived: from the name 'Health', `freeKey` in setup.ts would make HEAL.
 */
export const wellbeing: SampleProject = {
  name: 'Health',
  key: 'CARE',
  icon: 'icon:heart-pulse',
  color: 2,
  begun: 210,
  issues: [
    { name: 'Keep a headache diary for four weeks', board: 'begun' },
    { name: 'Find darker curtains', priority: 'low' },
    { name: 'Send the receipts to the insurer', done: 17 },
  ],
};

/**
 * Each issue here is done, the last one 150 days ago, so this project has nothing open.
 */
export const allotment: SampleProject = {
  name: 'Allotment',
  key: 'PLOT',
  icon: 'icon:sprout',
  color: 5,
  begun: 350,
  issues: [
    { name: 'Build a raised bed', done: 305 },
    { name: 'Sow beans and chard', done: 283 },
    { name: 'The shed door sticks', type: 'Repair', done: 251 },
    { name: 'Hand the plot over', done: 150 },
  ],
};
