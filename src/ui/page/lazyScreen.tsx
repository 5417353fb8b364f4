import { type ComponentType, lazy, useState } from 'react';

const unfetched = new Set<() => Promise<unknown>>();

/**
 * A screen in a chunk of its own. It is fetched when first drawn, or before that by
 * `fetchWaitingScreens`, so that opening an app shows it at once.
 */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let fetched: ComponentType<Props> | undefined;
  const fetchScreen = async () => {
    unfetched.delete(fetchScreen);
    fetched = await load();
    return fetched;
  };
  fetchWhenIdle(fetchScreen);

  const newLazy = () =>
    lazy(async () => {
      try {
        return { default: await fetchScreen() };
      } catch (error) {
        // React keeps a failure for good. Who opens the screen later gets a new try, but not React
        // itself, which draws a failed screen once more to be sure.
        setTimeout(() => {
          Lazy = newLazy();
        }, 1000);
        throw error;
      }
    });
  let Lazy = newLazy();

  // biome-ignore lint/correctness/noComponentHookFactories: called once for each screen, as lazy is.
  return function LazyScreen(props: Props) {
    // React shows what it had to wait for, however short, only after 300 ms.
    const [Screen] = useState<ComponentType<Props>>(() => fetched ?? Lazy);
    return <Screen {...props} />;
  };
}

/** Has something fetched before it is needed, in its turn with the screens. */
export function fetchWhenIdle(load: () => Promise<unknown>): void {
  unfetched.add(load);
}

/** Fetches the screens not yet on this device, one after another, while the page is idle. */
export function fetchWaitingScreens(): () => void {
  let stopped = false;
  const whenIdle = window.requestIdleCallback ?? ((run: () => void) => setTimeout(run, 200));
  const fetchNext = () => {
    const [next] = unfetched;
    if (stopped || !next) return;
    unfetched.delete(next);
    // A chunk that can't be had now is asked for again when its screen is opened.
    next()
      .catch(() => {})
      .finally(() => whenIdle(fetchNext));
  };
  whenIdle(fetchNext);
  return () => {
    stopped = true;
  };
}
