/*
 * Tests the save queue against a test server with a real query cache: what is on screen, what ends
 * up stored and which writes were sent. Each test starts signed in, with the document loaded and
 * an empty request log. Lost, late and failed requests are simulated by stubbing `fetch`, and a
 * stub wraps the one before it, so several can be active at once.
 */
import type { QueryClient } from '@tanstack/react-query';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { failedSaves } from '#/api/failedSaves.ts';
import { passwordSignIn } from '#/api/iam.ts';
import { createQueryCache } from '#/api/queryCache.ts';
import { storeTokens } from '#/api/tokens.ts';
import { connectToTestServer } from '#server/testBed.ts';
import { getDashboards, saveDashboards } from './dashboardRequests.ts';
import {
  DashboardSaveQueue,
  type DashboardsChange,
  dashboardsQueryKey,
} from './dashboardSaveQueue.ts';
import type { DashboardsDocument } from './dashboards.ts';
import { WidgetRegistry } from './widgetRegistry.ts';

let client: QueryClient;
let queue: DashboardSaveQueue;
let server: ReturnType<typeof connectToTestServer>;

beforeEach(async () => {
  server = connectToTestServer({ sample: false });
  storeTokens((await passwordSignIn({ login: 'demo', password: 'demo' })).data);
  client = createQueryCache();
  queue = new DashboardSaveQueue(client, new WidgetRegistry({ apps: [], appRegistry: [] }));
  await read();
  // `writes` counts every request that is not a GET, so those of the setup must not stay in the
  // log.
  server.requests.length = 0;
});
afterEach(() => {
  // Removing the query also resets the queue, which subscribes to the cache.
  client.clear();
  vi.unstubAllGlobals();
});

const read = () =>
  client.fetchQuery({
    queryKey: dashboardsQueryKey,
    queryFn: ({ signal }) => queue.read(signal),
    staleTime: 0,
    retry: false,
  });

/**
 * The queue applies a change more than once, to the shown document and to the one it loads, so it
 * returns a new document instead of altering its argument.
 */
const add =
  (name: string): DashboardsChange =>
  (document) => ({
    ...document,
    dashboards: [...document.dashboards, { id: name, name, icon: 'icon:star', widgets: [] }],
  });
/**
 * Leaves neither Home nor dashboards, which the queue stores as a DELETE instead of a PUT.
 */
const removeAll: DashboardsChange = () => ({ version: 2, dashboards: [] });

const names = (document: unknown) =>
  (document as DashboardsDocument | null)?.dashboards.map(({ name }) => name);
const shown = () => names(client.getQueryData(dashboardsQueryKey));
const stored = async () => names((await getDashboards()).data);
const writes = () => server.requests.filter((request) => !request.startsWith('GET'));

/** Delays the next request with this method, or its answer, until the returned function is called. */
function hold(what: 'request' | 'answer', method: string): () => void {
  const send = fetch;
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  let waiting = true;
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    if (!waiting || init?.method !== method) return send(address, init);
    // Cleared before the first await, so that later requests with this method pass straight
    // through.
    waiting = false;
    // A held request has not reached the server yet; a held answer comes from a server that has
    // already handled the request.
    if (what === 'request') await released;
    const answer = await send(address, init);
    await released;
    // The inner fetch is done by now and can't notice an abort during the wait, so the stub checks
    // for it.
    init.signal?.throwIfAborted();
    return answer;
  });
  return release;
}

/** Makes the next write fail. */
function failNextWrite(): void {
  const send = fetch;
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    if (init?.method === 'GET') return send(address, init);
    // Restored before answering, so exactly one write fails, and the server never sees it.
    vi.stubGlobal('fetch', send);
    return new Response('{}', { status: 500 });
  });
}

test('shows changes at once and sends them one after the other', async () => {
  const saves = [queue.save(add('one')), queue.save(add('two'))];
  // Nothing has been awaited yet: `save` updates the cache synchronously.
  expect(shown()).toEqual(['one', 'two']);
  expect(await Promise.all(saves)).toEqual([true, true]);
  expect(await stored()).toEqual(['one', 'two']);
  expect(writes()).toHaveLength(2);

  await queue.save(removeAll);
  expect(writes().at(-1)).toBe('DELETE /api/v1/iam/user/me/dashboards');
  expect((await getDashboards()).data).toBe(null);
});

test('a failed save only undoes its own change', async () => {
  // With a view open, a failure becomes the text in `snapshot` instead of a report to the shell.
  queue.view();
  failNextWrite();
  const saves = [queue.save(add('one')), queue.save(add('two'))];
  expect(await Promise.all(saves)).toEqual([false, true]);
  // After the failure, the queue rebuilds the document from the last confirmed one and the changes
  // still waiting, here only "two".
  expect(shown()).toEqual(['two']);
  expect(await stored()).toEqual(['two']);
  expect(queue.snapshot()).toBe('Could not save dashboards. Try again.');
  await queue.save(add('three'));
  expect(queue.snapshot()).toBe(null);
});

test('a query that overlaps with a save never restores the old document', async () => {
  const answerOldRead = hold('answer', 'GET');
  const oldRead = read();
  const sendSave = hold('request', 'PUT');
  const save = queue.save(add('one'));
  // This answer was requested before the save. If it still reached the cache, "one" would vanish
  // from the screen.
  answerOldRead();
  await oldRead;
  expect(shown()).toEqual(['one']);

  const answerNewRead = hold('answer', 'GET');
  // The PUT is still held, so this read waits for the queue to finish before it asks the server,
  // and its answer includes "one".
  const newRead = read();
  sendSave();
  expect(await save).toBe(true);
  answerNewRead();
  expect(names(await newRead)).toEqual(['one']);
  await queue.save(add('two'));
  expect(await stored()).toEqual(['one', 'two']);
});

test('a save keeps the changes that another window has stored meanwhile', async () => {
  // Bypasses the queue, so the cache still holds the empty document when "here" is saved.
  await saveDashboards(add('elsewhere')({ version: 2, dashboards: [] }));
  await queue.save(add('here'));
  expect(shown()).toEqual(['elsewhere', 'here']);
  expect(await stored()).toEqual(['elsewhere', 'here']);
});

test('a lost answer is not a failure; the shell shows a failure that no component shows', async () => {
  const send = fetch;
  vi.stubGlobal('fetch', async (address: string, init?: RequestInit) => {
    const answer = await send(address, init);
    // The server has stored the document, but the client sees an error. The queue then loads the
    // document again and finds it equal to what it sent.
    if (init?.method === 'PUT') throw new TypeError('The connection has broken.');
    return answer;
  });
  expect(await queue.save(add('one'))).toBe(true);
  vi.stubGlobal('fetch', send);

  failNextWrite();
  expect(await queue.save(add('two'))).toBe(false);
  // No view is open here, so the failure was reported to the shell, along with a function that
  // saves the same change again.
  const [failed] = failedSaves();
  await failed?.retry();
  expect(await stored()).toEqual(['one', 'two']);
});

test('signing out discards unsent changes', async () => {
  const answerSave = hold('answer', 'PUT');
  const saves = [queue.save(add('one')), queue.save(add('two'))];
  // The first PUT has now reached the server, while the second change still waits in the queue.
  await vi.waitFor(() => expect(writes()).toHaveLength(1));
  client.clear();
  expect(await Promise.all(saves)).toEqual([false, false]);
  answerSave();
  // Gives the interrupted save a turn to go on after its answer, so that a wrongly sent second PUT
  // would show up in the log.
  await new Promise((resolve) => setTimeout(resolve));
  expect(writes()).toHaveLength(1);
  expect(shown()).toBe(undefined);
  expect(queue.snapshot()).toBe(null);
});
