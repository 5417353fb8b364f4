import { useRef } from 'react';
import { useWrite } from '#/api/appData.ts';
import { saysAll } from '#/api/lostAnswers.ts';
import { onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { issueKey, issuesWrite, readNewest, sendIssues } from '../client.ts';
import type { Issue, IssueWhen } from '../records.ts';
import { appointmentWhen } from './reminders.ts';

/**
 * Saves a dialog's part of the date record. The record is sent whole, so only the fields that the dialog
 * changed are applied to the server's latest version.
 */
export function useSaveWhen(issue: Issue, what: string) {
  const key = issueKey(issue.identifier);
  const path = serverPath`issues/${issue.id}/when`;
  const known = useRef(appointmentWhen(issue));
  const read = async () => appointmentWhen(await readNewest(issue));
  const change = onNewest<IssueWhen, unknown>({
    read,
    put: (when) => sendIssues(path, 'PUT', when),
  });
  const save = async (own: Partial<IssueWhen>) => {
    const next = appointmentWhen({ ...known.current, ...own });
    await change({ from: known.current, to: next }).catch(async (failure) => {
      // The save may have succeeded with only its response lost.
      const stored = await read().catch(() => undefined);
      if (!stored || !saysAll(stored, appointmentWhen({ ...stored, ...own }))) throw failure;
    });
    known.current = next;
  };
  return useWrite(save, {
    ...issuesWrite(path),
    // Shown at once, even if the refetch fails or is skipped.
    store: (_answer, own, cache) => cache.setQueryData(key, (read) => read && { ...read, ...own }),
    rereadsOncePerBurst: true,
    failedAfterLeaving: () => ({
      message: `Could not save ${what} of ${issue.identifier}.`,
      key: `${path} ${what}`,
    }),
  });
}
