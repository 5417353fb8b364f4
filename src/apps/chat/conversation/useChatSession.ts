import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useLayoutEffect, useMemo, useRef, useState, useSyncExternalStore } from 'react';
import { useLocation } from 'react-router';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { askReplyReadyPermission } from '#/platform/replyReadyNotices.ts';
import { useChatMessages } from '../client.ts';
import { useOutbox } from '../composer/outbox.ts';
import type { ChatActivity, ChatMessage } from '../records.ts';
import type { SessionController } from '../sessionController.ts';
import { reviewOutbox } from './arrival.ts';
import { Conversation, isSameRun } from './conversation.ts';
import { announceOwnReply, useWatchedActivity } from './replyReady.ts';
import { queueMessage, sendMessage } from './sending.ts';
import { ownRun, polledRun, type ShownRun } from './shownRun.ts';

export interface ChatSessionState extends SessionController {
  /** The reply to show after the stored messages. */
  run: ShownRun | null;
}

/** The conversation on screen: what is running in it, and how to send and to stop. */
export function useChatSession(
  id: string | null,
  onConversationCreated: (id: string) => void,
): ChatSessionState {
  const platform = usePlatform();
  const conversation = useConversation(id);
  const { own, held, failure } = useSyncExternalStore(
    conversation.subscribe,
    () => conversation.state,
  );
  const { data: activity, isFetched } = useWatchedActivity(conversation, id, own !== null);
  const polled = usePolledRun(id, activity);
  // biome-ignore lint/correctness/useExhaustiveDependencies: also when an ended run has gone.
  useLayoutEffect(() => conversation.follow(polled), [conversation, polled, own, held]);

  const ended = !own && held && !isSameRun(held, polled) ? held : null;
  const run = useMemo(() => {
    if (own) return ownRun(own.message, own.reply, activity);
    return ended ? { ...ended, phase: 'responding' as const } : polled;
  }, [own, activity, ended, polled]);

  const stored = useChatMessages(id, own !== null, polled !== null && !ended);
  const messages = stored.data ?? noMessages;
  const unanswered = !run && messages.at(-1)?.role === 'user';
  // Another device may have just sent it.
  useEffect(() => {
    if (unanswered) conversation.markStale(['activity']);
  }, [conversation, unanswered]);

  // A queued, scheduled or reloaded reply has no stream here to report what it saved.
  useEffect(() => conversation.noteChanges(activity?.steps ?? []), [conversation, activity]);
  useEffect(() => {
    conversation.noteChanges(messages.flatMap(({ attachments }) => attachments?.activity ?? []));
  }, [conversation, messages]);

  const isQuiet = (id === null || isFetched) && !(own || held || polled);
  const isLoaded = id === null || stored.data !== undefined;
  const { outbox } = conversation;
  const sent = useSyncExternalStore(outbox.subscribe, outbox.messages);
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each new message too, and what a closed window has left.
  useEffect(() => {
    if (isLoaded) reviewOutbox(conversation, isQuiet);
  }, [conversation, isLoaded, isQuiet, messages, sent]);

  const onScreen = useRef<{ conversation: Conversation; onCreated(id: string): void }>(null);
  useLayoutEffect(() => {
    onScreen.current = { conversation, onCreated: onConversationCreated };
    return () => {
      onScreen.current = null;
    };
  });

  const askToNotify = () =>
    askReplyReadyPermission(platform).catch((error) =>
      console.error('Could not request reply notifications.', error),
    );
  const pending = own?.message ?? polled?.message ?? null;
  return {
    key: conversation.key,
    messages,
    run,
    pending,
    failure,
    unanswered,
    isLoading: id !== null && !stored.data && !stored.error,
    loadError: stored.error,
    isBusy: pending !== null || (id !== null && !isFetched),
    stopped: !pending && activity?.stopped === true,
    reload: () => stored.refetch(),
    dismissFailure: () => conversation.update({ failure: null }),
    tellUnsent: (message) => conversation.update({ failure: { kind: 'unsent', message } }),
    stop: () => conversation.stop(),
    queue(message, steer) {
      askToNotify();
      queueMessage(conversation, message, steer);
    },
    async send(message, offersAgain) {
      if (conversation.state.own) return false;
      askToNotify();
      const watchers = {
        onReady: (chat: string) => announceOwnReply(platform, conversation, chat),
        // Don't navigate if the user has moved on.
        onCreated(chat: string) {
          if (onScreen.current?.conversation === conversation) onScreen.current.onCreated(chat);
        },
      };
      return sendMessage(conversation, message, watchers, offersAgain);
    },
  };
}

const noMessages: ChatMessage[] = [];

/** Each visit to the new-chat page starts a new conversation. */
function useConversation(id: string | null): Conversation {
  const cache = useQueryClient();
  const user = useCurrentUser()?.id ?? '';
  const outbox = useOutbox();
  const { key: visit, state } = useLocation();
  const open = () => ({
    id,
    visit,
    conversation: id
      ? Conversation.of(cache, user, outbox, id)
      : new Conversation(cache, user, outbox),
  });
  const [shown, setShown] = useState(open);
  const isSame = shown.id === id && shown.conversation.user === user;
  if (isSame && shown.visit === visit) return shown.conversation;
  // "New chat" may be pressed, or something asked elsewhere, before the last new chat is created, or before its
  // address is on screen. A hand-off that was read leaves an empty state.
  const isAsked = !state || state.chatHandoff;
  const isLeft = shown.conversation.id !== id || (!id && isAsked && shown.conversation.state.own);
  const next = isSame && !isLeft ? { ...shown, visit } : open();
  setShown(next);
  return next.conversation;
}

function usePolledRun(id: string | null, activity: ChatActivity | undefined): ShownRun | null {
  const running = activity?.running ? activity : undefined;
  const runsIn = running && id;
  const firstSeen = useMemo(() => runsIn && new Date().toISOString(), [runsIn]);
  return useMemo(
    () => (running && firstSeen ? polledRun(running, running.started_at || firstSeen) : null),
    [running, firstSeen],
  );
}
