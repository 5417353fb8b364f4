import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { forgetOnUserChange, getAccessToken, useCurrentUser, userIdOf } from '#/api/tokens.ts';
import type { Recording } from './recording.ts';

export interface RecordedAudio extends Recording {
  /** Whether the user wants it stored beside the text. */
  keep: boolean;
  /** Until the server has written it down, or the user types instead. */
  awaitsWords: boolean;
}

/** The text that a recording belongs to. */
export interface TextBeside {
  /** What `useDraft` keeps it as. */
  keptAs: string;
  text: string;
}

type Change = (audio: RecordedAudio | null) => RecordedAudio | null;

/** By place. Null is known to be none; a place that is missing has not been read yet. */
const recordings = new Map<string, RecordedAudio | null>();
const listeners = new Set<() => void>();
forgetOnUserChange(() => recordings.clear());

/**
 * What was recorded and is not saved yet. Beside a text that is kept it is there again after another
 * screen, a reload or a new sign-in, until it is set to null; otherwise it goes with its screen.
 */
export function useRecordedAudio(beside: TextBeside | undefined) {
  const user = useCurrentUser()?.id;
  const place = beside && user && placeOf(user, beside.keptAs);
  const [unkept, setUnkept] = useState<RecordedAudio | null>(null);
  const kept = useSyncExternalStore(follow, () => (place && recordings.get(place)) || null);

  // It outlasts the window, and the text does not: then its words are asked for again.
  const lacksWords = useEffectEvent(() => beside?.text.trim() === '');
  useEffect(() => {
    if (!place || recordings.has(place)) return;
    onDevice<RecordedAudio | undefined>((store) => store.get(place)).then((stored) => {
      if (recordings.has(place)) return;
      const awaitsWords = stored?.awaitsWords || lacksWords();
      show(place, stored ? { ...stored, awaitsWords } : null);
    });
  }, [place]);

  if (!place) return [unkept, setUnkept as (change: Change) => void] as const;
  return [kept, (change: Change) => keep(place, change(recordings.get(place) ?? null))] as const;
}

/** For when the text beside it has become pointless out of view. */
export function forgetRecordedAudio(keptAs: string): void {
  const user = userIdOf(getAccessToken());
  if (user) keep(placeOf(user, keptAs), null);
}

/** For a sign-out that the user asked for: unlike the texts, recordings would outlast the window. */
export async function forgetAllRecordedAudio(): Promise<void> {
  const user = userIdOf(getAccessToken());
  if (!user) return;
  const all = IDBKeyRange.bound(placeOf(user, ''), placeOf(user, '\uffff'));
  await onDevice((store) => store.delete(all));
}

const placeOf = (user: string, keptAs: string) => `${user} ${keptAs}`;

function keep(place: string, audio: RecordedAudio | null): void {
  show(place, audio);
  onDevice((store) => {
    const request = store.delete(place);
    if (audio) store.put({ ...audio, keptAt: Date.now() }, place);
    return request;
  });
}

function show(place: string, audio: RecordedAudio | null): void {
  recordings.set(place, audio);
  for (const tell of listeners) tell();
}

function follow(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

const longestKept = 30 * 86_400_000;

let database: Promise<IDBDatabase> | undefined;

/**
 * Sound is too large for the stores of texts. Where the device keeps nothing, full or blocked, a
 * recording lasts as long as the page.
 */
async function onDevice<Answer>(
  ask: (store: IDBObjectStore) => IDBRequest<Answer>,
): Promise<Answer | undefined> {
  try {
    database ??= openDatabase();
    const transaction = (await database).transaction('recordings', 'readwrite');
    const answer = answerOf(ask(transaction.objectStore('recordings')));
    // At once: the page may be closed or loaded anew right after a save.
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
  // What nobody came back for in a month would fill the device.
  const store = opened.transaction('recordings', 'readwrite').objectStore('recordings');
  const old = IDBKeyRange.upperBound(Date.now() - longestKept);
  for (const place of await answerOf(store.index('keptAt').getAllKeys(old))) store.delete(place);
  return opened;
}

function answerOf<Answer>(request: IDBRequest<Answer>): Promise<Answer> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}
