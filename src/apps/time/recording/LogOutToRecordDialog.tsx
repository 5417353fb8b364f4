/*
 * Asks for confirmation before logging out of the desktop session and offers to start the app at
 * the next login. The dialog first reads the autostart setting, which decides between a plain
 * sentence and a checkbox. Confirming saves the setting if needed and then asks the recorder to
 * log out.
 */
import { useEffect, useState } from 'react';
import { useWork } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { Dialog, DialogClose, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import styles from '../time.module.css';
import { recorderCheckKey } from './useRecorderCheck.ts';

export function LogOutToRecordDialog({ onClose }: { onClose: () => void }) {
  const { desktop, timeRecorder } = usePlatform();
  // Undefined means not read yet. The Log out button stays disabled in that state, also after a
  // failed read, while the checkbox is already shown.
  const [startsAtLogin, setStartsAtLogin] = useState<boolean>();
  // Kept apart from the failure of the logout itself. Both are passed to the same `SaveFailure`.
  const [readFailure, setReadFailure] = useState<unknown>();
  const [wanted, setWanted] = useState(true);
  useEffect(() => {
    desktop?.autostart.get().then(setStartsAtLogin, setReadFailure);
  }, [desktop]);
  const logOut = useWork(
    async () => {
      // Must finish before the logout, which ends the session this code runs in. If saving the
      // setting fails, the error stops the function and nobody is logged out. A setting that is
      // already on is not written again.
      if (!startsAtLogin && wanted) await desktop?.autostart.set(true);
      await timeRecorder?.logOut();
    },
    { changes: recorderCheckKey },
  );
  return (
    <Dialog open saving={logOut} onOpenChange={onClose}>
      <DialogContent
        title="Log out to start recording"
        description="GNOME loads a new extension only when you log in. Logging out closes every app in this session, so save your work first. GNOME asks you to confirm."
      >
        <div className={styles.tight}>
          <SaveFailure saving={logOut} error={readFailure}>
            Could not log out.
          </SaveFailure>
          {startsAtLogin ? (
            <p className={styles.muted}>Ostrel opens at login and checks recording again.</p>
          ) : (
            <>
              <Checkbox
                label="Open Ostrel when I log in, and check recording again"
                checked={wanted}
                onChange={setWanted}
              />
              <p className={styles.muted}>
                Turns on Profile › This app › Start at login. Ostrel then tells you when the first
                upload arrives.
              </p>
            </>
          )}
          <div className={classes(styles.buttons, styles.end)}>
            <DialogClose>Not now</DialogClose>
            <Button
              busy={logOut}
              disabled={startsAtLogin === undefined}
              onClick={() => logOut.mutate(undefined, onClose)}
            >
              Log out
            </Button>
          </div>
        </div>
      </DialogContent>
    </Dialog>
  );
}
