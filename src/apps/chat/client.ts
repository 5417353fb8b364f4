import { useQuery, useQueryClient } from '@tanstack/react-query';
import { type ApiRequestConfig, apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import type { ModelChoice } from '#/api/chatModels.ts';
import { longAnswerReader } from '#/api/longAnswer.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { type OnTheirWay, useAsLeft, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { userQuery } from '#/api/userQuery.ts';
import {
  type ChatActivity,
  type ChatEvent,
  type ChatMessage,
  type ChatServiceStatus,
  type ChatSession,
  formatChatTitle,
} from './records.ts';
import type { Outgoing } from './shared/handoff.ts';

/** The id of a user or a chat, which may not be known yet. */
type Id = string | null | undefined;

export const chatQueryKeys = {
  status: ['ai-chat-status'],
  conversations: (user: Id) => ['ai-chat-conversations', user],
  messages: (user: Id, chat: Id) => ['ai-chat-messages', user, chat],
  waiting: (user: Id, chat: Id) => ['ai-chat-waiting', user, chat],
  activity: (user: Id, chat: Id) => ['ai-chat-activity', user, chat],
  events: (user: Id, chat: Id) => ['chat-events', user, chat],
  /** How the key of every search among the user's chats begins. */
  searches: (user: Id) => ['chat-search', user],
} as const;

export const projectsPath = '/api/v1/ai/chat/projects';
export const sessions = '/api/v1/ai/chat/sessions';
export const chatSessionPath = (chat: string) => serverPath`/api/v1/ai/chat/sessions/${chat}`;
/** For a short request: without an answer by then, the connection is dead, even if no error says so. */
export const inTime = () => AbortSignal.timeout(20_000);
/** For a polled query, whose next request would wait for this one. Long answers take their time. */
const whilePolled = (signal: AbortSignal) => AbortSignal.any([signal, AbortSignal.timeout(60_000)]);
export const userIdHeader = (user: string) => ({ 'x-user-id': user });

export function useChatStatus() {
  return useQuery({
    queryKey: chatQueryKeys.status,
    queryFn: ({ signal }) => readData<ChatServiceStatus>('/api/v1/ai/chat/status', signal),
    staleTime: 30_000,
  });
}

/** All the user's chats, kept up to date: other devices and scheduled runs change them too. */
export const useChatConversations = () =>
  useAsLeft(chatsQuery(useCurrentUser()?.id), chatsAsLeft, sessions);

/** One of them. */
export const useListedChat = (chat: Id): ChatSession | undefined =>
  useChatConversations().data?.find(({ id }) => id === chat);

/** Returns a function that gives the chats as they are shown, for a press: its component doesn't request them. */
export function useShownChats() {
  const cache = useQueryClient();
  const onTheirWay = useOnTheirWay(sessions);
  const listed = chatQueryKeys.conversations(useCurrentUser()?.id);
  return () => chatsAsLeft(cache.getQueryData<ChatSession[]>(listed) ?? [], onTheirWay);
}

/** Returns a function that names a chat in a message, in quotes. */
export function useChatName() {
  const shownChats = useShownChats();
  return (id: string): string => {
    const chat = shownChats().find((one) => one.id === id);
    return chat ? `“${formatChatTitle(chat)}”` : 'a chat';
  };
}

export type ChatPatch = Partial<
  Pick<ChatSession, 'title' | 'status' | 'pinned' | 'project_id'> & ModelChoice
>;
export type ChatChange = ChatPatch & Pick<ChatSession, 'id'>;
/** The same change of several chats. */
export type ChatBatch = Pick<ChatPatch, 'project_id' | 'status'> & { session_ids: string[] };

/** What is set in chats, by their ids. */
export type SetInChats = Record<string, ChatPatch>;

/** With what the user has set in them, and in the projects that were made for them. */
function chatsAsLeft(chats: ChatSession[], { everywhere, sent, added }: OnTheirWay): ChatSession[] {
  const changes = sent<{ to?: SetInChats }>(sessions);
  const places = added<{ chats?: string[] }>(projectsPath, []);
  return everywhere(chats).map((chat) => {
    const set = changes.flatMap(({ to }) => to?.[chat.id] ?? []);
    const place = places.find(({ values }) => values.chats?.includes(chat.id));
    if (place) set.push({ project_id: place.id });
    return set.length > 0 ? Object.assign({}, chat, ...set) : chat;
  });
}

const chatsQuery = (user: Id) => ({
  queryKey: chatQueryKeys.conversations(user),
  queryFn: async (read: { signal: AbortSignal }) => {
    const signal = whilePolled(read.signal);
    return listChats(user ?? '', signal);
  },
  enabled: Boolean(user),
  staleTime: 15_000,
  refetchInterval: 3000,
  // The cache may differ from the last answer: a new chat is in it at once.
  structuralSharing: (before: unknown, after: unknown) =>
    Array.isArray(before) && Array.isArray(after) ? keepUnchangedChats(before, after) : after,
});

export const listChats = (user: string, signal?: AbortSignal) =>
  readChats({ url: sessions, method: 'GET', headers: userIdHeader(user), signal });

const readChats = longAnswerReader<ChatSession[]>(keepUnchangedChats);

/** By id, not by index as the library does, or a chat that moves to the top would replace all others. */
function keepUnchangedChats(before: ChatSession[] = [], after: ChatSession[]): ChatSession[] {
  if (before === after) return before;
  const known = new Map(before.map((chat) => [chat.id, chat]));
  const chats = after.map((chat) => {
    const last = known.get(chat.id);
    return last && (last === chat || isSameChat(last, chat)) ? last : chat;
  });
  const isSame = chats.length === before.length && chats.every((chat, at) => chat === before[at]);
  return isSame ? before : chats;
}

function isSameChat(one: ChatSession, other: ChatSession): boolean {
  let field: keyof ChatSession;
  for (field in other) if (field !== 'preview' && one[field] !== other[field]) return false;
  return one.preview?.text === other.preview?.text && one.preview?.role === other.preview?.role;
}

/** Not fetched while this device receives a reply: a half-stored turn must not replace the live one. */
export function useChatMessages(chat: Id, streamingHere: boolean, runActive: boolean) {
  const user = useCurrentUser()?.id;
  return useQuery({
    ...messagesRead(user, chat),
    enabled: Boolean(user && chat) && !streamingHere,
    staleTime: 15_000,
    refetchInterval: runActive ? false : 5000,
  });
}

export const messagesRead = (user: Id, chat: Id) => ({
  queryKey: chatQueryKeys.messages(user, chat),
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    getChatMessages(user ?? '', chat ?? '', whilePolled(signal)),
});

export const getChatMessages = (user: string, chat: string, signal?: AbortSignal) =>
  readMessages({
    url: `${chatSessionPath(chat)}/messages`,
    method: 'GET',
    headers: userIdHeader(user),
    signal,
  });

const readMessages = longAnswerReader<ChatMessage[]>();

interface ChatActivityOptions {
  /** Polls often, whether a reply is running or not. */
  fast?: boolean;
  /** Polls a running reply to its end even while the page is hidden. */
  whileHidden?: boolean;
  enabled?: boolean;
}

export function useChatActivity(
  chat: Id,
  { fast = false, whileHidden = false, enabled = true }: ChatActivityOptions = {},
) {
  const user = useCurrentUser()?.id;
  return useQuery({
    ...activityRead(user, chat),
    enabled: Boolean(user && chat && enabled),
    refetchInterval: ({ state }) => (fast || state.data?.running ? 1500 : 5000),
    // A user who returns to a chat must not see a reply as running that has ended since.
    staleTime: ({ state }) => (state.data?.running ? 0 : 300_000),
    refetchIntervalInBackground: whileHidden,
    retry: false,
  });
}

export const activityRead = (user: Id, chat: Id) => ({
  queryKey: chatQueryKeys.activity(user, chat),
  // It detects dead connections, so it must not wait for one itself.
  queryFn: ({ signal }: { signal: AbortSignal }) =>
    getChatActivity(user ?? '', chat ?? '', AbortSignal.any([signal, inTime()])),
});

export const getChatActivity = (user: string, chat: string, signal?: AbortSignal) =>
  readAs<ChatActivity>(user, `${chatSessionPath(chat)}/activity`, signal);

export function useChatEvents(chat: Id) {
  const events = userQuery(
    (user) => chatQueryKeys.events(user, chat),
    ({ signal }) => readData<ChatEvent[]>(`${chatSessionPath(chat ?? '')}/events`, signal),
    Boolean(chat),
  );
  return useQuery({ ...events, refetchInterval: 3000 });
}

export const chatCreation = (user: string, project_id: string | null = null) => ({
  ...postAs(user, sessions),
  params: { project_id },
});

export const markChatSessionRead = (user: string, chat: string) =>
  apiRequest({ ...postAs(user, `${chatSessionPath(chat)}/read`), signal: inTime() });

export const abortChatReply = (user: string, chat: string) =>
  apiRequest({ ...postAs(user, `${chatSessionPath(chat)}/abort`), signal: inTime() });

/** A message in a request: to be answered, queued, or read by the running reply. */
export interface MessageBody {
  content: string;
  file_ids: string[];
  /** A skill's name; left out without one. */
  skill?: string | undefined;
}

export const bodyOf = ({ text, files, skill }: Outgoing): MessageBody => ({
  content: text,
  file_ids: files.map(({ id }) => id),
  skill: skill?.name,
});

/** Resolves to the stream of the reply. */
export const postChatMessage = (
  user: string,
  chat: string,
  data: MessageBody,
  signal?: AbortSignal,
) =>
  apiRequest({
    ...postAs(user, `${chatSessionPath(chat)}/messages`),
    data,
    signal,
    responseType: 'stream',
  });

const readAs = <T>(user: string, url: string, signal?: AbortSignal) =>
  requestData<T>({ url, method: 'GET', headers: userIdHeader(user), signal });

const postAs = (user: string, url: string): ApiRequestConfig => ({
  url,
  method: 'POST',
  headers: userIdHeader(user),
});
