import { useEffect, useEffectEvent } from 'react';

const overlays = ':is([role="dialog"], [role="alertdialog"], [role="menu"]):not([data-closed])';

/** Calls `run` for an Escape anywhere, unless it closes something or cancels a recording. */
export function useEscapeKey(run: () => void): void {
  const onEscape = useEffectEvent(run);
  useEffect(() => {
    let isTaken = false;
    // Before anything has closed.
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
