import type { ChatItem, ChatMessage, ChatToolStep, LoadedSkill } from '../records.ts';
import { type ReplySegment, storedSegments } from './segments.ts';

/** The assistant's messages between two of the user's, shown as one reply. */
export interface AssistantTurn {
  /** That of its first message. */
  id: string;
  role: 'assistant';
  messages: readonly ChatMessage[];
  /** Its last text. The earlier ones are part of its work. */
  content: string;
  created_at: string;
  /** Milliseconds since the user's message. */
  duration?: number;
  segments: ReplySegment[];
  steps: ChatToolStep[];
  items: ChatItem[];
}

export type Turn = (ChatMessage & { role: 'user' }) | AssistantTurn;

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
    turns.push(buildAssistantTurn(replies, askedAt));
    replies = [];
  }
  return turns;
}

const isUsers = (message: ChatMessage): message is ChatMessage & { role: 'user' } =>
  message.role === 'user';

export function buildAssistantTurn(
  messages: readonly ChatMessage[],
  askedAt?: string,
): AssistantTurn {
  const spoken = messages.findLast(({ content }) => content.trim());
  const created_at = messages.at(-1)?.created_at ?? '';
  const duration = Date.parse(created_at) - Date.parse(askedAt ?? '');
  const items = messages.flatMap(({ attachments }) => attachments?.items ?? []);
  return {
    id: messages[0]?.id ?? '',
    role: 'assistant',
    messages,
    content: spoken?.content ?? '',
    created_at,
    ...(duration >= 0 && { duration }),
    segments: messages.flatMap((one) => messageSegments(one, one === spoken ? '' : one.content)),
    steps: messages.flatMap(({ attachments }) => attachments?.activity ?? []),
    items: lastOfEach(items, itemKey),
  };
}

/** A message thinks, speaks, and then calls its tools. */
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

/** The last value of each key, in the place of its first. */
const lastOfEach = <T>(values: T[], keyOf: (value: T) => string) => [
  ...new Map(values.map((value) => [keyOf(value), value])).values(),
];
