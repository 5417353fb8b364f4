import { useSyncExternalStore } from 'react';
import { ApiError, errorText } from './ApiError.ts';
import { forgetOnUserChange } from './tokens.ts';

/** A save that failed after its screen was left. The shell shows it until it is saved or dismissed. */
export interface FailedSave {
  /** What failed: "Could not save the note “Fence”." */
  message: string;
  /** The typed text, so that the user can copy it if it can't be saved at all. */
  text?: string | undefined;
  /** Sends the same again; rejects if that fails. */
  retry: () => Promise<unknown>;
  /** From `rememberUser`, called before the save was sent: the next user must not see it. */
  isSameUser: () => boolean;
  /** Typed just before the user was signed out, and kept nowhere else: shown again after they sign in. */
  waitsForUser?: boolean;
  /** Identifies the field or record, so that its next failure replaces this one. */
  key?: string | undefined;
  /** The error thrown, which may hold the server's reason. */
  error?: unknown;
  /** For servers that answer with error codes: the text for one, if there is any. */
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
    // A write reports its failure first, and then its caller may report the same with a better text.
    ...saves.filter(({ error }) => !error || error !== save.error),
    { ...save, id: lastId, reason: reasonText(save, save.error, ''), retrying: false },
  ]);
}

/** Call it once something newer has been saved under this key, which "Retry" would overwrite. */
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
