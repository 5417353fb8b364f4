import { useState } from 'react';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './DashboardPage.module.css';
import { resetHome } from './dashboardChanges.ts';
import { useDashboardEditing } from './dashboardEditing.ts';
import { useDashboards, useDashboardsFailure } from './useDashboards.ts';

/** Resets Home to its default widgets. */
export function ResetHomeButton() {
  const { save } = useDashboards();
  const error = useDashboardsFailure();
  const { setEditing } = useDashboardEditing();
  const [open, setOpen] = useState(false);
  const [pending, setPending] = useState(false);

  const reset = async () => {
    setPending(true);
    const stored = await save(resetHome);
    setPending(false);
    if (!stored) return;
    setOpen(false);
    setEditing(false);
  };

  return (
    <FormDialog
      open={open}
      title="Reset Home?"
      submitLabel="Reset"
      pending={pending}
      error={error}
      onSubmit={reset}
      onClose={() => !pending && setOpen(false)}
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
