/** What belongs to a single issue: its links, attachments and comments. */

import { useCallback } from 'react';
import { requestDeletion } from '#/api/appData.ts';
import { askIfChanged, createRecord } from '#/api/calls.ts';
import { type Edit, pick } from '#/api/merging.ts';
import { idOf } from '#/api/recognition.ts';
import { factsOf } from '#/api/saves.ts';
import { deleting, drawnAs, listedIn, sender } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import { type Addition, newLast, type OnTheirWay, useAsLeft } from '#/api/useOnTheirWay.ts';
import type { SavedForm, SaveOptions } from '#/api/useSave.ts';
import { useCreateNote } from '#/apps/notes/shared/client.ts';
import { readBytes, useServerBytes } from '#/ui/files/serverBytes.ts';
import {
  changeIssue,
  changesScope,
  identifierPath,
  issueUrl,
  type ReadActivity,
  resourceQuery,
  storeChange,
  useAddTo,
  useIssuesSave,
  useRemove,
} from '../client.ts';
import { issuesKey, issuesUrl, newRow, useIssueCollection } from '../collections.ts';
import { deletionKey, formKey } from '../drawing.ts';
import type {
  Issue,
  IssueActivity,
  IssueAttachment,
  IssueComment,
  IssueNoteLink,
  IssueRelation,
} from '../records.ts';
import { issueWithId } from '../tree.ts';

/**
 * The values are the last segments of server paths, so renaming one changes the request.
 */
type List = 'links' | 'note-links' | 'attachments' | 'comments' | 'followups';
export const listPath = ({ id }: Issue, list: List) => serverPath`issues/${id}/${list}`;

/** What is added or removed shows at the press, and no longer if that fails. No question comes before. */
export function useRows<Row extends { id: number }, Sent = never>(
  issue: Issue,
  list: List,
  made?: (addition: Addition<Sent>) => Row | undefined,
) {
  // The bare path is for reading the list. Its full URL identifies the additions and removals that
  // belong to it: removing row 12 is recognised by `at` followed by "/12".
  const path = listPath(issue, list);
  const at = issuesUrl(path);
  // Depends on `made`, so callers should pass a function that stays the same between renders, such
  // as newRow or one from useCallback. An inline function would make a new `draw` on each render.
  const draw = useCallback(
    (read: Row[], onTheirWay: OnTheirWay) =>
      onTheirWay
        .list<Row, Sent>(read, { at, made, inOrder: newLast })
        .filter(({ id }) => !onTheirWay.isRemoved(`${at}/${id}`)),
    [at, made],
  );
  return useAsLeft(resourceQuery<Row[]>(path), draw, at);
}

/**
 * Takes the ids in the order in which they are to be deleted. The last one must be the issue the
 * user chose, because its URL stands for the whole deletion.
 */
const deleteIssues = sender(
  'issues/delete',
  async ({ ids, ...seen }: { ids: number[]; read: string; from: IssueText }, memory) => {
    // Comes before the first request, as a deleted issue could no longer be compared. `seen` is
    // the input without the ids: where to read the issue, and the text the user had before them.
    await askIfChanged(seen, memory);
    // One at a time, so a child is gone before its parent's turn. A failure ends the loop and
    // leaves the remaining issues, the chosen one included.
    for (const id of ids) await requestDeletion(issueUrl({ id }));
  },
  ({ ids }) => issueUrl({ id: ids.at(-1) ?? 0 }),
);

/** Deletes an issue and all its descendants, the deepest first. */
export function useDeleteIssue(issue: Issue, below: readonly Issue[]) {
  // Relies on `below` listing parents before their children. For issue 5 with child 8 and
  // grandchild 9, [8, 9] becomes [9, 8, 5]. toReversed copies, so the caller's array keeps its
  // order.
  const ids = [...below.toReversed(), issue].map(({ id }) => id);
  const read = issuesUrl(identifierPath(issue.identifier));
  const from = pick(issue, ['name', 'description']);
  return useIssuesSave(() => deleting(deleteIssues({ ids, read, from })), {
    mutationKey: deletionKey(ids),
    scope: changesScope,
    // Other issues are linked to it.
    deletes: [...issuesKey, 'resource'],
    // The fourth part of a query key is compared with the issue's id, the same position that
    // useAddComment checks.
    spares: ([, , , of]) => of === issue.id,
    // All the ids leave the stored issues in one change, so no descendant is left there without
    // its ancestor.
    store: (_answer, _sent, cache) => storeChange(cache, { deleted_ids: ids }),
    waitsForReads: false,
    ifFailed: `Could not delete ${issue.identifier}.`,
  });
}

type IssueText = Partial<Pick<Issue, 'name' | 'description'>>;

/** Saves an edited title or description. */
export const useSaveText = (issue: Issue, options: SaveOptions<Edit<IssueText>, Issue>) =>
  useIssuesSave(
    (edit: Edit<IssueText>) => {
      // Only what identifies the issue goes along with the edit. Its other fields may have changed
      // since and are not sent.
      const { id, identifier } = issue;
      return changeIssue({ id, identifier, ...edit });
    },
    {
      mutationKey: formKey(issue),
      scope: changesScope,
      // The server's answer is laid over the stored issue, not the typed text, so anything else
      // the answer contains is taken over too.
      store: (saved, _edit, cache) => storeChange(cache, { issue, patch: saved }),
      waitsForReads: false,
      ifFailed: ({ to: { name } }) =>
        `Could not save the ${name === undefined ? 'description' : 'title'} of ${issue.identifier}.`,
      // Uses ?? so that a description that was emptied is still returned as the text, and not
      // mistaken for a missing one.
      textOf: ({ to: { name, description } }) => name ?? description,
      ...options,
    },
  );

/**
 * Carries only the target's id, while a row of the list needs the whole other issue. useIssueLinks
 * and useLinkIssue each look it up.
 */
interface NewLink extends Pick<IssueRelation, 'relation'> {
  target_id: number;
}

export function useIssueLinks(issue: Issue, issues: Issue[]) {
  // Draws a new link before the server has answered. A target that isn't among the issues gives
  // undefined instead of a half-filled row.
  const made = useCallback(
    ({ numericId: id, values }: Addition<NewLink>): IssueRelation | undefined => {
      const target = issueWithId(values.target_id, issues);
      // A relation calls the other issue's name `title`, so it is copied under that key.
      const other = target && { ...target, title: target.name };
      return other && { id, relation: values.relation, direction: 'outgoing', other };
    },
    [issues],
  );
  return useRows(issue, 'links', made);
}

export function useLinkIssue(issue: Issue, form?: SavedForm) {
  const { data: issues = [] } = useIssueCollection();
  // The list tells links apart by the other issue's identifier.
  return useAddTo<NewLink>(listPath(issue, 'links'), { form }, ({ relation, target_id }) => {
    // Until the issues have loaded, the list is empty and `other` stays undefined.
    const target = issueWithId(target_id, issues);
    const other = target && { identifier: target.identifier };
    return { relation, direction: 'outgoing', other };
  });
}

type NewNoteLink = Omit<IssueNoteLink, 'id'>;

export const useNoteLinks = (issue: Issue) =>
  useRows<IssueNoteLink, NewNoteLink>(issue, 'note-links', newRow);

export const useLinkNote = (issue: Issue, form?: SavedForm) =>
  useAddTo<NewNoteLink>(listPath(issue, 'note-links'), { form });

/** A new page of Notes that is linked to the issue; `made` is its id once it is there. */
export function useNewNoteOf(issue: Issue) {
  const creating = useCreateNote({
    changes: [['notes'], issuesKey],
    // The page may be there.
    ifFailed: `Could not link a new note to ${issue.identifier}.`,
  });
  // Before the first save there is no memory, so `parts` is empty and `made` is undefined. The id
  // is read from the first recorded step, not from the outcome of the whole save, so it can be
  // known even if linking fails.
  const { parts = [] } = creating.lastSave ? factsOf(creating.lastSave).memory : {};
  const url = issuesUrl(listPath(issue, 'note-links'));
  return { creating, url, made: idOf(parts[0]?.answer) };
}

type NewComment = Omit<IssueComment, 'id'>;

export const useComments = (issue: Issue) =>
  useRows<IssueComment, NewComment>(issue, 'comments', newRow);

/** The activity with the entry of a new comment above it, unless that has been read already. */
export function withComment(read: ReadActivity, { id: comment_id }: IssueComment): ReadActivity {
  // The first page holds the newest entries, so only that one is searched for the comment. With no
  // page read yet, or the entry already there, the same object is returned and nothing redraws.
  const [latest, ...earlier] = read.pages;
  if (!latest || latest.page_items.some(({ details }) => details.comment_id === comment_id)) {
    return read;
  }
  // Stands in until the activity is read again. The negative id keeps it apart from entries with
  // positive ids: comment 42 gives -42.
  const entry: IssueActivity = {
    id: -Math.abs(comment_id),
    kind: 'comment_added',
    details: { comment_id },
    created_at: new Date().toISOString(),
    issue: { identifier: '', title: '', issue_type_id: null },
  };
  // Builds new objects down to the changed page, since cached data must not be altered in place.
  return { ...read, pages: [{ ...latest, page_items: [entry, ...latest.page_items] }, ...earlier] };
}

export const useAddComment = (issue: Issue, options: SaveOptions<NewComment, IssueComment>) =>
  useAddTo(listPath(issue, 'comments'), {
    // It is there, though neither its text nor its entry may be read again. Not every server answers with it.
    store: (comment, _sent, cache) => {
      // Without an id there is no comment to add, and both caches stay as they are.
      if (!idOf(comment)) return;
      const { queryKey } = resourceQuery<IssueComment[]>(listPath(issue, 'comments'));
      // A list that was never read stays undefined. Storing just the new comment would make it
      // look like the complete list.
      cache.setQueryData(queryKey, (read) => read && [...read, comment]);
      cache.setQueriesData<ReadActivity>(
        { queryKey: [...issuesKey, 'activity'], predicate: (one) => one.queryKey[3] === issue.id },
        (read) => read && withComment(read, comment),
      );
    },
    ifFailed: `Could not add your comment to ${issue.identifier}.`,
    textOf: ({ body }) => body,
    ...options,
  });

export const useRemoveFromIssue = (issueId: number, list: List, id: number, ifFailed?: string) =>
  useRemove(serverPath`issues/${issueId}/${list}/${id}`, { ifFailed });

export function useAttachments(issue: Issue) {
  const path = listPath(issue, 'attachments');
  const at = issuesUrl(path);
  const draw = useCallback(
    (read: IssueAttachment[], { list }: OnTheirWay) => {
      // Once an uploaded file has its real id and the list has been read again, it would appear
      // twice. These ids filter out the second one.
      const known = new Set(read.map(({ id }) => id));
      // One addition can hold several files, so it gives several rows. Later spreads win: the
      // server's answer to a file replaces the provisional id, name and size. The local file is
      // put last and kept, so its content can be shown without a download.
      const made = ({ numericId, values, answerTo }: Addition<Pick<Upload, 'files'>>) =>
        values.files
          .map(({ file, ...shown }, index) => ({
            ...{ id: numericId * mostFiles - index, issue_id: issue.id, media_type: file.type },
            ...{ ...shown, ...(answerTo(file) as IssueAttachment | undefined), file },
          }))
          .filter(({ id }) => !known.has(id));
      return list(read, { at, made, inOrder: newLast });
    },
    [at, issue.id],
  );
  return useAsLeft(resourceQuery<IssueAttachment[]>(path), draw, at);
}

/**
 * The size of the block of provisional ids for each addition. With a numericId of -3, three files
 * get -3000, -3001 and -3002, and the next block starts at -4000. Blocks stay apart as long as one
 * addition has no more files than this.
 */
const mostFiles = 1000;

/** An attachment's bytes never change, so their key isn't under that of Issues, which saves refetch. */
export function useIssueAttachmentBlob({ id, issue_id, file }: IssueAttachment) {
  // Used only when the row has no local file. One uploaded from here is shown from the File object
  // itself, without a request.
  const url = issuesUrl(serverPath`issues/${issue_id}/attachments/${id}/content`);
  return useServerBytes(
    ['issue-attachment-content', issue_id, id],
    async (signal) => file ?? readBytes(url, signal),
  );
}

interface Upload {
  url: string;
  files: { name: string; byte_size: number; file: File }[];
}

/** Uploads one file after the other, and stops at the first failure. */
const attachFiles = sender('issues/attach', async ({ url, files }: Upload, memory, once) => {
  for (const { file, ...shown } of files) {
    // The File object is the key under which the answer is kept, and useAttachments looks it up by
    // the same object. Copying the files on the way would break that link.
    await once(file, () => createRecord({ url, data: { file }, shown }, memory));
  }
});

/** "a.txt", or "all of a.txt, b.txt": some of them may be there. */
export const namesOf = (files: readonly File[]) =>
  (files.length > 1 ? 'all of ' : '') + files.map(({ name }) => name).join(', ');

export function useUploadAttachments(issue: Issue) {
  const path = listPath(issue, 'attachments');
  const url = issuesUrl(path);
  return useIssuesSave(
    (picked: File[]) => {
      const files = picked.map((file) => ({ name: file.name, byte_size: file.size, file }));
      // The URL must equal the one useAttachments matches on, or the files wouldn't be drawn while
      // they upload.
      return listedIn(resourceQuery(path), drawnAs(attachFiles({ url, files }), url, { files }));
    },
    {
      ifFailed: (files) => `Could not attach ${namesOf(files)} to ${issue.identifier}.`,
    },
  );
}
