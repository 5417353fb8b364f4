import { type ReactNode, useState } from 'react';
import { useLocation } from 'react-router';
import { useAccount } from '#/api/account.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { useDashboards } from '../home/useDashboards.ts';
import { useRegistry } from '../registry.ts';
import { useAppReports } from './appReports.tsx';
import { jumpTargets } from './jumpTargets.tsx';
import { type PaletteResults, paletteResults, searchActions } from './paletteResults.ts';
import { loadSearchRecents, readSearchRecents, useSearchRecentsKey } from './searchRecents.ts';

const searchMinLength = 2;
const searchDebounceMs = 200;

/**
 * What there is for the typed text. Places and actions follow every key; the apps are asked once
 * the text has settled. `reporters` shows nothing, but must be drawn for the apps to be asked.
 */
export function useSearchResults(text: string): PaletteResults & { reporters: ReactNode } {
  const query = text.trim();
  const settledQuery = useDebouncedValue(query, searchDebounceMs);
  const { reports, reporters } = useAppReports(isLongEnough(settledQuery) ? settledQuery : '');

  const { storage } = usePlatform();
  const recentsKey = useSearchRecentsKey();
  const [recents] = useState(() => readSearchRecents(storage.local, recentsKey));

  const { appRegistry } = useRegistry();
  const { data: account } = useAccount();
  const location = useLocation();
  const { dashboards } = useDashboards().document;

  const results = paletteResults({
    query,
    waiting: isLongEnough(query) && settledQuery !== query,
    recents: loadSearchRecents(recents, searchActions(reports)),
    jumps: jumpTargets(appRegistry, account?.role, location, dashboards),
    reports,
  });
  return { ...results, reporters };
}

const isLongEnough = (query: string) => query.length >= searchMinLength;
