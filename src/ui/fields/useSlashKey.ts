import { useEffect, useEffectEvent } from 'react';

const typedInto =
  'input, textarea, select, [role="textbox"], [contenteditable]:not([contenteditable="false"])';

/** Calls `run`, which should focus the page's search, when "/" is pressed outside a text input. */
export function useSlashKey(run: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const held = event.ctrlKey || event.metaKey || event.altKey;
    const isTyped = event.target instanceof Element && event.target.closest(typedInto);
    if (event.key !== '/' || held || isTyped || event.defaultPrevented) return;
    event.preventDefault();
    run();
  });
  useEffect(() => {
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, []);
}
