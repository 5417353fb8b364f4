import type { DehydratedState } from '@tanstack/react-query';

/** A save as it is kept on this device, until it is answered or dismissed. */
export interface StoredSave {
  id: string;
  /** The server and the user that it belongs to. */
  owner: string;
  /** The window that sends it. */
  holder: string;
  mutation: DehydratedState['mutations'][number];
}

/** Opened at the start and kept open: what is written while the page closes still arrives. */
let database: IDBDatabase | undefined;
const opening = open().then((opened) => {
  database = opened;
  return opened;
});
// Whoever needs it is told.
opening.catch(() => {});

/** Fails if the browser stores nothing, or can't store this. */
export const storeSave = (save: StoredSave) => inStore((saves) => saves.put(save), true);

export const forgetSave = (id: string) => inStore((saves) => saves.delete(id), true);

export const storedSaves = () => inStore<StoredSave[]>((saves) => saves.getAll());

/** Gives the saves of one window to another, at once: no third window can take them too. */
export async function takeOverSaves(from: string, holder: string): Promise<StoredSave[]> {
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

function open(): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('ostrel-saves');
    opening.onupgradeneeded = () => opening.result.createObjectStore('saves', { keyPath: 'id' });
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => resolve(opening.result);
  });
}
