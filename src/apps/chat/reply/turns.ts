import type { ChatItem, ChatMessage, ChatToolStep, LoadedSkill } from '../records.ts';
import { type ReplySegment, storedSegments } from './segments.ts';

/** The assistant's messages between two of the user's. */
export interface AssistantRun {
  /** The id of its first message. */
  id: string;
  role: 'assistant';
  messages: readonly ChatMessage[];
  /** The time of its last message. */
  created_at: string;
  askedAt?: string | undefined;
}

/** The same, joined into one reply. Built only when rendered: a chat may have a thousand. */
export interface AssistantTurn extends AssistantRun {
  /** Its last text. Earlier texts are among its steps. */
  content: string;
  /** Milliseconds since the user's message. */
  duration?: number;
  segments: ReplySegment[];
  steps: ChatToolStep[];
  items: ChatItem[];
}

export type Turn = (ChatMessage & { role: 'user' }) | AssistantRun;

export function buildTurns(messages: readonly ChatMessage[]): Turn[] {
  const turns: Turn[] = [];
  let askedAt: string | undefined;
  let replies: ChatMessage[] = [];
  for (const [index, message] of messages.entries()) {
    if (isUsers(message)) {
      turns.push(message);
      askedAt = message.created_at;
      continue;
    }
    replies.push(message);
    if (messages[index + 1]?.role === message.role) continue;
    const { id } = replies[0] ?? message;
    turns.push({
      id,
      role: 'assistant',
      messages: replies,
      created_at: message.created_at,
      askedAt,
    });
    replies = [];
  }
  return turns;
}

const isUsers = (message: ChatMessage): message is ChatMessage & { role: 'user' } =>
  message.role === 'user';

export function buildAssistantTurn(run: AssistantRun): AssistantTurn {
  const { messages, created_at, askedAt } = run;
  const spoken = messages.findLast(({ content }) => content.trim());
  const duration = Date.parse(created_at) - Date.parse(askedAt ?? '');
  const items = messages.flatMap(({ attachments }) => attachments?.items ?? []);
  return {
    ...run,
    content: spoken?.content ?? '',
    ...(duration >= 0 && { duration }),
    segments: messages.flatMap((one) => messageSegments(one, one === spoken ? '' : one.content)),
    steps: messages.flatMap(({ attachments }) => attachments?.activity ?? []),
    items: lastOfEach(items, itemKey),
  };
}

/** A message first thinks, then says something, then calls its tools. */
export function messageSegments({ attachments }: ChatMessage, text: string): ReplySegment[] {
  const segments = storedSegments(attachments);
  if (text.trim()) segments.splice(attachments?.reasoning ? 1 : 0, 0, { kind: 'text', text });
  return segments;
}

export const itemKey = ({ kind, id }: ChatItem) => `${kind}:${id}`;

export function loadedSkills(messages: readonly ChatMessage[]): LoadedSkill[] {
  const skills = messages.flatMap(({ skills_loaded }) => skills_loaded ?? []);
  return lastOfEach(skills, ({ name }) => name);
}

/** The last value of each key, at the position of the first. */
const lastOfEach = <T>(values: T[], keyOf: (value: T) => string) => [
  ...new Map(values.map((value) => [keyOf(value), value])).values(),
];
