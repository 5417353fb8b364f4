import { Ellipsis, Plus } from 'lucide-react';
import { useState } from 'react';
import { Link, useLocation } from 'react-router';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { useDashboards } from './client.ts';
import {
  DashboardDialog,
  type DashboardDialogProps,
  useCanOpenDashboardDialog,
} from './DashboardDialog.tsx';
import { DashboardIcon } from './DashboardIcon.tsx';
import { type Dashboard, maxDashboards } from './dashboards.ts';

/** CSS classes from the component that contains the list. */
interface DashboardListLooks {
  /** For the element around a dashboard's link and its menu. */
  row?: string | undefined;
  /** For a dashboard's link, and for the button that creates a new one. */
  link?: string | undefined;
  menuButton?: string | undefined;
}

/** The user's own dashboards, each with its menu, and a button to create a new one. */
export function DashboardList({ looks }: { looks: DashboardListLooks }) {
  const { document } = useDashboards();
  const { pathname } = useLocation();
  // Not in the row: a deleted dashboard's row disappears before the dialog has closed.
  const [dialog, setDialog] = useState<Omit<DashboardDialogProps, 'onClose'> | null>(null);
  return (
    <>
      {document.dashboards.map((dashboard) => (
        <div key={dashboard.id} className={looks.row}>
          <Link
            to={`/dashboards/${dashboard.id}`}
            className={looks.link}
            aria-current={pathname === `/dashboards/${dashboard.id}` ? 'page' : undefined}
          >
            <DashboardIcon icon={dashboard.icon} />
            <span>{dashboard.name}</span>
          </Link>
          <DashboardMenu
            dashboard={dashboard}
            className={looks.menuButton}
            onRename={() => setDialog({ dashboard })}
            onDelete={() => setDialog({ dashboard, deleteOnly: true })}
          />
        </div>
      ))}
      <NewDashboardButton className={looks.link} onPress={() => setDialog({})} />
      {dialog && <DashboardDialog {...dialog} onClose={() => setDialog(null)} />}
    </>
  );
}

function DashboardMenu({
  dashboard,
  className,
  onRename,
  onDelete,
}: {
  dashboard: Dashboard;
  className: string | undefined;
  onRename: () => void;
  onDelete: () => void;
}) {
  const canRename = useCanOpenDashboardDialog();
  return (
    <Menu
      trigger={
        <IconButton label={`More for ${dashboard.name}`} className={className}>
          <Ellipsis size={16} strokeWidth={1.75} aria-hidden="true" />
        </IconButton>
      }
    >
      <MenuItem disabled={!canRename} onSelect={onRename}>
        Rename
      </MenuItem>
      <MenuItem danger onSelect={onDelete}>
        Delete
      </MenuItem>
    </Menu>
  );
}

function NewDashboardButton({
  className,
  onPress,
}: {
  className: string | undefined;
  onPress: () => void;
}) {
  const { document, isLoaded } = useDashboards();
  const canOpen = useCanOpenDashboardDialog();
  const isFull = document.dashboards.length >= maxDashboards;
  return (
    <button
      type="button"
      className={className}
      disabled={!isLoaded || !canOpen || isFull}
      title={isFull ? `You can add up to ${maxDashboards} dashboards.` : undefined}
      onClick={onPress}
    >
      <Plus size={16} strokeWidth={1.75} aria-hidden="true" />
      <span>New dashboard</span>
    </button>
  );
}
