/** What shows at once, and no longer if it fails: placement, the seven fields, order. */

import { setValues } from '#/api/calls.ts';
import { editTo } from '#/api/merging.ts';
import { attempt, type Call, isLeftAlone, sender, setting } from '#/api/senders.ts';
import type { SaveOptions } from '#/api/useSave.ts';
import {
  changeIssue,
  changesScope,
  issueUrl,
  showSaved,
  storeChange,
  useIssuesSave,
} from './client.ts';
import { issuesUrl, readCollection } from './collections.ts';
import { changesKey, type IssueChange, type IssueUpdate, type Staging } from './drawing.ts';
import type { IssueMove } from './order.ts';
import type { IssueFields } from './records.ts';
import { issueWithId } from './tree.ts';

const stageIssues = sender(
  'issues/stage',
  async ({ issue_ids, finished, ...how }: Staging, memory) => {
    // Needed just for a further attempt at finishing: by then some of the issues may be open
    // again. The empty project id reads the issues of all projects.
    const now = finished && memory.isFurther ? await readCollection('') : [];
    // Drops issues that are left alone and those found to be open, with a `closed_at` of null. An
    // issue that isn't in `now` stays in, because undefined is not null; so on a first attempt,
    // with an empty list, nothing is dropped for being open.
    const left = issue_ids.filter(
      (id) => !isLeftAlone(memory, stagedOf(id)) && issueWithId(id, now)?.closed_at !== null,
    );
    // With no issues left, no request is made.
    if (left.length === 0) return undefined;
    const data = { issue_ids: left, ...how };
    return attempt(memory, { url: issuesUrl('issues/stage'), method: 'POST', data });
  },
  () => changesScope,
);
/**
 * `stage` declares these keys and `stageIssues` checks them, so both must build them here: issue
 * 12 gives "12/staged".
 */
const stagedOf = (id: number) => `${id}/staged`;

/** Puts issues on the board, or back into the backlog. */
export const stage = (staging: Staging) =>
  setting(stageIssues(staging), staging.issue_ids.map(stagedOf));

export const useStageIssues = () => useDrawnChange(stage);

export const useMoveIssue = () =>
  useDrawnChange(({ issue, target, position }: IssueMove) => {
    const about = issueUrl(issue);
    const move = setValues('POST', `${about}/move`, { target_id: target.id, position });
    // `about` follows the spread so that the move counts as a change of the issue itself, not of
    // its `/move` address.
    return setting({ ...move, about }, ['rank']);
  });

/**
 * Stores the server's answer instead of the patch, since a move to another project brings a new
 * identifier.
 */
export const useUpdateIssue = () =>
  useDrawnChange(
    ({ issue, patch }: IssueUpdate) => {
      const { id, identifier } = issue;
      return changeIssue({ id, identifier, ...editTo<IssueFields>(issue, patch) });
    },
    (saved, { issue }, cache) => showSaved(cache, issue, saved),
  );

/**
 * Unless a hook brings its own `store`, the change is stored as it was sent and the answer is
 * ignored. The shared scope keeps staging, moves and edits in the order of the presses.
 */
const useDrawnChange = <Sent extends IssueChange, Answered>(
  callOf: (sent: Sent) => Call<Answered>,
  store: SaveOptions<Sent, Answered>['store'] = (_answer, sent, cache) => storeChange(cache, sent),
) =>
  useIssuesSave(callOf, {
    mutationKey: changesKey,
    scope: changesScope,
    waitsForReads: false,
    store,
    ifFailed: 'Could not save a change in Issues.',
  });
