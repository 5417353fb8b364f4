import * as z from 'zod/mini';
import { useCurrentUser } from '#/api/tokens.ts';
import { isInAppPath } from '#/platform/addresses.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { KeyValueStore } from '#/platform/platform.ts';
import { readStored } from '#/platform/readStored.ts';
import type { PaletteItem } from '#/ui/app/search.ts';

const searchRecentsKey = 'ostrel-search-recent';
const searchRecentsLimit = 5;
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

/** What was opened last names records, so each user on each server has a list of their own. */
export function useSearchRecentsKey(): string {
  const server = usePlatform().server.current() ?? '';
  const userId = useCurrentUser()?.id ?? '';
  return `${searchRecentsKey}:${server}:${userId}`;
}

export function readSearchRecents(store: KeyValueStore, key: string): SearchRecent[] {
  return (readStored(store, key, z.array(z.unknown())) ?? [])
    .flatMap((record) => recentSchema.safeParse(record).data ?? [])
    .slice(0, searchRecentsLimit);
}

/** The records as offers. An action is offered as it is today, or not at all when it is gone. */
export function loadSearchRecents(
  recents: readonly SearchRecent[],
  actions: readonly PaletteItem[],
): PaletteItem[] {
  return recents.flatMap((recent): PaletteItem | [] => {
    if (recent.kind === 'action') return actions.find(({ id }) => id === recent.id) ?? [];
    return recent.to ? recent : [];
  });
}

export function rememberSearchItem(store: KeyValueStore, key: string, item: PaletteItem): void {
  const { id, kind, label, hint, to } = item;
  if (kind === 'ask') return;
  const others = readSearchRecents(store, key).filter((recent) => recent.id !== id);
  const recents = [{ id, kind, label, hint, to }, ...others].slice(0, searchRecentsLimit);
  store.set(key, JSON.stringify(recents));
}
