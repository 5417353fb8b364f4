import { type ComponentType, use } from 'react';
import { tryAgain } from '#/platform/tryAgain.ts';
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
  const code = lazyCode(load);
  fetchWhenIdle(code.fetch);
  return <Name extends keyof Screens>(name: Name) =>
    componentOf(() => code.use()[name] as ComponentType<PropsOf<Screens[Name]>>);
}

/** The same for a single component in its own chunk, such as one that only a press opens. */
export function lazyScreen<Props extends object>(load: () => Promise<ComponentType<Props>>) {
  const code = lazyCode(load);
  fetchWhenIdle(code.fetch);
  return componentOf(code.use);
}

/** Loads when first rendered, never ahead. */
export const lazyComponent = <Props extends object>(load: () => Promise<ComponentType<Props>>) =>
  componentOf(lazyCode(load).use);

function componentOf<Props extends object>(useScreen: () => ComponentType<Props>) {
  // biome-ignore lint/correctness/noComponentHookFactories: called once for each screen, as lazy is.
  return function LazyScreen(props: Props) {
    const Screen = useScreen();
    return <Screen {...props} />;
  };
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

function lazyCode<Code>(load: () => Promise<Code>) {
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
    /** A hook: suspends until the code is there. */
    use(): Code {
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
