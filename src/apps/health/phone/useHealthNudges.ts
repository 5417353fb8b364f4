/*
 * Keeps the nudge switches in the device's storage and shares them through the query cache, so
 * that components using the hook show the same values.
 */
import { useQuery, useQueryClient } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { useCurrentUser } from '#/api/tokens.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { readStored } from '#/platform/readStored.ts';

const nudgeSettings = z.object({ water: z.boolean(), coffee: z.boolean(), episode: z.boolean() });

export type HealthNudgeSettings = z.infer<typeof nudgeSettings>;

export const defaultHealthNudges: HealthNudgeSettings = {
  water: true,
  coffee: true,
  episode: true,
};

/** What this device nudges about, for this server and user. A change shows at once wherever it is used. */
export function useHealthNudges() {
  const { server, storage } = usePlatform();
  // Server and user are part of the key, so two accounts on one phone have separate switches.
  const key = `health-nudges:${server.current() ?? ''}:${useCurrentUser()?.id ?? ''}`;
  const cache = useQueryClient();
  const read = () => readStored(storage.local, key, nudgeSettings) ?? defaultHealthNudges;
  // The stored value is there on the first render. A static stale time rules out refetches on
  // invalidation, so later values come from change.
  const { data: settings } = useQuery({
    queryKey: [key],
    queryFn: read,
    initialData: read,
    staleTime: 'static',
  });
  const change = (next: HealthNudgeSettings) => {
    // Storage keeps the choice for the next start; the cache updates the components now.
    storage.local.set(key, JSON.stringify(next));
    cache.setQueryData([key], next);
  };
  return { settings, change };
}
