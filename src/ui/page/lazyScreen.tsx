import { type ComponentType, lazy, useState } from 'react';
import { fetchWhenIdle } from '#/ui/kit/idleFetches.ts';

/**
 * A screen in a chunk of its own. It is fetched when first drawn, or before that while the page is
 * idle, so that opening an app shows it at once.
 */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  let fetched: ComponentType<Props> | undefined;
  const fetchScreen = async () => {
    fetched ??= await load();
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
