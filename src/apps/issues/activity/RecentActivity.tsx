/*
 * Shows a section of activity in which each entry names its issue and links to it. One paged read
 * goes both to the wrapper for its loading and failure states and to the list, which draws the
 * pages and fetches earlier ones. The issue is split off from each entry, because the text below
 * the link needs only the kind and the details.
 */
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useIssueActivity } from '../client.ts';
import { IssueLink } from '../IssueLink.tsx';
import look from '../issues.module.css';
import { Identifier, TypeIcon } from '../marks.tsx';
import { ActivityList } from './ActivityList.tsx';
import { activityEntryText } from './activityTexts.ts';

/** The latest activity in all issues, or in those of one project. */
export function RecentActivity({ projectId }: { projectId: string }) {
  // No single issue is given here, so the project id is what narrows the read.
  const activity = useIssueActivity(null, projectId);
  return (
    <section className={look.stack} aria-label="Recent activity">
      <h2 className={look.heading}>Recent activity</h2>
      <Loaded
        read={activity}
        loading="Loading activity…"
        failed="Could not load activity."
        canRetry
      >
        {() => (
          <ActivityList read={activity}>
            {({ issue, ...entry }) => (
              <>
                <div className={look.line}>
                  <TypeIcon of={issue} />
                  <span>
                    <Identifier of={issue} /> <IssueLink issue={{ ...issue, name: issue.title }} />
                  </span>
                </div>
                <p className={look.muted}>{activityEntryText(entry)}</p>
              </>
            )}
          </ActivityList>
        )}
      </Loaded>
    </section>
  );
}
