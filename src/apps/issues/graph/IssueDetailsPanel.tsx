/*
 * Shows the issue selected in the graph and lets the user change its status and parent or add an
 * issue under it. The page owns the selection, so closing only calls back. A new parent goes out
 * as a patch, and the graph moves the card once the changed issue comes back through the layout's
 * list.
 */
import { X } from 'lucide-react';
import { useMemo } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useUpdateIssue } from '../changes.ts';
import { IssueLink } from '../IssueLink.tsx';
import { IssueSelect } from '../IssueSelect.tsx';
import { IssueStatusMenu } from '../IssueStatusMenu.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier } from '../marks.tsx';
import { QuickAddIssue } from '../planning/QuickAddIssue.tsx';
import type { Issue } from '../records.ts';
import { possibleParents } from '../tree.ts';
import styles from './graph.module.css';

export function IssueDetailsPanel({ issue, onClose }: { issue: Issue; onClose: () => void }) {
  const { issues } = useIssuesLayout();
  // Candidates come from the layout's issues, not from those that the graph shows, so the graph's
  // own filter doesn't narrow the choice.
  const parents = useMemo(() => possibleParents(issue, issues), [issue, issues]);
  // The patch below holds `parent_id` alone, so an edit here doesn't write other fields back.
  const update = useUpdateIssue();
  return (
    <aside className={classes(look.card, look.stack)} aria-label="Issue details">
      <div className={styles.panelHead}>
        <Identifier of={issue} />
        <IconButton label="Close details" onClick={onClose}>
          <X size={16} aria-hidden="true" />
        </IconButton>
      </div>
      <strong className={look.fills}>{issue.name}</strong>
      <IssueStatusMenu issue={issue} text className={styles.status} />
      <IssueSelect
        size="sm"
        label="Parent"
        aria-label={`Parent of ${issue.identifier}`}
        none="No parent"
        issues={parents}
        value={issue.parent_id}
        onChange={(parent_id) => update.mutate({ issue, patch: { parent_id } })}
      />
      <QuickAddIssue parent={issue} />
      <IssueLink issue={issue} className={styles.open}>
        Open issue page
      </IssueLink>
    </aside>
  );
}
