/*
 * Turns the feedback and the error held in the follow-up controls into notices, and offers a
 * reload beside the error.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { bringIntoView } from '#/ui/kit/whenDrawn.ts';
import { UndoNotice } from '#/ui/page/UndoNotice.tsx';
import type { ChatFollowUpControls } from './followUpContext.ts';
import styles from './parts.module.css';

interface Controlled {
  controls: ChatFollowUpControls;
}

/**
 * With nothing to undo, onUndo receives the falsy controls.undo in place of the restore function.
 */
export function FollowUpFeedback({ controls }: Controlled) {
  return (
    <UndoNotice
      onUndo={controls.undo && controls.restore}
      pending={controls.busy}
      dismissLabel="Dismiss follow-up notification"
      onDismiss={controls.dismissFeedback}
    >
      {controls.feedback}
    </UndoNotice>
  );
}

/** In a dialog: why the last action failed, if it did. */
export function FollowUpFailure({ controls }: Controlled) {
  // The reload goes with the error because the server refuses a change based on an older revision,
  // and repeating it unchanged would be refused again.
  if (!controls.error) return null;
  return (
    <Notice tone="error" ref={bringIntoView}>
      <div className={styles.buttons}>
        {controls.error}
        <ReloadButton controls={controls} />
      </div>
    </Notice>
  );
}

export function ReloadButton({ controls }: Controlled) {
  return (
    <Button variant="ghost" size="sm" onClick={controls.reload}>
      Reload latest version
    </Button>
  );
}
