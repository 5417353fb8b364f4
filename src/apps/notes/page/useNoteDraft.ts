import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { noteQueryKeys as keys } from '../client.ts';
import type { NoteDraft } from '../records.ts';
import { DraftKeeper } from './DraftKeeper.ts';

/** The draft of the page on screen, kept for as long as that screen stands. */
export function useNoteDraft(id: string, userId: string, initial: NoteDraft, titleAsRead: string) {
  const { storage } = usePlatform();
  const cache = useQueryClient();
  const [keeper] = useState(() => {
    const changes = {
      draft: [keys.notebooks, keys.searches, keys.allBacklinks, keys.outgoingLinks(id)],
      checkpoint: [keys.revisions(id)],
    };
    const onStored = (what: keyof typeof changes) => {
      for (const queryKey of changes[what]) cache.invalidateQueries({ queryKey });
    };
    return new DraftKeeper({ id, userId, initial, storage: storage.local, onStored });
  });

  useEffect(() => {
    keeper.titleAsRead = titleAsRead;
  }, [keeper, titleAsRead]);

  useEffect(() => {
    const saveAll = () => keeper.flush(true).catch(() => {});
    keeper.open();
    window.addEventListener('pagehide', saveAll);
    return () => {
      window.removeEventListener('pagehide', saveAll);
      keeper.leave();
    };
  }, [keeper]);

  return { draft: useSyncExternalStore(keeper.subscribe, () => keeper.state), keeper };
}
