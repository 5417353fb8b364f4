import { useLayoutEffect } from 'react';
import { useLocation } from 'react-router';
import type { AppEntry } from '#/ui/app/app.ts';
import { useRegistry } from '../../registry.ts';
import { useTextEntryFocus } from './textEntryFocus.ts';

/** Which of the phone's bars are visible. */
export function useShellBars(phone: boolean): {
  showBottomBar: boolean;
  stripApp: AppEntry | undefined;
} {
  const { pathname, search } = useLocation();
  const { appForPath, isAppFocused } = useRegistry();
  const typing = useTextEntryFocus(phone);
  const hasBars = phone && !isAppFocused(pathname, search);
  const showBottomBar = hasBars && !typing;

  useLayoutEffect(() => {
    if (!showBottomBar) return;
    const { dataset } = document.documentElement;
    dataset.bottomBar = 'shown';
    return () => {
      delete dataset.bottomBar;
    };
  }, [showBottomBar]);

  const app = hasBars ? appForPath(pathname) : undefined;
  const hasStrip = app?.sections && !app.hideSectionStrip?.(pathname);
  return { showBottomBar, stripApp: hasStrip ? app : undefined };
}
