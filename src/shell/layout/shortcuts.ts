import { useEffect, useEffectEvent } from 'react';
import { useSearchDialog } from '../search/searchDialog.ts';
import { useSidebarStore } from './sidebar/sidebarStore.ts';

export function useSidebarShortcut(active: boolean): void {
  const toggleHidden = useSidebarStore((sidebar) => sidebar.toggleHidden);
  useShortcut('b', active, () => {
    // The open dialog may belong to the sidebar, and would be hidden with it.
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

/** The shortcut in the format of `aria-keyshortcuts`. */
export const shortcutKeys = (letter: string) => `Control+${letter} Meta+${letter}`;

/** The shortcut as it is written on this computer's system. */
export function shortcutLabel(letter: string): string {
  return /Mac|iP(hone|ad)/.test(navigator.userAgent) ? `⌘${letter}` : `Ctrl+${letter}`;
}

function useShortcut(letter: string, active: boolean, run: () => void): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    const held = (event.ctrlKey || event.metaKey) && !event.altKey;
    // The focused editor may already have handled the key, for example to make text bold.
    if (!held || event.key.toLowerCase() !== letter || event.defaultPrevented) return;
    event.preventDefault();
    // Held keys toggle only once.
    if (!event.repeat) run();
  });
  useEffect(() => {
    if (!active) return;
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, [active]);
}
