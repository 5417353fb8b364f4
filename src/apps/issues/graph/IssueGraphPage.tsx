/*
 * Lets the user look at issues as a graph or as a plain list that names each parent. The layout
 * supplies the issues, and the page narrows them to open work unless closed ones are asked for.
 * Screen size picks the first view and decides what a press on a card does: on a small screen it
 * opens the issue's page, otherwise it fills the panel beside the graph.
 */
import { Network } from 'lucide-react';
import { useMemo, useState, useSyncExternalStore } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { plural } from '#/ui/kit/plural.ts';
import { EmptyState } from '#/ui/page/EmptyState.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import { IssueLink, issuePath } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { Identifier } from '../marks.tsx';
import { IssuesPageHeader } from '../planning/IssuesPageHeader.tsx';
import { ProjectFilter } from '../planning/ProjectFilter.tsx';
import type { Issue } from '../records.ts';
import { issueWithId } from '../tree.ts';
import { GraphCanvas } from './GraphCanvas.tsx';
import styles from './graph.module.css';
import { IssueDetailsPanel } from './IssueDetailsPanel.tsx';
import { withOpenWork } from './layout.ts';

const views = [
  { value: 'list', label: 'List' },
  { value: 'graph', label: 'Graph' },
];

/** Shows issues with their sub-issues as a graph. */
export function IssueGraphPage() {
  const { issues, inProject, statuses } = useIssuesLayout();
  const [showsClosed, setShowsClosed] = useState(false);
  // An id rather than the issue itself, so that the panel is given the current copy after an edit.
  const [selectedId, setSelectedId] = useState<number | null>(null);
  // Undefined until the user picks a view. Until then the view follows the screen: a window
  // widened from 700 to 900 px goes from list to graph, but not after a press on List.
  const [chosenView, setChosenView] = useState<string>();
  const [zoom, setZoom] = useState(1);
  // `followPhoneLayout` stands outside the component because React subscribes anew when it gets
  // another function. The snapshot is a boolean, so equal answers cause no render.
  const isSmall = useSyncExternalStore(
    followPhoneLayout,
    () => matchMedia(phoneLayoutQuery).matches,
  );
  const view = chosenView ?? (isSmall ? 'list' : 'graph');
  // The memo also keeps the array the same between renders, on which the layout memo in
  // `GraphCanvas` relies.
  const shown = useMemo(
    () => (showsClosed ? inProject : withOpenWork(inProject, statuses)),
    [showsClosed, inProject, statuses],
  );

  const navigate = useNavigate();
  const { pathname, search } = useLocation();
  // The query goes along to the issue's page, and the state holds the full way back to this one.
  const open = (issue: Issue) =>
    navigate(issuePath(issue) + search, { state: { issuesReturn: pathname + search } });
  // Looked up in `issues`, not in `shown`, so the panel stays when a filter hides the selected
  // card.
  const selected = issueWithId(selectedId, issues);

  return (
    <>
      <IssuesPageHeader title="Graph" subtitle={plural(shown.length, 'issue')} />
      <div className={look.controls}>
        <ProjectFilter />
        <ChoiceButtons
          label="View"
          hideLabel
          options={views}
          value={view}
          onChange={setChosenView}
        />
        <Checkbox
          className={styles.closed}
          label="Show closed"
          checked={showsClosed}
          onChange={setShowsClosed}
        />
      </div>
      {shown.length === 0 ? (
        <EmptyState icon={Network} title="No issues to show">
          Try another project or show closed issues.
        </EmptyState>
      ) : view === 'list' ? (
        <IssueDependencyList issues={shown} />
      ) : (
        <div className={classes(!isSmall && styles.withPanel)}>
          <GraphCanvas
            issues={shown}
            zoom={zoom}
            selectedId={selectedId}
            onZoom={setZoom}
            onPress={isSmall ? open : ({ id }) => setSelectedId(id)}
          />
          {!isSmall &&
            (selected ? (
              <IssueDetailsPanel
                key={selected.id}
                issue={selected}
                onClose={() => setSelectedId(null)}
              />
            ) : (
              <p className={classes(look.card, look.muted)}>
                Choose an issue to see and edit it here.
              </p>
            ))}
        </div>
      )}
    </>
  );
}

/**
 * The second condition is for phones held sideways, which are wider than 767 px: 844 by 390
 * matches through its height.
 */
const phoneLayoutQuery = '(max-width: 767px), (max-height: 480px) and (orientation: landscape)';

/**
 * Adds and removes the listener on one query object, as each `matchMedia` call returns a new one.
 */
function followPhoneLayout(tell: () => void): () => void {
  const query = matchMedia(phoneLayoutQuery);
  query.addEventListener('change', tell);
  return () => query.removeEventListener('change', tell);
}

function IssueDependencyList({ issues }: { issues: Issue[] }) {
  const { shown, part, end } = useGrowingList(issues.length);
  return (
    <section className={styles.list} aria-label="Issue dependencies">
      {issues.slice(0, shown).map((issue) => {
        // Searched among the listed issues only, so a parent that is filtered out isn't named.
        const parent = issueWithId(issue.parent_id, issues);
        return (
          <article key={issue.id} className={classes(styles.listed, part)}>
            <div>
              <Identifier of={issue} /> <IssueLink issue={issue} />
            </div>
            {parent && (
              <p className={look.muted}>
                Parent · <IssueLink issue={parent} />
              </p>
            )}
          </article>
        );
      })}
      {end}
    </section>
  );
}
