const waiting = new Set<() => Promise<unknown>>();
let neededNow = 0;
/** When the last code arrived that the visible screen was waiting for. */
let lastArrival = performance.now();

/** Longer than React delays a screen that had to wait for its code, in milliseconds. */
const calm = 400;

/** In milliseconds: a read that takes longer keeps no button waiting. */
const patience = 4000;

/** Prefetches something in turn, while the page is idle. */
export function fetchWhenIdle(load: () => Promise<unknown>): void {
  waiting.add(load);
}

/** Fetches what the visible screen is waiting for. Nothing is prefetched meanwhile. */
export function fetchNow<Fetched>(load: () => Promise<Fetched>): Promise<Fetched> {
  neededNow += 1;
  return load().finally(() => {
    neededNow -= 1;
    lastArrival = performance.now();
  });
}

/**
 * Resolves when the visible screen is complete: its code is here and `isBusy` returns false, or has not done so
 * for as long as `longest` says. Between the arrival of its code and its first request, it only looks complete.
 */
async function screenIsComplete(isBusy: () => boolean, longest = Number.POSITIVE_INFINITY) {
  const start = performance.now();
  const since = (moment: number) => performance.now() - moment;
  while (
    neededNow > 0 ||
    since(lastArrival) < calm ||
    (since(Math.max(start, lastArrival)) < longest && isBusy())
  ) {
    await new Promise((goOn) => setTimeout(goOn, calm / 4));
  }
}

/** Fetches what the next press may open, as soon as the visible screen is complete. */
export async function fetchNext(
  load: () => Promise<unknown>,
  isBusy: () => boolean,
): Promise<void> {
  await screenIsComplete(isBusy, patience);
  await load();
}

/**
 * Prefetches one thing after another while the page is idle and the visible screen is complete. Returns a
 * function that stops it.
 */
export function startIdleFetches(isBusy: () => boolean): () => void {
  let stopped = false;
  const whenIdle = globalThis.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 200));
  const fetchAll = async () => {
    for (const next of waiting) {
      await screenIsComplete(isBusy);
      await new Promise((goOn) => whenIdle(goOn));
      if (stopped) return;
      waiting.delete(next);
      // Anything that fails now is requested again when it is needed.
      await next().catch(() => {});
    }
  };
  void fetchAll();
  return () => {
    stopped = true;
  };
}
