/*
 * Supplies the parts of the page header that depend on the dashboard on view: its title and the
 * edit and gallery buttons. Both parts find that dashboard by matching the path against the
 * dashboards document. The editing and gallery flags come from useDashboardEditing, which
 * DashboardPage reads too, so a press here changes what the page below shows.
 */
import { Plus } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { matchPath, useLocation } from 'react-router';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useIsHere } from '#/ui/page/lazyScreen.tsx';
import { useDashboards } from './client.ts';
import { DashboardDialog, useCanOpenDashboardDialog } from './DashboardDialog.tsx';
import styles from './DashboardHeader.module.css';
import { DashboardIcon } from './DashboardIcon.tsx';
import { useDashboardEditing } from './dashboardEditing.ts';
import type { Dashboard } from './dashboards.ts';
import { WidgetGallery } from './lazyGallery.ts';

/** The header's buttons on Home and on a dashboard: edit, and add widgets. */
export function DashboardHeaderActions() {
  const { pathname } = useLocation();
  const { isLoaded } = useDashboards();
  const dashboard = useDashboardOnView();
  const { editing, setEditing } = useDashboardEditing();
  const phone = useDeviceClass() === 'mobile';
  // Home has no entry in the list of dashboards, so its path is checked separately. An unknown id,
  // or one not loaded yet, gives no buttons.
  if (pathname !== '/' && !dashboard) return null;
  const size = phone ? 'md' : 'sm';
  // The key changes with the mode, so React puts in a new button for Done instead of restyling the
  // one for Edit.
  return (
    <>
      {editing && <GalleryButton size={size} />}
      <Button
        key={String(editing)}
        variant={editing ? 'primary' : 'ghost'}
        size={size}
        disabled={!isLoaded}
        onClick={() => setEditing(!editing)}
      >
        {editing ? 'Done' : 'Edit'}
      </Button>
    </>
  );
}

function GalleryButton({ size }: Pick<ButtonProps, 'size'>) {
  const { gallery, setGallery } = useDashboardEditing();
  // The gallery's code is loaded separately, and the button stays disabled until it is here.
  const canOpen = useIsHere(WidgetGallery);
  const phone = useDeviceClass() === 'mobile';
  return (
    <Button
      variant="ghost"
      size={size}
      aria-label="Add widget"
      aria-expanded={gallery}
      disabled={!canOpen}
      onClick={() => setGallery(!gallery)}
    >
      {phone ? <Plus size={18} strokeWidth={1.75} aria-hidden="true" /> : 'Add widget'}
    </Button>
  );
}

/** The page title on a dashboard, which can be renamed in edit mode; on other pages the fallback. */
export function DashboardTitle({ fallback }: { fallback: ReactNode }) {
  const dashboard = useDashboardOnView();
  const { editing } = useDashboardEditing();
  // The dashboard as it was when pressed. The dialog depends on this and not on the one on view,
  // so it stays mounted if editing ends or the dashboard is deleted while it is open.
  const [renamed, setRenamed] = useState<Dashboard | null>(null);
  const canRename = useCanOpenDashboardDialog();
  return (
    <>
      {!dashboard ? (
        fallback
      ) : editing ? (
        <button
          type="button"
          className={styles.rename}
          aria-label={`Rename ${dashboard.name}`}
          aria-haspopup="dialog"
          disabled={!canRename}
          onClick={() => setRenamed(dashboard)}
        >
          <DashboardIcon icon={dashboard.icon} />
          <span>{dashboard.name}</span>
        </button>
      ) : (
        <span className={styles.title}>
          <DashboardIcon icon={dashboard.icon} />
          <span>{dashboard.name}</span>
        </span>
      )}
      {renamed && <DashboardDialog dashboard={renamed} onClose={() => setRenamed(null)} />}
    </>
  );
}

/**
 * Reads the id from the path itself, so it also works outside the dashboard's route. For
 * '/dashboards/ab12cd34' it looks for 'ab12cd34'; on other paths the id is undefined, which
 * matches no dashboard.
 */
function useDashboardOnView(): Dashboard | undefined {
  const { document } = useDashboards();
  const id = matchPath('/dashboards/:id', useLocation().pathname)?.params.id;
  return document.dashboards.find((dashboard) => dashboard.id === id);
}
