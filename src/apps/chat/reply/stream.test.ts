/*
 * Feeds a fixed response body to the stream reader through a stubbed fetch, then compares the
 * events it passes on, and how it ends, with what each case expects.
 */
import { expect, test, vi } from 'vitest';
import { streamChatReply } from './stream.ts';

/**
 * The schema drops the extra member "more", so it is absent from the expected event.
 */
const text = 'event: text_delta\ndata: {"delta":"Hi","more":1}\n\n';
const done = 'event: done\ndata: {"synced":true,"recorded":true}\n\n';
const event = (name: string, data: string) => `event: ${name}\ndata: ${data}\n\n`;
const hi = { name: 'text_delta', data: { delta: 'Hi' } };
const end = { name: 'done', data: { synced: true, recorded: true } };
const steer = { id: 's', content: 'Also', after_steps: 0 };

// "toString" is inherited by plain objects, so it shows that only own event names count. The
// "ping" case shows that data must be JSON even under an unknown name.
test.each<[string, string, unknown[], RegExp | null]>([
  ['nothing after its end', text + done + text, [hi, end], null],
  ['no unknown event', event('toString', '{}') + done, [end], null],
  [
    'a steer without files',
    event('steer_read', JSON.stringify(steer)) + done,
    [{ name: 'steer_read', data: { ...steer, files: [] } }, end],
    null,
  ],
  ['what came before it was cut', text, [hi], /disconnected before finishing/],
  ['nothing after what is not JSON', text + event('ping', 'x') + done, [hi], /JSON/],
  ['nothing after an unknown phase', event('phase', '{"phase":"idle"}') + done, [], /./],
  [
    'its error, and then fails',
    event('error', '{"message":"No"}') + done,
    [{ name: 'error', data: { message: 'No' } }],
    /^No$/,
  ],
])('a reply passes on %s', async (_, body, expected, failure) => {
  vi.stubGlobal('fetch', async () => new Response(body));
  const heard: unknown[] = [];
  const reply = streamChatReply('u', 'c', { content: '', file_ids: [] }, (one) => heard.push(one));
  // Events are compared after a failure too, since those before it must still arrive.
  await (failure ? expect(reply).rejects.toThrow(failure) : reply);
  expect(heard).toEqual(expected);
});
