import { inUsersOrder } from '../order.ts';
import type { Issue, IssueStatus } from '../records.ts';
import { isIssueClosed } from '../statuses.ts';
import { childIssues, issueAncestors, issueWithId } from '../tree.ts';

export const graphNodeWidth = 200;
export const graphNodeHeight = 64;
const graphColumnGap = 56;
const graphRowGap = 16;

export interface GraphNode {
  issue: Issue;
  x: number;
  y: number;
  children: GraphNode[];
}

/** Keeps closed issues that have open descendants. */
export function withOpenWork(issues: Issue[], statuses: IssueStatus[]): Issue[] {
  const open = issues.filter((issue) => !isIssueClosed(issue, statuses));
  const shown = new Set(open.flatMap((issue) => [issue, ...issueAncestors(issue, issues)]));
  return issues.filter((issue) => shown.has(issue));
}

/** Trees from left to right: each leaf has its own row, and parents are centred on their children. */
export function layoutIssueGraph(issues: Issue[]) {
  const rowHeight = graphNodeHeight + graphRowGap;
  const nodes: GraphNode[] = [];
  let leaves = 0;
  const place = (issue: Issue, depth: number): GraphNode => {
    const node: GraphNode = {
      issue,
      x: depth * (graphNodeWidth + graphColumnGap),
      y: 0,
      children: [],
    };
    nodes.push(node);
    node.children = childIssues(issue.id, issues).map((child) => place(child, depth + 1));
    const [first, last] = [node.children[0], node.children.at(-1)];
    node.y = first && last ? (first.y + last.y) / 2 : leaves++ * rowHeight;
    return node;
  };
  const roots = issues.filter((issue) => !issueWithId(issue.parent_id, issues));
  for (const root of roots.sort(inUsersOrder)) place(root, 0);
  const width = nodes.reduce((widest, { x }) => Math.max(widest, x), 0) + graphNodeWidth;
  return { nodes, width, height: Math.max(1, leaves) * rowHeight };
}

/** An SVG path from the middle of the parent's right edge to the middle of the child's left edge. */
export function curveBetween(parent: GraphNode, child: GraphNode): string {
  const [left, from, to] = [
    parent.x + graphNodeWidth,
    parent.y + graphNodeHeight / 2,
    child.y + graphNodeHeight / 2,
  ];
  const middle = (left + child.x) / 2;
  return `M${left} ${from}C${middle} ${from} ${middle} ${to} ${child.x} ${to}`;
}
