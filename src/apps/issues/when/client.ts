import { useQueryClient } from '@tanstack/react-query';
import { useWrite } from '#/api/appData.ts';
import { serverPath } from '#/api/serverPath.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { issueKey, issuesWrite, sendIssues } from '../client.ts';
import type { Issue, IssueWhen } from '../records.ts';
import { appointmentWhen } from './reminders.ts';

/**
 * The record travels whole. A dialog gives its own fields, and the others are those last read when
 * its turn comes: an earlier dialog's save may have been on its way until then.
 */
export function useSaveWhen(issue: Issue, what: string) {
  const cache = useQueryClient();
  const key = issueKey(useCurrentUser()?.id, issue.identifier);
  const path = serverPath`issues/${issue.id}/when`;
  return useWrite(
    (own: Partial<IssueWhen>) =>
      sendIssues(path, 'PUT', {
        ...appointmentWhen(cache.getQueryData<Issue>(key) ?? issue),
        ...own,
      }),
    {
      ...issuesWrite(path),
      // The next save builds on this one, also when the read between them fails or is left out.
      store: (_answer, own) =>
        cache.setQueryData<Issue>(key, (read) => read && { ...read, ...own }),
      rereadsOncePerBurst: true,
      failedAfterLeaving: () => ({
        message: `Could not save ${what} of ${issue.identifier}.`,
        key: `${path} ${what}`,
      }),
    },
  );
}
