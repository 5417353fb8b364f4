import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { forgetOnUserChange, getAccessToken, useCurrentUser, userIdOf } from '#/api/tokens.ts';
import type { Recording } from './recording.ts';
import { onDevice, placeOf } from './recordingStore.ts';

export interface RecordedAudio extends Recording {
  /** Whether the user wants it stored with the text. */
  keep: boolean;
  /** True until the server has transcribed it, or the user chooses to type instead. */
  awaitsWords: boolean;
}

/** The text that a recording belongs to. */
export interface TextBeside {
  /** The `keptAs` of its `useForm`. */
  keptAs: string;
  text: string;
  /** The recording that was sent with the text, if that has failed and the form shows it again. */
  failed?: RecordedAudio | null | undefined;
  /** Takes the text out of what has failed, for its recording is about to change. */
  takeBack?: () => void;
}

type Change = (audio: RecordedAudio | null) => RecordedAudio | null;

/** By storage key. Null means there is none; a missing key hasn't been read yet. */
const recordings = new Map<string, RecordedAudio | null>();
const listeners = new Set<() => void>();
forgetOnUserChange(() => recordings.clear());

/**
 * The recording that isn't saved yet. If its text is kept on the device, so is the recording: it
 * survives navigation, a reload and a new sign-in, until it is set to null. Otherwise it ends with its
 * screen.
 */
export function useRecordedAudio(beside: TextBeside | undefined) {
  const user = useCurrentUser()?.id;
  const place = beside && user && placeOf(user, beside.keptAs);
  const [unkept, setUnkept] = useState<RecordedAudio | null>(null);
  const kept = useSyncExternalStore(follow, () => (place && recordings.get(place)) || null);

  // The recording survives closing the window, but the text doesn't: then it is transcribed again.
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
  const failed = beside.failed ?? null;
  const set = (change: Change) => {
    const changed = change(recordings.get(place) ?? failed);
    beside.takeBack?.();
    keep(place, changed);
  };
  return [kept ?? failed, set] as const;
}

/** For when the text of a recording is no longer needed, while its screen is closed. */
export function forgetRecordedAudio(keptAs: string): void {
  const user = userIdOf(getAccessToken());
  if (user) keep(placeOf(user, keptAs), null);
}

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
