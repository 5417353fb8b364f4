/*
 * Keeps a short list of recently selected icons in local storage and in a shared store. Reading
 * and recording pass through the same clean-up, so both yield canonical, distinct references.
 */
import * as z from 'zod/mini';
import type { KeyValueStore } from '#/platform/platform.ts';
import { createPlatformStore } from '#/platform/platformStore.ts';
import { readStored } from '#/platform/readStored.ts';
import { normalizeIconReference } from '#/ui/icons/iconReference.ts';

interface RecentIcons {
  /** Newest first. */
  recent: readonly string[];
  recordRecent(reference: string): void;
}

const recentIconsKey = 'ostrel:recent-icons:v1';
const recentIconsLimit = 12;

/** The icons last selected on this device. */
export const useRecentIcons = createPlatformStore<RecentIcons>(
  ({ storage: { local } }, change, current) => ({
    recent: readRecentIcons(local),
    recordRecent: (reference) => {
      // The new icon goes first and a set keeps first occurrences, so selecting c from a, b, c
      // gives c, a, b.
      const recent = distinctIcons([reference, ...current().recent]);
      local.set(recentIconsKey, JSON.stringify(recent));
      change({ recent });
    },
  }),
);

export function readRecentIcons(store: Pick<KeyValueStore, 'get'>): string[] {
  // Entries are read as unknown, so one bad entry is dropped without losing the rest.
  return distinctIcons(readStored(store, recentIconsKey, z.array(z.unknown())) ?? []);
}

function distinctIcons(references: readonly unknown[]): string[] {
  const known = references.map((one) => normalizeIconReference(typeof one === 'string' ? one : ''));
  return [...new Set(known.filter((one) => one !== null))].slice(0, recentIconsLimit);
}
