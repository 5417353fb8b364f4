/*
 * Manages the messages that a user sends while a reply is still running. A message is either put
 * in the chat's line, where it can be edited, removed or sent early, or steered straight into the
 * running reply. The handlers change the line first and then let it advance, so that a message
 * isn't left behind when no reply is running any more.
 */
import * as z from 'zod/mini';
import { found, type Request, type Routes } from '../family.ts';
import { readBody, userOf } from '../requests.ts';
import { chatOf } from './chats.ts';
import { notEmpty, type Question, questionText, readQuestion } from './question.ts';
import {
  activityOf,
  addWaiting,
  advanceLine,
  runningReply,
  startRun,
  type Waiting,
  waitingOf,
} from './runs.ts';

/** Messages sent while a reply is running: they are queued, or read by it. */
export const waitingRoutes: Routes = (api, services) => {
  const { store } = services;
  const chatIn = (c: Request) => chatOf(store, userOf(c), c.req.param('chat')).id;
  const lineIn = (c: Request) => waitingOf(store, userOf(c), chatIn(c));
  const messageIn = (c: Request) =>
    found(lineIn(c).get(c.req.param('message') ?? ''), 'Waiting message');
  const sendNow = (c: Request, question: Question) => {
    // The reply may have ended by now; the question then starts a run of its own.
    const reply = runningReply(store, chatIn(c));
    if (reply) reply.steer(question);
    else startRun(services, userOf(c), chatIn(c), question);
    return c.body(null, 204);
  };
  /** After a stop, the queue waits for the user. */
  const goOn = (c: Request) => {
    if (!activityOf(store, chatIn(c)).stopped) advanceLine(services, userOf(c), chatIn(c));
    return c.body(null, 204);
  };
  const change = (c: Request, changes: Partial<Waiting>) => {
    // Changes are laid over the stored message and checked before saving, so a refused edit leaves
    // it untouched.
    const message = notEmpty({ ...messageIn(c), ...changes });
    return lineIn(c).save(message.id, message);
  };

  api.get('/sessions/:chat/waiting', (c) => c.json({ data: { messages: lineIn(c).list() } }));
  api.post('/sessions/:chat/waiting', async (c) => {
    const data = addWaiting(store, userOf(c), chatIn(c), await readQuestion(c, services));
    // The reply may have ended while this request was on its way.
    advanceLine(services, userOf(c), chatIn(c));
    return c.json({ data }, 201);
  });
  api.post('/sessions/:chat/steer', async (c) => sendNow(c, await readQuestion(c, services)));

  const one = '/sessions/:chat/waiting/:message';
  // Locks the message while the user edits it. Both ways out, cancelling and saving, unlock it
  // before goOn() runs.
  api.post(`${one}/edit`, (c) => c.json({ data: change(c, { locked: true }) }));
  api.delete(`${one}/edit`, (c) => {
    change(c, { locked: false });
    return goOn(c);
  });
  api.patch(one, async (c) => {
    change(c, { ...(await readBody(c, z.object({ content: questionText }))), locked: false });
    return goOn(c);
  });
  api.delete(one, (c) => {
    lineIn(c).remove(messageIn(c).id);
    return goOn(c);
  });
  api.post(`${one}/send`, (c) => {
    // The message is read before its removal, since it couldn't be found afterwards. Removing it
    // before sending keeps it from also being taken from the line.
    const message = messageIn(c);
    lineIn(c).remove(message.id);
    return sendNow(c, message);
  });
};
