import { isUnsaved } from '#/platform/randomId.ts';
import { sameParentAndProject } from '../order.ts';
import type { Issue } from '../records.ts';
import { childIssues, issueAncestors } from '../tree.ts';

export interface Row {
  issue: Issue;
  depth: number;
  /** Not in the backlog itself: it is shown as the ancestor of an issue that is. */
  isContext: boolean;
  hasChildren: boolean;
  expanded: boolean;
}

/** The backlog's issues below their ancestors, depth first. */
export function backlogRows(
  items: Issue[],
  issues: Issue[],
  collapsed: ReadonlySet<number>,
): Row[] {
  const itemIds = new Set(items.map(({ id }) => id));
  const shownIds = new Set(itemIds);
  for (const item of items) for (const { id } of issueAncestors(item, issues)) shownIds.add(id);

  const shownUnder = (id: number | null) =>
    childIssues(id, issues).filter((child) => shownIds.has(child.id));
  const rows: Row[] = [];
  const add = (issue: Issue, depth: number) => {
    const children = shownUnder(issue.id);
    const expanded = !collapsed.has(issue.id);
    rows.push({
      issue,
      depth,
      isContext: !itemIds.has(issue.id),
      hasChildren: children.length > 0,
      expanded,
    });
    if (expanded) for (const child of children) add(child, depth + 1);
  };
  for (const root of shownUnder(null)) add(root, 0);
  return rows;
}

/** The previous or next sibling among the visible rows. */
export function neighbourOf(issue: Issue, step: -1 | 1, rows: Row[]): Issue | undefined {
  const siblings = rows.filter(
    (row) => sameParentAndProject(row.issue, issue) && !isUnsaved(row.issue.id),
  );
  return siblings[siblings.findIndex((row) => row.issue.id === issue.id) + step]?.issue;
}
