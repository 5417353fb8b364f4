/*
 * Shows the open issues that aren't staged as a tree that can be searched, collapsed and
 * reordered. The page narrows the layout's issues to the backlog, applies the filters and hands
 * the result to the list, which adds the ancestors through `backlogRows` and renders a growing
 * part of the rows. Moves by key and by drop end in the same mutation, given as an issue, a target
 * issue and a side of that target.
 */
import { ListTodo } from 'lucide-react';
import { useLayoutEffect, useMemo, useRef, useState } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useMoveIssue } from '../changes.ts';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { type IssueMove, sameParentAndProject } from '../order.ts';
import { filterIssues } from '../planning/filters.ts';
import { IssueFilters } from '../planning/IssueFilters.tsx';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import { ProjectFilter } from '../planning/ProjectFilter.tsx';
import { QuickAddIssue } from '../planning/QuickAddIssue.tsx';
import type { Issue } from '../records.ts';
import { isInBacklog } from '../statuses.ts';
import { childIssues, issueDescendants, issueWithId } from '../tree.ts';
import { BacklogRow, type RowActions } from './BacklogRow.tsx';
import styles from './backlog.module.css';
import { backlogRows, neighbourOf } from './rows.ts';

/** All open issues that aren't on the board, in the user's own order. */
export function IssueBacklogPage() {
  const { inProject, coming, params, statuses, filtering, change, project } = useIssuesLayout();
  // Kept apart from the filtering below, so that a changed search reruns only that step.
  const waiting = useMemo(
    () => [...inProject, ...coming].filter((issue) => isInBacklog(issue, statuses)),
    [inProject, coming, statuses],
  );
  const items = useMemo(() => filterIssues(waiting, params), [waiting, params]);
  return (
    <>
      <IssuesPageHeader
        title="Backlog"
        subtitle={`${plural(items.length, 'open issue')} not on the board · top to bottom is your order`}
      />
      <div className={look.controls}>
        <ProjectFilter />
        <IssueFilters placeholder="Search the backlog" />
      </div>
      {filtering && (
        <Notice tone="info">
          <div className={look.controls}>
            Reordering is off while a search or filter hides part of the list.
            <Button variant="ghost" size="sm" onClick={() => change('reset')}>
              Show everything
            </Button>
          </div>
        </Notice>
      )}
      <div>
        <BacklogList items={items} />
        <div className={styles.quickAdd} data-at-bottom>
          <QuickAddIssue key={project} />
        </div>
      </div>
    </>
  );
}

const noneCollapsed: ReadonlySet<number> = new Set();

function BacklogList({ items }: { items: Issue[] }) {
  const { issues, coming, statuses, filtering, params } = useIssuesLayout();
  const [collapsed, setCollapsed] = useState(noneCollapsed);
  // While filtering, the empty set stands in for the user's own, so no match is hidden below a
  // collapsed ancestor. The user's set stays in state and applies again afterwards.
  const rows = useMemo(
    () => backlogRows(items, [...issues, ...coming], filtering ? noneCollapsed : collapsed),
    [items, issues, coming, filtering, collapsed],
  );
  const moving = useMoveIssue();
  const isMoving = useIsBusy(moving);
  // The row index of the issue last given to the move mutation, or -1 if there was none or it has
  // no row. With -1 the effect below finds no element and does nothing.
  const movedPlace = rows.findIndex((row) => row.issue.id === moving.variables?.issue.id);
  const { shown, part, end } = useGrowingList(rows.length, {
    of: String(params),
    reach: movedPlace,
    step: 6,
    keys: rows.map((row) => row.issue.id),
  });

  // A row that was moved by keyboard has the focus, and must stay visible.
  const list = useRef<HTMLUListElement>(null);
  // Finding the row by index relies on the list having one child element per row, in the order of
  // `rows`. A layout effect runs before the browser paints, so the move and the scroll appear
  // together. A row without the focus, as after most drops, isn't scrolled to.
  useLayoutEffect(() => {
    const row = list.current?.children[movedPlace];
    if (row?.contains(document.activeElement)) row.scrollIntoView({ block: 'nearest' });
  }, [movedPlace]);

  // The callbacks never change, so a move re-renders only the rows that moved.
  const latest = useStableCallback(() => ({ rows, issues, moving, filtering }));
  const actions = useMemo((): RowActions => {
    const move = (
      issue: Issue | undefined,
      target: Issue | undefined,
      position: IssueMove['position'],
    ) => {
      // Either issue may be undefined, for example when the first sibling is moved up and has no
      // neighbour there. Nothing is sent then.
      if (issue && target) latest().moving.mutate({ issue, target, position });
    };
    // The drag carries plain text, which need not come from a row. Text such as `abc` becomes
    // `NaN`, which equals no id.
    const dragged = (id: string) => issueWithId(Number(id), latest().issues);
    return {
      // Builds a new set, as React would ignore a change made inside the old one. From {3, 5},
      // toggling 5 gives {3} and toggling 7 gives {3, 5, 7}.
      toggle: ({ id }) =>
        setCollapsed(
          (ids) => new Set(ids.has(id) ? [...ids].filter((other) => other !== id) : [...ids, id]),
        ),
      // With siblings 4, 7 and 9, moving 7 down puts it after 9 and moving it up puts it before 4.
      // Rows nested between the siblings are skipped.
      reorder: (issue, step) =>
        move(issue, neighbourOf(issue, step, latest().rows), step < 0 ? 'before' : 'after'),
      accepts: (id, target) => {
        const issue = dragged(id);
        if (!issue || latest().filtering) return false;
        // Only siblings are valid targets, so a drop changes the order but never the parent or
        // project.
        return issue.id !== target.id && sameParentAndProject(issue, target);
      },
      drop: (id, target, side) => move(dragged(id), target, side),
    };
  }, [latest]);

  // Must stay below the hooks, which React needs to run in the same order on each render.
  if (rows.length === 0) {
    return filtering ? (
      <EmptyState icon={ListTodo} title="No issues match">
        Nothing in the backlog matches this search and these filters.
      </EmptyState>
    ) : (
      <EmptyState icon={ListTodo} title="The backlog is empty">
        Everything open is on the board. Add the next thing you want to do.
      </EmptyState>
    );
  }
  // The facts about sub-issues are read from all issues rather than from `rows`, so a search
  // doesn't change them.
  return (
    <>
      <ul ref={list} className={look.list} aria-label="Backlog issues" aria-busy={isMoving}>
        {rows.slice(0, shown).map((row) => (
          <BacklogRow
            key={row.issue.id}
            {...row}
            subIssues={childIssues(row.issue.id, issues)}
            hasBranch={issueDescendants(row.issue.id, issues).some((below) =>
              isInBacklog(below, statuses),
            )}
            canOrder={!row.isContext && !filtering}
            className={part}
            actions={actions}
          />
        ))}
      </ul>
      {end}
    </>
  );
}
