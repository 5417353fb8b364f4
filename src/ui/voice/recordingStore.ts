import { getAccessToken, userIdOf } from '#/api/tokens.ts';
import { answerOf } from '#/platform/answerOf.ts';

/** For signing out on purpose: unlike the texts, recordings would survive closing the window. */
export async function forgetAllRecordedAudio(): Promise<void> {
  const user = userIdOf(getAccessToken());
  if (!user) return;
  const all = IDBKeyRange.bound(placeOf(user, ''), placeOf(user, '\uffff'));
  await onDevice((store) => store.delete(all));
}

export const placeOf = (user: string, keptAs: string) => `${user} ${keptAs}`;

const longestKept = 30 * 86_400_000;

let database: Promise<IDBDatabase> | undefined;

/**
 * Audio is too large for the stores used for texts. If the device stores nothing, because it is full or
 * blocked, a recording lasts as long as the page.
 */
export async function onDevice<Answer>(
  ask: (store: IDBObjectStore) => IDBRequest<Answer>,
): Promise<Answer | undefined> {
  try {
    database ??= openDatabase();
    const transaction = (await database).transaction('recordings', 'readwrite');
    const answer = answerOf(ask(transaction.objectStore('recordings')));
    // Immediately, because the page may be closed or reloaded right after a save.
    transaction.commit();
    return await answer;
  } catch {
    database = undefined;
    return undefined;
  }
}

async function openDatabase(): Promise<IDBDatabase> {
  const opening = indexedDB.open('ostrel-recordings', 1);
  opening.onupgradeneeded = () =>
    opening.result.createObjectStore('recordings').createIndex('keptAt', 'keptAt');
  const opened = await answerOf(opening);
  // Deletes recordings that nobody came back to within a month, so that they don't fill the device.
  const store = opened.transaction('recordings', 'readwrite').objectStore('recordings');
  const old = IDBKeyRange.upperBound(Date.now() - longestKept);
  for (const place of await answerOf(store.index('keptAt').getAllKeys(old))) store.delete(place);
  return opened;
}
