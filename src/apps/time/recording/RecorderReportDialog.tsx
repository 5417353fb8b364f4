/*
 * Shows the check as plain text and copies it to the clipboard on request. The text is built from
 * the check and the shell version while rendering, and the copy state lives in a local mutation
 * that drives both the button label and the error.
 */
import { useMutation } from '@tanstack/react-query';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { RecorderCheck } from '#/platform/timeRecorder.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import styles from '../time.module.css';
import { recorderReportText } from './checkWords.ts';

export function RecorderReportDialog({
  check,
  onClose,
}: {
  check: RecorderCheck;
  onClose: () => void;
}) {
  const { info, clipboard } = usePlatform();
  // The same string is shown and copied, so the user sees exactly what will be pasted. A newer
  // check passed in while the dialog is open changes both.
  const text = recorderReportText(check, info.shellVersion);
  const copy = useMutation({ mutationFn: () => clipboard.writeText(text) });
  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent
        title="Recording report"
        description="Plain text for a bug report or a chat. It has no key or window titles."
      >
        <div className={styles.tight}>
          <pre className={styles.code}>{text}</pre>
          <SaveFailure error={copy.error}>Could not copy the report.</SaveFailure>
          <div className={classes(styles.buttons, styles.end)}>
            <Button variant="ghost" onClick={onClose}>
              Close
            </Button>
            <Button onClick={() => copy.mutate()}>{copy.isSuccess ? 'Copied' : 'Copy'}</Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
