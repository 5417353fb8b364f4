const waiting = new Set<() => Promise<unknown>>();
let neededNow = 0;

/** Longer than React holds back a screen that it had to wait for, in milliseconds. */
const calm = 400;

/** Has something fetched before it is needed: in its turn, while the page is idle. */
export function fetchWhenIdle(load: () => Promise<unknown>): void {
  waiting.add(load);
}

/** Fetches what the screen on view waits for. Nothing is fetched ahead meanwhile. */
export function fetchNow<Fetched>(load: () => Promise<Fetched>): Promise<Fetched> {
  neededNow += 1;
  return load().finally(() => {
    neededNow -= 1;
  });
}

/**
 * Fetches one after another what waits for an idle page, but only while the screen on view is
 * complete and left in peace: it has its code, and `isBusy` no more. Gives a function that stops it.
 */
export function startIdleFetches(isBusy: () => boolean): () => void {
  let stopped = false;
  // Between a screen's code and its first read lies a moment that only looks complete.
  let wasComplete = false;
  const whenIdle = globalThis.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 200));
  const fetchNext = () => {
    const [next] = waiting;
    if (stopped || !next) return;
    const isComplete = neededNow === 0 && !isBusy();
    if (!isComplete || !wasComplete) {
      wasComplete = isComplete;
      setTimeout(() => whenIdle(fetchNext), calm);
      return;
    }
    waiting.delete(next);
    // What can't be had now is asked for again when it is needed.
    next()
      .catch(() => {})
      .finally(() => whenIdle(fetchNext));
  };
  whenIdle(fetchNext);
  return () => {
    stopped = true;
  };
}
