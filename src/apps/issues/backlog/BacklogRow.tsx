/*
 * Renders one line of the backlog tree and turns clicks, keys and drags into calls on `actions`,
 * which the list supplies. The grip handle starts a drag that carries the issue's id as text, and
 * the whole row is the drop target that receives such an id. Rows that are only context for a
 * descendant get a plain status icon and no stage controls. Staging doesn't go through `actions`:
 * it uses its own mutation or the `stageBranch` of the issues context.
 */
import { ArrowRightToLine, ChevronDown, ChevronRight, GripVertical } from 'lucide-react';
import { type KeyboardEvent, memo } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { type DropSide, dragSource, useDropTarget } from '#/ui/gestures/dragAndDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { useStageIssues } from '../changes.ts';
import { IssueLink } from '../IssueLink.tsx';
import { IssueStatusMenu } from '../IssueStatusMenu.tsx';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';
import {
  Identifier,
  IssueStatusIcon,
  PriorityIcon,
  ProjectLabel,
  Tag,
  TypeIcon,
} from '../marks.tsx';
import type { Issue } from '../records.ts';
import { SubIssueProgress } from '../SubIssueProgress.tsx';
import { isIssueClosed, issueStatusTitle } from '../statuses.ts';
import styles from './backlog.module.css';
import type { Row } from './rows.ts';

/**
 * A `step` of -1 moves up and 1 moves down. `draggedId` is the text carried by the drag, so the
 * receiver has to turn it back into a number and look the issue up.
 */
export interface RowActions {
  toggle: (issue: Issue) => void;
  reorder: (issue: Issue, step: -1 | 1) => void;
  accepts: (draggedId: string, target: Issue) => boolean;
  drop: (draggedId: string, target: Issue, side: DropSide) => void;
}

/**
 * Takes the fields of a `Row` one by one instead of a row object. `backlogRows` builds new row
 * objects on each run, which would defeat the shallow comparison of `memo`, while the separate
 * fields can still compare equal.
 */
interface BacklogRowProps extends Row {
  /**
   * Taken from all issues, not from the visible rows, so it can hold issues that have no row here.
   */
  subIssues: readonly Issue[];
  /** Whether any of its descendants are in the backlog too. */
  hasBranch: boolean;
  /**
   * False disables the handle and is handed to the drag source. Whether this row takes a drop is
   * decided by `accepts` instead.
   */
  canOrder: boolean;
  className: string | undefined;
  /**
   * Has to keep its identity between renders, or `memo` would let every row render again.
   */
  actions: RowActions;
}

export const BacklogRow = memo(function BacklogRow(props: BacklogRowProps) {
  const { issue, depth, isContext, hasChildren, expanded, subIssues, canOrder, actions } = props;
  const { statuses, project } = useIssuesGround();
  const { over, handlers } = useDropTarget({
    type: 'text/plain',
    accepts: (id) => actions.accepts(id, issue),
    onDrop: (id, side) => actions.drop(id, issue, side),
  });
  const moveByKey = (event: KeyboardEvent) => {
    // Other keys return before `preventDefault`, so they keep their normal effect, such as Tab
    // leaving the handle.
    if (!event.altKey || (event.key !== 'ArrowUp' && event.key !== 'ArrowDown')) return;
    event.preventDefault();
    actions.reorder(issue, event.key === 'ArrowUp' ? -1 : 1);
  };
  const status = issueStatusTitle(issue, statuses);
  // Counts direct sub-issues only. With one staged and open, one staged but closed and one not
  // staged, the tag reads "1 on the board".
  const onBoard = subIssues.filter(
    (child) => child.staged && !isIssueClosed(child, statuses),
  ).length;
  // A row without children can be `expanded` too, as that only means it isn't collapsed. The
  // chevron therefore also depends on `hasChildren`.
  const Chevron = expanded ? ChevronDown : ChevronRight;

  return (
    <li
      className={classes(look.row, styles.row, isContext && styles.context, props.className)}
      data-insertion={over}
      inert={isUnsaved(issue.id)}
      {...handlers}
    >
      <IconButton
        className={classes(styles.handle, look.wideOnly)}
        label={`Reorder ${issue.identifier}. Alt with the up or down arrow moves it.`}
        title="Drag to reorder · Alt + ↑ ↓"
        disabled={!canOrder}
        onKeyDown={moveByKey}
        {...dragSource('text/plain', String(issue.id), canOrder)}
      >
        <GripVertical size={14} aria-hidden="true" />
      </IconButton>
      <span className={styles.lead} style={{ paddingLeft: depth * 12 }}>
        <IconButton
          className={classes(styles.toggle, !hasChildren && look.wideOnly)}
          label={`Sub-issues of ${issue.identifier}`}
          aria-expanded={expanded}
          disabled={!hasChildren}
          onClick={() => actions.toggle(issue)}
        >
          {hasChildren && <Chevron size={14} aria-hidden="true" />}
        </IconButton>
        {isContext ? (
          <span className={styles.status}>
            <IssueStatusIcon title={status} />
          </span>
        ) : (
          <IssueStatusMenu issue={issue} />
        )}
        <TypeIcon of={issue} />
      </span>
      <Identifier of={issue} className={look.wideOnly} />
      <span className={look.withFacts}>
        <IssueLink issue={issue}>
          <Identifier of={issue} className={look.narrowOnly} /> {issue.name}
        </IssueLink>
        <span className={classes(styles.facts, look.wideOnly)}>
          {isContext && <Tag>{issue.staged ? 'On the board' : status}</Tag>}
          {onBoard > 0 && <Tag>{onBoard} on the board</Tag>}
          <span className={styles.signs}>
            <SubIssueProgress issues={subIssues} />
            <PriorityIcon priority={issue.priority} />
          </span>
        </span>
        {!project && (
          <span className={classes(styles.project, look.small, look.wideOnly)}>
            {depth === 0 && <ProjectLabel id={issue.project_id} wrap />}
          </span>
        )}
      </span>
      <span className={styles.stage}>
        {!isContext && <StageMenu issue={issue} hasBranch={props.hasBranch} />}
      </span>
    </li>
  );
});

/**
 * The plain button stages this issue alone. The menu beside it repeats that choice and adds the
 * branch, so it appears only when a descendant is in the backlog as well.
 */
function StageMenu({ issue, hasBranch }: Pick<BacklogRowProps, 'issue' | 'hasBranch'>) {
  const { stageBranch } = useIssuesGround();
  const staging = useStageIssues();
  const stage = () => staging.mutate({ issue_ids: [issue.id], staged: true });
  return (
    <>
      <Button variant="ghost" size="sm" aria-label={`Stage ${issue.identifier}`} onClick={stage}>
        <ArrowRightToLine size={14} aria-hidden="true" />
        <span className={look.wideOnly}>Stage</span>
      </Button>
      {hasBranch && (
        <Menu
          trigger={
            <Button
              variant="ghost"
              size="sm"
              className={classes(styles.ways, look.wideOnly)}
              aria-label={`More ways to stage ${issue.identifier}`}
            >
              <ChevronDown size={14} aria-hidden="true" />
            </Button>
          }
        >
          <MenuItem onSelect={stage}>Stage this issue</MenuItem>
          <MenuItem onSelect={() => stageBranch(issue)}>Stage the branch</MenuItem>
        </Menu>
      )}
    </>
  );
}
