import type { MutationKey, QueryKey } from '@tanstack/react-query';
import type { FailedSave } from './failedSaves.ts';

/** A write that waits on this device, with all that is needed to send it at a later start. */
export interface StoredWrite {
  /** In this order they were made, and are sent. */
  id: [madeAt: number, count: number, holder: string];
  /** The server and user that it is for. */
  owner: string;
  /** The window that is to send it. */
  holder: string;
  /** Of the `keptWrite` that sends it. */
  name: string;
  sent: object;
  scope: string | undefined;
  changes: QueryKey | readonly QueryKey[];
  mutationKey: MutationKey | undefined;
  /** What the user is told should the server refuse it. */
  failure: Partial<Pick<FailedSave, 'message' | 'text' | 'key'>>;
}

const storeName = 'writes';

export const storeWrite = (write: StoredWrite) => inStore('readwrite', (store) => store.put(write));

export const forgetWrite = ({ id }: StoredWrite) =>
  inStore('readwrite', (store) => store.delete(id));

/** Whether no other window has sent it, or is about to. */
export async function isStillHeld({ id, holder }: StoredWrite): Promise<boolean> {
  const stored = await inStore<StoredWrite | undefined>('readonly', (store) => store.get(id));
  return stored?.holder === holder;
}

const lastWrites = 'ostrel-last-writes:';

/** Of a window that is being closed: the database would answer too late. */
export function storeLastWrites(writes: readonly StoredWrite[], holder: string): void {
  try {
    localStorage.setItem(lastWrites + holder, JSON.stringify(writes));
  } catch {
    // There is no room, and no time to tell anybody.
  }
}

/** Puts what closed windows have left among the others. */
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

/** Gives what one window held to another, and to no third that asks at the same moment. */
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

/** Unlike `localStorage`, all windows see each change at once and in whole. */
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
