import { type ComponentType, lazy, useState } from 'react';
import { fetchNow, fetchWhenIdle } from '#/ui/kit/idleFetches.ts';

type PropsOf<Screen> = Screen extends (props: infer Props extends object) => unknown
  ? Props
  : never;

/**
 * Lazy components for the exports of one file of screens or widgets, by name. They share one chunk,
 * which loads when the first of them renders, or earlier while the page is idle, so that an app opens
 * instantly.
 */
export function lazyScreens<Screens extends object>(load: () => Promise<Screens>) {
  let fetched: Screens | undefined;
  const fetchScreens = async () => {
    fetched ??= await load();
    return fetched;
  };
  fetchWhenIdle(fetchScreens);

  return <Name extends keyof Screens>(name: Name) => {
    type Screen = ComponentType<PropsOf<Screens[Name]>>;
    return lazyComponent(
      async () => (await fetchScreens())[name] as Screen,
      () => fetched?.[name] as Screen | undefined,
    );
  };
}

/** The same for a single component in its own chunk, such as one that only a press opens. */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let fetched: ComponentType<Props> | undefined;
  const fetchScreen = async () => {
    fetched ??= await load();
    return fetched;
  };
  fetchWhenIdle(fetchScreen);
  return lazyComponent(fetchScreen, () => fetched);
}

/** Loads when first rendered, never ahead. Unlike React's `lazy`, it recovers from a failed request. */
export function lazyComponent<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  alreadyFetched?: () => ComponentType<Props> | undefined,
) {
  const newLazy = () =>
    lazy(async () => {
      try {
        return { default: await fetchNow(load) };
      } catch (error) {
        // React keeps a failure for good. Opening the screen again later should retry, but not React's
        // own second attempt, which follows immediately.
        setTimeout(() => {
          Lazy = newLazy();
        }, 1000);
        throw error;
      }
    });
  let Lazy = newLazy();

  // biome-ignore lint/correctness/noComponentHookFactories: called once for each screen, as lazy is.
  return function LazyScreen(props: Props) {
    // React shows anything that suspended, however briefly, only after 300 ms.
    const [Screen] = useState<ComponentType<Props>>(() => alreadyFetched?.() ?? Lazy);
    return <Screen {...props} />;
  };
}
