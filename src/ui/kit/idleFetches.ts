const waiting = new Set<() => Promise<unknown>>();

/** Has something fetched before it is needed: in its turn, while the page is idle. */
export function fetchWhenIdle(load: () => Promise<unknown>): void {
  waiting.add(load);
}

/** Fetches one after another what waits for an idle page. Gives a function that stops it. */
export function startIdleFetches(): () => void {
  let stopped = false;
  const whenIdle = window.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 200));
  const fetchNext = () => {
    const [next] = waiting;
    if (stopped || !next) return;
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
