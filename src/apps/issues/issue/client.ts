/** What belongs to a single issue: its links, attachments and comments. */

import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useWrite } from '#/api/appData.ts';
import { madeIn, sendOnce } from '#/api/lostAnswers.ts';
import type { Edit } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { readBytes, useServerBytes } from '#/ui/files/serverBytes.ts';
import {
  changeNewest,
  issuesKey,
  issuesWrite,
  resourceQuery,
  sendIssues,
  showSaved,
  useAddTo,
  useIssuesResource,
  useIssuesWrite,
} from '../client.ts';
import { collectionQuery, issuesUrl } from '../collections.ts';
import {
  type Issue,
  type IssueAttachment,
  type IssueComment,
  type IssueNoteLink,
  type IssueRelation,
  largestAttachment,
} from '../records.ts';

type List = 'links' | 'note-links' | 'attachments' | 'comments';
const listPath = ({ id }: Issue, list: List) => serverPath`issues/${id}/${list}`;

/** Deletes an issue and all its descendants, the deepest first. */
export function useDeleteIssue(issue: Issue, below: readonly Issue[], onDeleted: () => void) {
  const cache = useQueryClient();
  const pathOf = ({ id }: Issue) => serverPath`issues/${id}`;
  // If a response is lost, the list tells whether the issue was deleted.
  const gone = madeIn(collectionQuery(), (issues, { id }: Issue): unknown[] =>
    issues.some((other) => other.id === id) ? [] : [{ id: 'gone' }],
  );
  const deleteInOrder = async () => {
    for (const one of [issue, ...below].reverse()) {
      await sendOnce(cache, () => sendIssues(pathOf(one), 'DELETE'), gone, one);
    }
  };
  return useWrite(deleteInOrder, {
    ...issuesWrite(pathOf(issue)),
    // The issue's activity and everything else that its page fetched are gone too.
    spares: ([, kind]) => kind === 'activity' || kind === 'resource',
    deletes: [...issuesKey, 'resource'],
    rereadsAfterFailure: true,
    onSaved: onDeleted,
  });
}

type IssueText = Partial<Pick<Issue, 'name' | 'description'>>;

/** Saves an edited title or description. */
export function useSaveText(issue: Issue, onSaved: () => void) {
  const path = serverPath`issues/${issue.id}`;
  return useWrite((edit: Edit<IssueText>) => changeNewest(issue)(edit), {
    ...issuesWrite(path),
    store: (saved, _edit, cache) => showSaved(cache, issue, saved),
    waitsForReads: false,
    failedAfterLeaving: ({ to: { name, description } }) => ({
      message: `Could not save the ${name === undefined ? 'description' : 'title'} of ${issue.identifier}.`,
      text: name ?? description,
    }),
    onSaved,
  });
}

export const useIssueLinks = (issue: Issue) =>
  useIssuesResource<IssueRelation[]>(listPath(issue, 'links'));

interface NewLink extends Pick<IssueRelation, 'relation'> {
  target_id: number;
}

export const useLinkIssue = (issue: Issue) =>
  useAddTo(listPath(issue, 'links'), (links: IssueRelation[], { relation }: NewLink) =>
    links.filter((link) => link.relation === relation && link.direction !== 'incoming'),
  );

export const useNoteLinks = (issue: Issue) =>
  useIssuesResource<IssueNoteLink[]>(listPath(issue, 'note-links'));

export const useLinkNote = (issue: Issue) =>
  useAddTo(
    listPath(issue, 'note-links'),
    (links: IssueNoteLink[], { note_id }: Omit<IssueNoteLink, 'id'>) =>
      links.filter((link) => link.note_id === note_id),
  );

export const useComments = (issue: Issue) =>
  useIssuesResource<IssueComment[]>(listPath(issue, 'comments'));

type NewComment = Omit<IssueComment, 'id'>;

export const useAddComment = (issue: Issue, onSaved: (sent: NewComment) => void) =>
  useAddTo(
    listPath(issue, 'comments'),
    (comments: IssueComment[], { body }: NewComment) =>
      comments.filter((comment) => comment.body === body),
    {
      failedAfterLeaving: ({ body }) => ({
        message: `Could not add your comment to ${issue.identifier}.`,
        text: body,
      }),
      onSaved,
    },
  );

export const useRemoveFromIssue = (issueId: number, list: List, id: number) =>
  useIssuesWrite(serverPath`issues/${issueId}/${list}/${id}`, 'DELETE');

export const useAttachments = (issue: Issue) =>
  useIssuesResource<IssueAttachment[]>(listPath(issue, 'attachments'));

/** An attachment's bytes never change, so their key isn't under that of Issues, which writes refetch. */
export function useIssueAttachmentBlob({ id, issue_id }: IssueAttachment) {
  const url = issuesUrl(serverPath`issues/${issue_id}/attachments/${id}/content`);
  return useServerBytes(['issue-attachment-content', issue_id, id], (signal) =>
    readBytes(url, signal),
  );
}

/** Uploads one file after the other, and stops at the first failure. */
export function useUploadAttachments(issue: Issue) {
  const path = listPath(issue, 'attachments');
  const cache = useQueryClient();
  const stored = madeIn(
    resourceQuery<IssueAttachment[]>(path),
    (attachments, { name, size }: Pick<File, 'name' | 'size'>): unknown[] =>
      attachments.filter((one) => one.name === name && one.byte_size === size),
  );
  const [section] = useState({});
  const sendInOrder = async (waiting: File[]) => {
    for (const file of [...waiting]) {
      const { name, size } = file;
      if (size > largestAttachment) throw new Error(`${name} is larger than 16 MiB.`);
      const form = new FormData();
      form.append('file', file);
      await sendOnce(cache, () => sendIssues(path, 'POST', form), stored, { name, size }, section);
      // "Retry" must not upload it a second time.
      waiting.shift();
    }
  };
  const uploading = useWrite(sendInOrder, {
    changes: issuesKey,
    scope: issuesUrl(path),
    rereadsAfterFailure: true,
    failedAfterLeaving: ([file]) => ({
      message: `Could not attach ${file?.name} to ${issue.identifier}.`,
    }),
  });
  // Files dropped during an upload are queued, and must not hide its failure.
  const [failure, setFailure] = useState<{ error: unknown; name: string }>();
  const upload = (files: File[]) => {
    setFailure(undefined);
    const waiting = [...files];
    uploading
      .mutateAsync(waiting)
      .catch((error) => setFailure({ error, name: waiting[0]?.name ?? '' }));
  };
  const { failureView, isPending } = uploading;
  return {
    upload,
    isPending,
    failedName: failure?.name,
    write: { error: failure?.error, failureView },
  };
}
