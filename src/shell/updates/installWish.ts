import type { KeyValueStore } from '#/platform/platform.ts';

/** The user left to allow installing; coming back soon enough goes on with it. */
const installWishKey = 'ostrel-install-wish';
const wishLifetime = 300_000;

interface InstallWish {
  version: string;
  at: number;
}

export function writeInstallWish(store: KeyValueStore, version: string): void {
  const wish: InstallWish = { version, at: Date.now() };
  store.set(installWishKey, JSON.stringify(wish));
}

export function dropInstallWish(store: KeyValueStore): void {
  store.remove(installWishKey);
}

/** Whether the user still wants this release; a wish that no longer counts is forgotten. */
export function hasInstallWish(store: KeyValueStore, release: string): boolean {
  const wish = readWish(store);
  const age = Date.now() - (wish?.at ?? Number.NaN);
  const valid = wish?.version === release && age >= 0 && age < wishLifetime;
  if (!valid) dropInstallWish(store);
  return valid;
}

function readWish(store: KeyValueStore): Partial<InstallWish> | null {
  try {
    const wish: Partial<InstallWish> | null = JSON.parse(store.get(installWishKey) ?? 'null');
    return typeof wish?.at === 'number' ? wish : null;
  } catch {
    return null;
  }
}
