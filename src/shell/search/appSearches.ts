import { use, useEffect } from 'react';
import type { App } from '#/ui/app/app.ts';
import type { AppSearch } from '#/ui/app/search.ts';
import { useRegistry } from '../registry.ts';

/** The search code of every app; null if it could not be fetched. */
type AppSearches = readonly (AppSearch | null)[];

const fetches = new WeakMap<readonly App[], Promise<AppSearches>>();

/** Waits for all of them, as a late action would change the item that Enter opens. */
export function useAppSearches(): AppSearches {
  const { apps } = useRegistry();
  const searches = use(fetchAppSearches(apps));
  // Try again the next time that search is opened.
  useEffect(
    () => () => {
      if (searches.includes(null)) fetches.delete(apps);
    },
    [apps, searches],
  );
  return searches;
}

export function fetchAppSearches(apps: readonly App[]): Promise<AppSearches> {
  const known = fetches.get(apps);
  if (known) return known;
  const fetched = Promise.all(apps.flatMap((app) => app.search?.().catch(() => null) ?? []));
  // React marks resolved promises like this; doing it here lets `use` return at once, without suspending.
  fetched.then((value) => Object.assign(fetched, { status: 'fulfilled', value }));
  fetches.set(apps, fetched);
  return fetched;
}
