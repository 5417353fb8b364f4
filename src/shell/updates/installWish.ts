import * as z from 'zod/mini';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';

/** Set when the user leaves to allow installing, so that the installation continues if they return soon. */
const installWishKey = 'ostrel-install-wish';
const wishLifetime = 300_000;

const wishSchema = z.object({ version: z.string(), at: z.number() });
type InstallWish = z.infer<typeof wishSchema>;

export function writeInstallWish(store: KeyValueStore, version: string): void {
  const wish: InstallWish = { version, at: Date.now() };
  store.set(installWishKey, JSON.stringify(wish));
}

export function dropInstallWish(store: KeyValueStore): void {
  store.remove(installWishKey);
}

/** Whether the user still wants to install this release. Removes an outdated wish. */
export function hasInstallWish(store: KeyValueStore, release: string): boolean {
  const wish = readStored(store, installWishKey, wishSchema);
  const age = Date.now() - (wish?.at ?? Number.NaN);
  const valid = wish?.version === release && age >= 0 && age < wishLifetime;
  if (!valid) dropInstallWish(store);
  return valid;
}
