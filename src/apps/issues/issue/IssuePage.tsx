/*
 * Finds the issue named in the address and lays out its page. The route takes the issue loaded by
 * its identifier, or until then the one from the list, and applies the pending changes before
 * anything is drawn. An appointment gets a short page of details and properties, while other
 * issues get the full one, whose lower sections follow in later frames. Title and breadcrumbs are
 * set for both before the layouts part.
 */
import { Link, useLocation, useParams } from 'react-router';
import { isHopeless } from '#/api/ApiError.ts';
import { useBreadcrumbs } from '#/ui/frame/breadcrumbs.tsx';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { AFrameLater } from '#/ui/page/AFrameLater.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { AppointmentDetail } from '../appointments/AppointmentDetail.tsx';
import { useIssueByIdentifier } from '../client.ts';
import { drawn, usePendingChanges } from '../drawing.ts';
import { carriedReturn, issuePath } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { useIssuesLayout } from '../issuesContext.ts';
import { projectColor } from '../marks.tsx';
import { type Issue, isAppointment, issueTypeOf, type ShownIssue } from '../records.ts';
import { issueAncestors } from '../tree.ts';
import { WhenSection } from '../when/WhenSection.tsx';
import { IssueActivitySection } from './IssueActivitySection.tsx';
import { IssueAttachmentsSection } from './IssueAttachmentsSection.tsx';
import { IssueLinksSection } from './IssueLinksSection.tsx';
import { IssueProperties } from './IssueProperties.tsx';
import { IssueTextEditor } from './IssueTextEditor.tsx';
import styles from './issue.module.css';
import { SubIssues } from './SubIssues.tsx';
import { backLabel } from './texts.ts';

/** Shows the issue from the list at once, and the details when they have loaded. */
export function IssueRoute() {
  const { identifier = '' } = useParams();
  const { issues } = useIssuesLayout();
  const { data, isError, error, refetch } = useIssueByIdentifier(identifier);
  // After a failure the listed issue is dropped, so that a deleted one isn't shown from a list
  // that still holds it.
  const listed = isError ? undefined : issues.find((issue) => issue.identifier === identifier);
  const read = data ?? listed;
  // Starts from a list of at most one issue and runs each pending change over it, so an edit shows
  // before it is saved. With nothing read, `shown` is undefined.
  const [shown] = usePendingChanges().reduce(drawn, read ? [read] : []);
  // It may also have moved to another project.
  const gone = isHopeless(error) ? ` ${identifier} no longer exists.` : '';
  // The page is keyed by the issue's id, so going to another issue starts with fresh local state,
  // such as closed dialogs. The identifier wouldn't do as a key, because it can change when the
  // issue moves to another project.
  return (
    <Loaded
      read={{ data: shown, isError, refetch }}
      loading="Loading issue…"
      failed={`Could not load this issue.${gone}`}
      canRetry
    >
      {(issue) => <IssuePage key={issue.id} issue={issue} />}
    </Loaded>
  );
}

function IssuePage({ issue }: { issue: ShownIssue }) {
  const { issueTypes, newIssue } = useIssuesLayout();
  const location = useLocation();
  // Prefers the way back that the location carries. Otherwise it is the list with the current
  // query: "?project=3" gives "/issues?project=3".
  const back = carriedReturn(location) ?? `/issues${location.search}`;
  const appointment = isAppointment(issue, issueTypes);
  // Must stay above the branch below, as hooks have to run in the same order on each render. An
  // appointment goes by its name, other issues by their identifier.
  useIssueTrail(issue, appointment ? issue.name : issue.identifier, back);

  if (appointment) {
    return (
      <div className={classes(styles.main, styles.appointment)}>
        <AppointmentDetail issue={issue} />
        <IssueProperties issue={issue} back={back} appointment />
      </div>
    );
  }
  // The title editor stands in the header and the second editor in the main column. The sections
  // below it wait for one to four frames in their order on the page, so they don't hold up the
  // first drawing of the title and text.
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        <Link to={back} className={classes(look.muted, look.link, look.wideOnly)}>
          ← {backLabel(back)}
        </Link>
        <Button size="sm" className={styles.newIssue} onClick={() => newIssue(issue)}>
          New issue
        </Button>
        <IssueTextEditor issue={issue} titleOnly />
      </header>
      <IssueProperties issue={issue} back={back} />
      <div className={styles.main}>
        <WhenSection issue={issue} />
        <IssueTextEditor issue={issue} />
        <AFrameLater>
          <SubIssues issue={issue} />
        </AFrameLater>
        <AFrameLater frames={2}>
          <IssueLinksSection issue={issue} />
        </AFrameLater>
        <AFrameLater frames={3}>
          <IssueAttachmentsSection issue={issue} />
        </AFrameLater>
        <AFrameLater frames={4}>
          <IssueActivitySection issue={issue} />
        </AFrameLater>
      </div>
    </div>
  );
}

/**
 * The trail runs from the list over the project and the ancestors to the issue itself, for example
 * Issues, Home, HOME-3, HOME-12. The last step has no path, since it is the page being shown.
 */
function useIssueTrail(issue: Issue, title: string, back: string): void {
  const { issues, issueTypes, projects } = useIssuesLayout();
  const { search } = useLocation();
  // Undefined if the layout doesn't have the project. The step is then called "Project" and has no
  // colour, but its path still holds, as it is built from the issue's own `project_id`.
  const project = projects.find(({ id }) => id === issue.project_id);
  const iconOf = (one: Issue) => issueTypeOf(one, issueTypes)?.ui.icon;
  usePageTitle(title);
  // Each ancestor gets `back` in its state, so going up the tree keeps the same way back to the
  // list.
  useBreadcrumbs([
    { label: 'Issues', path: back },
    {
      label: project?.name ?? 'Project',
      path: `/issues?project=${issue.project_id}`,
      categoryColor: project && projectColor(project, projects),
    },
    ...issueAncestors(issue, issues).map((ancestor) => ({
      label: ancestor.identifier,
      path: issuePath(ancestor) + search,
      icon: iconOf(ancestor),
      state: { issuesReturn: back },
    })),
    { label: title, icon: iconOf(issue) },
  ]);
}
