import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { randomId } from '#/platform/randomId.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import type { DashboardDialogProps } from './DashboardDialog.tsx';
import styles from './DashboardForm.module.css';
import { addDashboard, changeDashboard, removeDashboard } from './dashboardChanges.ts';
import { editDashboardState, useDashboardEditing } from './dashboardEditing.ts';
import type { DashboardsChange } from './dashboardSaveQueue.ts';
import {
  type Dashboard,
  defaultDashboardIcon,
  maxDashboardName,
  maxDashboards,
} from './dashboards.ts';
import { useDashboards, useDashboardsFailure } from './useDashboards.ts';

/** The dialog itself, in a separate chunk. */
export function DashboardForm({ dashboard, deleteOnly = false, onClose }: DashboardDialogProps) {
  const { document } = useDashboards();
  const error = useDashboardsFailure();
  const { pending, create, change, remove } = useDashboardStorage(onClose);
  const [name, setName] = useState(dashboard?.name ?? '');
  const [icon, setIcon] = useState(dashboard?.icon ?? defaultDashboardIcon);
  const [deleting, setDeleting] = useState(deleteOnly);
  const dialog = { open: true, pending, error };

  if (dashboard && deleting) {
    return (
      <FormDialog
        {...dialog}
        title="Delete dashboard?"
        submitLabel="Delete dashboard"
        danger
        onSubmit={() => remove(dashboard.id)}
        onClose={() => !pending && (deleteOnly ? onClose() : setDeleting(false))}
      >
        Remove this dashboard and its layout.
      </FormDialog>
    );
  }

  const given = { name: name.trim(), icon };
  const hasRoom = dashboard !== undefined || document.dashboards.length < maxDashboards;
  return (
    <FormDialog
      {...dialog}
      title={dashboard ? 'Edit dashboard' : 'New dashboard'}
      submitLabel={dashboard ? 'Save' : 'Create'}
      canSubmit={given.name !== '' && hasRoom}
      onSubmit={() => (dashboard ? change(dashboard.id, given) : create(given))}
      onClose={() => !pending && onClose()}
    >
      <FormField label="Name">
        <input
          className={forms.textControl}
          maxLength={maxDashboardName}
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
      </FormField>
      <IconField
        icon={icon}
        context="dashboard"
        fallback={defaultDashboardIcon}
        showColor={false}
        onChange={(choice) => setIcon(choice.icon ?? defaultDashboardIcon)}
      />
      {dashboard && (
        <Button
          variant="ghost"
          size="sm"
          className={styles.delete}
          onClick={() => setDeleting(true)}
        >
          Delete dashboard
        </Button>
      )}
    </FormDialog>
  );
}

/** The three actions of the dialog; each closes it once the change is stored. */
function useDashboardStorage(onClose: () => void) {
  const { save } = useDashboards();
  const { setEditing } = useDashboardEditing();
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const [pending, setPending] = useState(false);
  // The same for every attempt, as a failed one may still have reached the server.
  const [newId] = useState(() => randomId().slice(0, 8));

  const store = async (change: DashboardsChange) => {
    setPending(true);
    const stored = await save(change);
    setPending(false);
    if (stored) onClose();
    return stored;
  };

  return {
    pending,
    create: async (given: Pick<Dashboard, 'name' | 'icon'>) => {
      if (!(await store(addDashboard({ id: newId, ...given, widgets: [] })))) return;
      navigate(`/dashboards/${newId}`, { state: editDashboardState });
    },
    change: (id: string, given: Pick<Dashboard, 'name' | 'icon'>) =>
      store(changeDashboard(id, (dashboard) => ({ ...dashboard, ...given }))),
    remove: async (id: string) => {
      if (!(await store(removeDashboard(id))) || pathname !== `/dashboards/${id}`) return;
      setEditing(false);
      // Back must not lead to the deleted page.
      navigate('/', { replace: true });
    },
  };
}
