import { useEffect, useEffectEvent } from 'react';

const overlays = ':is([role="dialog"], [role="alertdialog"], [role="menu"]):not([data-closed])';

/** Calls `run` when Escape is pressed anywhere, unless that closes an overlay or cancels a recording. */
export function useEscapeKey(run: () => void): void {
  const onEscape = useEffectEvent(run);
  useEffect(() => {
    let isTaken = false;
    // In the capture phase, before any overlay has closed.
    const look = ({ key }: KeyboardEvent) => {
      if (key !== 'Escape') return;
      isTaken = [...document.querySelectorAll(overlays)].some((open) => open.checkVisibility());
    };
    const hear = ({ key, isComposing }: KeyboardEvent) => {
      if (key === 'Escape' && !isComposing && !isTaken) onEscape();
    };
    window.addEventListener('keydown', look, true);
    window.addEventListener('keydown', hear);
    return () => {
      window.removeEventListener('keydown', look, true);
      window.removeEventListener('keydown', hear);
    };
  }, []);
}
