/*
 * Draws one lane of the board: a head if the board is grouped, and a drop area for each visible
 * column. Each area picks its own cards out of the lane's items and renders them in growing
 * portions. A drop isn't handled here but passed up as the dragged id and the column. The focused
 * issue comes down from the board, so that cards can be marked as its parent or sub-issue across
 * lanes.
 */
import { ChevronDown, ChevronRight } from 'lucide-react';
import { memo, useState } from 'react';
import { useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { IssueLink } from '../IssueLink.tsx';
import { IssueStatusMenu } from '../IssueStatusMenu.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier, TypeIcon } from '../marks.tsx';
import type { Issue, IssueType } from '../records.ts';
import { SubIssueProgress } from '../SubIssueProgress.tsx';
import { isInBacklog } from '../statuses.ts';
import { childIssues, issueDescendants, issueWithId } from '../tree.ts';
import { BoardCard, type BoardCardProps } from './BoardCard.tsx';
import styles from './board.module.css';
import { type BoardColumn, boardColumns, cardsIn, type Lane } from './lanes.ts';

/** How many cards of a column are rendered per frame. */
export const cardsAtOnce = 4;

/**
 * The three picked members are passed through to the cards unchanged, so their types follow those
 * of the card.
 */
interface BoardLaneProps extends Pick<BoardCardProps, 'onFocus' | 'onMove' | 'movedByMenu'> {
  lane: Lane;
  laneType: IssueType | undefined;
  /** Set when there is space for only one column. */
  onlyColumn: BoardColumn | undefined;
  /** The issue under the pointer or with the focus. */
  focused: Issue | undefined;
  /** The card last moved by its menu. It is rendered however far down it is now. */
  movedId: number | undefined;
  /**
   * Gets the dragged text as it is; turning it into an issue is left to the receiver.
   */
  onDrop: (id: string, column: BoardColumn) => void;
}

export function BoardLane(props: BoardLaneProps) {
  const { lane, laneType, onlyColumn } = props;
  const { head, items } = lane;
  // Kept per lane. Collapsing unmounts the columns, so opened sub-issue lists in the cards are
  // closed afterwards.
  const [collapsed, setCollapsed] = useState(false);
  const Chevron = collapsed ? ChevronRight : ChevronDown;
  // A lane headed by "Login" is called "Login". Without a head it is "No Epic" if the lane type is
  // named "Epic", and "Board cards" if the board isn't grouped.
  const name = head?.name ?? (laneType ? `No ${laneType.name}` : 'Board cards');
  // A grouped lane without cards shows just its head. An ungrouped board has no head to show, so
  // its columns are drawn even when they are empty.
  return (
    <section aria-label={name}>
      {laneType && (
        <div className={styles.laneHead}>
          <IconButton
            label={`Collapse lane ${head?.identifier ?? 'without a parent'}`}
            aria-expanded={!collapsed}
            onClick={() => setCollapsed(!collapsed)}
          >
            <Chevron size={16} aria-hidden="true" />
          </IconButton>
          {head ? <LaneHead head={head} /> : <span className={styles.laneName}>{name}</span>}
          <span className={classes(look.small, look.wideOnly, styles.end)}>
            {items.length ? plural(items.length, 'card') : 'No staged sub-issues'}
          </span>
        </div>
      )}
      {!collapsed && (items.length > 0 || !laneType) && (
        <div className={styles.columns}>
          {(onlyColumn ? [onlyColumn] : boardColumns).map((column) => (
            <DropArea key={column} {...props} column={column} />
          ))}
        </div>
      )}
    </section>
  );
}

/**
 * Memoized on the head alone: the lane renders again whenever the pointer enters another card, and
 * the head would otherwise recompute its descendants each time.
 */
const LaneHead = memo(function LaneHead({ head }: { head: Issue }) {
  const { issues, statuses, stageBranch } = useIssuesLayout();
  // Looks at descendants of any depth, while the progress beside it is given only the direct
  // sub-issues.
  const waiting = issueDescendants(head.id, issues).filter((issue) => isInBacklog(issue, statuses));
  return (
    <div className={styles.laneAbout}>
      <span className={classes(look.line, styles.laneTitle)}>
        <TypeIcon of={head} />
        <Identifier of={head} />
        <IssueLink issue={head} className={styles.laneName} />
      </span>
      <IssueStatusMenu issue={head} text compact />
      <SubIssueProgress issues={childIssues(head.id, issues)} />
      {waiting.length > 0 && (
        <Button
          variant="ghost"
          size="sm"
          className={classes(look.bare, styles.more)}
          onClick={() => stageBranch(head)}
        >
          {waiting.length} more in the backlog · Stage
        </Button>
      )}
    </div>
  );
});

function DropArea({
  lane,
  column,
  focused,
  onDrop,
  onFocus,
  onMove,
  movedId,
  movedByMenu,
}: BoardLaneProps & { column: BoardColumn }) {
  const { issues, statuses, params } = useIssuesLayout();
  const cards = cardsIn(column, lane.items, statuses);
  const keys = cards.map(({ id }) => id);
  // `reach` is -1 in the columns that don't hold the moved card, so only its own column has a card
  // to reach.
  const { shown, part, end } = useGrowingList(cards.length, {
    of: String(params),
    reach: cards.findIndex(({ id }) => id === movedId),
    step: cardsAtOnce,
    keys,
  });
  // There is no `accepts` check here. The handler in `Lanes` ignores an id that matches no issue.
  const { over, handlers } = useDropTarget({
    type: 'text/plain',
    onDrop: (id) => onDrop(id, column),
  });
  // Cards get the boolean `related` instead of the focused issue, so a new focus changes that prop
  // only for cards whose relation changes. With nothing focused, a top-level card compares
  // undefined with null, which is false under `===`. A card's parent is left out if it heads the
  // lane, where it is already shown.
  return (
    <fieldset
      className={classes(styles.area, over && styles.over)}
      aria-label={`${lane.head?.identifier ?? 'Board'} ${column}`}
      {...handlers}
    >
      {cards.slice(0, shown).map((issue) => (
        <BoardCard
          key={issue.id}
          issue={issue}
          parent={
            issue.parent_id === lane.head?.id ? undefined : issueWithId(issue.parent_id, issues)
          }
          subIssues={childIssues(issue.id, issues)}
          related={focused?.id === issue.parent_id || focused?.parent_id === issue.id}
          className={part}
          movedByMenu={movedByMenu}
          onMove={onMove}
          onFocus={onFocus}
        />
      ))}
      {end}
      {cards.length === 0 && <p className={classes(look.small, styles.nothing)}>No issues</p>}
    </fieldset>
  );
}
