/*
 * Draws a button with the status of an issue, or with an icon for moving it, that opens a menu of
 * the statuses from the issues context. Choosing one sends a patch that holds nothing but the id
 * of the new status, so the other fields of the issue aren't part of the change.
 */
import { ArrowRightLeft, ChevronDown } from 'lucide-react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { useUpdateIssue } from './changes.ts';
import look from './issues.module.css';
import { useIssuesGround } from './issuesContext.ts';
import { IssueStatusIcon } from './marks.tsx';
import type { Issue } from './records.ts';
import { issueStatusTitle } from './statuses.ts';

interface IssueStatusMenuProps {
  issue: Issue;
  /**
   * Replaces the accessible name of the button, which otherwise reads like "Status of AB-12:
   * Done". The icon alone would give it no such name.
   */
  label?: string;
  /** Shows the status beside its icon; with `compact`, only where there is space. */
  text?: boolean;
  /**
   * Has an effect only together with `text`, since it styles the text and nothing else.
   */
  compact?: boolean;
  /** Shows an icon for moving instead of the status. */
  move?: boolean;
  className?: string;
  /**
   * Runs before the update is started, so it doesn't tell whether the change was saved.
   */
  onChosen?: () => void;
}

export function IssueStatusMenu(props: IssueStatusMenuProps) {
  const { issue, label, text, compact, move, className, onChosen } = props;
  const { statuses } = useIssuesGround();
  const update = useUpdateIssue();
  // The current title is looked up in the same list that fills the menu, and serves the icon, the
  // text and the accessible name.
  const title = issueStatusTitle(issue, statuses);
  return (
    <Menu
      align={move ? 'end' : 'start'}
      trigger={
        <Button
          variant="ghost"
          size="sm"
          className={classes(look.bare, text && look.named, className)}
          aria-label={label ?? `Status of ${issue.identifier}: ${title}`}
        >
          {move ? (
            <ArrowRightLeft size={14} aria-hidden="true" />
          ) : (
            <IssueStatusIcon title={title} />
          )}
          {text && (
            <span className={classes(look.line, compact && look.wideOnly)}>
              {title}
              <ChevronDown size={14} aria-hidden="true" />
            </span>
          )}
        </Button>
      }
    >
      {statuses.map((status) => (
        <MenuItem
          key={status.id}
          label={status.title}
          icon={<IssueStatusIcon title={status.title} />}
          onSelect={() => {
            onChosen?.();
            update.mutate({ issue, patch: { status_id: status.id } });
          }}
        >
          {status.title}
        </MenuItem>
      ))}
    </Menu>
  );
}
