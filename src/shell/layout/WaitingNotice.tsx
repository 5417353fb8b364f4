import { type Mutation, useIsMutating } from '@tanstack/react-query';
import { X } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './WaitingNotice.module.css';

/** Reassures the user that saves waiting for the network are not lost. */
export function WaitingNotice() {
  const isOneWaiting = useIsMutating({ predicate: isWaiting }) > 0;
  return (
    // Always rendered, so that the text is announced when it appears.
    <div role="status" className={styles.place}>
      {isOneWaiting && <Notice />}
    </div>
  );
}

function Notice() {
  const [isClosed, setIsClosed] = useState(false);
  if (isClosed) return null;
  return (
    <p className={styles.notice}>
      You are offline. This is saved once you are back online.
      <IconButton label="Dismiss" onClick={() => setIsClosed(true)}>
        <X size={16} aria-hidden="true" />
      </IconButton>
    </p>
  );
}

/** One that only waits for its turn has not failed yet. */
const isWaiting = ({ meta, state }: Pick<Mutation, 'meta' | 'state'>): boolean =>
  meta?.save !== undefined && state.isPaused && state.failureCount > 0;
