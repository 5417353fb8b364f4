import { type ComponentType, lazy, useState } from 'react';
import { fetchNow, fetchWhenIdle } from '#/ui/kit/idleFetches.ts';

type PropsOf<Screen> = Screen extends (props: infer Props extends object) => unknown
  ? Props
  : never;

/**
 * The screens, or the widgets, that one file lists: gives each by its name. They are one chunk,
 * fetched when the first is drawn, or before that while the page is idle, so that opening an app
 * shows it at once.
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

/** The same for one piece in a chunk of its own: what only a press opens. */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let fetched: ComponentType<Props> | undefined;
  const fetchScreen = async () => {
    fetched ??= await load();
    return fetched;
  };
  fetchWhenIdle(fetchScreen);
  return lazyComponent(fetchScreen, () => fetched);
}

/** Fetched when first drawn and never ahead. Unlike React's `lazy`, it gets over a failed fetch. */
export function lazyComponent<Props extends object>(
  load: () => Promise<ComponentType<Props>>,
  alreadyFetched?: () => ComponentType<Props> | undefined,
) {
  const newLazy = () =>
    lazy(async () => {
      try {
        return { default: await fetchNow(load) };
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
    const [Screen] = useState<ComponentType<Props>>(() => alreadyFetched?.() ?? Lazy);
    return <Screen {...props} />;
  };
}
