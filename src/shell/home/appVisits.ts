import type { KeyValueStore } from '#/platform/platform.ts';
import { createPlatformStore } from '#/platform/platformStore.ts';

/** From an app's id to when it was last opened on this device, in milliseconds since the epoch. */
export type AppVisits = Readonly<Record<string, number>>;

const appVisitsKey = 'ostrel:home:app-visits';

interface AppVisitsState {
  visits: AppVisits;
  record(appId: string): void;
}

export const useAppVisits = createPlatformStore<AppVisitsState>(({ storage }, change, current) => ({
  visits: readAppVisits(storage.local),
  record: (appId) => {
    const visits = visitNow(current().visits, appId, Date.now());
    storage.local.set(appVisitsKey, JSON.stringify(visits));
    change({ visits });
  },
}));

/** The latest visit always has the highest time, also after the clock went back. */
function visitNow(visits: AppVisits, appId: string, now: number): AppVisits {
  return { ...visits, [appId]: Math.max(now, ...Object.values(visits).map((time) => time + 1)) };
}

function readAppVisits(storage: KeyValueStore): AppVisits {
  try {
    const stored: unknown = JSON.parse(storage.get(appVisitsKey) ?? '{}');
    if (typeof stored !== 'object' || stored === null || Array.isArray(stored)) return {};
    return Object.fromEntries(
      Object.entries(stored).filter(([, time]) => Number.isFinite(time) && time > 0),
    );
  } catch {
    return {};
  }
}

/** The last opened first; apps never opened keep their order at the end. */
export function sortAppsByVisits<App extends { id: string }>(
  apps: readonly App[],
  visits: AppVisits,
): App[] {
  return [...apps].sort((one, other) => (visits[other.id] ?? 0) - (visits[one.id] ?? 0));
}
