/*
 * Runs saves against a test server over a line that loses, refuses or delays requests, and checks
 * that what was entered arrives once and overwrites nothing else. openPage gives a page its own
 * cache and a stubbed fetch, where one number per request decides its fate; send presses a save,
 * retry repeats the failed ones, and elsewhere reads or writes the server directly, as a second
 * device. The device map outlives a page, so close followed by restoreSaves on a new page plays a
 * reload. openPage replaces the global fetch, so the page opened last decides how requests fare.
 * onlineManager is shared by the tests too: one that goes offline has to go online again.
 */
import { onlineManager, QueryObserver } from '@tanstack/react-query';
import { beforeEach, expect, test, vi } from 'vitest';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { act, change, create, createRecord, mergeIntoNewest, remove, request } from './calls.ts';
import { hashOf } from './isSame.ts';
import { createQueryCache } from './queryCache.ts';
import { forgetOnceLeft, readAgain } from './readAgain.ts';
import { idsIn, listIn } from './recognition.ts';
import { factsOf, press, repeat, restoreSaves, type Save, unsaved } from './saves.ts';
import { type StoredSave, storeSave } from './savesOnDevice.ts';
import { addingAndSetting, attempt, type Call, listedIn, type Memory, sender } from './senders.ts';
import { getAccessToken } from './tokens.ts';

/** What this device keeps from one start to the next. */
const device = vi.hoisted(() => new Map<string, StoredSave>());
// Vitest moves vi.mock above the imports, so the map these functions use has to come from
// vi.hoisted. Saves are cloned on the way in, so what a page changes in its own objects afterwards
// doesn't reach the stored copy until it is stored again.
vi.mock('./savesOnDevice.ts', () => ({
  storeSave: vi.fn(async (save: StoredSave) => void device.set(save.id, structuredClone(save))),
  forgetSave: async (id: string) => void device.delete(id),
  // Each stored save is reported as held by some other page, so that a page opened later meets the
  // saves as left behind and not as its own.
  storedSaves: async () =>
    [...device.values()].map((save) => ({ ...save, holder: 'a closed page' })),
  // Hands out clones and leaves the map as it is: a save goes from the device only through
  // forgetSave.
  takeOverSaves: async () => structuredClone([...device.values()]),
}));
vi.mock('./windowHolds.ts', () => ({
  // Nothing is really held here, so the function that gives a name back has nothing to do.
  holdName: () => () => {},
  // Acts at once, as if the page that held the name were gone. A test therefore never waits for a
  // closed page to let go.
  whenNotHeld: (_name: string, act: () => Promise<void>) => act(),
}));

const expenses = '/api/v1/wallet/transactions';
const settings = '/api/v1/health/settings';

interface Settings {
  water_goal_ml: number;
  water_containers: { name: string; size_ml: number; icon: string }[];
}

/**
 * A mutation that is paused for want of a network has the status "pending" too, so this is also
 * true for a save that is only waiting.
 */
const isUnderWay = ({ state }: Save) => state.status === 'pending';
/**
 * Taken before beforeEach replaces the global one. pause and the replacement itself need the real
 * timer; the replacement would otherwise call itself.
 */
const realTimeout = setTimeout;
/**
 * Counts real milliseconds, while a pause in the program lasts a hundredth: 1000 there are over
 * after 10 here.
 */
const pause = (milliseconds: number) => new Promise((goOn) => realTimeout(goOn, milliseconds));

/** The same numbers for the same seed. */
function chances(seed: number): () => number {
  let state = seed * 2_654_435_761;
  return () => {
    // "| 0" keeps the state a 32-bit integer. Without it the sum would grow past what a number
    // holds exactly, and the bit operations below would work on rounded values.
    state = (state + 0x6d2b79f5) | 0;
    const mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    // ">>> 0" makes the mixed bits unsigned, from 0 to 2 ** 32 - 1, so the result is at least 0
    // and always below 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

let server: ReturnType<typeof connectToTestServer>;
// Runs before each test, so a test may leave its own setTimeout behind: the next one starts with
// the quick timer again, an empty device and a new connection to the server.
beforeEach(async () => {
  device.clear();
  // The program's own pauses pass a hundred times as fast.
  vi.stubGlobal('setTimeout', (act: () => void, delay = 0) => realTimeout(act, delay / 100));
  server = connectToTestServer();
  await signIn();
});

/** A request from another device, which has a good line. */
async function elsewhere<Data>(url: string, data?: object): Promise<Data> {
  // The token is the one the page uses, so both devices belong to the same user and see the same
  // records.
  const headers = {
    Authorization: `Bearer ${getAccessToken()}`,
    'Content-Type': 'application/json',
  };
  // Without data this stays undefined, spreading it adds nothing, and the request is a GET. With
  // data it is a PUT of the whole object.
  const init = data && { method: 'PUT', body: JSON.stringify(data) };
  // Goes to the server's app and not through fetch, so neither a bad line nor a closed page
  // touches it. The answer wraps its content in "data", which is taken off here.
  return (await (await server.app.request(url, { headers, ...init })).json()).data;
}

/** A page whose requests may be refused, or get lost on the way there or back. */
function openPage(next: () => number) {
  const cache = createQueryCache();
  // isBad says whether numbers are drawn for the requests; isOpen says whether the page still
  // exists. Tests change both while requests are on their way, so they are read at the moment they
  // matter.
  const line = { isBad: true, isOpen: true };
  const arriving = new Set<unknown>();
  // Remembers what the server has begun to work on, so that close can wait for it even though the
  // page no longer hears the answer.
  const reach = async (address: string, init: RequestInit) => {
    const answer = server.app.request(address, init);
    arriving.add(answer);
    return answer;
  };
  // One number settles a request. With 0.05 it never reaches the server; with 0.15 a write gets a
  // 500 and changes nothing; with 0.3 the server carries it out but the page isn't told; from 0.4
  // on it is answered. The limits in the tests' numbers depend on these.
  vi.stubGlobal('fetch', async (address: string, init: RequestInit) => {
    // On a good line no number is drawn: the chance is 1, which is above each limit below.
    const chance = line.isBad ? next() : 1;
    // Up to 4 ms, longer for a higher number, so requests that are sent together can arrive in
    // another order.
    await pause(chance * 4);
    const answer = async () => {
      // Looked at after the delay: a request that was still waiting when the page closed doesn't
      // reach the server any more.
      if (!line.isOpen || chance < 0.1) throw new TypeError('It never arrived.');
      // A GET is left out, so a read with 0.15 goes on to the server and loses its answer below
      // instead of getting a 500.
      if (chance < 0.2 && init.method !== 'GET') return new Response('{}', { status: 500 });
      const answered = await reach(address, init);
      // Thrown only after the server has answered, so a write has taken effect although the page
      // sees the same kind of error as for one that never arrived. Telling these two apart is what
      // the program has to manage.
      if (chance < 0.4) throw new TypeError('Its answer was lost.');
      return answered;
    };
    // Once the page is closed, the promise that finally returns never settles, so neither an
    // answer nor a failure gets through. While it is open, "true" is returned and the outcome
    // passes unchanged.
    return answer().finally(() => line.isOpen || new Promise(() => {}));
  });
  const send = (call: Call, knownIds?: string[], memory: Memory = {}) => {
    // knownIds is left out if none were given, because an absent list means that the page hadn't
    // loaded it, while an empty one means that there was nothing in it.
    const facts = {
      source: '',
      call,
      memory: { ...memory, ...(knownIds && { knownIds }) },
      changes: [],
      message: '',
    };
    // The tests read a failure from the cache. Without this catch the rejected answer would count
    // as an unhandled error and fail the run.
    press(cache, {}, facts, {}).answer.catch(() => {});
  };
  // Repeats only what has failed. A save that is pending is left to go its own way, so calling
  // this too early does nothing to it.
  const retry = () => {
    for (const save of unsaved(cache)) if (save.state.status === 'error') repeat(cache, save);
  };
  /** A request on its way arrives before the next page has opened. */
  const close = async () => {
    // Has to come first: requests that are still in their delay are then dropped, and what the
    // page would hear after this no longer reaches it.
    line.isOpen = false;
    cache.clear();
    // Longer than the 4 ms a request can be delayed, so by now each one has either been handed to
    // the server, and is in "arriving", or been dropped.
    await pause(5);
    await Promise.all(arriving);
  };
  return { cache, line, send, retry, close };
}

/** Somebody adds expenses, some of them equal, and changes containers, while another device sets the goal. */
async function play(seed: number) {
  // The steps and the line draw from this one sequence, so which of them gets a number also
  // depends on when the requests fall between the steps. The log tells what the steps really were.
  const next = chances(seed);
  const log: string[] = [];
  const names = ['Cup', 'Flask', 'Jug', 'Mug'];
  const water_containers = names.map((name) => ({ name, size_ml: 250, icon: 'icon:glass-water' }));
  // All courses run against the same server, so the containers are put back to four at the start
  // of each; the goal is kept as the course before left it.
  const before = { ...(await elsewhere<Settings>(settings)), water_containers };
  await elsewhere(settings, before);
  const idsThere = async () => idsIn(listIn(await elsewhere(expenses)));
  // Expenses from earlier courses are still there. Their ids are noted to leave them out of the
  // count at the end.
  const earlier = await idsThere();
  /** What the page has listed when it was opened. */
  let known = earlier;
  const added: string[] = [];
  let goal = before.water_goal_ml;
  let shown = before;
  let page = openPage(next);
  for (let step = 0; step < 14; step += 1) {
    // A step whose extra condition fails falls through to the next branch: with 0.5 and only two
    // containers left, the other device sets the goal, or, if a save is under way, the page
    // retries. From 0.9 on the step only waits.
    const chance = next();
    if (chance < 0.4) {
      // Two descriptions for many additions, and the same amount and time for each, make equal
      // expenses likely. Only their ids tell them apart.
      const description = next() < 0.6 ? 'Bread' : 'Milk';
      log.push(`adds ${description}`);
      added.push(description);
      const entry = { account_id: 1, kind: 'expense', amount: '3.00', description };
      const data = { ...entry, timestamp: '2026-03-09T11:00:00.000Z' };
      // Sometimes the list isn't loaded yet.
      page.send(create({ url: expenses, data }), next() < 0.8 ? [...known] : undefined);
    } else if (chance < 0.55 && shown.water_containers.length > 2) {
      // The first row is dropped. For an odd seed another takes its place, so the list keeps its
      // length of four; for an even one it shrinks until two are left and the condition above
      // stops it.
      const [first, ...rest] = shown.water_containers;
      const name = next() < 0.5 ? 'Cup' : 'Pot';
      // Not both: without an id, one that was renamed can't always be told from a new one.
      const renamed = seed % 2 ? [{ name, size_ml: 250, icon: 'icon:glass-water' }] : [];
      log.push(`replaces ${first?.name} with ${renamed[0]?.name}`);
      const to = { ...shown, water_containers: [...renamed, ...rest] };
      page.send(change({ url: settings, method: 'PUT', from: shown, to }));
      // The page goes on from what it shows, whether or not the save has arrived. The next change
      // therefore starts from a state the server may not have yet.
      shown = to;
      // These settings are sent whole: nothing helps against a change between reading and writing them.
    } else if (chance < 0.65 && !unsaved(page.cache).some(isUnderWay)) {
      // Reads the newest settings and changes only the goal, so containers that the page has saved
      // stay as they are. The goal differs for each step, 1300 for step 3, so a stale one would be
      // noticed at the end.
      const now = await elsewhere<Settings>(settings);
      goal = 1000 + 100 * step;
      await elsewhere(settings, { ...now, water_goal_ml: goal });
      log.push(`another device sets ${goal}`);
    } else if (chance < 0.8) {
      log.push('retries');
      page.retry();
    } else if (chance < 0.9) {
      log.push('reloads');
      // The list is read only after the old page is closed, when its last requests have arrived,
      // and before the stored saves are restored. This way it is what a reloaded page would have
      // listed.
      await page.close();
      page = openPage(next);
      known = await idsThere();
      await restoreSaves(page.cache, async () => {});
    }
    // Up to 8 ms, while a request is delayed by up to 4, so some steps meet requests that are
    // still on their way and others don't.
    await pause(next() * 8);
  }
  // From here on nothing is lost, so what is left has to go through within 20 rounds. If it
  // doesn't, the loop still ends and isOver reports it.
  page.line.isBad = false;
  for (let round = 0; round < 20 && unsaved(page.cache).length > 0; round += 1) {
    await pause(20);
    page.retry();
  }
  // Descriptions are compared, sorted and with repetitions: ['Bread', 'Bread', 'Milk'] shows both
  // a lost and a doubled expense, whatever the order in which they arrived.
  const made = (await elsewhere<{ id: string; description: string }[]>(expenses)).filter(
    ({ id }) => !earlier.includes(String(id)),
  );
  // The page never changed the goal, so the one last set by the other device must have survived
  // the page's own writes of the containers.
  const { water_goal_ml, water_containers: left } = await elsewhere<Settings>(settings);
  return {
    log: `${log.join(', ')}${unsaved(page.cache).map((one) => `; left: ${factsOf(one).reason}`)}`,
    isOver: unsaved(page.cache).length === 0 && device.size === 0,
    made: made.map(({ description }) => description).sort(),
    added: added.sort(),
    settings: { water_goal_ml, left: left.map(({ name }) => name) },
    wanted: {
      water_goal_ml: goal,
      left: shown.water_containers.map(({ name }) => name),
    },
  };
}

test('whatever the line does, everything is saved once, and nothing else changes', async () => {
  // The courses run one after another, since they share the server, the device and the global
  // fetch.
  for (let seed = 1; seed <= 40; seed += 1) {
    const { log, isOver, made, added, settings, wanted } = await play(seed);
    // The log is part of the message, so a course that fails shows its steps and the reasons for
    // what was left.
    expect({ isOver, made, settings }, `course ${seed}: ${log}`).toEqual({
      isOver: true,
      made: added,
      settings: wanted,
    });
  }
});

test('an answer that shows the whole parent leaves what is new there to the saves that made it', async () => {
  // With 0.3 requests reach the server and their answers are lost, so the page can't know whether
  // the first exercise was added.
  const page = openPage(() => 0.3);
  const [exercise] = await elsewhere<{ uuid: string }[]>('/api/v1/fitness/exercises');
  const data = { exercise_id: exercise?.uuid };
  // Sent directly, because elsewhere can only read or PUT, and the workout has to exist before the
  // page adds to it.
  const begun = await server.app.request('/api/v1/fitness/workouts', {
    method: 'POST',
    headers: { Authorization: `Bearer ${getAccessToken()}`, 'Content-Type': 'application/json' },
    body: '{}',
  });
  const { uuid } = (await begun.json()).data;
  const url = `/api/v1/fitness/workouts/${uuid}`;
  const add = () => page.send(create({ url: `${url}/exercises`, data, listed: { url } }), [uuid]);
  add();
  // The line may turn good only after the first addition has failed; otherwise a further attempt
  // of its own could succeed.
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  page.line.isBad = false;
  add();
  // The answer to the second addition shows the workout with its exercises. If that save took the
  // other new one for something settled, the first would vanish from here without having been
  // confirmed.
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(1));
  page.retry();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  // An array in toMatchObject has to have the same length, so a third exercise from the retry
  // would fail as surely as a missing one.
  expect(await elsewhere(url)).toMatchObject({ exercises: [data, data] });
});

/** The first of two equal additions never arrives. Tried again, it must not be found in the second. */
async function addTwice([first, second]: [Call, Call], read: () => Promise<object[]>) {
  const [answered, isLost] = [1, 0.05];
  // One number is used up for each request, in order, and once they run out the requests are
  // answered. They fit the requests the first addition sends: if the program came to send one more
  // or fewer, the loss would fall on another request.
  const line = [isLost, answered, answered, isLost, answered];
  const page = openPage(() => line.shift() ?? answered);
  const known = idsIn(await read());
  // Both saves get the ids from before either was sent, each in an array of its own. To both of
  // them, what the other adds is therefore new.
  page.send(first, [...known]);
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  page.send(second, [...known]);
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(1));
  // Measured and not assumed, since one save may add several: for bread and milk together it is 2,
  // and after the retry there must be 4 more than at first. A retry that took the other's records
  // for its own would leave it at 2.
  const added = (await read()).length - known.length;
  page.retry();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  expect(await read()).toHaveLength(known.length + 2 * added);
}

/**
 * The time is fixed, so two expenses with the same description are equal in all they send.
 */
const expense = (description: string) => ({
  url: expenses,
  data: {
    ...{ account_id: 1, kind: 'expense', amount: '3.00', description },
    timestamp: '2026-03-09T11:00:00.000Z',
  },
});
const readExpenses = async () => listIn(await elsewhere(expenses));

test('an addition that failed is not found in an equal one whose answer told no id', async () => {
  const [dish] = listIn(await elsewhere('/api/v1/grocery/prepared-food/')) as { id: string }[];
  const url = `/api/v1/grocery/prepared-food/${dish?.id}`;
  const data = { portions: 1, notes: null };
  // What is eaten is listed inside the dish, under "activities", so the additions are looked for
  // and counted there and not in a list with an address of its own.
  const eating = create({ url: `${url}/consume`, data, listed: { url, part: 'activities' } });
  await addTwice([eating, eating], async () => listIn(await elsewhere(url), 'activities'));
});

test('an addition that failed is not found in an equal one that was sent in another way', async () => {
  const adding = listedIn({ queryKey: ['expenses'] }, create(expense('Bread')));
  // Both send the same expense; only "about" differs. Comparing whole calls would not show that
  // the two can be mistaken for each other.
  await addTwice([adding, { ...adding, about: 'another way' }], readExpenses);
});

test('an addition that failed is not found among several that were made in one save', async () => {
  const sendAll = sender(
    'expenses',
    async ({ all }: { all: ReturnType<typeof expense>[] }, memory, once) => {
      // The records are made one after another, so if the first is lost the save fails before the
      // second is sent.
      for (const one of all) await once(one, () => createRecord(one, memory));
    },
  );
  const adding = sendAll({ all: [expense('Bread'), expense('Milk')] });
  await addTwice([adding, adding], readExpenses);
});

test('an addition that failed is not found in what a save has made that has failed since', async () => {
  const addAndGoOn = sender(
    'expense and more',
    async (_: object, memory, once) => {
      await once('expense', () => createRecord(expense('Bread'), memory));
      // Fails at each attempt, after the expense was made. The save never counts as done, and yet
      // its expense must not be taken for that of the other save.
      throw new Error('The rest is refused.');
    },
    () => expenses,
  );
  const [answered, isLost] = [1, 0.05];
  const line = [isLost, answered, isLost];
  const page = openPage(() => line.shift() ?? answered);
  const known = idsIn(await readExpenses());
  page.send(create(expense('Bread')), [...known]);
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  page.send(addAndGoOn({}), [...known]);
  // While the other is on its way.
  repeat(page.cache, unsaved(page.cache)[0] as Save);
  // The one left is the save that always throws. The two new expenses are one from each save: with
  // only one, the repeated addition would have taken the other's for its own.
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(1));
  expect(await readExpenses()).toHaveLength(known.length + 2);
});

const [cup, jug, mug] = ['Cup', 'Jug', 'Mug'].map((name) => ({
  name,
  size_ml: 250,
  icon: 'icon:milk',
}));
test.each([
  ['a value', [2000, 2100, 2200].map((water_goal_ml) => ({ water_goal_ml }))],
  [
    'the order of a list',
    [
      [cup, jug, mug],
      [jug, cup, mug],
      [jug, mug, cup],
    ].map((water_containers) => ({ water_containers })),
  ],
])(
  'of several changes of %s that fail, only the last one can be tried again',
  async (_, versions) => {
    // The server starts from the first version, then the page changes it to the second and from
    // there to the last.
    const [first, second, last] = versions as [object, object, object];
    await elsewhere(settings, { ...(await elsewhere<Settings>(settings)), ...first });
    const [reads, isRefused] = [1, 0.15];
    // A change reads first and then writes, so this answers both reads and refuses both writes
    // with a 500. Such a refusal isn't tried again by itself; if it were, the numbers would have
    // run out and it would succeed.
    const line = [reads, isRefused, reads, isRefused];
    const page = openPage(() => line.shift() ?? reads);
    page.send(change({ url: settings, method: 'PUT', from: first, to: second }));
    page.send(change({ url: settings, method: 'PUT', from: second, to: last }));
    await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
    // The later change replaces the failed one before it. If both stayed, a retry could put the
    // second version back over the last, for instance 2100 over 2200.
    expect(unsaved(page.cache)).toHaveLength(1);
    page.retry();
    await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
    expect(await elsewhere(settings)).toMatchObject(last);
  },
);

test('a change that failed is tried again without what was set since, also after a reload', async () => {
  const before = await elsewhere<Settings & { trackers: { coffee: boolean } }>(settings);
  const { trackers, water_containers: containers } = before;
  // Renames just the first container. The rows have no ids, so the program has to recognise the
  // renamed one by other means.
  const named = (name: string) => containers.map((one, at) => (at === 0 ? { ...one, name } : one));
  const [reads, isRefused] = [1, 0.15];
  const line = [reads, isRefused];
  const page = openPage(() => line.shift() ?? reads);
  const coffee = { trackers: { ...trackers, coffee: !trackers.coffee } };
  const setTo = (to: Partial<Settings>) =>
    page.send(change({ url: settings, method: 'PUT', from: before, to }));
  setTo({ water_goal_ml: 2100, water_containers: named('Cup'), ...coffee });
  // The first change has to use up both numbers before the second is sent, or the refusal would
  // hit the wrong one.
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  const later = { water_goal_ml: 2200, water_containers: named('Mug') };
  // Starts from the same state as the change that failed and sets two of its three values. Only
  // the coffee tracker is then left for the retry.
  setTo(later);
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(1));
  await page.close();
  // Opening the next page also replaces fetch. The restored save would otherwise go out on the
  // line of the closed page, which never answers.
  const next = openPage(() => reads);
  await restoreSaves(next.cache, async () => {});
  next.retry();
  await vi.waitFor(() => expect(unsaved(next.cache)).toHaveLength(0));
  expect(await elsewhere(settings)).toMatchObject({ ...later, ...coffee });
});

test('"Retry" leaves alone what was set since, though it was set back', async () => {
  const [reads, isRefused] = [1, 0.15];
  const line = [reads, isRefused];
  const page = openPage(() => line.shift() ?? reads);
  const set = (from: object, to: object) =>
    page.send(change({ url: settings, method: 'PUT', from, to }));
  const { trackers } = await elsewhere<{ trackers: object }>(settings);
  const [goal, other] = [{ water_goal_ml: 2000 }, { water_goal_ml: 2200 }];
  await elsewhere(settings, { ...(await elsewhere<Settings>(settings)), ...goal });
  const coffee = { trackers: { ...trackers, coffee: false } };
  // This change of two values is refused, and the goal alone is then set to 2200 and back to 2000.
  // The server's goal again equals the one this change started from, so comparing values would let
  // the retry send 2100; it has to know that the goal was set since.
  set({ ...goal, trackers }, { water_goal_ml: 2100, ...coffee });
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  set(goal, other);
  set(other, goal);
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(1));
  page.retry();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  // The coffee tracker wasn't touched again, so the retry must still save that part.
  expect(await elsewhere(settings)).toMatchObject({ ...goal, ...coffee });
});

test('an addition that sets something too replaces an older change of that, and no newer one replaces it', async () => {
  const data = { account_id: 1, kind: 'expense', amount: '3.00', description: 'Filter' };
  const timestamp = '2026-03-09T11:00:00.000Z';
  const buying = { ...create({ url: expenses, data: { ...data, timestamp } }), about: settings };
  // One call that makes an expense and also counts as setting the water goal.
  const adding = addingAndSetting(buying, [`${settings}/water_goal_ml`]);
  const setting = change({
    url: settings,
    method: 'PUT',
    from: { water_goal_ml: 2000 },
    to: { water_goal_ml: 2300 },
  });
  const [reads, isRefused] = [1, 0.15];
  const failedAfter = async (...calls: Call[]) => {
    // In either order the call sent first gets its read answered and its write refused, and the
    // second goes through.
    const line = [reads, isRefused];
    const page = openPage(() => line.shift() ?? reads);
    for (const call of calls) page.send(call);
    await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
    return unsaved(page.cache).map((one) => factsOf(one).call);
  };
  // The addition sets the goal as well, so the older failed change has nothing left to do and
  // goes.
  expect(await failedAfter(setting, adding)).toEqual([]);
  // The other way round the addition has to stay although its goal was set since: dropping it
  // would lose the expense.
  expect(await failedAfter(adding, setting)).toEqual([adding]);
});

const glasses = (...names: string[]) => ({
  water_containers: names.map((name) => ({ name, size_ml: 250, icon: 'icon:milk' })),
});
test.each([
  ['renamed twice', glasses('Cup'), glasses('Jug'), glasses('Mug')],
  ['renamed and back', glasses('Cup'), glasses('Jug'), glasses('Cup')],
  ['added and renamed', glasses('Cup'), glasses('Cup', 'Jug'), glasses('Cup', 'Mug')],
])('"Retry" leaves alone a row without an id that was %s', async (_, first, second, last) => {
  await elsewhere(settings, { ...(await elsewhere<Settings>(settings)), ...first });
  const [reads, isRefused] = [1, 0.15];
  const line = [reads, isRefused];
  const page = openPage(() => line.shift() ?? reads);
  // This is refused, so the server still has the first rows when the second change arrives, which
  // starts from rows the server never had.
  page.send(change({ url: settings, method: 'PUT', from: first, to: second }));
  page.send(change({ url: settings, method: 'PUT', from: second, to: last }));
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  page.retry();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  // The length of the list is compared too, so a retry that put "Jug" back as a further row would
  // fail just as one that renamed the row again.
  expect(await elsewhere(settings)).toMatchObject(last);
});

test('a request that ends with its page has not failed: the next page sends it', async () => {
  const closed = openPage(() => 1);
  const requests: ((failure: Error) => void)[] = [];
  // Replaces the fetch of openPage, so the test itself decides when a request fails; none of them
  // ever succeeds.
  vi.stubGlobal('fetch', () => new Promise((_, fail) => requests.push(fail)));
  closed.send(request({ url: settings, method: 'PUT', data: {} }));
  await vi.waitFor(() => expect(requests).toHaveLength(1));
  requests[0]?.(new TypeError('It never arrived.'));
  // The first failure is followed by another attempt after a pause of the program, so timers still
  // have to run up to here.
  await vi.waitFor(() => expect(requests).toHaveLength(2));
  await pause(10);
  // A closing page still hears of its requests, but no timer runs any more.
  vi.stubGlobal('setTimeout', () => 0);
  requests[1]?.(new TypeError('It ended with its page.'));
  await pause(10);
  // The stored save has to stay "pending". As a failure it would be shown to the user at the next
  // start instead of being sent.
  expect([...device.values()].map(({ mutation }) => mutation.state.status)).toEqual(['pending']);
});

test('what a closed page has left gives way to what was pressed before it was found', async () => {
  const closed = openPage(() => 1);
  const [goal, older, newer] = [2000, 2100, 2200].map((water_goal_ml) => ({ water_goal_ml }));
  const set = (to = {}) => change({ url: settings, method: 'PUT', from: goal ?? {}, to });
  // Closed before the save is pressed, so it can't reach the server.
  closed.line.isOpen = false;
  closed.send(set(older));
  // Copied with no await after the press, so this is the save as pressing it left it on the
  // device. It is put back after closing, whatever happened to the entry meanwhile.
  const neverSent = structuredClone([...device.values()]);
  await closed.close();
  for (const save of neverSent) device.set(save.id, save);
  const page = openPage(() => 1);
  // Pressed before restoreSaves, so the older save is found when a newer one for the same value
  // exists. The order in which the page meets them is the reverse of the order in which they were
  // pressed.
  page.send(set(newer));
  await restoreSaves(page.cache, async () => {});
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  expect(await elsewhere(settings)).toMatchObject(newer ?? {});
});

test('a failure is not reported at the next start if its value was set again just before', async () => {
  const [reads, isRefused] = [1, 0.15];
  const line = [reads, isRefused];
  const page = openPage(() => line.shift() ?? reads);
  const [goal, refused, corrected] = [2000, 9999, 2200].map((water_goal_ml) => ({ water_goal_ml }));
  const set = (to = {}) => change({ url: settings, method: 'PUT', from: goal ?? {}, to });
  // Refused by the line's 0.15 and not for its value: the request doesn't get to the server.
  page.send(set(refused));
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  page.send(set(corrected));
  // Taken right after the correction was pressed, before its answer can arrive. The device then
  // holds the state of a page that was closed at this moment.
  const stored = structuredClone([...device.values()]);
  await page.close();
  for (const save of stored) device.set(save.id, save);
  const next = openPage(() => reads);
  await restoreSaves(next.cache, async () => {});
  // Nothing is retried by the test, so the failure has to give way to the correction by itself
  // while that is sent.
  await vi.waitFor(() => expect(unsaved(next.cache)).toHaveLength(0));
  expect(await elsewhere(settings)).toMatchObject(corrected ?? {});
});

test('an action that was refused asks before it replaces what another device has done since', async () => {
  const line = [0.15];
  const page = openPage(() => line.shift() ?? 1);
  const before = await elsewhere<Settings>(settings);
  const to = { water_goal_ml: 2100 };
  const data = { ...before, ...to };
  page.send(act({ url: settings, read: settings, method: 'PUT', data, from: before, to }));
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  // Changes the goal between the refusal and the retry, so the value is neither the one the user
  // saw nor the one that was wished for.
  await elsewhere(settings, { ...before, water_goal_ml: 3000 });
  // This first retry must notice the 3000 and end with a question as its reason, without writing.
  page.retry();
  await vi.waitFor(() =>
    expect(factsOf(unsaved(page.cache)[0] as Save).reason).toMatch(/somewhere else/),
  );
  expect(await elsewhere(settings)).toMatchObject({ water_goal_ml: 3000 });
  // Retrying after the question is the user's consent, so now 2100 may replace 3000.
  page.retry();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  expect(await elsewhere(settings)).toMatchObject(to);
});

test('a change that had to wait for the network asks too', async () => {
  const line = { isThere: false };
  const page = openPage(() => (line.isThere ? 1 : 0));
  // The save is pressed while offline and has to be paused before the other device changes the
  // goal; otherwise it might be sent before there is anything to ask about.
  onlineManager.setOnline(false);
  const before = await elsewhere<Settings>(settings);
  const edit = { from: { water_goal_ml: before.water_goal_ml }, to: { water_goal_ml: 2100 } };
  page.send(change({ url: settings, method: 'PUT', ...edit }));
  await vi.waitFor(() => expect(unsaved(page.cache)[0]?.state.isPaused).toBe(true));
  await elsewhere(settings, { ...before, water_goal_ml: 3000 });
  // The line is mended before the network is reported as back, since a waiting save may go out as
  // soon as that is known.
  line.isThere = true;
  onlineManager.setOnline(true);
  void page.cache.resumePausedMutations();
  await vi.waitFor(() =>
    expect(factsOf(unsaved(page.cache)[0] as Save).reason).toMatch(/somewhere else/),
  );
  expect(await elsewhere(settings)).toMatchObject({ water_goal_ml: 3000 });
});

test('a text that goes on from before the last one was saved does not replace that without a question', async () => {
  const page = openPage(() => 1);
  const url = '/api/v1/iam/user/me/profile';
  const from = await elsewhere<{ about: string }>(url);
  const write = (about: string) =>
    page.send(change({ url, method: 'PATCH', from, to: { about }, texts: ['about'] }));
  write('I cook');
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  write(`${from.about} And more.`);
  await vi.waitFor(() =>
    expect(factsOf(unsaved(page.cache)[0] as Save).reason).toMatch(/It now reads: “I cook”/),
  );
  expect(await elsewhere(url)).toMatchObject({ about: 'I cook' });
});

test('what the user has set before is no change from elsewhere, also inside a record', async () => {
  const put = vi.fn();
  // The stored title "One" differs from "Two", which the change starts from, but its hash is among
  // the settled values. It therefore counts as the user's own earlier value, and "Three" is
  // written without a question.
  const [old, seen, wished] = ['One', 'Two', 'Three'].map((title) => ({ chat: { title } }));
  const memory = { isFurther: true, settled: [hashOf(['chat', old?.chat])] };
  await mergeIntoNewest(
    { read: async () => old, put },
    { from: seen ?? {}, to: wished ?? {} },
    memory,
  );
  expect(put).toHaveBeenCalledWith(wished);
});

test.each([
  { saved: 'Two', from: 'Two ', to: 'Two words' },
  { saved: '7.00', from: '7', to: '8' },
  {
    saved: '2026-03-09T09:27:00Z',
    from: '2026-03-09T09:27:00.000Z',
    to: '2026-03-09T09:25:00.000Z',
  },
])('what the server shows in its own way is no change from elsewhere: $saved', async (value) => {
  const put = vi.fn();
  // The three values differ from the stored ones only in a trailing space, in "7" for "7.00" and
  // in the milliseconds of a time. Compared letter by letter, each would look like a change made
  // elsewhere and raise a question.
  const record = { read: async () => ({ value: value.saved }), put, texts: ['value'] };
  await mergeIntoNewest(record, { from: { value: value.from }, to: { value: value.to } }, {});
  expect(put).toHaveBeenCalledWith({ value: value.to });
});

test('a request that leaves just as the network goes adds nothing twice', async () => {
  const line = { isThere: false };
  // A request that goes out with 0.3 makes the record, but its answer is lost. What is sent once
  // the network is back then has to find the record instead of adding a second one.
  const page = openPage(() => (line.isThere ? 1 : 0.3));
  onlineManager.setOnline(false);
  page.send(create(expense('Rolls')), []);
  await vi.waitFor(() => expect(unsaved(page.cache)[0]?.state.isPaused).toBe(true));
  line.isThere = true;
  onlineManager.setOnline(true);
  void page.cache.resumePausedMutations();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  const all = await elsewhere<{ description: string }[]>(expenses);
  expect(all.filter(({ description }) => description === 'Rolls')).toHaveLength(1);
});

test('a network that is back but does not work yet loses nothing that waited for it', async () => {
  // Lets the first two requests get lost, whether they go out before or after the network is
  // reported as back.
  const chances = [0, 0];
  const page = openPage(() => chances.shift() ?? 1);
  onlineManager.setOnline(false);
  const before = await elsewhere<Settings>(settings);
  const to = { ...before, water_goal_ml: 2850 };
  page.send(change({ url: settings, method: 'PUT', from: before, to }));
  await vi.waitFor(() => expect(unsaved(page.cache)[0]?.state.isPaused).toBe(true));
  onlineManager.setOnline(true);
  void page.cache.resumePausedMutations();
  // The test doesn't retry: the save has to get over the failures by itself.
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  expect(await elsewhere(settings)).toMatchObject(to);
});

test('what waited for the network is sent in order, also behind an upload that takes long', async () => {
  const put = sender(
    'test/put',
    async ({ url, reads }: { url: string; reads?: boolean }, memory) => {
      // Gives the save behind it the chance to overtake: "/addition" has nothing to wait for and
      // would be sent first if all of them simply started together.
      if (reads) await pause(1);
      return attempt(memory, { url, method: 'PUT' });
    },
  );
  const { cache, send } = openPage(() => 0);
  onlineManager.setOnline(false);
  send(put({ url: '/upload' }));
  send(put({ url: '/move', reads: true }));
  send(put({ url: '/addition' }));
  const isPaused = ({ state }: Save) => state.isPaused;
  await vi.waitFor(() => expect(unsaved(cache).every(isPaused)).toBe(true));
  const sent: string[] = [];
  // Replaced only when the three are paused, so attempts from before don't count. The upload is
  // never answered, so the order can't be kept by waiting for each answer: that would stop the two
  // behind it for good.
  vi.stubGlobal('fetch', async (url: string) => {
    sent.push(url);
    return url === '/upload' ? new Promise(() => {}) : new Response('{}');
  });
  onlineManager.setOnline(true);
  // The user comes back later.
  await pause(50);
  void cache.resumePausedMutations();
  await vi.waitFor(() => expect(sent).toHaveLength(3));
  expect(sent).toEqual(['/upload', '/move', '/addition']);
});

test('what once waited for the network fails as fast as anything else when it is tried again', async () => {
  let requests = 0;
  // Called once for each request while the line is bad, so it counts the requests, and its 0 loses
  // each of them.
  const page = openPage(() => {
    requests += 1;
    return 0;
  });
  const isOver = () => expect(unsaved(page.cache)[0]?.state.status).toBe('error');
  onlineManager.setOnline(false);
  page.send(change({ url: settings, method: 'PUT', from: {}, to: { water_goal_ml: 2850 } }));
  await vi.waitFor(() => expect(unsaved(page.cache)[0]?.state.isPaused).toBe(true));
  onlineManager.setOnline(true);
  void page.cache.resumePausedMutations();
  await vi.waitFor(isOver);
  // Whatever was sent while waiting for the network doesn't count. Only the retry is measured,
  // which must give up after two requests and not go on as a waiting save may.
  requests = 0;
  page.retry();
  await vi.waitFor(isOver);
  expect(requests).toBe(2);
});

test('what the browser neither stores nor refuses to store is sent all the same', async () => {
  const never = new Promise<void>(() => {});
  // The first two attempts to store end neither well nor badly; after that the mock stores again.
  // A save that waited for its storing without a limit would never be sent.
  vi.mocked(storeSave).mockReturnValueOnce(never).mockReturnValueOnce(never);
  const page = openPage(() => 1);
  const before = await elsewhere<Settings>(settings);
  const to = { ...before, water_goal_ml: 2750 };
  page.send(change({ url: settings, method: 'PUT', from: before, to }));
  await vi.waitFor(async () => expect(await elsewhere(settings)).toMatchObject(to));
});

test('a save that an earlier version of the program has left on this device still arrives', async () => {
  const closed = openPage(() => 1);
  closed.line.isOpen = false;
  const edit = { from: { water_goal_ml: 2000 }, to: { water_goal_ml: 2300 } };
  closed.send(change({ url: settings, method: 'PUT', ...edit }));
  await pause(5);
  for (const save of device.values()) {
    const { call } = factsOf(save.mutation);
    // Changes the copy on the device to the form such an older save has, with "about" and "sets"
    // in its call. It happens before the next page reads the device, and the closed page's own
    // objects aren't touched.
    Object.assign(call as Call, { about: settings, sets: true });
  }
  await closed.close();
  const page = openPage(() => 1);
  await restoreSaves(page.cache, async () => {});
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  expect(await elsewhere(settings)).toMatchObject({ water_goal_ml: 2300 });
});

test('a change that fails stays, though the clock was set back since an earlier one', async () => {
  const [reads, isRefused] = [1, 0.15];
  const line = [reads, isRefused];
  const setGoal = (to: number) => {
    const edit = { from: { water_goal_ml: to - 100 }, to: { water_goal_ml: to } };
    return change({ url: settings, method: 'PUT', ...edit });
  };
  const closed = openPage(() => line.shift() ?? reads);
  closed.send(setGoal(2100));
  await vi.waitFor(() => expect(unsaved(closed.cache).some(isUnderWay)).toBe(false));
  for (const save of device.values()) {
    // An hour ahead, 3,600,000 ms, as if the clock had been set back since. The id is also kept in
    // the mutation's meta, and both have to agree.
    save.id = `${Date.now() + 3_600_000} later`;
    Object.assign(save.mutation.meta?.save as object, { id: save.id });
  }
  await closed.close();
  const page = openPage(() => line.shift() ?? reads);
  await restoreSaves(page.cache, async () => {});
  page.retry();
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
  // Both pages draw from this array, which is empty by now, so the next change gets its read
  // answered and its write refused.
  line.push(reads, isRefused);
  page.send(setGoal(2200));
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  // By its id the new change looks older than the one already saved. If ids alone decided, it
  // would count as replaced and its failure would go untold.
  expect(unsaved(page.cache)).toHaveLength(1);
});

test.each([
  { what: 'in time', line: [] },
  { what: 'though the change before is refused', line: [1, 1, 0.15] },
])(
  'a form that is changed and sent again before its answer changes the same record, $what',
  async ({ line }) => {
    const page = openPage(() => line.shift() ?? 1);
    const changedBy = 'PUT /api/v1/wallet/transactions/{ledger_id}' as const;
    const entry = { account_id: 1, kind: 'expense', amount: '3.00' };
    const callOf = (description: string) => {
      const data = { ...entry, description, timestamp: '2026-03-09T11:00:00.000Z' };
      return create({ url: expenses, data, changedBy });
    };
    const before = listIn(await elsewhere(expenses));
    page.send(callOf('Bred'), idsIn(before));
    const last = () => factsOf(page.cache.getMutationCache().getAll().at(-1) as Save);
    for (const description of ['Brea', 'Bread']) {
      const { id, call, memory } = last();
      // What the form may already have got onto the server: the last thing sent or, if nothing was
      // noted as sent yet, what the call itself would send.
      const unanswered = memory.lastSent ?? call?.sent;
      // Pressed without waiting for an answer. "follows" names the save before, so this one can
      // change the record that one makes instead of adding another.
      page.send(callOf(description), undefined, { ...memory, unanswered, follows: id });
    }
    await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
    const after = listIn(await elsewhere(expenses)) as { description: string }[];
    // Three saves were pressed, but there is one more record, and it has the last description.
    expect(after).toHaveLength(before.length + 1);
    expect(after.some(({ description }) => description === 'Bread')).toBe(true);
  },
);

const corrections = '/api/v1/jobs/profile/corrections';
const titles = '/api/v1/watch/entries';

test.each([
  {
    list: '/api/v1/jobs/profile',
    callOf: (text: string) =>
      create({
        url: corrections,
        data: { text, said_on: '2026-03-09' },
        listed: { url: '/api/v1/jobs/profile', part: 'corrections' },
      }),
  },
  {
    list: `${titles}?page_size=100`,
    callOf: (name: string) => {
      const title = { name, kind: 'tv', releases: [] };
      // Each is only in the answer to a search for its name.
      const listed = { url: titles, params: { query: name } };
      return create({ url: titles, data: { title }, listed, shown: { title: { name } } });
    },
  },
])(
  'what a form adds to a record that can’t be changed is a record of its own, once that was said',
  async ({ list, callOf }) => {
    const page = openPage(() => 1);
    page.send(callOf('Tea'));
    await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
    const [first] = page.cache.getMutationCache().getAll() as Save[];
    const { memory } = factsOf(first as Save);
    // Goes on from the form's first save, but the call names no way of changing a record, unlike
    // the one in the test before.
    page.send(callOf('Jam'), undefined, { ...memory, unanswered: memory.lastSent });
    // The page can't turn "Tea" into "Jam", so it says so first. Only the retry, as consent, adds
    // a second record.
    await vi.waitFor(() => expect(factsOf(unsaved(page.cache)[0] as Save).reason).toMatch(/again/));
    page.retry();
    await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
    const stored = JSON.stringify(await elsewhere(list));
    // Splitting gives two pieces if the text occurs exactly once. The quotes belong to it, so a
    // longer text that contains the word doesn't count.
    for (const text of ['"Tea"', '"Jam"']) expect(stored.split(text)).toHaveLength(2);
  },
);

test('what failed in a record is told no more once that is deleted', async () => {
  const page = openPage(() => 1);
  const list = '/api/v1/grocery/trip/gone';
  // The line is good here, so it is the server that refuses this.
  page.send(
    request({ url: `${list}/items/milk/status`, method: 'POST', data: {}, isRepeatable: true }),
  );
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  expect(unsaved(page.cache)).toHaveLength(1);
  // The failed request's address lies below the one being deleted, which is how the two belong
  // together.
  page.send(remove(list));
  await vi.waitFor(() => expect(unsaved(page.cache)).toHaveLength(0));
});

test('a change that failed is still told after a deletion that was refused', async () => {
  const [reads, isRefused] = [1, 0.15];
  const line = [isRefused, isRefused];
  const page = openPage(() => line.shift() ?? reads);
  const url = '/api/v1/wallet/transactions/1';
  page.send(change({ url, method: 'PATCH', from: { amount: '1' }, to: { amount: '2' } }));
  page.send(remove(url));
  await vi.waitFor(() => expect(unsaved(page.cache).some(isUnderWay)).toBe(false));
  // Had the deletion gone through, it would have taken the failed change with it. As it was
  // refused, the record is still there and both have to be told.
  expect(unsaved(page.cache)).toHaveLength(2);
});

test('a first read that began before a save does not show the record as it was', async () => {
  const cache = createQueryCache();
  let stored = 'before';
  const queryFn = async () => {
    // Takes the value at the start and returns it 5 ms later, like an answer that was made before
    // the save and arrives after it.
    const read = stored;
    await pause(5);
    return read;
  };
  const stop = new QueryObserver(cache, { queryKey: ['record'], queryFn }).subscribe(() => {});
  await pause(1);
  stored = 'saved';
  // While a query has no data yet, an ordinary refetch joins the read that is running and would
  // end with "before". The first read has to be given up for a new one.
  await readAgain(cache, { queryKey: ['record'] });
  expect(cache.getQueryData(['record'])).toBe('saved');
  stop();
});

test('what a page reads that follows on that of a deleted record is kept: it was read without end', () => {
  const cache = createQueryCache();
  const readOf = (name: string) => ({ queryKey: ['issues', name], queryFn: async () => name });
  const [page, section] = ['deleted', 'links'].map((name) => {
    const observer = new QueryObserver(cache, readOf(name));
    return { observer, stop: observer.subscribe(() => {}) };
  });
  // The key covers "next" as well, so a query can't be dropped just because it matches: only those
  // that were there and have been left may go.
  forgetOnceLeft(cache, ['issues']);
  page?.observer.setOptions(readOf('next'));
  expect(cache.getQueryState(['issues', 'next'])).toBeDefined();
  // Nothing is awaited in this test, so no timer can have cleared the query away: it went when its
  // observer left it.
  expect(cache.getQueryState(['issues', 'deleted'])).toBeUndefined();
  page?.stop();
  section?.stop();
});

test('what waited for the network does not wait until the screens show the save before it', async () => {
  const { cache } = openPage(() => 0);
  onlineManager.setOnline(false);
  for (const url of ['/first', '/next']) {
    const facts = { source: '', call: request({ url, method: 'PUT' }), memory: {}, changes: [] };
    // Never settles, like screens that don't get to show the first save. The second must be sent
    // regardless.
    const whenAnswered = () => new Promise<void>(() => {});
    press(cache, {}, facts, { whenAnswered }).answer.catch(() => {});
  }
  await vi.waitFor(() => expect(unsaved(cache).every(({ state }) => state.isPaused)).toBe(true));
  const sent: string[] = [];
  vi.stubGlobal('fetch', async (url: string) => {
    sent.push(url);
    return new Response('{}');
  });
  // The three seconds last longer than this test.
  vi.stubGlobal('setTimeout', realTimeout);
  // At a hundredth of their length they would take 30 ms, and a save that did wait for the screens
  // would still be sent before waitFor gives up, which it does after a second by default.
  onlineManager.setOnline(true);
  void cache.resumePausedMutations();
  await vi.waitFor(() => expect(sent).toEqual(['/first', '/next']));
});
