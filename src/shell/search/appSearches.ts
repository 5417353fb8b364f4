import { use, useEffect } from 'react';
import type { App } from '#/ui/app/app.ts';
import type { AppSearch } from '#/ui/app/search.ts';
import { useRegistry } from '../registry.ts';

/** Every app's part of search; null for one that could not be fetched. */
type AppSearches = readonly (AppSearch | null)[];

const fetches = new WeakMap<readonly App[], Promise<AppSearches>>();

/** Waits for all of them: an action that arrives late would move the offer that Enter opens. */
export function useAppSearches(): AppSearches {
  const { apps } = useRegistry();
  const searches = use(fetchAppSearches(apps));
  // What failed is tried again when search is opened next.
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
  // Marked as React marks what it has waited for, so that it does not wait for these at all.
  fetched.then((value) => Object.assign(fetched, { status: 'fulfilled', value }));
  fetches.set(apps, fetched);
  return fetched;
}
