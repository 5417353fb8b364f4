import { useRef } from 'react';
import { useWrite } from '#/api/appData.ts';
import { saysAll } from '#/api/lostAnswers.ts';
import { onNewest } from '#/api/newest.ts';
import { serverPath } from '#/api/serverPath.ts';
import { issueKey, issuesWrite, readNewest, sendIssues } from '../client.ts';
import type { Issue, IssueWhen } from '../records.ts';
import { appointmentWhen } from './reminders.ts';

/**
 * Saves what a dialog has made of its part of the date record, which travels whole: only what differs
 * from what the dialog knew is put onto the record as the server has it.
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
      // Perhaps only the answer was lost.
      const stored = await read().catch(() => undefined);
      if (!stored || !saysAll(stored, appointmentWhen({ ...stored, ...own }))) throw failure;
    });
    known.current = next;
  };
  return useWrite(save, {
    ...issuesWrite(path),
    // It shows at once, also when the reads after it fail or are left out.
    store: (_answer, own, cache) => cache.setQueryData(key, (read) => read && { ...read, ...own }),
    rereadsOncePerBurst: true,
    failedAfterLeaving: () => ({
      message: `Could not save ${what} of ${issue.identifier}.`,
      key: `${path} ${what}`,
    }),
  });
}
