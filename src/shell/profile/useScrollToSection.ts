import { useEffect } from 'react';
import { useLocation } from 'react-router';

const userActs = ['wheel', 'pointerdown', 'keydown'] as const;

/** Scrolls to a section and keeps it in place while the page loads, until the user does something. */
export function useScrollToSection(id: string | undefined): void {
  const { key } = useLocation();

  // biome-ignore lint/correctness/useExhaustiveDependencies: following the same link scrolls there again.
  useEffect(() => {
    if (!id) return;
    // It also fires for the initial size. An app's section appears later, once its script has loaded.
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
