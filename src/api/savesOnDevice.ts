import type { Mutation, MutationOptions } from '@tanstack/react-query';
import { answerOf } from '#/platform/answerOf.ts';
import { safeStorage } from '#/platform/safeStorage.ts';
import { filesIn } from './isSame.ts';

/** A save as it is kept on this device, until it is answered or dismissed. */
export interface StoredSave {
  id: string;
  /** The server and the user that it belongs to. */
  owner: string;
  /** The window that sends it. */
  holder: string;
  mutation: Pick<Mutation, 'state' | 'meta'> & Pick<MutationOptions, 'scope' | 'mutationKey'>;
}

/** Opened at the start and kept open: what is written while the page closes still arrives. */
let database: IDBDatabase | undefined;
const opening = open().then((opened) => {
  database = opened;
  return opened;
});
// Whoever needs it is told.
opening.catch(() => {});

/** What is stored while a page closes is written here too: now and then, only this arrives. */
const storage = safeStorage(() => globalThis.localStorage);
const closingKey = 'ostrel-closing-save:';

/** Fails if the browser stores nothing, or can't store this. */
export async function storeSave(save: StoredSave): Promise<void> {
  const isClosing = document.visibilityState === 'hidden' && filesIn(save).length === 0;
  const copy = isClosing ? JSON.stringify(save) : null;
  if (copy) storage.set(closingKey + save.id, copy);
  const storing = inStore((saves) => saves.put(save), true);
  // What a closing page still sends has to leave it at once.
  if (!copy) return void (await storing);
  // A newer one may have been written since.
  const isNewest = () => storage.get(closingKey + save.id) === copy;
  storing.then(() => isNewest() && storage.remove(closingKey + save.id)).catch(() => {});
}

export async function forgetSave(id: string): Promise<void> {
  storage.remove(closingKey + id);
  await inStore((saves) => saves.delete(id), true);
}

/** Puts what closing pages have written beside the others. */
async function gatherSaves(): Promise<void> {
  const last = Object.entries(localStorage).filter(([key]) => key.startsWith(closingKey));
  for (const [key, save] of last) {
    await inStore((saves) => saves.put(JSON.parse(save)));
    storage.remove(key);
  }
}

export async function storedSaves(): Promise<StoredSave[]> {
  await gatherSaves();
  return inStore<StoredSave[]>((saves) => saves.getAll());
}

/** Gives the saves of one window to another, at once: no third window can take them too. */
export async function takeOverSaves(from: string, holder: string): Promise<StoredSave[]> {
  // It may have written its last ones since they were read.
  await gatherSaves();
  const all = await inStore<StoredSave[]>((saves) => {
    const reading = saves.getAll();
    reading.addEventListener('success', () => {
      for (const save of reading.result) if (save.holder === from) saves.put({ ...save, holder });
    });
    return reading;
  });
  return all.filter((save) => save.holder === from);
}

async function inStore<Result>(
  work: (saves: IDBObjectStore) => IDBRequest<Result>,
  isSingle = false,
): Promise<Result> {
  const transaction = (database ?? (await opening)).transaction('saves', 'readwrite');
  const request = work(transaction.objectStore('saves'));
  // Otherwise it waits for an answer to this page, which may be closing.
  if (isSingle) transaction.commit();
  return new Promise((resolve, reject) => {
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  });
}

async function open(): Promise<IDBDatabase> {
  const opening = indexedDB.open('ostrel-saves');
  opening.onupgradeneeded = () => opening.result.createObjectStore('saves', { keyPath: 'id' });
  return answerOf(opening);
}
