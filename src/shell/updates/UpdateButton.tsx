import { CircleFadingArrowUp } from 'lucide-react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import styles from './UpdateButton.module.css';
import { useUpdates } from './useUpdates.ts';

interface UpdateButtonProps {
  /** Shows the button even if there is nothing to update. */
  always?: boolean;
  appearance?: 'header' | 'action';
}

/** Applies an update that is ready, or opens the dialog that explains what is needed. */
export function UpdateButton({ always = false, appearance = 'header' }: UpdateButtonProps) {
  const updates = useUpdates();
  if (!updates) return null;
  const { store, state } = updates;
  const { release, build, error } = state;
  if (!always && !release && build === 'none') return null;

  if (appearance === 'action') {
    return (
      <Button size="sm" onClick={(event) => store.press(event.currentTarget)}>
        Update
      </Button>
    );
  }
  const needsNewerApp = build === 'needs-newer-app';
  return (
    <button
      type="button"
      className={classes(styles.button, needsNewerApp && styles.warning)}
      aria-haspopup={release || needsNewerApp || error ? 'dialog' : undefined}
      onClick={(event) => store.press(event.currentTarget)}
    >
      <CircleFadingArrowUp size={16} strokeWidth={1.75} aria-hidden="true" />
      Update
    </button>
  );
}

/** The same button for pages without a header. */
export function SignInUpdateButton() {
  return (
    <div className={styles.corner}>
      <UpdateButton />
    </div>
  );
}
