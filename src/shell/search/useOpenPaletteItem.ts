/*
 * Remembers the item first, then tells the caller, and only then acts, so both are done before the
 * page changes. An item's own code takes precedence over its address, and its handoff travels as
 * router state.
 */
import { useNavigate } from 'react-router';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { PaletteItem } from '#/ui/app/search.ts';
import { rememberSearchItem, useSearchRecentsKey } from './searchRecents.ts';

/** Opens an item and adds it to the recent ones. */
export function useOpenPaletteItem(onOpened?: () => void): (item: PaletteItem) => void {
  const navigate = useNavigate();
  const { storage } = usePlatform();
  const recentsKey = useSearchRecentsKey();
  return (item) => {
    rememberSearchItem(storage.local, recentsKey, item);
    onOpened?.();
    if (item.run) item.run();
    else if (item.to) navigate(item.to, { state: item.handoff });
  };
}
