/*
 * Lays out the frame around the matched screen and decides what that frame holds. The device class
 * picks the sidebar and search dialog, or the phone sheets; the registry supplies titles, services
 * and notices; and the address decides whether the main area fills the window. Two refs and one
 * piece of state tie the parts together: the column and main elements go to the focus and pull
 * hooks or components, and the open sheet is set through context and drawn by the sheet host. The
 * screen itself comes from the router's outlet, inside an error boundary and a suspense boundary.
 */
import { Activity, type MouseEvent, Suspense, useRef, useState } from 'react';
import { Outlet, useLocation } from 'react-router';
import { BreadcrumbsProvider } from '#/ui/frame/breadcrumbs.tsx';
import { PageTitleProvider } from '#/ui/frame/pageTitle.tsx';
import { OpenPhoneSheetContext, type PhoneSheetKind } from '#/ui/frame/phoneSheet.ts';
import { LoadingLine } from '#/ui/kit/LoadingLine.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { AppPieces } from '#/ui/page/AppPiece.tsx';
import { PageErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { ScreenContext } from '#/ui/page/rooms.ts';
import styles from './AppShell.module.css';
import { FailedSavesNotice } from './layout/FailedSavesNotice.tsx';
import { AppHeader } from './layout/header/AppHeader.tsx';
import { useFocusBesideRemoved } from './layout/lostFocus.ts';
import { useFocusInNewPage, usePlaceInPage } from './layout/newPage.ts';
import { BottomBar } from './layout/phone/BottomBar.tsx';
import { PhoneSheetHost } from './layout/phone/PhoneSheetHost.tsx';
import { PullToRefresh } from './layout/phone/PullToRefresh.tsx';
import { SectionStrip } from './layout/phone/SectionStrip.tsx';
import { useShellBars } from './layout/phone/shellBars.ts';
import { useSearchShortcut, useSidebarShortcut } from './layout/shortcuts.ts';
import { Sidebar } from './layout/sidebar/Sidebar.tsx';
import { useSidebarStore } from './layout/sidebar/sidebarStore.ts';
import { useIdleFetches } from './layout/useIdleFetches.ts';
import { useRecordAppVisit } from './layout/useRecordAppVisit.ts';
import { useShellOpenPath } from './layout/useShellOpenPath.ts';
import { WaitingNotice } from './layout/WaitingNotice.tsx';
import { useRegistry } from './registry.ts';
import { SearchDialog } from './search/SearchDialog.tsx';

/** The frame around every screen: sidebar and header on a computer, bars and sheets on a phone. */
export function AppShell() {
  // The two lists of pieces are placed on purpose: `services` comes before the shell's markup and
  // `notices` after it, but both lie within the title and breadcrumb providers, so pieces of
  // either kind can use those contexts.
  const { titles, services, notices, appForPath, mainPlaces } = useRegistry();
  const { pathname } = useLocation();
  const phone = useDeviceClass() === 'mobile';
  // One match is enough, from the app that owns the path or from any main place. Both the entry
  // and its `fillsWindow` may be absent, hence the two optional chainings; with no match at all
  // the main area gets its ordinary style.
  const fillsWindow = [appForPath(pathname), ...mainPlaces].some((one) =>
    one?.fillsWindow?.(pathname),
  );
  const sidebarHidden = useSidebarStore((sidebar) => sidebar.hidden);
  const { showBottomBar, stripApp } = useShellBars(phone);
  // Any component below the context may open a sheet by its kind. As there is one value, opening a
  // second kind replaces the first, and null means that no sheet is open.
  const [sheet, setSheet] = useState<PhoneSheetKind | null>(null);
  // Shared by the hook that looks after lost focus and by the pull gesture, so it must stay on the
  // element that wraps the header, the notices and the screen.
  const column = useRef<HTMLDivElement>(null);
  const main = useRef<HTMLElement>(null);
  useShellOpenPath();
  useRecordAppVisit();
  usePlaceInPage();
  useFocusInNewPage(main);
  useFocusBesideRemoved(column);
  // Both shortcut hooks run on a phone too, with false, because React needs the same hooks in the
  // same order on every render.
  useSidebarShortcut(!phone);
  useSearchShortcut(!phone);
  useIdleFetches();

  // On a computer the hidden sidebar stays in an Activity, which keeps its state and its elements
  // while its effects are cleaned up. On a phone it is not mounted at all, so crossing to the
  // phone layout loses that state.
  return (
    <PageTitleProvider titles={titles}>
      <BreadcrumbsProvider>
        <AppPieces pieces={services} quiet />
        <div className={styles.shell} data-sidebar={phone || sidebarHidden ? 'hidden' : 'shown'}>
          {/* biome-ignore lint/a11y/useValidAnchor: it links to an element of the page. */}
          <a className={styles.skipLink} href="#main-content" onClick={skipToContent}>
            Skip to content
          </a>
          {!phone && (
            <Activity mode={sidebarHidden ? 'hidden' : 'visible'}>
              <ScreenContext value="sidebar">
                <Sidebar />
              </ScreenContext>
            </Activity>
          )}
          <div ref={column} className={styles.column}>
            <OpenPhoneSheetContext value={setSheet}>
              <AppHeader />
              {stripApp && <SectionStrip app={stripApp} />}
              <FailedSavesNotice />
              <PullToRefresh column={column} />
              <main
                ref={main}
                id="main-content"
                tabIndex={-1}
                className={fillsWindow ? styles.fillingMain : styles.main}
              >
                <Page />
              </main>
            </OpenPhoneSheetContext>
            <WaitingNotice />
          </div>
          {showBottomBar && <BottomBar />}
          {phone ? (
            <PhoneSheetHost kind={sheet} onClose={() => setSheet(null)} />
          ) : (
            <SearchDialog />
          )}
        </div>
        <AppPieces pieces={notices} quiet />
      </BreadcrumbsProvider>
    </PageTitleProvider>
  );
}

/** The matched screen. It fades in when the app changes, but not within one app. */
function Page() {
  // A path starts with a slash, so index 0 is empty: "/notes/12" splits into "", "notes" and "12",
  // and gives "notes". As the key below, it remounts everything inside when it changes, which also
  // resets the error boundary; going on to "/notes/13" keeps the same elements.
  const firstSegment = useLocation().pathname.split('/')[1];
  return (
    <div key={firstSegment} className={styles.page}>
      <PageErrorBoundary>
        <Suspense fallback={<WaitingForCode />}>
          <Outlet />
        </Suspense>
      </PageErrorBoundary>
    </div>
  );
}

/** Without a visible text, as the screen may show its own loading text as soon as its code has loaded. */
function WaitingForCode() {
  return (
    <LoadingLine>
      <span className="visuallyHidden">Loading…</span>
    </LoadingLine>
  );
}

/** Following the link would be a navigation, which would end or restart a dashboard's edit mode. */
function skipToContent(event: MouseEvent): void {
  event.preventDefault();
  // A `main` element takes focus from a script only because it has a `tabIndex`; with -1 it stays
  // out of the tab order.
  document.getElementById('main-content')?.focus();
}
