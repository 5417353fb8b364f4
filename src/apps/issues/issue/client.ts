/** What hangs on one issue: its links, attachments and comments. */

import { useState } from 'react';
import { useWrite } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { readBytes, useServerBytes } from '#/ui/files/serverBytes.ts';
import {
  issuesKey,
  issuesWrite,
  sendIssues,
  useIssuesResource,
  useIssuesWrite,
} from '../client.ts';
import { issuesUrl } from '../collections.ts';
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

/** Deletes an issue after all that is below it, the lowest first. */
export function useDeleteIssue(issue: Issue, below: readonly Issue[], onDeleted: () => void) {
  const pathOf = ({ id }: Issue) => serverPath`issues/${id}`;
  const deleteInOrder = async () => {
    for (const one of [issue, ...below].reverse()) await sendIssues(pathOf(one), 'DELETE');
  };
  return useWrite(deleteInOrder, {
    ...issuesWrite(pathOf(issue)),
    // Its own activity is gone with it, and so is all that its page has read.
    spares: ([, kind]) => kind === 'activity' || kind === 'resource',
    deletes: [...issuesKey, 'resource'],
    rereadsAfterFailure: true,
    onSaved: onDeleted,
  });
}

export const useIssueLinks = (issue: Issue) =>
  useIssuesResource<IssueRelation[]>(listPath(issue, 'links'));

export const useLinkIssue = (issue: Issue) =>
  useIssuesWrite<{ target_id: number; relation: IssueRelation['relation'] }>(
    listPath(issue, 'links'),
    'POST',
  );

export const useNoteLinks = (issue: Issue) =>
  useIssuesResource<IssueNoteLink[]>(listPath(issue, 'note-links'));

export const useLinkNote = (issue: Issue) =>
  useIssuesWrite<Omit<IssueNoteLink, 'id'>>(listPath(issue, 'note-links'), 'POST');

export const useComments = (issue: Issue) =>
  useIssuesResource<IssueComment[]>(listPath(issue, 'comments'));

export function useAddComment(issue: Issue) {
  const path = listPath(issue, 'comments');
  return useWrite((comment: Omit<IssueComment, 'id'>) => sendIssues(path, 'POST', comment), {
    ...issuesWrite(path),
    failedAfterLeaving: ({ body }) => ({
      message: `Could not add your comment to ${issue.identifier}.`,
      text: body,
    }),
  });
}

export const useRemoveFromIssue = (issueId: number, list: List, id: number) =>
  useIssuesWrite(serverPath`issues/${issueId}/${list}/${id}`, 'DELETE');

export const useAttachments = (issue: Issue) =>
  useIssuesResource<IssueAttachment[]>(listPath(issue, 'attachments'));

/** The bytes never change: their key stands apart, so that no write reads them again. */
export function useIssueAttachmentBlob({ id, issue_id }: IssueAttachment) {
  const url = issuesUrl(serverPath`issues/${issue_id}/attachments/${id}/content`);
  return useServerBytes(['issue-attachment-content', issue_id, id], (signal) =>
    readBytes(url, signal),
  );
}

/** One file after the other; the first that fails ends the run. */
export function useUploadAttachments(issue: Issue) {
  const path = listPath(issue, 'attachments');
  const sendInOrder = async (waiting: File[]) => {
    for (const file of [...waiting]) {
      if (file.size > largestAttachment) throw new Error(`${file.name} is larger than 16 MiB.`);
      const form = new FormData();
      form.append('file', file);
      await sendIssues(path, 'POST', form);
      // The shell's "Retry" must not store it a second time.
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
  // Files dropped during a run wait behind it, and must not hide its failure.
  const [failure, setFailure] = useState<{ error: unknown; name: string }>();
  const upload = (files: File[]) => {
    setFailure(undefined);
    const waiting = [...files];
    uploading
      .mutateAsync(waiting)
      .catch((error) => setFailure({ error, name: waiting[0]?.name ?? '' }));
  };
  return { upload, failure, isPending: uploading.isPending };
}
