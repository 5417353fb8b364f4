import { type QueryClient, type QueryKey, useMutationState, useQuery } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { readData, requestData } from '#/api/appData.ts';
import { change, createRecord, fieldsAt, recordSender, remove, setValues } from '#/api/calls.ts';
import type { Edit } from '#/api/merging.ts';
import { attempt, type Call, drawnAs, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { userQuery } from '#/api/userQuery.ts';
import { type SaveOptions, useSave } from '#/api/useSave.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { findNote, withoutBranches } from './ancestors.ts';
import { forgetLocalDraft, localDraft, moveLocalDraft, openedHere } from './localDrafts.ts';
import {
  isUntitled,
  type NewNote,
  type Notebook,
  type NotebookEntry,
  type NoteContent,
  type NoteDraft,
  type NoteLink,
  type NoteRevision,
  type NoteSearchHit,
} from './records.ts';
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

const documentPath = (id: string) => serverPath`/api/v1/kb/documents/${id}`;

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
export function useNoteDraftQuery(id: string, savesEnded: (id: string) => Promise<unknown>) {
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

export const getNoteDraft = (id: string, signal?: AbortSignal) =>
  readData<NoteDraft>(`${documentPath(id)}/draft`, signal);

export function saveNoteDraft(id: string, { body, title }: NoteContent, version: number) {
  const data = { body, title, expected_version: version };
  // Browsers refuse `keepalive` requests of 64 KiB or more, and JSON's escapes count.
  const keepalive = bytesOf(body) < 50_000 && bytesOf(JSON.stringify(data)) < 64 * 1024;
  const url = `${documentPath(id)}/draft`;
  return requestData<NoteDraft>({ url, method: 'PUT', data, keepalive });
}

const bytesOf = (text: string) => new TextEncoder().encode(text).length;

/** Asks the server to store the saved draft as a revision. */
export const checkpointNote = (id: string, version: number) =>
  apiRequest({
    url: `${documentPath(id)}/checkpoint`,
    method: 'POST',
    data: { expected_version: version },
    keepalive: true,
  });

/** A page takes all that is below it to the trash and back: the moves before that have to be done. */
const treeScope = 'notes-moves';

const createNote = sender(
  'notes/create',
  async (sent: NewNote & { space: string }, memory, once) => {
    const { space, parentId, title, begunAs } = sent;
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
    const isOpen = begunAs && openedHere.has(begunAs);
    if (isOpen) moveLocalDraft(space, begunAs, page.id);
    // The window in which it was written has been closed.
    const written = begunAs && !isOpen ? localDraft(space, begunAs) : undefined;
    if (!title && !written) return page;
    const draft = await getNoteDraft(page.id);
    const content = {
      title: written?.title.trim() || title || draft.title,
      body: written?.body ?? draft.body,
    };
    const saved = await saveNoteDraft(page.id, content, draft.version);
    if (written && begunAs) forgetLocalDraft(space, begunAs);
    return { ...page, name: saved.title };
  },
);

/** Changes the cached notebooks, which stay to be read again. */
export function redrawNotebooks(cache: QueryClient, redraw: (pages: Notebook) => Notebook): void {
  for (const read of cache.getQueryCache().findAll({ queryKey: notebooksKey })) {
    const pages = read.state.data as Notebook | undefined;
    // `setQueryData` would mark them as fresh.
    if (pages) read.setState({ data: redraw(pages) });
  }
}

export function useCreateNote(onSaved?: (page: NotebookEntry) => void) {
  const space = useSpace();
  return useNotesSave(
    (note: NewNote) => {
      const call = listedIn(notebookQuery(), createNote({ space, ...note }));
      return drawnAs(call, newNotesPath(space), note);
    },
    {
      ifFailed: 'Could not create a page.',
      textOf: ({ title }) => title,
      onSaved: (_sent, page) => onSaved?.(page),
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
    { ifFailed: `Could not save the icon of “${name}”.` },
  );
}

export const useTrashNote = (id: string) =>
  useNotesSave(() => remove(entryPath(id)), {
    scope: treeScope,
    deletes: noteQueryKeys.draft(id),
    // Its screen is about to be left, and no list has it until then.
    store: (_answer, _sent, cache) =>
      redrawNotebooks(cache, (pages) => withoutBranches(pages, new Set([id]))),
    waitsForReads: false,
  });

const recoveryKey = ['note-recovery'];

export const useRecoverNote = () =>
  useNotesSave((id: string) => setValues('POST', `${entryPath(id)}/recover`), {
    scope: treeScope,
    mutationKey: recoveryKey,
    ifFailed: 'Could not restore a page from the trash.',
  });

/** The ids of the pages that are on their way out of the trash. */
export const useRecoveries = () =>
  useMutationState({
    filters: { mutationKey: recoveryKey, status: 'pending' },
    select: ({ state }) => state.variables as string,
  });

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
const useNotesSave = <Sent = void, Answered = unknown>(
  callOf: (sent: Sent) => Call<Answered>,
  options?: SaveOptions<Sent, Answered>,
) => useSave(callOf, { changes: noteQueryKeys.all, ...options });
