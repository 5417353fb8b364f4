// Chat: one thread of messages. The server calls it a session, as do its paths, bodies and `ChatSession`.
// Conversation: a chat on this device, with what is being sent and received there, on screen or not.
// `useChatSession` gives a screen the conversation that it shows, which its components call `session`.

import type { ModelChoice } from '#/api/chatModels.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { capitalised } from '#/ui/kit/texts.ts';
import type { PickedSkill } from './shared/handoff.ts';

export type ChatStatus = 'working' | 'waiting' | 'done' | 'settled' | 'archived';

/** One chat, without its messages. */
export interface ChatSession extends ModelChoice {
  id: string;
  /** May be blank, so screens show `formatChatTitle`. */
  title: string;
  status: ChatStatus;
  pinned: boolean;
  unread: boolean;
  /** From before the workspace. */
  read_only: boolean;
  project_id: string | null;
  created_at: string;
  updated_at: string;
  preview: { role: ChatMessage['role']; text: string } | null;
  /** Only in the answer to a search: the text that matched. */
  match?: string;
}

export interface ChatMessage {
  id: string;
  role: 'user' | 'assistant';
  /** Markdown; blank if the assistant only used tools. */
  content: string;
  created_at: string;
  /** What the user picked for this message. */
  skill?: PickedSkill | null;
  attachments?: MessageAttachments | null;
  skills_loaded?: LoadedSkill[] | null;
  model_id?: string | null;
  model_label?: string | null;
  model_provider?: string | null;
}

export interface MessageAttachments {
  files?: ChatFile[];
  activity?: ChatToolStep[];
  reasoning?: string;
  items?: ChatItem[];
  /** On the message that opened a run of the chat's follow-up. */
  scheduled_run?: FollowUpRun;
}

export interface LoadedSkill extends PickedSkill {
  /** The user chose it. */
  picked: boolean;
  version_label: string;
}

export interface FollowUpRun {
  id: string;
  session_id: string;
  /** The message that opened it in the chat. */
  message_id: string | null;
  scheduled_at: string;
  started_at?: string | null;
  status: 'queued' | 'running' | 'completed' | 'failed' | 'skipped' | 'stopped';
  /** Once it has ended. */
  outcome?: 'notified' | 'quiet' | 'failed' | null;
  summary: string;
  error: string;
  /** "pending", "failed" or another value. */
  notification_status?: string | null;
}

export const chatPhases = ['preparing', 'thinking', 'responding', 'tool'] as const;
export type ChatPhase = (typeof chatPhases)[number];

/** One tool call. */
export interface ChatToolStep {
  id: string;
  /** May have a prefix that ends in two underscores. */
  name: string;
  /** Mostly a JSON object. */
  input_summary: string;
  output: string;
  status: 'running' | 'ok' | 'failed';
  item?: ChatItem | null | undefined;
  duration_ms?: number | null | undefined;
  error?: string | null | undefined;
}

// biome-ignore format: a list of words.
export const itemKinds = [
  'file', 'skill', 'recipe', 'stock', 'job', 'job_company', 'health_event', 'medicine', 'meal',
  'note', 'shopping_thing', 'shopping_preference', 'shopping', 'transaction', 'measurement',
  'issue', 'journal_entry', 'watch', 'time',
] as const;

/** What a reply saved in one of the apps. Kind and id together name it. */
export interface ChatItem {
  kind: (typeof itemKinds)[number];
  action: 'created' | 'added' | 'updated';
  id: string;
  title: string;
  href: string;
}

/** A message that the user sent into a running reply. */
export interface SteeredMessage {
  id: string;
  content: string;
  /** How many tools the reply had called when it read this. */
  after_steps: number;
  files: ChatFile[];
  read: boolean;
}

/** The running or last reply of a chat, as the server sees it. */
export interface ChatActivity {
  running: boolean;
  started_at: string | null;
  stopped: boolean;
  phase: ChatPhase;
  text: string;
  thinking: string;
  steps: ChatToolStep[];
  steered: SteeredMessage[];
  /** The message that is being answered, with its files and skill. */
  content: string | null;
  files: ChatFile[];
  skill: PickedSkill | null;
}

export interface ChatServiceStatus {
  /** If false, nothing can be sent. */
  configured: boolean;
  default_thinking: ModelChoice['thinking'];
}

/** A line between the messages. */
export interface ChatEvent {
  id: string;
  /** "model", "followup", "moved", "renamed", or one that this client doesn't know. */
  kind: string;
  actor: 'agent' | 'user';
  detail: { label?: string; action?: string; schedule?: string; name?: string; after?: string };
  created_at: string;
}

export const isOpenChat = ({ status }: Pick<ChatSession, 'status'>): boolean =>
  status !== 'settled' && status !== 'archived';

export const newestFirst = (chats: readonly ChatSession[]): ChatSession[] =>
  [...chats].sort((a, b) => compareTexts(b.updated_at, a.updated_at));

/** By code points, as instants are ordered. */
export const compareTexts = (a: string, b: string): number => Number(a > b) - Number(a < b);

export function formatChatTitle(chat: Pick<ChatSession, 'title' | 'created_at'>): string {
  const day = () =>
    new Date(chat.created_at).toLocaleDateString(undefined, { month: 'short', day: 'numeric' });
  return chat.title.trim() || `Chat from ${day()}`;
}

/** The title of a skill that is known only by its name. */
export function skillTitleFromName(name: string): string {
  if (name === 'write-cover-letter') return 'Write a cover letter';
  if (name === 'tailor-cv') return 'Tailor a CV';
  return capitalised(name).replaceAll('-', ' ');
}
