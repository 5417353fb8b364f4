/*
 * Lists activity entries from a paged read, each with an icon for its kind and a relative time.
 * The caller supplies the content of an entry through a render function, so the same list can
 * serve different views. The pages are flattened and freed of repeats on each render, and the
 * button at the end asks the read for its next page.
 */
import {
  ArrowLeftToLine,
  ArrowRightLeft,
  ArrowRightToLine,
  CornerLeftUp,
  Flag,
  Folder,
  Link2,
  Link2Off,
  MessageSquare,
  Paperclip,
  Pencil,
  Plus,
  Shapes,
} from 'lucide-react';
import type { ReactNode } from 'react';
import { relativeTimeLabel } from '#/ui/dates/dates.ts';
import { useNow } from '#/ui/dates/useNow.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import type { useIssueActivity } from '../client.ts';
import look from '../issues.module.css';
import type { IssueActivity } from '../records.ts';
import styles from './activity.module.css';

interface ActivityListProps {
  read: Pick<
    ReturnType<typeof useIssueActivity>,
    'data' | 'hasNextPage' | 'isFetchingNextPage' | 'fetchNextPage'
  >;
  /** The content of an entry, between its icon and its time. */
  children: (entry: IssueActivity) => ReactNode;
}

/** The entries loaded so far, the newest first, and a button for earlier ones. */
export function ActivityList({ read, children }: ActivityListProps) {
  // This hook has to stay above the early returns, because React needs the same hooks in each
  // render. One value of now serves the whole list, so its times agree with each other.
  const now = useNow();
  if (!read.data) return null;
  // Activity between two requests moves an entry to the next page, so it can be in both.
  const entries = new Map(
    read.data.pages.flatMap((page) => page.page_items).map((entry) => [entry.id, entry]),
  );
  // The map keeps a repeated id at its first position, with the values of its later copy. Pages
  // with the ids 9, 8, 7 and 7, 6 therefore give 9, 8, 7, 6, and React gets no duplicate keys.
  if (entries.size === 0) return <p className={look.muted}>No activity yet.</p>;
  return (
    <>
      <ol className={look.list}>
        {[...entries.values()].map((entry) => {
          // Kinds without an icon of their own, such as status_changed or schedule_changed, get
          // the two arrows.
          const Icon = activityKindIcons.get(entry.kind) ?? ArrowRightLeft;
          return (
            <li key={entry.id} className={styles.entry}>
              <Icon className={styles.icon} size={14} aria-hidden="true" />
              <div className={classes(look.fills, styles.body)}>{children(entry)}</div>
              <time className={classes(look.small, styles.time)} dateTime={entry.created_at}>
                {relativeTimeLabel(entry.created_at, now)}
              </time>
            </li>
          );
        })}
      </ol>
      {read.hasNextPage && (
        <Button
          variant="ghost"
          size="sm"
          className={look.start}
          loading={read.isFetchingNextPage}
          onClick={() => read.fetchNextPage()}
        >
          Show earlier activity
        </Button>
      )}
    </>
  );
}

const activityKindIcons = new Map([
  ['created', Plus],
  ['edited', Pencil],
  ['priority_changed', Flag],
  ['type_changed', Shapes],
  ['parent_changed', CornerLeftUp],
  ['project_changed', Folder],
  ['staged', ArrowRightToLine],
  ['unstaged', ArrowLeftToLine],
  ['comment_added', MessageSquare],
  ['link_added', Link2],
  ['link_removed', Link2Off],
  ['attachment_added', Paperclip],
  ['attachment_removed', Paperclip],
]);
