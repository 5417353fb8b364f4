import { useSyncExternalStore } from 'react';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { ChatFile } from '#/ui/files/records.ts';
import { type AttachmentEntry, attachmentStoreFor } from './attachmentStore.ts';

export type Attachments = ReturnType<typeof useAttachments>;

/** Stands for the id of a chat that does not exist yet. */
export const newChatKey = 'new:page';

/** The files to be sent in a chat, or from another place such as "project:<id>". */
export function useAttachments(conversationKey: string | null) {
  const store = attachmentStoreFor(usePlatform());
  const user = useCurrentUser();
  const scopeOf = (key: string | null) => `${user?.id}:${key ?? newChatKey}`;
  const scope = scopeOf(conversationKey);
  const entries = useSyncExternalStore(store.subscribe, () => store.get(scope));

  return {
    scope,
    entries,
    files: entries.flatMap(({ status, file }) => (status === 'ready' && file ? [file] : [])),
    uploading: entries.some(({ status }) => status === 'uploading'),
    add: (picked: readonly File[]) => store.add(scope, picked),
    reuse: (files: readonly ChatFile[]) => store.reuse(scope, files),
    remove: (key: string) => store.remove(scope, key),
    retry: (entry: AttachmentEntry) => store.retry(entry),
    replace: store.replace,
    consume: (sent: readonly ChatFile[]) => store.consume(scope, sent),
    /** Moves them to a new chat once it has its id. */
    moveTo: (conversationId: string) => store.move(scopeOf(null), scopeOf(conversationId)),
  };
}
