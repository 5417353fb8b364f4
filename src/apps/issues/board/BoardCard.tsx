/*
 * Renders a staged issue as a draggable card with its status menu, parent and sub-issues. A card
 * that changes column is unmounted in one and mounted in the other, which would lose the keyboard
 * focus. The ref `movedByMenu`, shared by the cards, carries the id across: the menu handler sets
 * it and the newly mounted card uses it up. Pointer and focus events report the card's id to the
 * board, which passes `related` back to the cards next to it in the tree.
 */
import { ChevronDown, ChevronUp, CornerLeftUp } from 'lucide-react';
import { memo, type RefObject, useEffect, useRef, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { dragSource } from '#/ui/gestures/dragAndDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IssueLink } from '../IssueLink.tsx';
import { IssueStatusMenu } from '../IssueStatusMenu.tsx';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';
import { Identifier, PriorityIcon, ProjectLabel, Tag, TypeIcon } from '../marks.tsx';
import type { Issue } from '../records.ts';
import { SubIssueProgress } from '../SubIssueProgress.tsx';
import { issueStatusTitle } from '../statuses.ts';
import styles from './board.module.css';

export interface BoardCardProps {
  issue: Issue;
  /** Undefined if the parent is the head of the lane. */
  parent: Issue | undefined;
  /**
   * Holds sub-issues that aren't staged too; those are tagged "backlog" in the opened list.
   */
  subIssues: readonly Issue[];
  /** Whether its parent or one of its sub-issues is under the pointer. */
  related: boolean;
  className: string | undefined;
  /** The card that gets the focus once it is in its new column. */
  movedByMenu: RefObject<number | null>;
  /**
   * Told only about moves made through the menu, not about drags.
   */
  onMove: (id: number) => void;
  onFocus: (id: number | null) => void;
}

export const BoardCard = memo(function BoardCard(props: BoardCardProps) {
  const { issue, parent, subIssues, related, className, movedByMenu, onMove, onFocus } = props;
  const { statuses, project } = useIssuesGround();
  const card = useRef<HTMLElement>(null);
  // With these dependencies the effect runs when a card mounts, not when it merely renders again.
  // That is the moment a moved card appears in its new column.
  useEffect(() => {
    if (movedByMenu.current !== issue.id) return;
    // Cleared before the check below, so the request is used up even if the focus stays in a
    // field. Otherwise a later remount of this card could still take the focus.
    movedByMenu.current = null;
    // The card may have stayed in its column back then, and be remounted now by a search.
    if (document.activeElement?.matches('input, select')) return;
    // Without `preventScroll` the browser would scroll the page to the newly focused button.
    card.current?.querySelector('button')?.focus({ preventScroll: true });
  }, [movedByMenu, issue.id]);

  // In React, `onBlur` also fires when the focus moves between two elements inside the card.
  // `relatedTarget` is the element that gets the focus, so the card reports null only if that lies
  // outside it or is null.
  return (
    <article
      ref={card}
      className={classes(styles.card, related && styles.related, className)}
      inert={isUnsaved(issue.id)}
      {...dragSource('text/plain', String(issue.id))}
      onPointerEnter={() => onFocus(issue.id)}
      onPointerLeave={() => onFocus(null)}
      onFocus={() => onFocus(issue.id)}
      onBlur={({ currentTarget, relatedTarget }) =>
        currentTarget.contains(relatedTarget) || onFocus(null)
      }
    >
      <div className={classes(look.line, styles.cardHead)}>
        <TypeIcon of={issue} />
        <Identifier of={issue} />
        {issueStatusTitle(issue, statuses) === 'Cancelled' && <Tag>Cancelled</Tag>}
        <span className={classes(look.line, styles.signs)}>
          <PriorityIcon priority={issue.priority} />
          <IssueStatusMenu
            issue={issue}
            move
            label={`Move ${issue.identifier} to…`}
            className={styles.move}
            onChosen={() => {
              // Both calls are needed. The ref names the card that takes the focus once mounted,
              // and `onMove` lets the new column render far enough down for that card to mount at
              // all.
              movedByMenu.current = issue.id;
              onMove(issue.id);
            }}
          />
        </span>
      </div>
      <IssueLink issue={issue} className={styles.title} />
      {parent && (
        <div className={classes(look.line, look.small)}>
          <CornerLeftUp size={12} aria-hidden="true" />
          <TypeIcon of={parent} />
          <IssueLink issue={parent} className={styles.parent}>
            {parent.identifier} {parent.name}
          </IssueLink>
        </div>
      )}
      {subIssues.length > 0 && <CardSubIssues issue={issue} subIssues={subIssues} />}
      {!project && <ProjectLabel id={issue.project_id} className={look.small} />}
    </article>
  );
});

/**
 * The open state lives here, so it starts closed again when the card is remounted in another
 * column.
 */
function CardSubIssues({ issue, subIssues }: Pick<BoardCardProps, 'issue' | 'subIssues'>) {
  const [open, setOpen] = useState(false);
  const Chevron = open ? ChevronUp : ChevronDown;
  return (
    <>
      <Button
        variant="ghost"
        size="sm"
        className={classes(look.bare, styles.toggle)}
        aria-label={`Sub-issues of ${issue.identifier}`}
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <SubIssueProgress issues={subIssues} />
        <Chevron size={14} aria-hidden="true" />
      </Button>
      {open && (
        <ul className={classes(look.list, styles.subIssues)}>
          {subIssues.map((child) => (
            <li key={child.id} className={look.line}>
              <Identifier of={child} />
              <IssueLink issue={child} className={look.fills} />
              {!child.staged && <Tag>backlog</Tag>}
            </li>
          ))}
        </ul>
      )}
    </>
  );
}
