/*
 * Puts together the overview of the issues in the chosen project, or in all of them. Status counts
 * and the two short lists are computed here from the issues that the layout has already loaded,
 * while the weekly chart and the heatmap share one separate read. The links to other screens carry
 * the current address parameters along, so the chosen project and the filters stay in force there.
 */
import { useMemo } from 'react';
import { Link } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { RecentActivity } from '../activity/RecentActivity.tsx';
import { useIssuesOverview } from '../client.ts';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier, IssueStatusIcon, PriorityIcon, TypeIcon } from '../marks.tsx';
import { projectNamed } from '../planning/filters.ts';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import { ProjectFilter } from '../planning/ProjectFilter.tsx';
import type { Issue } from '../records.ts';
import { SubIssueProgress } from '../SubIssueProgress.tsx';
import { isInBacklog, issueStatusTitle } from '../statuses.ts';
import { childIssues, issueTreeOrder } from '../tree.ts';
import { ActivityHeatmap } from './ActivityHeatmap.tsx';
import { FinishedPerWeekChart } from './FinishedPerWeekChart.tsx';
import styles from './overview.module.css';

/** The state of one project or of all. The search and the filters don't apply here. */
export function IssueOverviewPage() {
  const { inProject: issues, project, projects, statuses } = useIssuesLayout();
  // One read feeds both `Loaded` blocks below. The first shows the loading text, the failure and
  // the retry, and the second stays silent about them.
  const overview = useIssuesOverview(project);
  // Keeps the order of the tree but leaves out issues that have children, so the list offers the
  // issues to work on and not their parents. Children are looked for among the same `issues`, and
  // only for those in the backlog, since that test comes first.
  const next = useMemo(
    () =>
      issueTreeOrder(issues).filter(
        (issue) => isInBacklog(issue, statuses) && !childIssues(issue.id, issues).length,
      ),
    [issues, statuses],
  );
  // An empty `project` means all projects. One that is set but not among the known projects, such
  // as an old id in the address, gets the fallback text.
  const place = project
    ? `in ${projectNamed(project, projects)?.name ?? 'an unavailable project'}`
    : 'across all projects';
  return (
    <>
      <IssuesPageHeader title="Overview" subtitle={`${plural(issues.length, 'issue')} ${place}`} />
      <div className={look.controls}>
        <ProjectFilter />
      </div>
      <div className={classes(styles.pair, styles.withChart)}>
        <StatusCounts issues={issues} />
        <div className={classes(look.card, look.stack)}>
          <Loaded
            read={overview}
            loading="Loading overview…"
            failed="Could not load overview. "
            canRetry
            guess={238}
          >
            {({ weekly_done }) => <FinishedPerWeekChart buckets={weekly_done} />}
          </Loaded>
        </div>
      </div>
      {/* A failure is already shown above. */}
      <Loaded
        read={{ ...overview, isError: false }}
        loading={null}
        failed="activity by day"
        guess={300}
      >
        {({ daily_activity }) => <ActivityHeatmap buckets={daily_activity} />}
      </Loaded>
      <div className={styles.pair}>
        <ShortList
          title="In progress"
          path="/issues"
          empty="Nothing is in progress."
          issues={issues.filter((issue) => issueStatusTitle(issue, statuses) === 'In progress')}
        />
        <ShortList
          title="Next in the backlog"
          path="/issues/backlog"
          empty="The backlog is empty."
          issues={next}
        />
      </div>
      <RecentActivity projectId={project} />
    </>
  );
}

function StatusCounts({ issues }: { issues: Issue[] }) {
  // The address parameters come from the layout, while the issues are passed in.
  const { statuses, params } = useIssuesLayout();
  // The later keys win over the current parameters. With `project=3&status=5` in the address, the
  // link for status 7 gets `project=3&status=7&scope=all`: the project is kept and the status is
  // replaced.
  const historyOf = (id: number) =>
    `/issues/history?${new URLSearchParams({ ...Object.fromEntries(params), scope: 'all', status: String(id) })}`;
  return (
    <section className={classes(look.card, look.stack)} aria-label="Status">
      <h2 className={look.heading}>Status</h2>
      <SubIssueProgress issues={issues} full />
      <div>
        {statuses.map(({ id, title }) => (
          <Link key={id} to={historyOf(id)} className={classes(look.row, look.link)}>
            <IssueStatusIcon title={title} />
            <span className={look.fills}>{title}</span>
            <strong>{issues.filter(({ status_id }) => status_id === id).length}</strong>
          </Link>
        ))}
      </div>
    </section>
  );
}

interface ShortListProps {
  title: string;
  /** The screen that lists all of them. */
  path: string;
  empty: string;
  /**
   * The full list, in the order to show. Only the first five are drawn, and the Open link leads to
   * the rest.
   */
  issues: Issue[];
}

/**
 * Fits any list of issues: the caller filters and sorts, and this adds the heading, the link and
 * the text for an empty list.
 */
function ShortList({ title, path, empty, issues }: ShortListProps) {
  const { statuses, params } = useIssuesLayout();
  return (
    <section className={classes(look.card, look.stack)} aria-label={title}>
      <div className={look.head}>
        <h2 className={look.heading}>{title}</h2>
        <Link to={`${path}?${params}`} className={styles.open}>
          Open
        </Link>
      </div>
      {issues.length === 0 ? (
        <p className={look.muted}>{empty}</p>
      ) : (
        <ul className={look.list}>
          {issues.slice(0, 5).map((issue) => (
            <li key={issue.id} className={look.row}>
              <IssueStatusIcon title={issueStatusTitle(issue, statuses)} />
              <TypeIcon of={issue} />
              <Identifier of={issue} />
              <IssueLink issue={issue} className={look.fills} />
              <PriorityIcon priority={issue.priority} />
            </li>
          ))}
        </ul>
      )}
    </section>
  );
}
