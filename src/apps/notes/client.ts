import { type QueryKey, useQuery } from '@tanstack/react-query';
import { readData, requestData } from '#/api/appData.ts';
import { appSave } from '#/api/appSave.ts';
import { change, createRecord, fieldsAt, recordSender, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { factsOf, useSaves } from '#/api/saves.ts';
import { attempt, drawnAs, listedIn, sender, setting } from '#/api/senders.ts';
import { userQuery } from '#/api/userQuery.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { findNote } from './ancestors.ts';
import { documentPath, getNoteDraft, saveNoteDraft } from './page/client.ts';
import { type DraftKeeper, draftAsText, savesEnded } from './page/DraftKeeper.ts';
import { fingerprint } from './page/fingerprint.ts';
import { saveNewText, saveText } from './page/keptTexts.ts';
import {
  isUntitled,
  type NewNote,
  type NotebookEntry,
  type NoteDraft,
  type NoteLink,
  type NoteRevision,
  type NoteSearchHit,
} from './records.ts';
import { entryOf } from './useListedNotebook.ts';
import {
  entryPath,
  newNotesPath,
  notebookPath,
  notebookQuery,
  notebooksKey,
  useNotebook,
  useSpace,
} from './useNotebook.ts';

export const noteQueryKeys = {
  all: ['notes'],
  notebooks: notebooksKey,
  searches: ['notes', 'search'],
  allBacklinks: ['notes', 'backlinks'],
  draft: (id: string) => ['notes', 'draft', id],
  revisions: (id: string) => ['notes', 'revisions', id],
  backlinks: (id: string) => ['notes', 'backlinks', id],
  outgoingLinks: (id: string) => ['notes', 'outgoingLinks', id],
};

/** Searches titles and bodies. A blank text sends no request. */
export function useNoteSearch(text: string) {
  const data = { query: text.trim(), limit: 100 };
  return useQuery(
    userQuery(
      (space) => [...noteQueryKeys.searches, space, text],
      ({ signal }) =>
        requestData<NoteSearchHit[]>({ url: '/api/v1/kb/search', method: 'POST', data, signal }),
      text.trim() !== '',
    ),
  );
}

/** Never served from the cache, and fetched only once `savesEnded` resolves: no save is pending then. */
export function useNoteDraftQuery(id: string) {
  return useQuery({
    enabled: !isUnsaved(id),
    queryKey: noteQueryKeys.draft(id),
    queryFn: ({ signal }) => savesEnded(id).then(() => getNoteDraft(id, signal)),
    refetchOnMount: 'always',
    gcTime: 0,
    // Each read counts, also one that brings the same as the last.
    structuralSharing: false,
  });
}

export const useNoteRevisions = (id: string) =>
  useList<NoteRevision>(noteQueryKeys.revisions(id), () => `${documentPath(id)}/revisions`);

export const useNoteBacklinks = (id: string) =>
  useList<NoteLink>(noteQueryKeys.backlinks(id), () => `${entryPath(id)}/backlinks`);

export const useNoteOutgoingLinks = (id: string) =>
  useList<NoteLink>(noteQueryKeys.outgoingLinks(id), () => `${entryPath(id)}/links`);

const useList = <Item>(queryKey: QueryKey, path: () => string) =>
  useQuery({ queryKey, queryFn: ({ signal }) => readData<Item[]>(path(), signal) });

/** A page takes all that is below it to the trash and back: what was changed before that has to be saved. */
const treeScope = 'notes-moves';

const createNote = sender(
  'notes/create',
  async (sent: NewNote & { space: string }, memory, once) => {
    const { space, parentId, title, begunAs, linkedAt } = sent;
    const newPage = {
      url: newNotesPath(space),
      data: { parent_id: parentId },
      // One that has a title was made by someone else.
      readList: async () =>
        (await readData<NotebookEntry[]>(notebookPath(space))).filter(({ name }) =>
          isUntitled(name),
        ),
    };
    const page = await once('page', () => createRecord<NotebookEntry>(newPage, memory));
    if (begunAs) await saveNewText(space, begunAs, page.id);
    if (begunAs || !title) return page;
    // By the next attempt, the page may have been renamed.
    const name = await once('title', async () => {
      const { body, version } = await getNoteDraft(page.id);
      return (await saveNoteDraft(page.id, { body, title }, version)).title;
    });
    const data = { note_id: page.id, title: name };
    if (linkedAt) await once('link', () => createRecord({ url: linkedAt, data }, memory));
    return { ...page, name };
  },
);

export function useCreateNote(options?: SaveOptions<NewNote, NotebookEntry>) {
  const space = useSpace();
  return useNotesSave(
    (note: NewNote) => {
      const call = listedIn(notebookQuery(), createNote({ space, ...note }));
      return drawnAs(call, newNotesPath(space), note);
    },
    {
      // It is there, though the notebook may not be read again.
      store: ({ id }, sent, cache) =>
        cache.setQueryData<NotebookEntry[]>(
          notebookQuery().queryKey,
          (pages) => pages && (findNote(pages, id) ? pages : [...pages, entryOf(space, id, sent)]),
        ),
      ifFailed: ({ parentId }) => `Could not create a ${parentId ? 'sub-page' : 'page'}.`,
      textOf: ({ title }) => title,
      ...options,
    },
  );
}

/** The sub-pages of a page that are on the list of saves. */
export const useNewNotesUnder = (id: string) =>
  useSaves((save) => {
    const { call } = factsOf(save);
    return call?.by === 'notes/create' && (call.sent as NewNote).parentId === id;
  });

const saveTyped = sender(
  'notes/text',
  ({ space, id, mark }: { space: string; id: string; mark?: string }) => saveText(space, id, mark),
  ({ id }) => documentPath(id),
);

/** Saves what was typed in a page once its screen can't: the text stays where it is kept until then. */
export function useSaveText(keeper: DraftKeeper, source: string) {
  const space = useSpace();
  return useNotesSave(
    () => {
      const { id, state } = keeper;
      const saving = saveTyped({ space, id, mark: fingerprint(state) });
      return drawnAs(saving, entryPath(id), { name: keeper.snapshot().title });
    },
    {
      source,
      // It may go to the trash next, with a page above it.
      scope: treeScope,
      waitsForReads: false,
      ifFailed: () =>
        `Could not save “${keeper.snapshot().title}”. Your draft is kept on this device.`,
      textOf: () => draftAsText(keeper.state),
    },
  );
}

interface Move {
  id: string;
  parentId: string | null;
}

export function useMoveNote() {
  const space = useSpace();
  const { data: pages = [] } = useNotebook();
  return useNotesSave(
    ({ id, parentId }: Move) => {
      const to = { parent_id: parentId };
      const moving = change({
        url: `${entryPath(id)}/move`,
        method: 'PUT',
        data: { new_parent_id: parentId },
        read: notebookPath(space),
        id,
        from: { parent_id: findNote(pages, id)?.parent_id ?? null },
        to,
      });
      return drawnAs(moving, entryPath(id), to);
    },
    {
      scope: treeScope,
      ifFailed: ({ id }) => `Could not move “${findNote(pages, id)?.name}”.`,
    },
  );
}

type Look = Pick<NotebookEntry, 'icon' | 'color'>;

const changeLook = recordSender(
  'notes/look',
  ({ url, read, id }: Edit<Look> & { url: string; read: string; id: string }) => ({
    read: () => fieldsAt({ read, id }, ({ icon, color }: NotebookEntry): Look => ({ icon, color })),
    put: (data) => ({ url, method: 'PUT', data }),
    setsFields: true,
  }),
);

export function useSetNoteIcon({ id, name, icon, color }: NotebookEntry) {
  const space = useSpace();
  return useNotesSave(
    (to: Look) => {
      const page = { url: `${entryPath(id)}/icon`, read: notebookPath(space), id };
      return drawnAs(changeLook({ ...page, from: { icon, color }, to }), entryPath(id), to);
    },
    {
      scope: treeScope,
      waitsForReads: false,
      ifFailed: `Could not save the icon of “${name}”.`,
    },
  );
}

/** It may be restored: what was changed there before still counts, and lists stay as read until the answer. */
export const useTrashNote = (id: string) =>
  useNotesSave(() => ({ ...setting(remove(entryPath(id)), ['deleted_at']), deletes: false }), {
    scope: treeScope,
    deletes: noteQueryKeys.draft(id),
    waitsForReads: false,
  });

export const useRecoverNote = () =>
  useNotesSave(
    (id: string) => {
      const recovery = setValues('POST', `${entryPath(id)}/recover`);
      // What "Move to trash" sets too: an earlier one that has failed is over.
      const sets = [`${entryPath(id)}/deleted_at`];
      return drawnAs({ ...recovery, sets }, entryPath(id), { deleted_at: null });
    },
    { scope: treeScope, ifFailed: 'Could not restore a page from the trash.' },
  );

interface Restoring {
  url: string;
  revision_id: string;
  /** The version of the page that it replaces. */
  version: number;
}

const restoreRevision = sender(
  'notes/restore',
  async ({ url, revision_id, version }: Restoring, memory) => {
    const isDone = async () => (await readData<NoteDraft>(`${url}/draft`)).version !== version;
    if (memory.unanswered && (await isDone())) return;
    await attempt(memory, { url: `${url}/restore`, method: 'POST', data: { revision_id } });
  },
);

export const useRestoreRevision = (id: string) =>
  useNotesSave((sent: Omit<Restoring, 'url'>) =>
    restoreRevision({ url: documentPath(id), ...sent }),
  );

/** Refetches all visible Notes queries before `onSaved`. */
const useNotesSave = appSave({ changes: noteQueryKeys.all });
