import { useIsMutating } from '@tanstack/react-query';
import { isCutOff } from '#/api/appData.ts';
import styles from './WaitingNotice.module.css';

/** Says of every write that waits for the network that it is not lost. */
export function WaitingNotice() {
  const isOneWaiting = useIsMutating({ predicate: isCutOff }) > 0;
  return (
    // Always there, so that the sentence is announced.
    <div role="status" className={styles.place}>
      {isOneWaiting && (
        <p className={styles.notice}>You are offline. This is saved once you are back online.</p>
      )}
    </div>
  );
}
