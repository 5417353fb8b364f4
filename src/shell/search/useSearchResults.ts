import { useState } from 'react';
import { useLocation } from 'react-router';
import { useAccount } from '#/api/account.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useDebouncedValue } from '#/ui/fields/useDebouncedValue.ts';
import { useDashboards } from '../home/client.ts';
import { useRegistry } from '../registry.ts';
import { useAppReports } from './appReports.tsx';
import { jumpTargets } from './jumpTargets.tsx';
import { paletteResults, searchActions } from './paletteResults.ts';
import { loadSearchRecents, readSearchRecents, useSearchRecentsKey } from './searchRecents.ts';

const searchMinLength = 2;
const searchDebounceMs = 200;

/**
 * The results for the typed text. Places and actions update at every key press; the apps are searched
 * after a pause in typing. `reporters` shows nothing, but must be rendered for that search to run.
 */
export function useSearchResults(text: string) {
  const query = text.trim();
  const asked = query.length >= searchMinLength ? query : '';
  const { reports, reporters } = useAppReports(useDebouncedValue(asked, searchDebounceMs));
  /** What the apps have found is for an earlier text. */
  const isBehind = reports.some((report) => typeof report === 'object' && report.query !== asked);

  const { storage } = usePlatform();
  const recentsKey = useSearchRecentsKey();
  const [recents] = useState(() => readSearchRecents(storage.local, recentsKey));

  const { appRegistry } = useRegistry();
  const { data: account } = useAccount();
  const location = useLocation();
  const { dashboards } = useDashboards().document;

  const results = paletteResults({
    query,
    waiting: isBehind,
    recents: loadSearchRecents(recents, searchActions(reports)),
    jumps: jumpTargets(appRegistry, account?.role, location, dashboards),
    reports,
  });
  return { ...results, isBehind, reporters };
}
