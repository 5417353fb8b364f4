/*
 * Shows the last edited pages in a dashboard card, with a button that creates one at the top
 * level. It reads the notebook itself, and the card gets the loading and failure states, so the
 * rows only deal with a list that may be empty.
 */
import type { AppEntry } from '#/ui/app/app.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { useIsHere } from '#/ui/page/lazyScreen.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetListRow } from '#/ui/widgets/WidgetListRow.tsx';
import { useWidgetRows } from '#/ui/widgets/widgetContext.ts';
import { findNote } from '../ancestors.ts';
import { NoteRoute } from '../lazyScreens.ts';
import { newestFirst, noPages } from '../notebook.ts';
import { notePath } from '../paths.ts';
import { formatDaysAgo } from '../texts.ts';
import { useNewNotePage } from '../useNewNotePage.ts';
import { useNotebook } from '../useNotebook.ts';
import styles from './RecentPagesWidget.module.css';

export function RecentPagesWidget({ app }: { app: AppEntry }) {
  // The shared constant stands in until there is data, so newestFirst gets the same array on each
  // render and not a fresh one.
  const { data: entries = noPages, isPending, isLoadingError } = useNotebook();
  const newPage = useNewNotePage();
  // A new page opens on NoteRoute, so the button stays disabled until that screen is reported as
  // here.
  const canOpen = useIsHere(NoteRoute);
  // Sorted before it is cut, or the rows would be the first of the server's order.
  const pages = newestFirst(entries).slice(0, useWidgetRows(3));
  return (
    <WidgetCard
      app={app}
      loading={isPending}
      failed={isLoadingError}
      actions={
        <Button
          variant="link"
          size="sm"
          disabled={!canOpen}
          onClick={() => newPage({ parentId: null })}
        >
          New page
        </Button>
      }
    >
      {pages.length ? (
        <div>
          <h3 className={styles.heading}>Pick up where you left off</h3>
          {pages.map((page) => {
            // Searched in all entries, not in the few rows shown, because the parent of a recent
            // page may itself be edited long ago.
            const parent = findNote(entries, page.parent_id);
            return (
              <WidgetListRow
                key={page.id}
                to={notePath(page.id)}
                name={page.name}
                detail={parent && `in ${parent.name}`}
                end={<time dateTime={page.updated_at}>{formatDaysAgo(page.updated_at)}</time>}
              />
            );
          })}
        </div>
      ) : (
        <Text color="subtle" size="sm">
          No pages yet.
        </Text>
      )}
    </WidgetCard>
  );
}
