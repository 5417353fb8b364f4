import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { tellOtherWindows } from '#/api/queryCache.ts';
import { dismiss, factsOf, unsaved } from '#/api/saves.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { noteQueryKeys as keys, useSaveText } from '../client.ts';
import type { NewNote, NotebookEntry, NoteContent, NoteDraft } from '../records.ts';
import { useSpace } from '../useNotebook.ts';
import { DraftKeeper, draftAsText, type OpenPage, type Stored } from './DraftKeeper.ts';
import { useCreation } from './useCreation.ts';
import { useWhenBack } from './useWhenBack.ts';

export interface ReadPage {
  id: string;
  /** What the server is to create. */
  newNote: NewNote | undefined;
  /** The draft that it opens with, and as it was last read. */
  initial: NoteDraft;
  latest: NoteDraft;
  readAgain: () => void;
  onReplaced: OpenPage['onReplaced'];
}

/** The draft of the open page, for as long as its screen is mounted. */
export function useNoteDraft(page: ReadPage) {
  const { id, newNote, initial, latest, readAgain, onReplaced } = page;
  const userId = useSpace();
  const cache = useQueryClient();
  const [keeper] = useState(() => new DraftKeeper(userId, id, initial));
  const create = useCreation(id, newNote, keeper);

  useEffect(() => void keeper.follow(latest), [keeper, latest]);

  const source = `note ${id}`;
  const [begunWith] = useState(() => draftAsText(keeper.state));
  /** On view, the page itself saves its text, and says what failed. Another text is that of a closed window. */
  const takeBack = useStableCallback(() => {
    const own = [begunWith, draftAsText(keeper.state)];
    const isOwn = ({ source: of, text = '' }: ReturnType<typeof factsOf>) =>
      of === source && own.includes(text);
    for (const save of unsaved(cache)) if (isOwn(factsOf(save))) dismiss(cache, save);
  });
  useEffect(takeBack, [takeBack]);
  useWhenBack((wasAway) => {
    takeBack();
    keeper.comeBack();
    if (wasAway) readAgain();
  });

  const { mutate: saveText } = useSaveText(keeper, source);
  const saveLater = useStableCallback(() => (isUnsaved(keeper.id) ? create() : saveText()));
  const onStored = (what: Stored) => {
    // The notice of an earlier visit's save would not be true any more.
    if (keeper.isSaved()) takeBack();
    if (what === 'title' && keeper.saved) listByTitle(cache, keeper.id, keeper.saved);
    markStale(cache, keeper.id, what);
  };
  const open = useStableCallback(() => keeper.open({ saveLater, onStored, onReplaced }));
  useEffect(() => {
    const saveAll = () => keeper.flush(true).catch(() => {});
    // The last that a page may hear. What is still being saved then has its answer only after the next start.
    const hide = () => document.visibilityState === 'hidden' && keeper.saveLater();
    open();
    window.addEventListener('pagehide', saveAll);
    document.addEventListener('visibilitychange', hide);
    return () => {
      window.removeEventListener('pagehide', saveAll);
      document.removeEventListener('visibilitychange', hide);
      keeper.close();
    };
  }, [keeper, open]);

  return { draft: useSyncExternalStore(keeper.subscribe, () => keeper.state), keeper };
}

/** The notebook may not be read again, and shows the new title until then. */
const listByTitle = (cache: QueryClient, id: string, { title: name }: NoteContent) =>
  cache.setQueriesData<NotebookEntry[]>({ queryKey: keys.notebooks }, (pages) =>
    pages?.map((page) => (page.id === id ? { ...page, name } : page)),
  );

function markStale(cache: QueryClient, id: string, what: Stored): void {
  if (what === 'checkpoint') return void cache.invalidateQueries({ queryKey: keys.revisions(id) });
  tellOtherWindows([keys.draft(id), ...(what === 'title' ? [keys.notebooks] : [])]);
  for (const queryKey of [keys.searches, keys.allBacklinks, keys.outgoingLinks(id)]) {
    cache.invalidateQueries({ queryKey });
  }
  // With a page open, the notebook shows only titles. Its thousands of entries aren't refetched at each
  // pause in typing a body, but by the next screen that needs them.
  const notebooks = { queryKey: keys.notebooks };
  const canWait = what === 'body' && !cache.isFetching(notebooks);
  cache.invalidateQueries({ ...notebooks, refetchType: canWait ? 'none' : 'active' });
}
