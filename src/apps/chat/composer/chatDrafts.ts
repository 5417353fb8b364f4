import { useMemo, useSyncExternalStore } from 'react';
import * as z from 'zod/mini';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';
import { newChatKey } from '../attachments/useAttachments.ts';

/** A chat's id, or null for a new one that doesn't exist yet. */
type Chat = string | null;

export type ChatDrafts = ReturnType<typeof chatDraftsOf>;

/** The signed-in user's unsent texts. Components that only change them don't re-render while typing. */
export function useChatDrafts() {
  const { session } = usePlatform().storage;
  const user = useCurrentUser()?.id;
  return useMemo(() => chatDraftsOf(session, user), [session, user]);
}

/** The unsent text of one chat. */
export function useChatDraft(chat: Chat): string {
  const drafts = useChatDrafts();
  return useSyncExternalStore(followDrafts, () => drafts.read(chat));
}

/** `handed` is the end of the text, if another screen prepared that and nobody has touched it since. */
const draftSchema = z.looseObject({ value: z.string(), handed: z.catch(z.string(), '') });

/** The box must work even if the device's storage is full or blocked. */
const written = new WeakMap<KeyValueStore, Map<string, string>>();
const listeners = new Set<() => void>();

function followDrafts(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function chatDraftsOf(store: KeyValueStore, user: string | undefined) {
  const texts = written.get(store) ?? new Map<string, string>();
  written.set(store, texts);
  const keyOf = (chat: Chat) => `ostrel-chat-draft:${user ?? 'signed-out'}:${chat ?? newChatKey}`;
  const stored = (chat: Chat) => readStored(store, keyOf(chat), draftSchema);
  const read = (chat: Chat) => texts.get(keyOf(chat)) ?? stored(chat)?.value ?? '';

  function write(chat: Chat, value: string, handed = stored(chat)?.handed) {
    const isUntouched = handed && withoutEnd(value, handed) !== value;
    const draft = { ...stored(chat), value, handed: isUntouched ? handed : undefined };
    texts.set(keyOf(chat), value);
    store.set(keyOf(chat), JSON.stringify(draft));
    for (const tell of listeners) tell();
  }

  return {
    read,
    write: (chat: Chat, value: string) => write(chat, value),
    /** Puts an unsent text back, above anything typed since and below those that were sent `earlier`. */
    restore(text: string, chat: Chat, earlier: readonly string[] = []) {
      const draft = read(chat);
      const above = together(...earlier);
      const isThere = above && `${draft}\n\n`.startsWith(`${above}\n\n`);
      const parts = isThere ? [above, text, draft.slice(above.length + 2)] : [text, draft];
      write(chat, together(...parts));
    },
    /** Removes it again: it was sent after all. */
    takeBack(text: string, chat: Chat) {
      const rest = `\n\n${read(chat)}\n\n`.replace(`\n\n${text}\n\n`, '\n\n');
      write(chat, rest.slice(2, -2));
    },
    /** Adds a text that another screen prepared below what was typed, and never twice. */
    add(text: string, chat: Chat) {
      const draft = withoutEnd(read(chat), stored(chat)?.handed ?? '');
      // The user is meant to continue a text that ends in a space.
      const line = `\n${text.trimStart()}${/\s$/.test(text) ? '' : '\n'}`;
      const isThere = `\n${draft}\n`.includes(line);
      write(chat, isThere ? draft : together(draft, text), isThere ? '' : text);
    },
  };
}

const together = (...texts: string[]) => texts.filter((text) => text.trim()).join('\n\n');

/** Without its last paragraphs, if they are these. */
const withoutEnd = (text: string, end: string) =>
  end && `\n\n${text}`.endsWith(`\n\n${end}`) ? text.slice(0, -end.length - 2) : text;
