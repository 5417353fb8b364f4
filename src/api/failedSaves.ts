import { useSyncExternalStore } from 'react';
import { ApiError, errorText } from './ApiError.ts';
import { forgetOnUserChange } from './tokens.ts';

/** A save that failed after its screen had gone. The shell shows it until it is saved or dismissed. */
export interface FailedSave {
  /** What failed: "Could not save the note “Fence”." */
  message: string;
  /** What was typed, to be copied when it can't be saved at all. */
  text?: string | undefined;
  /** Sends the same again, and fails when that fails. */
  retry: () => Promise<unknown>;
  /** From `rememberUser`, called before the save was sent: the next user is told nothing. */
  isSameUser: () => boolean;
  /** Typed just before its user was signed out, and kept nowhere else: it is there again after signing in. */
  waitsForUser?: boolean;
  /** Names the field or record, so that a later failure of it takes this one's place. */
  key?: string | undefined;
  /** What was thrown: the server's reason is shown. */
  error?: unknown;
  /** For a server that refuses with codes: its reason in words, where there are any. */
  reasonOf?: ((refusal: ApiError) => string | undefined) | undefined;
}

export interface ShownFailedSave extends FailedSave {
  id: number;
  reason: string;
  retrying: boolean;
}

let saves: readonly ShownFailedSave[] = [];
let savesOfThisUser = saves;
let lastId = 0;
const listeners = new Set<() => void>();
forgetOnUserChange(() => show(saves.filter((save) => save.waitsForUser)));

export function reportFailedSave(save: FailedSave): void {
  if (!save.isSameUser() && !save.waitsForUser) return;
  if (save.key !== undefined) forgetFailedSave(save.key);
  lastId += 1;
  show([
    // A write says its failure, and then who sent it says the same in better words.
    ...saves.filter(({ error }) => !error || error !== save.error),
    { ...save, id: lastId, reason: reasonText(save, save.error, ''), retrying: false },
  ]);
}

/** For when something newer has been saved under this key, which "Retry" would overwrite. */
export function forgetFailedSave(key: string): void {
  if (saves.some((save) => save.key === key)) show(saves.filter((save) => save.key !== key));
}

export async function retryFailedSave(failed: ShownFailedSave): Promise<void> {
  const { id, retry, retrying } = failed;
  if (retrying) return;
  const mark = (change: Partial<ShownFailedSave>) =>
    show(saves.map((save) => (save.id === id ? { ...save, ...change } : save)));
  mark({ retrying: true, reason: '' });
  try {
    await retry();
    dismissFailedSave(id);
  } catch (error) {
    mark({ retrying: false, reason: reasonText(failed, error, 'It failed again.') });
  }
}

export function dismissFailedSave(id: number): void {
  show(saves.filter((save) => save.id !== id));
}

export function failedSaves(): readonly ShownFailedSave[] {
  return savesOfThisUser;
}

export function useFailedSaves(): readonly ShownFailedSave[] {
  return useSyncExternalStore(subscribe, failedSaves);
}

function reasonText({ reasonOf }: FailedSave, error: unknown, fallback: string): string {
  if (reasonOf && error instanceof ApiError) return reasonOf(error) ?? fallback;
  return errorText(error, fallback);
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

function show(now: readonly ShownFailedSave[]): void {
  saves = now;
  savesOfThisUser = now.filter((save) => save.isSameUser());
  for (const listener of listeners) listener();
}
