/*
 * Checks `changeVersion` against a test server by moving the start of one drink from hour to hour.
 * Each test begins with a newly added drink at revision 1, and an accepted move adds one, so the
 * expected revisions show how many moves the server took. The memory passed along tells what the
 * user already saved, was refused or got no answer to.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { Memory } from '#/api/senders.ts';
import { connectToTestServer, signIn } from '#server/testBed.ts';
import { changedEvent, sendHealth } from './client.ts';
import type { HealthEvent } from './records.ts';
import { changeVersion } from './versions.ts';

let drink: HealthEvent;
beforeEach(async () => {
  connectToTestServer({ sample: false });
  await signIn();
  const started_at = '2026-03-09T07:00:00.000Z';
  const data = { type: 'water', started_at, details: { amount_ml: 250 } };
  drink = await sendHealth<HealthEvent>('POST', '/events', data);
});
afterEach(() => void vi.unstubAllGlobals());

/**
 * For single-digit hours only, as the zero before them is fixed.
 */
const at = (hour: number) => ({ started_at: `2026-03-09T0${hour}:00:00.000Z` });
const move = (hour: number, memory: Memory = {}) =>
  changeVersion(changedEvent(drink, at(hour)), memory);
const moveElsewhere = (hour: number, revision: number) =>
  sendHealth('PATCH', `/events/${drink.uuid}`, { expected_revision: revision, ...at(hour) });

test('changes in a row build on each other, and one from elsewhere is only replaced if asked for', async () => {
  // It was just added: its revision isn't known yet.
  const ownVersion = await changeVersion(changedEvent({ ...drink, revision: 0 }, at(6)), {});
  // Adding gave revision 1 and the move to six gave 2. Without `ownVersion` this would expect 1
  // and be refused.
  expect(await move(5, { ownVersion })).toMatchObject({ revision: 3, ...at(5) });
  await moveElsewhere(4, 3);
  const memory = {};
  // The record is at revision 4 by now, but 1 is expected. The refusal stays in `memory`, so the
  // same call then reads the record and replaces it as 5.
  await expect(move(3, memory)).rejects.toMatchObject({ status: 409 });
  expect(await move(3, memory)).toMatchObject({ revision: 5, ...at(3) });
});

test('without an answer, a change is sent again unless it has arrived, or the record was changed elsewhere since', async () => {
  const memory = { unanswered: changedEvent(drink, at(6)), isFurther: true };
  await moveElsewhere(6, 1);
  // The copy leaves `memory` unused for the second half. The record is at six already, so nothing
  // is sent and the revision stays 2.
  expect(await move(6, { ...memory })).toMatchObject({ revision: 2, ...at(6) });
  await moveElsewhere(4, 2);
  // Four is neither the seven that was seen nor the six that is wanted, so the old revision is
  // sent and refused.
  await expect(move(6, memory)).rejects.toMatchObject({ status: 409 });
});

test('changes in a row build on each other, though the server answers without the record', async () => {
  // Taken before the stub is in place, or the stub would call itself.
  const ask = fetch;
  vi.stubGlobal('fetch', async (address: string, request: RequestInit) => {
    const answer = await ask(address, request);
    return request.method === 'PATCH' ? Response.json({}, answer) : answer;
  });
  const ownVersion = await move(6);
  expect(await move(5, { ownVersion })).toMatchObject({ revision: 3, ...at(5) });
});
