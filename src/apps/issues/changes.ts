/** What shows at once, and no longer if it fails: placement, the seven fields, order. */

import { setValues } from '#/api/calls.ts';
import { editTo } from '#/api/merging.ts';
import type { Call } from '#/api/senders.ts';
import { serverPath } from '#/api/serverPath.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import { changeIssue, changesScope, showSaved, useIssuesSave } from './client.ts';
import { issuesKey, issuesUrl } from './collections.ts';
import { changesKey, drawn, type IssueChange, type IssueUpdate, type Staging } from './drawing.ts';
import type { Issue, IssueFields } from './records.ts';
import type { IssueMove } from './tree.ts';

export const useStageIssues = () =>
  useDrawnChange((data: Staging) => ({
    ...setValues('POST', issuesUrl('issues/stage'), data),
    about: `places of ${data.issue_ids}`,
  }));

export const useMoveIssue = () =>
  useDrawnChange(({ issue, target, position }: IssueMove) =>
    setValues('POST', issuesUrl(serverPath`issues/${issue.id}/move`), {
      target_id: target.id,
      position,
    }),
  );

export const useUpdateIssue = () =>
  useDrawnChange(
    ({ issue, patch }: IssueUpdate) => {
      const { id, identifier } = issue;
      return changeIssue({ id, identifier, ...editTo<IssueFields>(issue, patch) });
    },
    (saved, { issue }, cache) => showSaved(cache, issue, saved),
  );

function useDrawnChange<Sent extends IssueChange, Answered>(
  callOf: (sent: Sent) => Call<Answered>,
  store?: SaveOptions<Sent, Answered>['store'],
) {
  return useIssuesSave(callOf, {
    mutationKey: changesKey,
    scope: changesScope,
    waitsForReads: false,
    store: (answer, sent, cache) => {
      const lists = { queryKey: [...issuesKey, 'collection'] };
      // One that was requested before this answer would bring the old one back.
      void cache.cancelQueries(lists);
      cache.setQueriesData<Issue[]>(lists, (issues) => issues && drawn(issues, sent));
      store?.(answer, sent, cache);
    },
    ifFailed: 'Could not save a change in Issues.',
  });
}
