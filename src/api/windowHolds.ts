/** Undefined on a plain http address, despite its type. */
export const browserLocks = (): LockManager | undefined => globalThis.navigator?.locks;

/** Holds a name while this window is open, or until the returned function is called. */
export function holdName(name: string): () => void {
  const locks = browserLocks();
  if (!locks) {
    const channel = new BroadcastChannel(name);
    channel.onmessage = ({ data }) => data === 'held?' && channel.postMessage('held');
    return () => channel.close();
  }
  let letGo = () => {};
  const untilGone = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  void locks.request(name, () => untilGone);
  return letGo;
}

/** In ms: how long an open window may take to answer. */
const longestAnswer = 1000;

/**
 * Calls `act` once no window holds that name. Without locks this asks the other windows once: if one
 * holds the name, nothing happens, and the caller has to try again later.
 */
export function whenNotHeld(name: string, act: () => Promise<void>): void {
  const locks = browserLocks();
  if (locks) return void locks.request(name, act);
  const channel = new BroadcastChannel(name);
  const end = setTimeout(() => {
    channel.close();
    void act();
  }, longestAnswer);
  channel.onmessage = ({ data }) => {
    if (data !== 'held') return;
    clearTimeout(end);
    channel.close();
  };
  channel.postMessage('held?');
}
