/*
 * Lists closed issues under the month of their closing, or issues in any state in tree order, and
 * lets closed ones be reopened. The scope and filters are read from the layout's `params`, and
 * each step feeds the next: scope, filters, groups, then the rows there is room for. The growing
 * list counts rows across groups, so the page shares that number out from the top. The rows use
 * one common mutation, whose failure is told above the list.
 */
import { Archive, CornerLeftUp, RotateCcw } from 'lucide-react';
import { memo, useMemo } from 'react';
import { formatShortDateEnGb } from '#/ui/dates/dates.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { useUpdateIssue } from '../changes.ts';
import type { IssueUpdate } from '../drawing.ts';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesGround, useIssuesLayout } from '../issuesContext.ts';
import { Identifier, IssueStatusIcon, ProjectLabel, Tag, TypeIcon } from '../marks.tsx';
import { filterIssues } from '../planning/filters.ts';
import { IssueFilters } from '../planning/IssueFilters.tsx';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import { ProjectFilter } from '../planning/ProjectFilter.tsx';
import { type Issue, statusTitled } from '../records.ts';
import { isIssueClosed, issueStatusTitle } from '../statuses.ts';
import { issueWithId } from '../tree.ts';
import { allInTreeOrder, byMonthOfClosing } from './groups.ts';
import styles from './history.module.css';

/**
 * The empty value stands for the default: anything but `all` in the params shows closed issues.
 */
const scopes = [
  { value: '', label: 'Closed' },
  { value: 'all', label: 'All issues' },
];

/** The finished and cancelled issues by month, or all issues in any state. */
export function IssueHistoryPage() {
  const { issues, inProject, statuses, params, change, filtering } = useIssuesLayout();
  const showsAll = params.get('scope') === 'all';
  const inScope = useMemo(
    () => (showsAll ? inProject : inProject.filter((issue) => isIssueClosed(issue, statuses))),
    [showsAll, inProject, statuses],
  );
  const listed = useMemo(() => filterIssues(inScope, params), [inScope, params]);
  // Only picks the grouping; both functions take the filtered issues and return titled groups, so
  // the rendering below is the same for either.
  const groups = useMemo(
    () => (showsAll ? allInTreeOrder : byMonthOfClosing)(listed),
    [showsAll, listed],
  );
  // The ids in the order in which rows are drawn, which grouping can make different from that of
  // `listed`.
  const keys = useMemo(() => groups.flatMap((group) => group.issues.map(({ id }) => id)), [groups]);
  // `of` is the params as text, so a changed scope or filter makes it a different list.
  const { shown, part, end } = useGrowingList(listed.length, {
    of: String(params),
    step: 10,
    keys,
  });
  // `mutate` is handed to the rows as it is. Wrapping it in a new function on each render would
  // undo their memo.
  const reopening = useUpdateIssue();
  // Counts after filtering, so the subtitle agrees with the list below. The titles are compared
  // literally and must equal those that `issueStatusTitle` returns.
  const count = (title: string) =>
    listed.filter((issue) => issueStatusTitle(issue, statuses) === title).length;

  // How many rows may still be drawn, used up group by group. With 10 shown and groups of 6, 3 and
  // 8, they draw 6, 3 and 1 rows, and later groups none.
  let room = shown;
  const drawn = groups.flatMap((group) => {
    const rows = group.issues.slice(0, room);
    room -= rows.length;
    // An empty array makes `flatMap` drop the group, so no heading stands without rows. The
    // group's full `issues` stay beside `rows`, as the heading gives the whole count: 8 in the
    // example, though one row is drawn.
    return rows.length ? { ...group, rows } : [];
  });

  return (
    <>
      <IssuesPageHeader
        title="History"
        subtitle={
          showsAll
            ? `${plural(listed.length, 'issue')} in any state`
            : `${count('Done')} done · ${count('Cancelled')} cancelled`
        }
      >
        <ChoiceButtons
          label="Which issues"
          hideLabel
          options={scopes}
          value={showsAll ? 'all' : ''}
          onChange={(scope) => change('scope', scope)}
        />
      </IssuesPageHeader>
      <div className={look.controls}>
        <ProjectFilter />
        <IssueFilters placeholder={showsAll ? 'Search all issues' : 'Search closed issues'} />
      </div>
      <SaveFailure saving={reopening}>Could not reopen this issue.</SaveFailure>
      {listed.length === 0 && (
        <EmptyState icon={Archive} title={filtering ? 'No issues match' : 'Nothing closed yet'}>
          {filtering
            ? 'Try a different search or reset the filters.'
            : 'Done and cancelled issues are kept here.'}
        </EmptyState>
      )}
      {drawn.map(({ title, issues: { length }, rows }) => (
        <section key={title} className={look.stack} aria-label={title}>
          <h2 className={look.heading}>
            {title} · {length}
          </h2>
          <ul className={look.list}>
            {rows.map((issue) => (
              <HistoryRow
                key={issue.id}
                issue={issue}
                parent={issueWithId(issue.parent_id, issues)}
                className={part}
                onReopen={reopening.mutate}
              />
            ))}
          </ul>
        </section>
      ))}
      {end}
    </>
  );
}

interface HistoryRowProps {
  issue: Issue;
  /**
   * Found among the layout's issues rather than the listed ones, so a parent that the filters
   * leave out is still named.
   */
  parent: Issue | undefined;
  className: string | undefined;
  onReopen: (update: IssueUpdate) => void;
}

/**
 * Memoized so that rows with unchanged props aren't rendered again when the list grows.
 */
const HistoryRow = memo(function HistoryRow({
  issue,
  parent,
  className,
  onReopen,
}: HistoryRowProps) {
  // Rows name their project only while the ground has none.
  const { statuses, project } = useIssuesGround();
  const isClosed = isIssueClosed(issue, statuses);
  // Found by its title. Without such a status, pressing Reopen sends nothing.
  const toDo = statusTitled('To do', statuses);
  // For staged issues. Unstaged ones are tagged `backlog` while open and get no tag once closed.
  const onBoard = isClosed ? 'still on the board' : 'board';
  return (
    <li className={classes(look.row, styles.row, className)}>
      <IssueStatusIcon title={issueStatusTitle(issue, statuses)} />
      <TypeIcon of={issue} />
      <Identifier of={issue} className={classes(look.wideOnly, styles.identifier)} />
      <div className={look.withFacts}>
        <div>
          <IssueLink issue={issue}>
            <Identifier of={issue} className={look.narrowOnly} /> {issue.name}
          </IssueLink>
          {parent && (
            <p className={classes(look.line, look.small, look.wideOnly)}>
              <CornerLeftUp size={12} aria-hidden="true" />
              {parent.identifier} {parent.name}
            </p>
          )}
        </div>
        {(issue.staged || !isClosed) && (
          <Tag className={look.wideOnly}>{issue.staged ? onBoard : 'backlog'}</Tag>
        )}
        {!project && (
          <ProjectLabel
            id={issue.project_id}
            className={classes(look.small, look.wideOnly, styles.project)}
          />
        )}
      </div>
      <span className={styles.end}>
        {issue.closed_at && (
          <time className={look.small} dateTime={issue.closed_at}>
            {formatShortDateEnGb(issue.closed_at)}
          </time>
        )}
        {isClosed && (
          <Button
            variant="ghost"
            size="sm"
            aria-label="Reopen"
            onClick={() => toDo && onReopen({ issue, patch: { status_id: toDo.id } })}
          >
            <RotateCcw size={14} aria-hidden="true" />
            <span className={look.wideOnly}>Reopen</span>
          </Button>
        )}
      </span>
    </li>
  );
});
