/*
 * Posts a chat message and turns the event stream that comes back into typed events. Data is
 * parsed as JSON, checked against the schema for its event name and handed to the callback in
 * order of arrival, until "done" returns or something throws. Events with unknown names are
 * skipped. The event type is derived from the same schemas, so the two can't drift apart.
 */
import * as z from 'zod/mini';
import { readEventStream } from '#/api/eventStream.ts';
import { chatFileSchema } from '#/ui/files/chatFileSchema.ts';
import { type MessageBody, postChatMessage } from '../client.ts';
import { chatPhases, itemKinds } from '../records.ts';

/** Sends a message and passes on each event of its reply. It resolves only after "done". */
export async function streamChatReply(
  user: string,
  chat: string,
  message: MessageBody,
  onEvent: (event: ChatStreamEvent) => void,
  signal?: AbortSignal,
): Promise<void> {
  const { body } = await postChatMessage(user, chat, message, signal);
  if (!body) throw new Error('The workspace returned no stream');
  for await (const { event: name, data: text } of readEventStream(body)) {
    signal?.throwIfAborted();
    // Parsed before the name is looked up, so malformed data fails the reply even for an event
    // that would be skipped.
    const data: unknown = JSON.parse(text);
    // Own names only: "toString" would otherwise be found on the prototype.
    if (!Object.hasOwn(shapes, name)) continue;
    const event = { name, data: shapes[name as EventName].parse(data) } as ChatStreamEvent;
    onEvent(event);
    // The callback has received the error before the promise rejects with its message.
    if (event.name === 'error') throw new Error(event.data.message);
    if (event.name === 'done') return;
  }
  throw new Error('The workspace disconnected before finishing');
}

type EventName = keyof typeof shapes;

/**
 * A union over the names, so checking `name` also narrows `data`.
 */
export type ChatStreamEvent = {
  [Name in EventName]: { name: Name; data: z.infer<(typeof shapes)[Name]> };
}[EventName];

const delta = z.object({ delta: z.string() });

const step = z.object({
  id: z.string(),
  name: z.string(),
  input_summary: z.string(),
  output: z.string(),
  status: z.enum(['running', 'ok', 'failed']),
  item: z.nullish(
    z.object({
      kind: z.enum(itemKinds),
      action: z.enum(['created', 'added', 'updated']),
      id: z.string(),
      title: z.string(),
      href: z.string(),
    }),
  ),
  duration_ms: z.nullish(z.number()),
  error: z.nullish(z.string()),
});

const shapes = {
  phase: z.object({ phase: z.enum(chatPhases) }),
  text_delta: delta,
  thinking_delta: delta,
  tool_start: step,
  tool_end: step,
  steer_read: z.object({
    id: z.string(),
    content: z.string(),
    after_steps: z.number(),
    files: z._default(z.array(chatFileSchema), () => []),
  }),
  error: z.object({ message: z.string() }),
  done: z.object({ synced: z.boolean(), recorded: z.boolean(), stopped: z.optional(z.boolean()) }),
};
