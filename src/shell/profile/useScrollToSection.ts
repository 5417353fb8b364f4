import { useEffect } from 'react';
import { useLocation } from 'react-router';

const userActs = ['wheel', 'pointerdown', 'keydown'] as const;

/** Scrolls to a section, and keeps it there while the page still loads, until the user acts. */
export function useScrollToSection(id: string | undefined): void {
  const { key } = useLocation();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the same link scrolls there once more.
  useEffect(() => {
    if (!id) return;
    // It reports the first size too. An app's section comes only then, with its script.
    const growth = new ResizeObserver(() => document.getElementById(id)?.scrollIntoView());
    growth.observe(document.body);
    const stop = () => growth.disconnect();
    for (const act of userActs) window.addEventListener(act, stop, { passive: true });
    return () => {
      stop();
      for (const act of userActs) window.removeEventListener(act, stop);
    };
  }, [id, key]);
}
