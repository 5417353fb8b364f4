/*
 * Keeps a reply as a list of segments, whether it is arriving or stored. Stream events are folded
 * one at a time into a new state: thinking and text extend the last segment or open another, tool
 * events add a call or replace the one with the same id, and a steered message is merged in at its
 * place. The lists passed in are not changed. Stored work takes a simpler path to the same kind of
 * segments, without times.
 */
import type { ChatPhase, ChatToolStep, MessageAttachments, SteeredMessage } from '../records.ts';
import type { ChatStreamEvent } from './stream.ts';

/** One part of a reply, in the order of display. Only parts that this device saw arrive have times. */
export type ReplySegment =
  | ({ kind: 'thinking'; text: string } & Times)
  | { kind: 'text'; text: string }
  | ToolSegment
  | { kind: 'steered'; message: SteeredMessage };

export type ToolSegment = { kind: 'tool'; step: ChatToolStep } & Times;

interface Times {
  startedAt?: number;
  endedAt?: number;
}

/** The reply that this device is receiving. Its text, thinking and steps are in its segments. */
export interface LiveReply {
  phase: ChatPhase;
  segments: readonly ReplySegment[];
}

export const initialLiveReply: LiveReply = { phase: 'thinking', segments: [] };

/**
 * Events without a phase of their own, such as the end of a tool, leave the phase as it was.
 */
export function applyStreamEvent(reply: LiveReply, event: ChatStreamEvent, now: number): LiveReply {
  return {
    phase: event.name === 'phase' ? event.data.phase : (phaseOf[event.name] ?? reply.phase),
    segments: applySegmentEvent(reply.segments, event, now),
  };
}

const phaseOf: Partial<Record<ChatStreamEvent['name'], ChatPhase>> = {
  text_delta: 'responding',
  thinking_delta: 'thinking',
  tool_start: 'tool',
};

export function applySegmentEvent(
  segments: readonly ReplySegment[],
  { name, data }: ChatStreamEvent,
  now = Date.now(),
): ReplySegment[] {
  if (name === 'steer_read') return mergeSteeredMessages(segments, [{ ...data, read: true }]);
  const last = segments.at(-1);
  const before = segments.slice(0, -1);
  const thought = last?.kind === 'thinking' && last.endedAt === undefined ? last : undefined;

  // The phase event opens a thought before its first text, so its time counts from there. If one
  // is already open, it adds nothing.
  if (name === 'thinking_delta' || (name === 'phase' && data.phase === 'thinking')) {
    const text = 'delta' in data ? data.delta : '';
    if (thought) return [...before, { ...thought, text: thought.text + text }];
    return [...segments, { kind: 'thinking', text, startedAt: now }];
  }
  // Any event that gets this far ends an open thought, so later thinking starts a new segment.
  const closed = thought ? [...before, { ...thought, endedAt: now }] : [...segments];
  if (name === 'text_delta') {
    if (last?.kind === 'text') return [...before, { kind: 'text', text: last.text + data.delta }];
    return [...closed, { kind: 'text', text: data.delta }];
  }
  if (name !== 'tool_start' && name !== 'tool_end') return closed;
  const known = closed.filter((one) => one.kind === 'tool').find(({ step }) => step.id === data.id);
  // An end whose start was never seen is added with both times equal.
  const call: ToolSegment = {
    kind: 'tool',
    step: data,
    startedAt: known?.startedAt ?? now,
    ...(name === 'tool_end' && { endedAt: now }),
  };
  return known ? closed.map((one) => (one === known ? call : one)) : [...closed, call];
}

/** Inserts each steered message after the call at which the reply read it, unread ones last. */
export function mergeSteeredMessages(
  segments: readonly ReplySegment[],
  further: readonly SteeredMessage[] = [],
): ReplySegment[] {
  const known = segments.flatMap((one) => (one.kind === 'steered' ? one.message : []));
  // For an id in both lists the message from the segments wins, since the later entry of a Map
  // sets the value.
  const unplaced = new Map([...further, ...known].map((message) => [message.id, message]));
  const merged: ReplySegment[] = [];
  const place = (isDue: (message: SteeredMessage) => boolean) => {
    // Deleting the current entry while iterating over a Map is allowed.
    for (const message of unplaced.values()) {
      if (!isDue(message)) continue;
      merged.push({ kind: 'steered', message });
      unplaced.delete(message.id);
    }
  };
  let calls = 0;
  // Reads the running count, so the same test lets more messages through after each call.
  const wasRead = ({ read, after_steps }: SteeredMessage) => read && after_steps <= calls;

  place(wasRead);
  for (const segment of segments) {
    if (segment.kind !== 'steered') merged.push(segment);
    if (segment.kind !== 'tool') continue;
    calls += 1;
    place(wasRead);
  }
  // What is left is unread or waits for more calls than there are.
  place(() => true);
  return merged;
}

/**
 * Missing work or empty text adds no segment.
 */
export function storedSegments(work?: MessageAttachments | null, text = ''): ReplySegment[] {
  const segments: ReplySegment[] = [];
  if (work?.reasoning) segments.push({ kind: 'thinking', text: work.reasoning });
  for (const step of work?.activity ?? []) segments.push({ kind: 'tool', step });
  if (text) segments.push({ kind: 'text', text });
  return segments;
}
