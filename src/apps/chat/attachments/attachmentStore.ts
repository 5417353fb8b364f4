import { forgetOnUserChange } from '#/api/tokens.ts';
import type { Platform } from '#/platform/platform.ts';
import { randomId } from '#/platform/randomId.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { uploadChatFile } from '#/ui/files/uploadChatFile.ts';
import {
  attachmentRefusal,
  attachmentUploadOutcome,
  maxAttachmentsPerMessage,
  tooManyFiles,
} from './attachmentRules.ts';

/** A file on its way from being picked to being sent. */
export interface AttachmentEntry {
  key: string;
  name: string;
  status: 'uploading' | 'ready' | 'failed' | 'rejected';
  /** From 0 to 100. */
  progress: number;
  /** The picked file, kept for a retry until it is uploaded. */
  local?: File | undefined;
  file?: ChatFile;
  /** Why it was rejected. */
  reason?: string | undefined;
  controller?: AbortController | undefined;
}

export type AttachmentStore = ReturnType<typeof createAttachmentStore>;

const stores = new WeakMap<Platform, AttachmentStore>();

export function attachmentStoreFor(platform: Platform): AttachmentStore {
  const known = stores.get(platform);
  if (known) return known;
  const store = createAttachmentStore();
  stores.set(platform, store);
  forgetOnUserChange(store.clear);
  return store;
}

const noEntries: readonly AttachmentEntry[] = [];

/** The files to be sent, one list per scope. Uploads continue while the user is on other screens. */
export function createAttachmentStore(uploadFile = uploadChatFile) {
  const lists = new Map<string, readonly AttachmentEntry[]>();
  const listeners = new Set<() => void>();

  const get = (scope: string) => lists.get(scope) ?? noEntries;

  function set(scope: string, entries: readonly AttachmentEntry[]) {
    if (entries.length) lists.set(scope, entries);
    else lists.delete(scope);
    for (const tell of listeners) tell();
  }

  /** In whichever list it is: its chat may have been given an id since. */
  function change(isMeant: (entry: AttachmentEntry) => boolean, changed: Partial<AttachmentEntry>) {
    for (const [scope, entries] of lists) {
      if (!entries.some(isMeant)) continue;
      set(
        scope,
        entries.map((entry) => (isMeant(entry) ? { ...entry, ...changed } : entry)),
      );
    }
  }

  async function upload({ key, local }: AttachmentEntry) {
    if (!local) return;
    const controller = new AbortController();
    // A cancelled one has been removed, so this changes nothing.
    const report = (changed: Partial<AttachmentEntry>) => change((one) => one.key === key, changed);
    report({ status: 'uploading', progress: 0, controller, reason: undefined });
    try {
      const file = await uploadFile(local, (progress) => report({ progress }), controller.signal);
      report({ status: 'ready', file, name: file.name, controller: undefined, local: undefined });
    } catch (failure) {
      report({ ...attachmentUploadOutcome(failure), controller: undefined });
    }
  }

  return {
    get,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    add(scope: string, picked: readonly File[]) {
      const added: AttachmentEntry[] = [];
      for (const local of picked) {
        const reason = isFull([...get(scope), ...added]) ? tooManyFiles : attachmentRefusal(local);
        added.push({ ...newEntry(local.name, 'uploading', reason), local });
      }
      set(scope, [...get(scope), ...added]);
      for (const entry of added) if (entry.status === 'uploading') upload(entry);
    },
    /** Adds files that are already on the server. */
    reuse(scope: string, files: readonly ChatFile[]) {
      const entries = [...get(scope)];
      for (const file of files) {
        if (entries.some((entry) => entry.file?.id === file.id)) continue;
        entries.push({
          ...newEntry(file.name, 'ready', isFull(entries) ? tooManyFiles : null),
          file,
        });
      }
      set(scope, entries);
    },
    remove(scope: string, key: string) {
      get(scope)
        .find((entry) => entry.key === key)
        ?.controller?.abort();
      set(
        scope,
        get(scope).filter((entry) => entry.key !== key),
      );
    },
    retry: upload,
    replace: (file: ChatFile) => change((one) => one.file?.id === file.id, { file }),
    /** Removes the files that are sent with a message. */
    consume(scope: string, sent: readonly ChatFile[]) {
      set(
        scope,
        get(scope).filter((entry) => !sent.some(({ id }) => id === entry.file?.id)),
      );
    },
    /** Moves the files that haven't been sent. Like a draft's text, ready files stay here as well. */
    move(from: string, to: string) {
      const entries = get(from);
      set(
        from,
        entries.filter(({ status }) => status === 'ready'),
      );
      set(to, [...get(to), ...entries]);
    },
    clear() {
      for (const [scope, entries] of lists) {
        for (const entry of entries) entry.controller?.abort();
        set(scope, []);
      }
    },
  };
}

const isFull = (entries: readonly AttachmentEntry[]) =>
  entries.filter((entry) => entry.status !== 'rejected').length >= maxAttachmentsPerMessage;

const newEntry = (
  name: string,
  status: 'uploading' | 'ready',
  reason: string | null,
): AttachmentEntry => ({
  key: randomId(),
  name,
  progress: 0,
  ...(reason === null ? { status } : { status: 'rejected', reason }),
});
