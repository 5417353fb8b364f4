/*
 * Asks for confirmation in a dialog, then saves an edit that drops `home` from the dashboards
 * document and ends edit mode. Whether the dialog is open is local state; the save and edit mode
 * come from hooks that other components share.
 */
import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { failedToSave, useDashboards } from './client.ts';
import styles from './DashboardPage.module.css';
import { useDashboardEditing } from './dashboardEditing.ts';

/** Resets Home to its default widgets. */
export function ResetHomeButton() {
  const { document, changes: saving } = useDashboards();
  const { setEditing } = useDashboardEditing();
  const [open, setOpen] = useState(false);
  const whenReset = () => {
    setOpen(false);
    setEditing(false);
  };

  // `to` has no `home`, so the merge removes that key. The user's dashboards are not part of the
  // edit and stay.
  return (
    <FormDialog
      open={open}
      title="Reset Home?"
      submitLabel="Reset"
      saving={saving}
      failed={failedToSave}
      onSubmit={() => saving.mutate({ from: { home: document.home }, to: {} }, whenReset)}
      onClose={() => setOpen(false)}
      trigger={
        <Button variant="ghost" size="sm" className={styles.reset} onClick={() => setOpen(true)}>
          Reset
        </Button>
      }
    >
      Show every widget at its default size, in last-opened app order.
    </FormDialog>
  );
}
