/*
 * Tells the user that a reply has ended while the page isn't visible, whether this device streamed
 * it or just saw it by polling. Both ways can report the same end, so `announceOwnReply` leaves a
 * note in `conversation.announced`, and the effect in `useWatchedActivity` doesn't watch the run
 * that this note covers.
 */
import { useEffect, useRef, useState } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import { replyReadyEnabled } from '#/platform/replyReadyNotices.ts';
import { chatQueryKeys, useChatActivity } from '../client.ts';
import type { ChatActivity } from '../records.ts';
import type { Conversation } from './conversation.ts';

/** Polls a chat's activity, and notifies the user if a run ends there while they are away. */
export function useWatchedActivity(
  conversation: Conversation,
  id: string | null,
  streams: boolean,
) {
  const platform = usePlatform();
  const [followsWhileHidden, setFollowsWhileHidden] = useState(false);
  const read = useChatActivity(id, { whileHidden: followsWhileHidden });
  const { running = false, stopped = false, started_at = null } = read.data ?? {};
  const watched = useRef<{ id: string; started_at: string | null }>(undefined);

  useEffect(() => {
    const before = watched.current;
    const isAnnounced = wasAnnounced(conversation, started_at);
    if (isAnnounced && !running && !streams) conversation.announced = null;
    // Remembers the run for the next pass of the effect, which compares it with what the poll says
    // then.
    watched.current = id && running && !streams && !isAnnounced ? { id, started_at } : undefined;
    // A new start time also means an end: if the run from 10:00 is watched and the next poll
    // reports one from 10:05, the first ended between two polls.
    const hasEnded = before?.id === id && (!running || before.started_at !== started_at);
    if (hasEnded && !stopped && !streams) showReplyReadyNotification(platform, before.id);
    if (!watched.current) return undefined;

    // The permission arrives asynchronously, so an answer that comes after the cleanup must not
    // switch the hidden polling on again.
    let isCurrent = true;
    mayNotify(platform).then((may) => isCurrent && setFollowsWhileHidden(may), console.error);
    return () => {
      isCurrent = false;
      setFollowsWhileHidden(false);
    };
  }, [platform, conversation, id, running, stopped, started_at, streams]);

  return read;
}

/** For the end of this device's own stream. The activity may report the same end later. */
export function announceOwnReply(platform: Platform, conversation: Conversation, id: string): void {
  const { cache, user } = conversation;
  const activity = cache.getQueryData<ChatActivity>(chatQueryKeys.activity(user, id));
  // An activity that isn't running belongs to an earlier reply.
  const startedAt = activity?.running ? activity.started_at : null;
  conversation.announced = { startedAt, finishedAt: Date.now() };
  showReplyReadyNotification(platform, id);
}

function wasAnnounced({ announced }: Conversation, startedAt: string | null): boolean {
  if (!announced || !startedAt) return false;
  if (announced.startedAt) return announced.startedAt === startedAt;
  // Without a known start, a run counts as announced if it began no later than the stream's end:
  // with an end at 10:05, one from 10:04 is covered and one from 10:06 is new.
  return Date.parse(startedAt) <= announced.finishedAt;
}

async function showReplyReadyNotification(platform: Platform, id: string): Promise<void> {
  try {
    if (document.visibilityState === 'visible' || !(await mayNotify(platform))) return;
    await platform.notifications.show({
      id: `reply-ready:${id}`,
      title: 'Reply ready',
      body: 'Your chat reply is ready.',
      path: `/chat/${encodeURIComponent(id)}`,
    });
  } catch (failure) {
    console.error('Could not show the reply notification.', failure);
  }
}

const mayNotify = async (platform: Platform) =>
  replyReadyEnabled(platform) && (await platform.notifications.permission()) === 'granted';
