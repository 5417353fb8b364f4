/*
 * Starts replies and streams their events to the browser as server-sent events. The reply runs
 * apart from the request: the stream is merely one listener, so closing it doesn't stop the reply,
 * whereas the abort route does. The activity route shows the progress to a client that has no
 * stream.
 */
import { streamSSE } from 'hono/streaming';
import type { Request, Routes } from '../family.ts';
import { userOf } from '../requests.ts';
import { chatOf } from './chats.ts';
import { readQuestion } from './question.ts';
import type { Listener } from './reply.ts';
import { activityOf, resumeRuns, runningReply, startRun } from './runs.ts';

/** Sending a message, streaming the reply, and stopping it. */
export const runRoutes: Routes = (api, services) => {
  const { store } = services;
  const chatIn = (c: Request) => chatOf(store, userOf(c), c.req.param('chat')).id;
  // Users whose runs were resumed since these routes were set up, so that it happens once for
  // each.
  const resumed = new Set<string>();

  api.use('/sessions/*', (c, next) => {
    if (!resumed.has(userOf(c))) resumeRuns(services, userOf(c));
    resumed.add(userOf(c));
    return next();
  });
  api.post('/sessions/:chat/messages', async (c) => {
    const question = await readQuestion(c, services);
    const reader = { origin: new URL(c.req.url).origin, language: languageOf(c) };
    const { reply } = startRun(services, userOf(c), chatIn(c), { ...question, reader });
    return streamSSE(c, (stream) => {
      let written = Promise.resolve();
      return new Promise((end) => {
        const listener: Listener = (event, data) => {
          // Each write waits for the one before it, which keeps the events in order.
          written = written.then(() => stream.writeSSE({ event, data: JSON.stringify(data) }));
          // Ends the stream only once the last event has been written too.
          if (event === 'done' || event === 'error') end(written);
        };
        reply.listeners.add(listener);
        stream.onAbort(() => {
          reply.listeners.delete(listener);
          end();
        });
      });
    });
  });
  api.get('/sessions/:chat/activity', (c) => c.json({ data: activityOf(store, chatIn(c)) }));
  api.post('/sessions/:chat/abort', (c) => {
    runningReply(store, chatIn(c))?.stop();
    return c.body(null, 204);
  });
};

/** The browser's preferred language. */
function languageOf(c: Request): string | undefined {
  // 'de-CH,de;q=0.9' gives 'de-CH'. A missing header gives an empty text, which is no valid
  // locale, so the catch returns undefined.
  const [first = ''] = c.req.header('Accept-Language')?.split(/[,;]/) ?? [];
  try {
    return Intl.getCanonicalLocales(first.trim())[0];
  } catch {
    return undefined;
  }
}
