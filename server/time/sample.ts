/*
 * Fills a user's account with five weeks of invented but plausible time. Categories and rules come
 * first, because entries and rules need the ids of categories. Then each day is given sittings at
 * the computer, which are gathered in a map, and some entries, which are saved at once. The random
 * numbers come from a fixed seed, and nothing is written that would lie after the present.
 */
import { weekdayFromMonday } from '../days.ts';
import type { Sample } from '../family.ts';
import { sampleDays, seededRandom } from '../sampling.ts';
import { drawIcon, type IconMark } from './sampleIcons.ts';
import { Tracker, type WindowSpan } from './tracker.ts';

/**
 * The first four apps are picked more often than the others, so their place in the list matters.
 */
const apps: {
  id: string;
  name: string | null;
  /**
   * With an empty list, the use is recorded without a title.
   */
  titles: string[];
  /**
   * The path of the category into which a rule sorts the app. Without it, the app's use stays
   * unsorted unless one of the rules written by hand below applies.
   */
  under?: string;
  icon?: [string, IconMark];
}[] = [
  {
    id: 'org.quay.Chisel',
    name: 'Chisel',
    titles: ['tide-tables', 'portfolio'],
    under: 'Work › Building',
    icon: ['3b6ea5', 'diamond'],
  },
  {
    id: 'org.quay.Gullwing',
    name: 'Gullwing',
    titles: ['Vacancies at the harbour', 'Trains to Lisbon', 'Used bicycles'],
    icon: ['d9772b', 'ring'],
  },
  {
    id: 'org.quay.Prompter',
    name: 'Prompter',
    titles: ['tests', 'ssh home'],
    under: 'Work › Building',
    icon: ['39414d', 'lines'],
  },
  {
    id: 'org.quay.Postbag',
    name: 'Postbag',
    titles: ['Inbox', 'Re: van on Saturday'],
    under: 'Work › Mail',
    icon: ['2f8f7a', 'lines'],
  },
  {
    id: 'org.quay.Inkpot',
    name: 'Inkpot',
    titles: ['Cover letter', 'CV'],
    under: 'Work › Applications',
    icon: ['7a5bb5', 'diamond'],
  },
  {
    id: 'org.quay.Palavra',
    name: 'Palavra',
    titles: ['At the market', 'Past tense'],
    under: 'Learning › Portuguese',
    icon: ['c2484f', 'ring'],
  },
  {
    id: 'org.quay.Tallysheet',
    name: 'Tallysheet',
    titles: ['Moving budget'],
    under: 'Home › The move',
  },
  {
    id: 'org.quay.Dogear',
    name: 'Dogear',
    titles: ['A short history of lighthouses'],
    under: 'Learning',
  },
  { id: 'org.quay.Floorplanner', name: 'Room Sketch', titles: ['Harbour flat'] },
  { id: 'org.quay.Natter', name: 'Natter', titles: ['Family', 'Climbing group'] },
  { id: 'org.quay.photo-shelf.desktop', name: null, titles: [] },
  { id: 'org.quay.Keyring', name: 'Keyring', titles: ['Unlock'] },
];

const minute = 60_000;

/** Five weeks at the computer, entries for time away from it, and the devices that recorded it. */
export const writeSampleTime: Sample = (services, userId) => {
  const tracker = new Tracker(services, userId);
  const { day, at, isPast } = sampleDays(services);
  const random = seededRandom('time');
  // Creates the category if it isn't there yet, so the paths in the list of apps need no
  // preparation.
  const idOf = (path: string) => tracker.resolve(path).id;

  // The areas are made before any path is resolved. Otherwise `resolve` would create them itself,
  // without these icons. The position in the list, 0 to 3, serves as the colour.
  Object.entries({
    Work: 'briefcase',
    Home: 'house',
    Health: 'heart',
    Learning: 'book-open',
  }).forEach(([name, icon], color) => {
    tracker.addCategory({ name, color, icon: `icon:${icon}`, parent_id: null });
  });
  const old = tracker.resolve('Learning › Guitar');
  // The copy brings along the current revision, which `changeCategory` compares with the stored
  // one.
  tracker.changeCategory(old.id, { ...old, archived: true });

  tracker.addRule({
    app_id: 'org.quay.Keyring',
    title_contains: null,
    action: 'ignore',
    category_id: null,
  });
  // Gullwing has no category of its own, so only its pages about vacancies are sorted and the rest
  // shows up as unsorted.
  tracker.addRule({
    app_id: 'org.quay.Gullwing',
    title_contains: 'Vacancies',
    action: 'category',
    category_id: idOf('Work › Applications'),
  });
  for (const { id, name, under, icon } of apps) {
    tracker.apps.save(id, { name, icon: icon ? { version: '1', png: drawIcon(...icon) } : null });
    if (under)
      tracker.addRule({
        app_id: id,
        title_contains: null,
        action: 'category',
        category_id: idOf(under),
      });
  }

  const spans = new Map<string, WindowSpan[]>();
  // Fills a stretch of time with windows, one directly after the other, either of a single app or
  // of changing ones. It stops at the present, and a start in the future adds nothing.
  const sit = (start: string, minutes: number, only?: string) => {
    let from = Date.parse(start);
    const end = Math.min(from + minutes * minute, services.now().getTime());
    while (from < end) {
      // Without `only`, no name matches, not even the one that is null. Half of the picks then
      // come from the first four apps and half from all twelve, so about two in three land on
      // those four.
      const app =
        apps.find(({ name }) => name === only) ??
        random.pick(random.chance(0.5) ? apps.slice(0, 4) : apps);
      const to = Math.min(end, from + random.between(3, 22) * minute);
      // `Tracker.spans` expects the UTC day on which a span starts. A sitting that crosses
      // midnight in UTC is therefore spread over two keys.
      const key = new Date(from).toISOString().slice(0, 10);
      spans.set(key, [
        ...(spans.get(key) ?? []),
        { app: app.id, title: random.pick(app.titles) ?? null, from, to },
      ]);
      from = to;
    }
  };
  // Runs from the oldest day to today, 35 days in all.
  for (let ago = 34; ago >= 0; ago -= 1) {
    const log = (path: string, from: string, to: string, note: string, source?: string) => {
      // Leaves out an entry that hasn't ended yet, so today only shows what has already happened.
      if (!isPast(at(ago, to))) return;
      tracker.addEntry(
        { category_id: idOf(path), started_at: at(ago, from), ended_at: at(ago, to), note },
        source,
      );
    };
    const isWeekday = weekdayFromMonday(day(ago)) < 5;
    sit(at(ago, '07:42'), 1);
    sit(at(ago, '08:12'), 8, 'Natter');
    sit(at(ago, '08:20'), 15, 'Palavra');
    sit(at(ago, '08:35'), random.between(50, 95));
    if (isWeekday) sit(at(ago, '10:25'), random.between(60, 110));
    if (isWeekday) sit(at(ago, '13:40'), random.between(70, 190));
    if (random.chance(0.6)) sit(at(ago, '20:15'), random.between(20, 70));
    // The hours of these entries are chosen so that they don't overlap, as `addEntry` would refuse
    // that and end the whole run.
    if (ago % 2 === 0) log('Health › Walking', '07:00', '07:35', 'Along the quay');
    if (ago % 3 === 2) log('Home › The move', '17:30', '18:45', 'Packing boxes');
    if (ago === 1) log('Work › Applications', '12:30', '13:10', 'Call about the interview', 'ai');
    // An archived category still accepts entries.
    if (ago === 30) log(old.path, '19:00', '19:45', 'Last lesson');
  }
  // Each day is saved once, when all its sittings are known.
  for (const [key, ofDay] of spans) tracker.spans.save(key, { spans: ofDay });

  const present = services.now().toISOString();
  for (const [name, kind, added, last_seen_at, revoked_at] of [
    ['Desk computer', 'computer', 35, present, null],
    ['Pocket phone', 'phone', 20, at(1, '22:10'), null],
    ['Old laptop', 'computer', 90, at(36, '18:00'), at(35, '09:30')],
  ] as const) {
    // `addDevice` stamps the present and returns a key, which is dropped here. The record is then
    // saved again with its earlier dates and the same hash.
    const { device } = tracker.addDevice({ name, kind });
    const keyHash = tracker.devices.get(device.id)?.keyHash ?? '';
    tracker.devices.save(device.id, {
      keyHash,
      device: { ...device, created_at: at(added, '09:00'), last_seen_at, revoked_at },
    });
  }
};
