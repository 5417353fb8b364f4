/*
 * Shows Home or one dashboard as a grid of widgets and saves the changes made to it. The route's
 * id selects the page, and no id means Home. Events from the grid and the gallery become functions
 * from one widget list to the next; useShownWidgets applies them to the stored list and saves the
 * result as an edit. The document then comes back through useDashboards and updates the grid.
 */
import { useMemo, useState } from 'react';
import { Link, useParams } from 'react-router';
import { isSame } from '#/api/isSame.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { usePageTitle } from '#/ui/frame/pageTitle.tsx';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { AppPiece } from '#/ui/page/AppPiece.tsx';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useAppVisits } from './appVisits.ts';
import { failedToSave, useDashboards } from './client.ts';
import styles from './DashboardPage.module.css';
import {
  addWidget,
  changeWidget,
  type DashboardsEdit,
  removeWidget,
  reorderWidgets,
  type WidgetsChange,
} from './dashboardChanges.ts';
import { useDashboardEditing, useEditingFromNavigation } from './dashboardEditing.ts';
import type { DashboardsDocument, PlacedWidget } from './dashboards.ts';
import { WidgetGrid, type WidgetGridProps } from './grid/WidgetGrid.tsx';
import { WidgetGallery } from './lazyGallery.ts';
import { WidgetOptionNamesProvider } from './PlacedWidgetView.tsx';
import { useWidgetRegistry } from './widgetRegistry.ts';

const ResetHomeButton = lazyScreen(
  async () => (await import('./ResetHomeButton.tsx')).ResetHomeButton,
);

/** Home, or one of the user's own dashboards. */
export function DashboardPage() {
  return (
    <WidgetOptionNamesProvider>
      <DashboardView />
    </WidgetOptionNamesProvider>
  );
}

function DashboardView() {
  const { id } = useParams();
  const { document, isLoaded, isPending, isError, readAgain, changes } = useDashboards();
  // Home and a dashboard are handled alike from here on: a name, a list and one way to change it.
  const { name, widgets, change } = useShownWidgets(id, document, changes.mutate);
  const { editing, gallery, setGallery } = useDashboardEditing();
  const { place } = useWidgetRegistry();
  const phone = useDeviceClass() === 'mobile';
  // Stable callbacks, so that a change re-renders only one widget.
  const gridEvents = useMemo<Pick<WidgetGridProps, 'onChange' | 'onRemove' | 'onReorder'>>(
    () => ({
      onChange: (key, changeOne) => change(changeWidget(key, changeOne)),
      onRemove: (key) => change(removeWidget(key)),
      onReorder: (keys) => change(reorderWidgets(keys)),
    }),
    [change],
  );
  useEditingFromNavigation();
  usePageTitle(name ?? 'Dashboard');

  // Only a dashboard has to wait. Home can already show its default widgets.
  if (id && isPending) return <LoadingLine>Loading dashboard…</LoadingLine>;
  // A missing name proves that the dashboard is gone only after loading; after a failed read, the
  // message below appears instead.
  if (id && isLoaded && !name) {
    return (
      <p className={styles.note}>
        This dashboard no longer exists. <Link to="/">Home</Link>
      </p>
    );
  }
  // The flag may be set before the document is loaded, but a widget can be added only to a loaded
  // list.
  const galleryIsOpen = isLoaded && gallery;
  // On a phone the gallery replaces the grid; on larger screens both are shown.
  const galleryTakesPlace = galleryIsOpen && phone;
  // Rendered in one place at a time: inside the gallery while that is open, otherwise at the end
  // of the page.
  const failure = (
    <SaveFailure saving={changes} stays>
      {failedToSave}
    </SaveFailure>
  );
  // The grid's key is the dashboard's id, so moving to another dashboard starts a fresh grid and
  // no state is carried over.
  return (
    <div className={styles.page}>
      {isError && (
        <ReadFailure
          isFirst={Boolean(id) && !isLoaded}
          action={{ label: 'Try again', run: readAgain }}
        >
          Could not load dashboards.
        </ReadFailure>
      )}
      {galleryIsOpen && (
        <OverPage onClose={() => setGallery(false)}>
          <WidgetGallery
            placed={widgets}
            onAdd={(widget, option) => change(addWidget(place(widget, option)))}
            onClose={() => setGallery(false)}
            failure={failure}
          />
        </OverPage>
      )}
      {!galleryTakesPlace && (
        <>
          <WidgetGrid key={id} widgets={widgets} editing={isLoaded && editing} {...gridEvents} />
          {isLoaded && widgets.length === 0 && (
            <p className={styles.note}>{emptyText(!id, editing)}</p>
          )}
          {!id && isLoaded && editing && (
            <AppPiece>
              <ResetHomeButton />
            </AppPiece>
          )}
        </>
      )}
      {!galleryIsOpen && failure}
    </div>
  );
}

interface ShownWidgets {
  /** The page's title; undefined if the dashboard does not exist. */
  name: string | undefined;
  /**
   * Only those the registry knows; the stored list may hold more.
   */
  widgets: PlacedWidget[];
  /**
   * Takes a function from the old list to the new one, not a finished list.
   */
  change: (change: WidgetsChange) => void;
}

/** The widgets of the current page, and a function to change them. */
function useShownWidgets(
  id: string | undefined,
  { home, dashboards }: DashboardsDocument,
  save: (edit: DashboardsEdit) => void,
): ShownWidgets {
  const { defaultHome, find } = useWidgetRegistry();
  const visits = useAppVisits((state) => state.visits);
  // Memoized, so the default Home is worked out again only when the visits or the registry's
  // function change.
  const firstHome = useMemo(() => defaultHome(visits), [defaultHome, visits]);
  const dashboard = dashboards.find((one) => one.id === id);
  // Only a missing Home falls back to the default: one that the user has emptied is [] and stays
  // empty.
  const stored = id === undefined ? (home ?? firstHome) : dashboard?.widgets;
  // Works on the stored list, not the shown one. If [a, x, b] is stored and x is unknown to the
  // registry, the grid shows a and b, but the change still receives all three, so hiding x does
  // not drop it.
  const change = useStableCallback((changed: WidgetsChange) => {
    const widgets = changed(stored ?? []);
    if (id === undefined) save({ from: { home: stored }, to: { home: widgets }, firstHome });
    // On Home the id is undefined and matches no dashboard, so this ends the function after Home's
    // own save.
    if (!dashboard) return;
    save({ from: { dashboards: [dashboard] }, to: { dashboards: [{ ...dashboard, widgets }] } });
  });
  const newest = (stored ?? []).filter((placed) => find(placed.widget));
  // The same list while it says the same: whoever is moving a widget goes on when the last change is saved.
  const [widgets, setWidgets] = useState(newest);
  // Setting state while rendering makes React render again at once with the new list. The
  // comparison has to be by content: filter returns a new array each time, so comparing references
  // would never settle.
  if (!isSame(widgets, newest)) setWidgets(newest);
  return { name: id === undefined ? 'Home' : dashboard?.name, widgets, change };
}

/**
 * Home has the same text in both modes; a dashboard points to the Add widget button only while
 * editing, when the header shows it.
 */
function emptyText(isHome: boolean, editing: boolean): string {
  if (isHome) return 'No widgets on Home.';
  return editing
    ? 'Nothing here yet. Press Add widget to choose some.'
    : 'No widgets on this dashboard.';
}
