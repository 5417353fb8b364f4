import { useEffect, useEffectEvent } from 'react';
import { useSearchDialog } from '../search/searchDialog.ts';
import { useSidebarStore } from './sidebar/sidebarStore.ts';

export function useSidebarShortcut(active: boolean): void {
  const toggleHidden = useSidebarStore((sidebar) => sidebar.toggleHidden);
  useShortcut('b', active, () => {
    // A dialog may be the sidebar's own, and would be hidden with it.
    if (!document.activeElement?.closest('[role=dialog], [role=alertdialog]')) toggleHidden();
  });
}

export function useSearchShortcut(active: boolean): void {
  useShortcut(
    'k',
    active,
    useSearchDialog((dialog) => dialog.toggle),
  );
}

/** The keys as assistive technology reads them. */
export const shortcutKeys = (letter: string) => `Control+${letter} Meta+${letter}`;

/** The keys as this computer's users write them. */
export function shortcutLabel(letter: string): string {
  return /Mac|iP(hone|ad)/.test(navigator.userAgent) ? `⌘${letter}` : `Ctrl+${letter}`;
}

function useShortcut(letter: string, active: boolean, run: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const held = (event.ctrlKey || event.metaKey) && !event.altKey;
    // A key that the focused editor has used, to make text bold say, is not the shell's.
    if (!held || event.key.toLowerCase() !== letter || event.defaultPrevented) return;
    event.preventDefault();
    // Keys held down for long switch once.
    if (!event.repeat) run();
  });
  useEffect(() => {
    if (!active) return;
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [active]);
}
