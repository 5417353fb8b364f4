/** Absent on a plain http address, whatever the type says. */
export const browserLocks = (): LockManager | undefined => globalThis.navigator?.locks;

/** Holds a name for as long as this window is open, or until the function given back is called. */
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

/** In ms. How long a window that is open may take to say so. */
const longestAnswer = 1000;

/**
 * Calls `act` once no window holds that name. Without locks the others are asked: while one holds it
 * nothing is done, and whoever needs it asks again later.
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
