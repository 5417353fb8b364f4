import type { MutationKey, QueryKey } from '@tanstack/react-query';
import type { FailedSave } from './failedSaves.ts';

/** A write waiting on this device, with everything needed to send it after a restart. */
export interface StoredWrite {
  /** Writes are sent in the order of their ids, which is the order in which they were made. */
  id: [madeAt: number, count: number, holder: string];
  /** The server and the user that it belongs to. */
  owner: string;
  /** The window responsible for sending it. */
  holder: string;
  /** The name of the `keptWrite` that sends it. */
  name: string;
  sent: object;
  scope: string | undefined;
  changes: QueryKey | readonly QueryKey[];
  mutationKey: MutationKey | undefined;
  /** Shown to the user if the server rejects it. */
  failure: Partial<Pick<FailedSave, 'message' | 'text' | 'key'>>;
}

const storeName = 'writes';

export const storeWrite = (write: StoredWrite) => inStore('readwrite', (store) => store.put(write));

export const forgetWrite = ({ id }: StoredWrite) =>
  inStore('readwrite', (store) => store.delete(id));

/** False if another window has sent it, or has taken it over. */
export async function isStillHeld({ id, holder }: StoredWrite): Promise<boolean> {
  const stored = await inStore<StoredWrite | undefined>('readonly', (store) => store.get(id));
  return stored?.holder === holder;
}

const lastWrites = 'ostrel-last-writes:';

/** For a window that is being closed, where writing to the database would take too long. */
export function storeLastWrites(writes: readonly StoredWrite[], holder: string): void {
  try {
    localStorage.setItem(lastWrites + holder, JSON.stringify(writes));
  } catch {
    // The storage is full, and there is no time left to report it.
  }
}

/** Moves what closed windows have left into the database. */
export async function adoptLastWrites(): Promise<void> {
  for (const key of Object.keys(localStorage).filter((one) => one.startsWith(lastWrites))) {
    const writes: StoredWrite[] = JSON.parse(localStorage.getItem(key) ?? '[]');
    localStorage.removeItem(key);
    for (const write of writes) await storeWrite(write);
  }
}

export const isOneStored = async (): Promise<boolean> =>
  (await inStore('readonly', (store) => store.count())) > 0;

export async function storedWrites(owner: string): Promise<StoredWrite[]> {
  const all = await inStore<StoredWrite[]>('readonly', (store) => store.getAll());
  return all.filter((write) => write.owner === owner);
}

/** Reassigns writes to the window `to`, atomically: no other window can take them at the same time. */
export async function takeOverWrites(isTaken: (write: StoredWrite) => boolean, to: string) {
  const all = await inStore<StoredWrite[]>('readwrite', (store) => {
    const reading = store.getAll();
    reading.addEventListener('success', () => {
      for (const write of reading.result) if (isTaken(write)) store.put({ ...write, holder: to });
    });
    return reading;
  });
  return all.filter(isTaken).map((write) => ({ ...write, holder: to }));
}

/** A database, because unlike `localStorage` it has transactions across windows. */
function inStore<Result>(
  mode: IDBTransactionMode,
  work: (store: IDBObjectStore) => IDBRequest<Result>,
): Promise<Result> {
  return new Promise((resolve, reject) => {
    const opening = indexedDB.open('ostrel-kept-writes');
    opening.onupgradeneeded = () => opening.result.createObjectStore(storeName, { keyPath: 'id' });
    opening.onerror = () => reject(opening.error);
    opening.onsuccess = () => {
      const database = opening.result;
      const transaction = database.transaction(storeName, mode);
      const request = work(transaction.objectStore(storeName));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error);
      database.close();
    };
  });
}
