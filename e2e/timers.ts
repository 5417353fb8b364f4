import type { Page } from '@playwright/test';

/** Controls the page's timeouts of 200 ms and more: a pause in typing, "Saved" disappearing, a retry. */
export interface Timers {
  /** Timeouts set from now on wait for the test, also on pages that are opened later. */
  hold(): Promise<void>;
  /** Advances the held ones by this many milliseconds. First wait for whatever sets the timer. */
  pass(milliseconds: number): Promise<void>;
  /** Lets the held ones, and all later ones, run in real time. */
  release(): Promise<void>;
}

declare global {
  interface Window {
    heldTimers?: { pass(milliseconds: number): void; release(): void };
  }
}

export function timersOf(page: Page): Timers {
  let onLaterPages: { dispose(): Promise<void> } | undefined;
  return {
    hold: async () => {
      onLaterPages ??= await page.addInitScript(holdInPage);
      await page.evaluate(holdInPage);
    },
    pass: (milliseconds) =>
      page.evaluate((passing) => {
        if (!window.heldTimers) throw new Error('No timers are held on this page.');
        window.heldTimers.pass(passing);
      }, milliseconds),
    release: async () => {
      await onLaterPages?.dispose();
      onLaterPages = undefined;
      await page.evaluate(() => window.heldTimers?.release());
    },
  };
}

function holdInPage(): void {
  // By then React has stored the real function, with which it shows a screen that loaded late.
  if (document.readyState === 'loading') {
    document.addEventListener('DOMContentLoaded', holdInPage);
    return;
  }
  if (window.heldTimers) return;
  const set = window.setTimeout.bind(window);
  const clear = window.clearTimeout.bind(window);
  const held = new Map<number, { due: number; run: () => void; released?: number }>();
  let now = 0;
  let isHolding = true;

  Object.assign(window, {
    setTimeout: (act: (...given: unknown[]) => void, delay = 0, ...given: unknown[]) => {
      if (!isHolding || delay < 200) return set(act, delay, ...given);
      // An idle real timer provides the id, so that it is unique.
      const id = set(() => {}, 0);
      held.set(id, { due: now + delay, run: () => act(...given) });
      return id;
    },
    clearTimeout: (id: number) => {
      clear(held.get(id)?.released ?? id);
      held.delete(id);
    },
  });
  window.heldTimers = {
    pass: (milliseconds) => {
      const end = now + milliseconds;
      for (;;) {
        const [next] = [...held].sort(([, one], [, other]) => one.due - other.due);
        if (!next || next[1].due > end) break;
        const [id, { due, run }] = next;
        held.delete(id);
        now = due;
        run();
      }
      now = end;
    },
    release: () => {
      isHolding = false;
      delete window.heldTimers;
      for (const timer of held.values()) timer.released = set(timer.run, timer.due - now);
    },
  };
}
