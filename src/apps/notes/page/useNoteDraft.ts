import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useIsShown } from '#/api/appData.ts';
import { dismiss, factsOf, unsaved } from '#/api/saves.ts';
import { useWork } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { findNote } from '../ancestors.ts';
import { noteQueryKeys as keys, redrawNotebooks } from '../client.ts';
import type { NoteDraft } from '../records.ts';
import { DraftKeeper, draftAsText, type Stored } from './DraftKeeper.ts';
import { useCreation } from './useCreation.ts';
import { useWhenBack } from './useWhenBack.ts';

export interface ReadPage {
  id: string;
  userId: string;
  /** The draft that it opens with, and as it was last read. */
  initial: NoteDraft;
  latest: NoteDraft;
  readAgain: () => void;
  onReplaced: (body: string) => void;
}

/** The draft of the open page, for as long as its screen is mounted. */
export function useNoteDraft({ id, userId, initial, latest, readAgain, onReplaced }: ReadPage) {
  const { storage } = usePlatform();
  const cache = useQueryClient();
  const isShown = useIsShown();
  const [keeper] = useState(() => {
    const onStored = (what: Stored, id: string) => {
      listByTitle(cache, keeper);
      markStale(cache, id, what, isShown.current);
    };
    const page = { id, userId, initial, storage: storage.local, onStored, onReplaced };
    const keeper: DraftKeeper = new DraftKeeper(page);
    return keeper;
  });

  useEffect(() => {
    keeper.titleAsRead = latest.title;
    keeper.follow(latest);
  }, [keeper, latest]);

  useCreation(id, keeper);

  useWhenBack(() => {
    keeper.retry();
    readAgain();
  });

  const source = `note ${id}`;
  const { mutate: leave } = useWork(keeper.leave, {
    source,
    changes: [],
    ifFailed: () =>
      `Could not save “${keeper.snapshot().title}”. Your draft is kept on this device.`,
    textOf: () => draftAsText(keeper.state),
  });

  useEffect(() => {
    // What failed on an earlier visit is on screen again, restored from the local copy.
    for (const save of unsaved(cache)) if (factsOf(save).source === source) dismiss(cache, save);
  }, [cache, source]);

  useEffect(() => {
    const saveAll = () => keeper.flush(true).catch(() => {});
    keeper.open();
    window.addEventListener('pagehide', saveAll);
    return () => {
      window.removeEventListener('pagehide', saveAll);
      listByTitle(cache, keeper);
      leave();
    };
  }, [cache, keeper, leave]);

  return { draft: useSyncExternalStore(keeper.subscribe, () => keeper.state), keeper };
}

/** Its title may have to wait for the network, or be refused. */
function listByTitle(cache: QueryClient, keeper: DraftKeeper): void {
  const { title: name } = keeper.snapshot();
  redrawNotebooks(cache, (pages) =>
    [undefined, name].includes(findNote(pages, keeper.id)?.name)
      ? pages
      : pages.map((page) => (page.id === keeper.id ? { ...page, name } : page)),
  );
}

function markStale(cache: QueryClient, id: string, what: Stored, isOpen: boolean): void {
  if (what === 'checkpoint') return void cache.invalidateQueries({ queryKey: keys.revisions(id) });
  for (const queryKey of [keys.searches, keys.allBacklinks, keys.outgoingLinks(id)]) {
    cache.invalidateQueries({ queryKey });
  }
  // With a page open, the notebook shows only titles. Its thousands of entries aren't refetched at each
  // pause in typing a body, but by the next screen that needs them.
  const notebooks = { queryKey: keys.notebooks };
  const canWait = what === 'body' && isOpen && !cache.isFetching(notebooks);
  cache.invalidateQueries({ ...notebooks, refetchType: canWait ? 'none' : 'active' });
}
