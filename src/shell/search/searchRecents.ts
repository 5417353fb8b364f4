/*
 * Keeps the last opened palette items in the platform's storage, newest first. Stored text is
 * checked record by record on reading, and writing starts from such a read, so invalid records
 * disappear at the next write. What is read must still pass through `loadSearchRecents` before it
 * is listed, because an action's code cannot be stored.
 */
import * as z from 'zod/mini';
import { useCurrentUser } from '#/api/tokens.ts';
import { isInAppPath } from '#/platform/addresses.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';
import type { PaletteItem } from '#/ui/app/search.ts';

const searchRecentsKey = 'ostrel-search-recent';
const searchRecentsLimit = 5;
/**
 * Every kind listed here may be stored; "ask" is left out, so a stored one is rejected on reading.
 */
const recentItemKinds = [
  'jump',
  'action',
  'page',
  'chat',
  'recipe',
  'journal',
  'watch',
  'job',
  'record',
] as const satisfies PaletteItem['kind'][];

const recentSchema = z.object({
  id: z.string(),
  kind: z.enum(recentItemKinds),
  label: z.string(),
  hint: z.optional(z.string()),
  to: z.optional(z.string().check(z.refine(isInAppPath))),
});
type SearchRecent = z.infer<typeof recentSchema>;

/** Recent items contain names of records, so there is a separate list per server and user. */
export function useSearchRecentsKey(): string {
  const server = usePlatform().server.current() ?? '';
  const userId = useCurrentUser()?.id ?? '';
  return `${searchRecentsKey}:${server}:${userId}`;
}

export function readSearchRecents(store: KeyValueStore, key: string): SearchRecent[] {
  // One invalid record is dropped without losing the others, and the limit counts only valid ones.
  return (readStored(store, key, z.array(z.unknown())) ?? [])
    .flatMap((record) => recentSchema.safeParse(record).data ?? [])
    .slice(0, searchRecentsLimit);
}

/** The recent items to list. An action is listed in its current form, or left out if it no longer exists. */
export function loadSearchRecents(
  recents: readonly SearchRecent[],
  actions: readonly PaletteItem[],
): PaletteItem[] {
  // Other kinds are opened by their address, so one without it is left out.
  return recents.flatMap((recent): PaletteItem | [] => {
    if (recent.kind === 'action') return actions.find(({ id }) => id === recent.id) ?? [];
    return recent.to ? recent : [];
  });
}

export function rememberSearchItem(store: KeyValueStore, key: string, item: PaletteItem): void {
  const { id, kind, label, hint, to } = item;
  if (kind === 'ask') return;
  // Removing the same id first avoids duplicates: with 6, 5, 4 stored, opening 4 gives 4, 6, 5.
  const others = readSearchRecents(store, key).filter((recent) => recent.id !== id);
  const recents = [{ id, kind, label, hint, to }, ...others].slice(0, searchRecentsLimit);
  store.set(key, JSON.stringify(recents));
}
