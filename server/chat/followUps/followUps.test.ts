/*
 * Follows a follow-up from the chat message that creates it to its changes and runs, through the
 * client functions and a test server whose clock the tests move. Both tests begin with the same
 * daily reminder, whose first run is half an hour ahead. The revision numbers in the calls depend
 * on their order, since each accepted change raises the stored revision by one.
 */
import { expect, test, vi } from 'vitest';
import { readData } from '#/api/appData.ts';
import { type Call, deliver } from '#/api/senders.ts';
import { getChatMessages, postChatMessage } from '#/apps/chat/client.ts';
import { changeFollowUp } from '#/apps/chat/followUps/client.ts';
import type { ChatFollowUp } from '#/apps/chat/followUps/records.ts';
import type { FollowUpRun } from '#/apps/chat/records.ts';
import { followUpPath, getFollowUp } from '#/apps/chat/shared/followUp.ts';
import { connectToTestServer, signIn } from '../../testBed.ts';
import { createChatSession } from '../../testSaves.ts';

const day = 86_400;

const send = (call: Call<ChatFollowUp>) =>
  deliver(call, {}, async () => {}) as Promise<ChatFollowUp>;

/** It is Monday 9 March, 10:30 in Berlin. */
async function reminder() {
  // The sign-in has to outlast the days that a test lets pass.
  const server = connectToTestServer({ accessTokenSeconds: 30 * day });
  await signIn();
  const user = server.app.userId;
  const { id } = await createChatSession(user);
  const content = 'Remind me every day at 11:00 to stretch';
  // Reading the response to its end waits for the reply, which saves the follow-up.
  await (await postChatMessage(user, id, { content, file_ids: [] })).text();
  return {
    ...server,
    id,
    saved: (await getFollowUp(id)) as ChatFollowUp,
    runs: () => readData<FollowUpRun[]>(`${followUpPath(id)}/runs`),
    messages: () => getChatMessages(user, id),
  };
}

test('a follow-up is saved by a reply, skipped, paused, deleted and restored', async () => {
  const { id, saved } = await reminder();
  // Berlin is one hour ahead of UTC in early March, so 11:00 there is 10:00 here.
  expect(saved).toMatchObject({ title: 'Stretch', next_run_at: '2026-03-09T10:00:00.000Z' });

  await send(changeFollowUp(id, 'skip', 1));
  // The skip has made this revision 2. The refused write leaves it there, so the next call passes
  // 2.
  await expect(send(changeFollowUp(id, saved, 1))).rejects.toMatchObject({ status: 409 });
  const renamed = await send(changeFollowUp(id, { ...saved, title: 'Move' }, 2));
  // A new title leaves the schedule as it was, so the run skipped on 9 March doesn't come back.
  expect(renamed.next_run_at).toBe('2026-03-10T10:00:00.000Z');

  await send(changeFollowUp(id, 'pause', 3));
  expect(await send(changeFollowUp(id, saved, 4))).toMatchObject({
    status: 'paused',
    next_runs: [],
  });
  // It is still before 11:00 on 9 March, so resuming has to pass over the skipped run once more.
  expect((await send(changeFollowUp(id, 'resume', 5))).next_run_at).toBe(renamed.next_run_at);
  expect(await send(changeFollowUp(id, 'delete', 6))).toMatchObject({
    status: 'deleted',
    title: 'Stretch',
  });
  // Deleting keeps the record, which is why the restored follow-up has its old id.
  expect(await send(changeFollowUp(id, saved, 7))).toMatchObject({
    id: saved.id,
    status: 'active',
  });
});

test('missed runs become one run, which waits for the other chat and then notifies', async () => {
  const { app, id, saved, pass, runs, messages, printed } = await reminder();
  const other = await createChatSession(app.userId);
  // The clock moves to Wednesday 11 March, 22:30 in Berlin, past the runs of the 9th, 10th and
  // 11th.
  pass(2.5 * day);
  await postChatMessage(app.userId, other.id, { content: 'Take your time', file_ids: [] });
  expect(await runs()).toMatchObject([{ status: 'queued', message_id: null }]);
  await vi.waitFor(async () => {
    // Asking for the runs is what starts a waiting one, so each attempt moves the clock and asks
    // again.
    pass(120);
    expect(await runs()).toMatchObject([{ outcome: 'notified' }]);
  }, 20_000);

  const [opening, reply] = (await messages()).slice(-2);
  expect(opening?.content).toBe(`[Scheduled follow-up ${saved.id}]\n${saved.instructions}`);
  expect(opening?.attachments?.scheduled_run).toEqual((await runs())[0]);
  expect(reply?.content).toContain('no language model');
  expect(printed).toContain('Notification (inbox): “Stretch” has run.');
  expect((await getFollowUp(id))?.next_run_at).toBe('2026-03-12T10:00:00.000Z');
});
