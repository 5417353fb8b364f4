/*
 * Tells the user that a recording could not be stored and offers to save without it or to try
 * again. Both buttons call onSave and differ only in textOnly. After a refusal the retry is left
 * out, which leaves text only as the one choice.
 */
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './journal.module.css';

interface UploadPromptProps {
  /** The error message. */
  reason?: string | undefined;
  /** Trying again can't help. */
  isRefused: boolean;
  /**
   * Applies to both buttons, as the prompt doesn't know which of them was pressed.
   */
  busy: boolean;
  onSave: (how: { textOnly: boolean }) => void;
}

export function UploadPrompt({ reason, isRefused, busy, onSave }: UploadPromptProps) {
  return (
    <Notice tone="error">
      <div className={classes(styles.row, styles.inNotice)}>
        <span className={styles.rest}>Could not store the audio. Save without it? {reason}</span>
        <Button variant="ghost" size="sm" busy={busy} onClick={() => onSave({ textOnly: true })}>
          Save text only
        </Button>
        {!isRefused && (
          <Button variant="ghost" size="sm" busy={busy} onClick={() => onSave({ textOnly: false })}>
            Retry upload
          </Button>
        )}
      </div>
    </Notice>
  );
}
