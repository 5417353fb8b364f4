import { onlineManager } from '@tanstack/react-query';

/** When the user pressed. It is part of a write that may have to wait for the network. */
export interface Press {
  at: number;
  offline: boolean;
}

export const pressNow = (): Press => ({ at: Date.now(), offline: !onlineManager.isOnline() });

/**
 * The time of the press, if its write had to wait until now. For one that is sent at once the server sets
 * the time, since its clock is more reliable.
 */
export function instantIfWaited({ at, offline }: Press): string | undefined {
  return offline || Date.now() - at > 30_000 ? new Date(at).toISOString() : undefined;
}
