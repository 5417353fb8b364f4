import type { QueryClient } from '@tanstack/react-query';
import { useMemo } from 'react';
import * as z from 'zod/mini';
import { idsIn } from '#/api/recognition.ts';
import { dismiss, factsOf, reportFailure, thisWindow, unsaved } from '#/api/saves.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { whenNotHeld } from '#/api/windowHolds.ts';
import { nextFrame } from '#/platform/nextFrame.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { Platform } from '#/platform/platform.ts';
import { randomId } from '#/platform/randomId.ts';
import { readStored } from '#/platform/readStored.ts';
import { sendErrorText } from '../chatErrorText.ts';
import type { ChatMessage } from '../records.ts';
import type { Outgoing } from '../shared/handoff.ts';
import { outgoingFields } from './outgoing.ts';

/** A message that has left its box, until the server is known to have it. */
export interface SentMessage extends Outgoing {
  id: string;
  /** Null until its chat exists. */
  chat: string | null;
  /** The chat's last message before this one. */
  after: string | null;
  /** When it was sent, if the chat's messages weren't loaded by then. */
  since?: string | undefined;
  /** The chats without messages that there were before its own was asked for, which may be there by now. */
  emptyChats?: string[] | undefined;
  /** It is to be answered after the running reply. */
  waits?: boolean;
  /** The ids of the messages that were queued when its turn first came: its own is none of them. */
  queuedBefore?: string[];
  /**
   * "unsent": its box has to take it back, which makes it "returned". "arrived": the server has it
   * after all, so its box has to remove it again.
   */
  state: 'sent' | 'unsent' | 'returned' | 'arrived';
  /** Why it is unsent, for the box that takes it back. */
  reason?: string | undefined;
}

export type Outbox = ReturnType<typeof createOutbox>;

type Storage = Platform['storage'];
const outboxes = new WeakMap<Storage, Map<string, Outbox>>();

export function outboxOf(storage: Storage, user: string): Outbox {
  const known = outboxes.get(storage) ?? new Map<string, Outbox>();
  outboxes.set(storage, known);
  const outbox = known.get(user) ?? createOutbox(storage, user);
  known.set(user, outbox);
  return outbox;
}

/** The outbox of the signed-in user. */
export function useOutbox(): Outbox {
  const { storage } = usePlatform();
  const user = useCurrentUser()?.id ?? '';
  return useMemo(() => outboxOf(storage, user), [storage, user]);
}

const schema = z.array(
  z.object({
    ...outgoingFields,
    id: z.string(),
    chat: z.nullable(z.string()),
    after: z.nullable(z.string()),
    since: z.optional(z.string()),
    emptyChats: z.optional(z.array(z.string())),
    state: z.enum(['sent', 'unsent', 'returned', 'arrived']),
    /** The window that it was sent from. */
    holder: z.catch(z.string(), ''),
  }),
);

/**
 * One user's messages on their way to the server. They are stored on this device, so that none is
 * lost when the page is closed or the user is signed out.
 */
function createOutbox({ local, session }: Storage, user: string) {
  const key = `ostrel-chat-outbox:${user}`;
  const listeners = new Set<() => void>();
  let messages: readonly SentMessage[] = [];

  const stored = () => readStored(local, key, schema) ?? [];

  function set(now: readonly SentMessage[]) {
    messages = now;
    const ids = idsIn(now);
    const others = stored().filter(({ id, holder }) => holder !== thisWindow && !ids.includes(id));
    const all = [...others, ...now.map((message) => ({ ...message, holder: thisWindow }))];
    if (all.length) local.set(key, JSON.stringify(all));
    else local.remove(key);
    for (const tell of listeners) tell();
  }

  // After a reload, its boxes still have what was returned to them. An earlier version kept all in the session.
  const before = session.get(`${key}:window`);
  const left = stored().filter(({ holder, state }) => holder === before && state === 'returned');
  set([...(readStored(session, key, schema) ?? []), ...left]);
  session.set(`${key}:window`, thisWindow);
  session.remove(key);

  const change = (id: string, changed: Partial<SentMessage>) =>
    set(messages.map((message) => (message.id === id ? { ...message, ...changed } : message)));

  return {
    messages: () => messages,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    /** The ids of the messages that this page is sending. Nothing else may change their state. */
    underWay: new Set<string>(),
    /** `stored` are the messages that its chat is known to have. */
    add(
      outgoing: Outgoing,
      chat: string | null,
      stored: readonly ChatMessage[] | undefined,
      waits = false,
    ): SentMessage {
      const after = stored?.at(-1)?.id ?? null;
      const since = stored ? undefined : new Date().toISOString();
      const place = { chat, after, since, waits };
      const sent: SentMessage = { id: randomId(), ...outgoing, ...place, state: 'sent' };
      this.underWay.add(sent.id);
      set([...messages.filter(({ id }) => id !== sent.id), sent]);
      return sent;
    },
    /** The same message, if it was returned before. */
    takeReturned({ text }: { text: string }, chat: string | null): SentMessage | undefined {
      const isBack = ({ state }: SentMessage) => state === 'returned' || state === 'unsent';
      const same = messages.find((one) => one.chat === chat && one.text === text && isBack(one));
      // The user has already dealt with the others that were returned to the box.
      const isSettled = (one: SentMessage) =>
        one === same || (one.chat === chat && one.state === 'returned');
      set(messages.filter((one) => !isSettled(one)));
      return same;
    },
    /** The project of a first message that is back in the new-chat box, whatever the user has made of it. */
    projectOf: (chat: string | null) =>
      messages.find((one) => one.chat === chat && one.state === 'returned')?.projectId ?? null,
    /** The texts that were sent to the same chat before this one, and are back in its box. */
    returnedBefore({ id, chat }: SentMessage): string[] {
      const earlier = messages.slice(
        0,
        messages.findIndex((one) => one.id === id),
      );
      const returned = earlier.filter((one) => one.chat === chat && one.state === 'returned');
      return returned.map(({ text }) => text);
    },
    /** Goes on with what closed windows have left for a chat. Their boxes are gone, with what was returned to them. */
    takeOver(chat: string | null) {
      for (const { id, holder } of stored().filter((one) => one.chat === chat)) {
        if (holder === thisWindow) continue;
        whenNotHeld(holder, async () => {
          const left = stored().find((one) => one.id === id && one.holder === holder);
          if (left?.state === 'returned') left.state = 'unsent';
          if (left) set([...messages, left]);
        });
      }
    },
    change,
    forget: (id: string) => set(messages.filter((message) => message.id !== id)),
    /** Returns it to its box. If that is not on screen, the shell reports it. */
    async giveBack(
      cache: QueryClient,
      id: string,
      failure: unknown,
      again: () => Promise<unknown>,
    ) {
      change(id, { state: 'unsent', reason: failure ? sendErrorText(failure) : undefined });
      await nextFrame();
      const left = messages.find((message) => message.id === id && message.state === 'unsent');
      if (!left) return;
      const message = 'Your message wasn’t sent.';
      reportFailure(cache, failure, { source: id, message, text: left.text }, again);
    },
  };
}

/** The message is back in its box, or on its way again. */
export function forgetReport(cache: QueryClient, id: string): void {
  for (const save of unsaved(cache)) if (factsOf(save).source === id) dismiss(cache, save);
}
