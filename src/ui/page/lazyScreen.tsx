import { useQueryClient } from '@tanstack/react-query';
import { type ComponentType, use, useEffect, useState } from 'react';
import { isReadingFirst } from '#/api/queryCache.ts';
import { tryAgain } from '#/platform/tryAgain.ts';
import { fetchNext, fetchNow, fetchWhenIdle } from '#/ui/kit/idleFetches.ts';

type PropsOf<Screen> = Screen extends (props: infer Props extends object) => unknown
  ? Props
  : never;

/**
 * Lazy components for the exports of one file of screens or widgets, by name. They share one chunk,
 * which loads when the first of them renders, or earlier while the page is idle, so that an app opens
 * instantly.
 */
export function lazyScreens<Screens extends object>(load: () => Promise<Screens>) {
  const code = lazyCode(load);
  fetchWhenIdle(code.fetch);
  return <Name extends keyof Screens>(name: Name) =>
    componentOf(code, (screens) => screens[name] as ComponentType<PropsOf<Screens[Name]>>);
}

/** The same for a single component in its own chunk, such as one that only a press opens. */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const code = lazyCode(load);
  fetchWhenIdle(code.fetch);
  return componentOf(code, (Screen) => Screen);
}

/**
 * For a button that opens a text field: whether the code of that dialog or screen is here, which this fetches
 * as soon as the page is complete, or takes too long for that. Until then the button is disabled, since the
 * field could not take what is typed after the press.
 */
export function useIsHere({
  code,
}: {
  code: Pick<LazyCode<unknown>, 'fetch' | 'isHere'>;
}): boolean {
  const cache = useQueryClient();
  const [canOpen, setCanOpen] = useState(code.isHere);
  useEffect(() => {
    // After a failure, the press tries again and shows why it can't open.
    const allow = () => setCanOpen(true);
    fetchNext(code.fetch, () => isReadingFirst(cache)).then(allow, allow);
  }, [code, cache]);
  return canOpen;
}

/** Loads when first rendered, never ahead. */
export const lazyComponent = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  componentOf(lazyCode(load), (Screen) => Screen);

function componentOf<Code, Props extends object>(
  code: LazyCode<Code>,
  partOf: (code: Code) => ComponentType<Props>,
) {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each screen, as lazy is.
  function LazyScreen(props: Props) {
    const Screen = partOf(code.use());
    return <Screen {...props} />;
  }
  return Object.assign(LazyScreen, { code });
}

/** Thrown by a component whose code could not be fetched. An error boundary shows it once it is there. */
export class NotFetched extends Error {
  /** Resolves when the code has arrived after all. */
  readonly arrival: () => Promise<unknown>;

  constructor(arrival: () => Promise<unknown>, cause: unknown) {
    super('The code of this part could not be fetched.', { cause });
    this.arrival = arrival;
  }
}

interface LazyCode<Code> {
  fetch: () => Promise<Code>;
  isHere: () => boolean;
  /** A hook: suspends until the code is there. */
  use: () => Code;
}

function lazyCode<Code>(load: () => Promise<Code>): LazyCode<Code> {
  let code: Code | undefined;
  let needed: Promise<Code> | undefined;
  const fetch = async () => {
    code ??= await load();
    return code;
  };
  const arrival = () => {
    // Whatever is opened from now on tries at once.
    needed = undefined;
    return tryAgain(fetch);
  };
  return {
    fetch,
    isHere: () => code !== undefined,
    use() {
      // React shows anything that suspended, however briefly, only after 300 ms.
      if (code) return code;
      // A failure is kept until a boundary has caught it, since React first renders once more.
      needed ??= fetchNow(fetch).catch((cause) => {
        throw new NotFetched(arrival, cause);
      });
      return use(needed);
    },
  };
}
