import { onlineManager } from '@tanstack/react-query';

/** When the user pressed. It travels with a write that may wait for the network. */
export interface Press {
  at: number;
  offline: boolean;
}

export const pressNow = (): Press => ({ at: Date.now(), offline: !onlineManager.isOnline() });

/**
 * Asked when the write goes out: the instant of its press if it had to wait. One sent at once is
 * stamped by the server, whose clock is the better one.
 */
export function instantIfWaited({ at, offline }: Press): string | undefined {
  return offline || Date.now() - at > 30_000 ? new Date(at).toISOString() : undefined;
}
