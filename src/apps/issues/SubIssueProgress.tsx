/*
 * Counts sub-issues by the title of their status and shows the counts as a stacked bar, with
 * optional figures and a legend. The bar has a fixed set of segments, while the legend follows the
 * statuses from the issues context.
 */
import { StackedBar } from '#/ui/charts/StackedBar.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import { useIssuesGround } from './issuesContext.ts';
import styles from './marks.module.css';
import { IssueStatusIcon } from './marks.tsx';
import type { Issue } from './records.ts';
import { issueStatusTitle } from './statuses.ts';

interface SubIssueProgressProps {
  issues: readonly Issue[];
  /** Fills the available width, and shows no figures. */
  full?: boolean;
  legend?: boolean;
}

/**
 * The names are also the keys for counting, so they must equal the status titles exactly. An issue
 * with another title still counts in the total, but fills no segment.
 */
const segments = [
  { name: 'Done', color: colorTokens.success },
  { name: 'In progress', color: colorTokens.primary },
  { name: 'To do', color: colorTokens.border },
  { name: 'Cancelled', color: colorTokens.fgMuted },
];

export function SubIssueProgress({ issues, full, legend }: SubIssueProgressProps) {
  const { statuses } = useIssuesGround();
  if (!issues.length) return null;
  const titles = issues.map((issue) => issueStatusTitle(issue, statuses));
  // With the titles Done, Done and To do, the segments get 2, 0, 1 and 0, and the figures read
  // "2/3".
  const count = (title: string) => titles.filter((other) => other === title).length;
  return (
    <>
      <span
        className={classes(styles.progress, full && styles.full)}
        title={`${count('Done')} of ${issues.length} sub-issues done`}
      >
        <StackedBar
          className={styles.bar}
          total={issues.length}
          segments={segments.map((segment) => ({ ...segment, value: count(segment.name) }))}
        />
        {!full && `${count('Done')}/${issues.length}`}
      </span>
      {legend && (
        <ul className={styles.legend}>
          {statuses
            .filter(({ title }) => count(title) > 0)
            .map(({ id, title }) => (
              <li key={id}>
                <IssueStatusIcon title={title} />
                {count(title)} {title.toLowerCase()}
              </li>
            ))}
        </ul>
      )}
    </>
  );
}
