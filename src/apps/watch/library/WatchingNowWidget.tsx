/*
 * Shows the titles being watched as a widget, with compact cards in a sideways rail. UndoBar has
 * to surround the cards, because they offer their undo through it. Failures are drawn in a second
 * pass below the rail, one possible notice per entry, since compact cards don't show their own.
 */
import { chatHandoffState } from '#/apps/chat/shared/handoff.ts';
import type { AppEntry } from '#/ui/app/app.ts';
import { Text } from '#/ui/kit/Text.tsx';
import { WidgetCard } from '#/ui/widgets/WidgetCard.tsx';
import { WidgetFieldLink, WidgetLink } from '#/ui/widgets/WidgetLink.tsx';
import { useRail } from '../client.ts';
import { FindTitlePage } from '../lazyScreens.ts';
import { UndoBar } from '../UndoBar.tsx';
import { CompactCardFailure, ContinueWatchingCard } from './ContinueWatchingCard.tsx';
import { RailScroller } from './RailScroller.tsx';

export function WatchingNowWidget({ app }: { app: AppEntry }) {
  // With isLoadingError the widget fails only if the first read did; a failed later read leaves
  // the cards on view. A total of 0 gives no figure and the "Nothing watching yet" text.
  const { data, isPending, isLoadingError } = useRail({ status: 'watching' });
  return (
    <WidgetCard
      app={app}
      loading={isPending}
      failed={isLoadingError}
      figure={data?.total || undefined}
      actions={
        <>
          <WidgetLink
            to="/chat"
            state={chatHandoffState({ kind: 'draft', text: 'Help me find something to watch.' })}
          >
            Find something to watch
          </WidgetLink>
          <WidgetFieldLink page={FindTitlePage} to="/watch/find">
            Add a title
          </WidgetFieldLink>
        </>
      }
    >
      {data?.total ? (
        <UndoBar>
          <RailScroller label="Watching now titles">
            {data.items.map((entry) => (
              <ContinueWatchingCard key={entry.id} entry={entry} compact />
            ))}
          </RailScroller>
          {data.items.map((entry) => (
            <CompactCardFailure key={entry.id} entry={entry} />
          ))}
        </UndoBar>
      ) : (
        <Text color="subtle" size="sm">
          Nothing watching yet.
        </Text>
      )}
    </WidgetCard>
  );
}
