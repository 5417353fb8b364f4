/*
 * Confirms and carries out the move of an issue and its descendants from the backlog to the board.
 * The affected issues are collected once, listed for the user, and sent as one request with all
 * their ids. Success closes the dialog and shows a notice.
 */
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useStageIssues } from '../changes.ts';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier, TypeIcon } from '../marks.tsx';
import type { Issue } from '../records.ts';
import { isInBacklog } from '../statuses.ts';
import { issueDescendants } from '../tree.ts';

/** Puts an issue on the board together with all its open descendants. */
export function StageBranchDialog({ issue, onClose }: { issue: Issue; onClose: () => void }) {
  const { issues, statuses, notify } = useIssuesLayout();
  // State instead of a memo fixes the list at opening. Staged issues leave the backlog, so a
  // recomputed list would shrink while the dialog is still open. The issue itself is filtered too,
  // so the branch can be empty, which disables the submit button.
  const [branch] = useState(() =>
    [issue, ...issueDescendants(issue.id, issues)].filter((member) =>
      isInBacklog(member, statuses),
    ),
  );
  // This limits only the rows drawn; the request below still takes the ids of the whole branch.
  const { shown, end } = useGrowingList(branch.length);
  const staging = useStageIssues();
  const counted = plural(branch.length, 'issue');
  // The empty catch keeps a failed save from becoming an unhandled rejection; the dialog gets the
  // failure through `saving`.
  const stage = () =>
    staging
      .mutateAsync({ issue_ids: branch.map(({ id }) => id), staged: true }, { goOn: onClose })
      .then(() => notify(`${counted} staged`))
      .catch(() => {});
  return (
    <FormDialog
      open
      title={`Stage the branch under ${issue.identifier}`}
      submitLabel={`Stage ${counted}`}
      canSubmit={branch.length > 0}
      saving={staging}
      failed="Could not stage this branch."
      onSubmit={stage}
      onClose={onClose}
    >
      <p className={look.muted}>
        {branch.length === 1 ? 'This open issue moves' : `These ${branch.length} open issues move`}{' '}
        to the board together. Their status, order and parents stay as they are. Sub-issues you add
        later start in the backlog.
      </p>
      <ul className={look.list}>
        {branch.slice(0, shown).map((member) => (
          <li key={member.id} className={look.row}>
            <TypeIcon of={member} />
            <Identifier of={member} />
            <span className={look.fills}>{member.name}</span>
          </li>
        ))}
      </ul>
      {end}
    </FormDialog>
  );
}
