import { useIsMutating } from '@tanstack/react-query';
import { isCutOff } from '#/api/appData.ts';
import styles from './WaitingNotice.module.css';

/** Reassures the user that writes waiting for the network are not lost. */
export function WaitingNotice() {
  const isOneWaiting = useIsMutating({ predicate: isCutOff }) > 0;
  return (
    // Always rendered, so that the text is announced when it appears.
    <div role="status" className={styles.place}>
      {isOneWaiting && (
        <p className={styles.notice}>You are offline. This is saved once you are back online.</p>
      )}
    </div>
  );
}
