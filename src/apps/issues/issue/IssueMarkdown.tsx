/*
 * Draws Markdown in which the issues it names become links with a card on hover. Two hooks handed
 * to `MarkdownView` find them: one splits running text at mentions, the other checks the target of
 * a link. Both look the identifier up among the issues of the layout, and one that matches none
 * stays plain text.
 */
import { PreviewCard } from '@base-ui/react/preview-card';
import { type KeyboardEvent, useMemo, useState } from 'react';
import { Link, useLocation } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { drawEach } from '#/ui/markdown/drawEach.tsx';
import type { InlineHooks } from '#/ui/markdown/inlineContent.tsx';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { issuePath } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesGround, useIssuesLayout } from '../issuesContext.ts';
import { Identifier, IssueStatusIcon, IssueTypeBadge, TypeIcon } from '../marks.tsx';
import { type Issue, issueTypeOf } from '../records.ts';
import { issueStatusTitle } from '../statuses.ts';
import styles from './issue.module.css';
import { firstLineOf } from './texts.ts';

/** Renders Markdown, with hover cards for mentions such as "#HOME-12" and links to issues. */
export function IssueMarkdown({ source }: { source: string }) {
  const { allIssues } = useIssuesLayout();
  // Made anew only when the issues change, so `MarkdownView` gets the same hooks on other renders.
  const inline = useMemo((): InlineHooks => {
    // Undefined for an unknown identifier, which lets both callers fall back with `??`.
    const cardOf = (identifier: string) => {
      const issue = allIssues.find((other) => other.identifier === identifier);
      return issue && <IssueHoverCard issue={issue} />;
    };
    // The group in the pattern makes `split` keep the mentions. "See #HOME-12 now" gives "See ",
    // "#HOME-12" and " now", and the piece at place 1 loses its "#" before it is looked up.
    return {
      // `split` puts the mentions at the odd indexes.
      text: (line) =>
        drawEach(line.split(/(#[A-Z0-9]{2,8}-\d+)/), (piece, place) =>
          place % 2 ? (cardOf(piece.slice(1)) ?? piece) : piece,
        ),
      link: (target, label) => {
        // The pattern covers the whole target: "/issues/HOME-12" gives "HOME-12", but a path with
        // a query after it doesn't match.
        const identifier = /^\/issues\/([A-Z0-9]{2,8}-\d+)$/.exec(target)?.[1];
        // Undefined for a target that isn't an issue's path. A link to an unknown issue is reduced
        // to its label.
        return identifier && (cardOf(identifier) ?? label);
      },
    };
  }, [allIssues]);
  return <MarkdownView source={source} inline={inline} />;
}

function IssueHoverCard({ issue }: { issue: Issue }) {
  const { issueTypes, statuses } = useIssuesGround();
  // The link takes the current query and state along, so the next issue page knows the same way
  // back. Without a state it is told to return to the list.
  const { search, state } = useLocation();
  const [open, setOpen] = useState(false);
  const status = issueStatusTitle(issue, statuses);
  // Escape closes just the card: stopping the event keeps a handler further up from acting on the
  // same key. While the card is closed the key passes untouched.
  const closeByKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape' || !open) return;
    event.preventDefault();
    event.stopPropagation();
    setOpen(false);
  };
  return (
    <PreviewCard.Root open={open} onOpenChange={setOpen}>
      <PreviewCard.Trigger
        delay={0}
        closeDelay={0}
        className={styles.mention}
        onKeyDown={closeByKey}
        render={
          <Link to={issuePath(issue) + search} state={state ?? { issuesReturn: '/issues' }} />
        }
      >
        <TypeIcon of={issue} />
        {issue.identifier}
      </PreviewCard.Trigger>
      <PreviewCard.Portal>
        <PreviewCard.Positioner
          className={styles.overPage}
          side="top"
          sideOffset={4}
          collisionPadding={8}
        >
          <PreviewCard.Popup role="tooltip" className={styles.hoverCard}>
            <div className={classes(look.line, look.small)}>
              <IssueTypeBadge type={issueTypeOf(issue, issueTypes)} />
              <Identifier of={issue} />
              <span className={look.fills} />
              <IssueStatusIcon title={status} />
              {status}
            </div>
            <strong>{issue.name}</strong>
            <p className={look.muted}>{firstLineOf(issue.description) ?? 'No description yet.'}</p>
          </PreviewCard.Popup>
        </PreviewCard.Positioner>
      </PreviewCard.Portal>
    </PreviewCard.Root>
  );
}
