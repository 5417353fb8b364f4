import * as z from 'zod/mini';
import type { KeyValueStore } from '#/platform/platform.ts';
import { createPlatformStore } from '#/platform/platformStore.ts';
import { readStored } from '#/platform/readStored.ts';

/** By app id: when the app was last opened on this device, in milliseconds since the epoch. */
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

/** The latest visit always gets the highest time, even if the clock has been set back. */
function visitNow(visits: AppVisits, appId: string, now: number): AppVisits {
  return { ...visits, [appId]: Math.max(now, ...Object.values(visits).map((time) => time + 1)) };
}

function readAppVisits(storage: KeyValueStore): AppVisits {
  const stored = readStored(storage, appVisitsKey, z.record(z.string(), z.unknown()));
  return Object.fromEntries(Object.entries(stored ?? {}).filter(isVisit));
}

function isVisit(entry: [string, unknown]): entry is [string, number] {
  return Number.isFinite(entry[1]) && Number(entry[1]) > 0;
}

/** Most recently opened first; apps never opened keep their order at the end. */
export function sortAppsByVisits<App extends { id: string }>(
  apps: readonly App[],
  visits: AppVisits,
): App[] {
  return [...apps].sort((one, other) => (visits[other.id] ?? 0) - (visits[one.id] ?? 0));
}
