/*
 * Lists the direct sub-issues of an issue with their progress, a box to tick each one off, and a
 * field to add another. Saved children and those still on their way to the server are joined into
 * one list, from which the progress and the visible rows are both derived. Hiding closed ones is
 * local state and changes only the rows. Each row runs its own save for its tick, so one failure
 * shows beside the sub-issue it concerns.
 */
import { useState } from 'react';
import { useFailureText } from '#/api/failureView.ts';
import { isUnsaved } from '#/platform/randomId.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import forms from '#/ui/kit/forms.module.css';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useTickIssue } from '../client.ts';
import { CollapsibleSection } from '../Folded.tsx';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier, PriorityIcon, Tag, TypeIcon } from '../marks.tsx';
import { QuickAddIssue } from '../planning/QuickAddIssue.tsx';
import type { Issue } from '../records.ts';
import { SubIssueProgress } from '../SubIssueProgress.tsx';
import { isIssueClosed, issueStatusTitle } from '../statuses.ts';
import { childIssues } from '../tree.ts';
import styles from './issue.module.css';

export function SubIssues({ issue }: { issue: Issue }) {
  const { issues, coming, statuses } = useIssuesLayout();
  const [hidesDone, setHidesDone] = useState(false);
  // The issues on their way are a separate list in the context, so without the second part a
  // sub-issue just added would be missing here. They come last, and rows whose id is still unsaved
  // are inert: they can be neither opened nor ticked.
  const children = [
    ...childIssues(issue.id, issues),
    ...coming.filter(({ parent_id }) => parent_id === issue.id),
  ];
  // The progress and the empty state use `children`, not this list. With five children of which
  // two are closed, hiding leaves three rows, while the progress still counts five.
  const visible = children.filter((child) => !hidesDone || !isIssueClosed(child, statuses));
  // Must be given the filtered length, since it is the filtered list that gets sliced.
  const { shown, end } = useGrowingList(visible.length);
  return (
    <CollapsibleSection label="Sub-issues" empty={children.length === 0}>
      <section className={look.stack} aria-label="Sub-issues">
        <div className={look.head}>
          <h2 className={look.heading}>Sub-issues</h2>
          <Checkbox label="Hide done" checked={hidesDone} onChange={setHidesDone} />
        </div>
        <SubIssueProgress issues={children} full legend />
        {visible.length === 0 ? (
          <p className={look.muted}>
            {children.length
              ? 'All sub-issues are closed. Turn off “Hide done” to see them.'
              : 'No sub-issues yet.'}
          </p>
        ) : (
          <div>
            <ul className={look.list}>
              {visible.slice(0, shown).map((child) => (
                <li key={child.id} className={look.row} inert={isUnsaved(child.id)}>
                  <SubIssueTick child={child} done={issueStatusTitle(child, statuses) === 'Done'} />
                  <TypeIcon of={child} />
                  <Identifier of={child} />
                  <IssueLink issue={child} className={look.fills} />
                  {!child.staged && <Tag>backlog</Tag>}
                  <PriorityIcon priority={child.priority} />
                </li>
              ))}
            </ul>
            {end}
          </div>
        )}
        <QuickAddIssue parent={issue} />
      </section>
    </CollapsibleSection>
  );
}

/**
 * A component of its own because the save is a hook bound to one child's id, and hooks can't be
 * called inside the loop over the rows.
 */
function SubIssueTick({ child, done }: { child: Issue; done: boolean }) {
  // While the save is pending, the box shows the value that was asked for. Afterwards it follows
  // the issue's status again, so a failed tick goes back by itself.
  const tick = useTickIssue(child.id);
  const failure = useFailureText(tick, 'Could not change task.');
  return (
    <>
      <Checkbox
        label={`Done: ${child.name}`}
        hideLabel
        className={styles.tick}
        checked={tick.isPending ? tick.variables.done : done}
        onChange={(checked) => tick.mutate({ done: checked })}
      />
      {failure && (
        <span role="alert" className={forms.fieldError}>
          Could not change task.
        </span>
      )}
    </>
  );
}
