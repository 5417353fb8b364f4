/*
 * Checks that the work on one service runs one piece at a time, also across two users. The fake
 * work hangs until the test makes it fail, so that calls can be made during a run. Between the
 * steps, `settled` lets the queue move on before the log is compared.
 */
import { expect, test } from 'vitest';
import { startPhoneSync } from './phoneSync.ts';

const settled = () => new Promise((resolve) => setTimeout(resolve));

function heldWork(log: string[]) {
  const held: { fail: () => void; work: () => Promise<void> } = {
    fail: () => {},
    work: () => {
      log.push('sync');
      return new Promise((_resolve, reject) => {
        // Each run replaces `fail`; calling it again after that run has ended changes nothing.
        held.fail = () => reject(new Error('No connection'));
      });
    },
  };
  return held;
}

test('any number of calls during a run lead to one more run, even after a failure', async () => {
  const log: string[] = [];
  const held = heldWork(log);
  const sync = startPhoneSync({});
  sync.run(held.work);
  await settled();
  for (let count = 0; count < 3; count++) sync.run(held.work);
  await settled();
  expect(log).toEqual(['sync']);

  // The first failure starts the waiting run and the second ends it, so a third run would be
  // logged by now.
  for (let count = 0; count < 3; count++) {
    held.fail();
    await settled();
  }
  expect(log).toEqual(['sync', 'sync']);
});

test('the end waits for the current run, and the next user for the end', async () => {
  const log: string[] = [];
  const held = heldWork(log);
  const service = {};
  const first = startPhoneSync(service);
  first.run(held.work);
  await settled();
  first.run(async () => log.push('dropped'));
  first.end(async () => log.push('stop'));
  startPhoneSync(service).run(async () => log.push('next user'));
  await settled();
  expect(log).toEqual(['sync']);

  held.fail();
  await settled();
  expect(log).toEqual(['sync', 'stop', 'next user']);
});
