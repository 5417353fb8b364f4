import { whenBack } from './whenBack.ts';

/**
 * Repeats what failed until it succeeds: after one second, then after ever longer pauses, and at once
 * when the device comes online or the user comes back to the page.
 */
export async function tryAgain<Result>(act: () => Promise<Result>): Promise<Result> {
  for (let pause = 1000; ; pause = Math.min(2 * pause, 60_000)) {
    await nextChance(pause);
    try {
      return await act();
    } catch {
      // The next attempt may succeed.
    }
  }
}

const nextChance = (pause: number) =>
  new Promise<void>((resolve) => {
    const goOn = () => {
      stop();
      resolve();
    };
    const stop = whenBack(goOn);
    setTimeout(goOn, pause);
  });
