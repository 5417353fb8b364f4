const waiting = new Set<() => Promise<unknown>>();
let neededNow = 0;

/** Longer than React delays a screen that had to wait for its code, in milliseconds. */
const calm = 400;

/** Prefetches something in turn, while the page is idle. */
export function fetchWhenIdle(load: () => Promise<unknown>): void {
  waiting.add(load);
}

/** Fetches what the visible screen is waiting for. Nothing is prefetched meanwhile. */
export function fetchNow<Fetched>(load: () => Promise<Fetched>): Promise<Fetched> {
  neededNow += 1;
  return load().finally(() => {
    neededNow -= 1;
  });
}

/** Fetches what the next press may open, as soon as the visible screen is complete. */
export async function fetchNext(
  load: () => Promise<unknown>,
  isBusy: () => boolean,
): Promise<void> {
  while (neededNow > 0 || isBusy()) await new Promise((goOn) => setTimeout(goOn, calm));
  await load();
}

/**
 * Prefetches one thing after another while the page is idle, but only while the visible screen is
 * complete: its code has arrived and `isBusy` returns false. Returns a function that stops it.
 */
export function startIdleFetches(isBusy: () => boolean): () => void {
  let stopped = false;
  // Between the arrival of a screen's code and its first request, the screen only looks complete.
  let wasComplete = false;
  const whenIdle = globalThis.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 200));
  const fetchOne = () => {
    const [next] = waiting;
    if (stopped || !next) return;
    const isComplete = neededNow === 0 && !isBusy();
    if (!isComplete || !wasComplete) {
      wasComplete = isComplete;
      setTimeout(() => whenIdle(fetchOne), calm);
      return;
    }
    waiting.delete(next);
    // Anything that fails now is requested again when it is needed.
    next()
      .catch(() => {})
      .finally(() => whenIdle(fetchOne));
  };
  whenIdle(fetchOne);
  return () => {
    stopped = true;
  };
}
