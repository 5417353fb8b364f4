/** The tree of issues and sub-issues. No function loops forever, even if the server sends a cycle. */

import { inUsersOrder } from './order.ts';
import type { Issue } from './records.ts';

type Issues = readonly Issue[];

export const issueWithId = (id: number | null, issues: Issues): Issue | undefined =>
  id === null ? undefined : indexOf(issues).byId.get(id);

const none: Issues = [];

/** In the user's order. Null returns the top-level issues. */
export const childIssues = (parentId: number | null, issues: Issues): Issues =>
  indexOf(issues).children.get(parentId) ?? none;

/** The topmost first. */
export function issueAncestors(issue: Issue, issues: Issues): Issue[] {
  const chain: Issue[] = [];
  let parent = issueWithId(issue.parent_id, issues);
  while (parent && parent.id !== issue.id && !chain.includes(parent)) {
    chain.unshift(parent);
    parent = issueWithId(parent.parent_id, issues);
  }
  return chain;
}

/** Depth first. */
export function issueDescendants(id: number | null, issues: Issues): Issue[] {
  const found: Issue[] = [];
  const walk = (parentId: number | null) => {
    for (const child of childIssues(parentId, issues)) {
      // An issue has only one parent, so a cycle can only lead back to the start.
      if (child.id === id) continue;
      found.push(child);
      walk(child.id);
    }
  };
  walk(id);
  return found;
}

/** Leaves out issues whose ancestors are missing from the list. */
export const issueTreeOrder = (issues: Issues): Issue[] => issueDescendants(null, issues);

/** Sorts a few issues in the same order as `issueTreeOrder`, without walking the whole tree. */
export const inTreeOrder =
  (issues: Issues) =>
  (one: Issue, other: Issue): number => {
    const way = [...issueAncestors(one, issues), one];
    const otherWay = [...issueAncestors(other, issues), other];
    for (const [depth, step] of way.entries()) {
      const otherStep = otherWay[depth];
      if (otherStep && otherStep.id !== step.id) return inUsersOrder(step, otherStep);
    }
    return way.length - otherWay.length;
  };

/** The issues of the same project that can become its parent without creating a cycle. */
export function possibleParents(issue: Issue, issues: Issues): Issue[] {
  const below = new Set([issue, ...issueDescendants(issue.id, issues)].map(({ id }) => id));
  return issues.filter((other) => other.project_id === issue.project_id && !below.has(other.id));
}

interface Index {
  byId: Map<number, Issue>;
  children: Map<number | null, Issue[]>;
}

/** Every row looks up its children, so each list is indexed once. Lists are never mutated. */
const indexes = new WeakMap<Issues, Index>();

function indexOf(issues: Issues): Index {
  const known = indexes.get(issues);
  if (known) return known;
  const index: Index = { byId: new Map(), children: new Map() };
  for (const issue of issues) {
    index.byId.set(issue.id, issue);
    const siblings = index.children.get(issue.parent_id);
    if (siblings) siblings.push(issue);
    else index.children.set(issue.parent_id, [issue]);
  }
  for (const siblings of index.children.values()) siblings.sort(inUsersOrder);
  indexes.set(issues, index);
  return index;
}
