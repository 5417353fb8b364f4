/*
 * Splits the board's cards two ways: into columns by status and into lanes by the issue above them
 * that has a chosen type. `laneTypeChoices` finds the types that would give lanes,
 * `chosenLaneType` picks one of them, and its id decides how `groupBoardLanes` sorts and groups
 * the cards. All of it is computed from the lists passed in, without changing them.
 */
import { type Issue, type IssueStatus, type IssueType, typeNamed } from '../records.ts';
import { isIssueClosed, issueStatusTitle } from '../statuses.ts';
import { childIssues, inTreeOrder, issueAncestors } from '../tree.ts';

export const boardColumns = ['To do', 'In progress', 'Done'] as const;
export type BoardColumn = (typeof boardColumns)[number];

/** Cancelled cards are in "Done" too. */
export const cardsIn = (column: BoardColumn, cards: Issue[], statuses: IssueStatus[]): Issue[] =>
  cards.filter((card) =>
    column === 'Done' ? isIssueClosed(card, statuses) : issueStatusTitle(card, statuses) === column,
  );

export interface Lane {
  key: number | 'none' | 'all';
  head?: Issue;
  items: Issue[];
}

/** The types that can group the board: of its issues' ancestors, and of its issues with children. */
export function laneTypeChoices(staged: Issue[], issues: Issue[], types: IssueType[]): IssueType[] {
  const heads = staged.flatMap((issue) => [
    ...issueAncestors(issue, issues),
    ...(childIssues(issue.id, issues).length ? [issue] : []),
  ]);
  const ids = new Set(heads.map((head) => head.issue_type_id));
  return types.filter(({ id }) => ids.has(id));
}

/**
 * A parameter that matches no choice gives undefined: 'none' becomes NaN, which equals no id.
 * `groupBoardLanes` then makes a single lane.
 */
export const chosenLaneType = (parameter: string | null, choices: IssueType[]) =>
  parameter === null
    ? typeNamed('epic', choices)
    : choices.find(({ id }) => id === Number(parameter));

/** An issue of the lane type is the head of its lane, and gets no card. */
export function groupBoardLanes(cards: Issue[], issues: Issue[], laneTypeId?: number): Lane[] {
  const inOrder = inTreeOrder(issues);
  const items = cards.toSorted(inOrder);
  if (laneTypeId === undefined) return [{ key: 'all', items }];

  const lanes = new Map<Lane['key'], Lane>();
  for (const card of items) {
    // The card stands last, so a card of the lane type finds itself before any ancestor.
    const head = [...issueAncestors(card, issues), card].findLast(
      (issue) => issue.issue_type_id === laneTypeId,
    );
    const key = head?.id ?? 'none';
    const lane = lanes.get(key) ?? { key, head, items: [] };
    // Stored before the check below, so that a head without cards under it still gets its lane.
    lanes.set(key, lane);
    if (head?.id !== card.id) lane.items.push(card);
  }
  // Lanes with heads follow the tree. The one without a head goes last: against a lane with one it
  // compares as 1 - 0 = 1.
  return [...lanes.values()].sort(({ head: one }, { head: other }) =>
    one && other ? inOrder(one, other) : Number(!one) - Number(!other),
  );
}
