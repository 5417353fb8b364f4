/*
 * Holds the form for creating or editing a dashboard and the question before deleting one. A draft
 * lives in useForm until it is submitted; then it goes to the shared dashboards document as an
 * edit, a pair of what was there and what should be there. Closing and navigating wait in the
 * callback given to mutate. Deleting has its own dialog, which replaces the form and sends an edit
 * of the same shape.
 */
import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { randomId } from '#/platform/randomId.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { IconField } from '#/ui/iconPicker/IconField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { failedToSave, useDashboards } from './client.ts';
import type { DashboardDialogProps } from './DashboardDialog.tsx';
import styles from './DashboardForm.module.css';
import { editDashboardState, useDashboardEditing } from './dashboardEditing.ts';
import {
  type Dashboard,
  defaultDashboardIcon,
  maxDashboardName,
  maxDashboards,
} from './dashboards.ts';

/** The dialog itself, in a separate chunk. */
export function DashboardForm({ dashboard, deleteOnly = false, onClose }: DashboardDialogProps) {
  // Starts true when opened only to delete; otherwise the form's delete button sets it.
  const [deleting, setDeleting] = useState(deleteOnly);
  const navigate = useNavigate();
  const form = useForm(
    () => dashboard ?? newDashboard(),
    dashboard ? {} : { keptAs: 'new dashboard' },
  );
  const { draft, change } = form;
  const { document, changes: saving } = useDashboards(form);
  const { dashboards } = document;
  const save = () => {
    // Spaces around the name are dropped here, and canSubmit tests the same trimmed text, so a
    // name of spaces cannot be saved.
    const named = { ...draft, name: draft.name.trim() };
    // A new one may be there already: more was typed while it was saved.
    const others = dashboards.filter(({ id }) => id !== named.id);
    // A change names only the dashboard concerned, while a new one is appended to the full list.
    // With a and b present, creating c sends [a, b] and [a, b, c]; if c is already there, it is
    // taken out first and so appears once.
    const edit = dashboard
      ? { from: { dashboards: [dashboard] }, to: { dashboards: [named] } }
      : { from: { dashboards }, to: { dashboards: [...others, named] } };
    saving.mutate(edit, () => {
      onClose();
      if (!dashboard) navigate(`/dashboards/${named.id}`, { state: editDashboardState });
    });
  };
  // The limit applies to new dashboards only, so an existing one can still be edited when the list
  // is full.
  const hasRoom = dashboard !== undefined || dashboards.length < maxDashboards;
  // This return must stay below the hooks above, which have to run on every render.
  if (dashboard && deleting) {
    // Cancel leads back to where the user came from: out of the dialog, or to the form, whose
    // draft is still there because this component stays mounted.
    const cancel = deleteOnly ? onClose : () => setDeleting(false);
    return <DeleteDialog dashboard={dashboard} onDeleted={onClose} onClose={cancel} />;
  }
  return (
    <FormDialog
      open
      title={dashboard ? 'Edit dashboard' : 'New dashboard'}
      submitLabel={dashboard ? 'Save' : 'Create'}
      saving={saving}
      failed={failedToSave}
      canSubmit={draft.name.trim() !== '' && hasRoom}
      onSubmit={save}
      onClose={onClose}
    >
      <FormField label="Name">
        <input
          className={forms.textControl}
          maxLength={maxDashboardName}
          value={draft.name}
          onChange={(event) => change({ name: event.target.value })}
        />
      </FormField>
      <IconField
        icon={draft.icon}
        context="dashboard"
        fallback={defaultDashboardIcon}
        showColor={false}
        allowRemove={draft.icon !== defaultDashboardIcon}
        onChange={({ icon }) => change({ icon: icon ?? defaultDashboardIcon })}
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

/** Every attempt to save it has the same id, as a failed one may still have reached the server. */
const newDashboard = (): Dashboard => ({
  id: randomId().slice(0, 8),
  name: '',
  icon: defaultDashboardIcon,
  widgets: [],
});

interface DeleteDialogProps extends Pick<DashboardDialogProps, 'onClose'> {
  dashboard: Dashboard;
  onDeleted: () => void;
}

function DeleteDialog({ dashboard, onDeleted, onClose }: DeleteDialogProps) {
  const { setEditing } = useDashboardEditing();
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const { changes: saving } = useDashboards();
  // The dialog closes first. Navigation follows only if the deleted dashboard is the page on view,
  // since the list can delete one from elsewhere.
  const whenDeleted = () => {
    onDeleted();
    if (pathname !== `/dashboards/${dashboard.id}`) return;
    // Editing is shared with Home, which would otherwise open in edit mode.
    setEditing(false);
    // Back must not lead to the deleted page.
    navigate('/', { replace: true });
  };
  return (
    <FormDialog
      open
      title="Delete dashboard?"
      submitLabel="Delete dashboard"
      danger
      saving={saving}
      failed={failedToSave}
      onSubmit={() =>
        saving.mutate({ from: { dashboards: [dashboard] }, to: { dashboards: [] } }, whenDeleted)
      }
      onClose={onClose}
    >
      Remove this dashboard and its layout.
    </FormDialog>
  );
}
