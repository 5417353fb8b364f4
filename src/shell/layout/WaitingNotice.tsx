import { type Mutation, useIsMutating } from '@tanstack/react-query';
import { X } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { plural } from '#/ui/kit/plural.ts';
import toasts from '#/ui/page/ToastProvider.module.css';
import styles from './WaitingNotice.module.css';

/** Reassures the user that saves waiting for the network are not lost. It counts them: each press is seen. */
export function WaitingNotice() {
  const isOneWaiting = useIsMutating({ predicate: hasFailed }) > 0;
  const count = useIsMutating({ predicate: isWaiting });
  return (
    // Always rendered, so that the text is announced when it appears. Toasts, which are brief, cover it.
    <div role="status" className={toasts.place} style={{ zIndex: 0 }}>
      {isOneWaiting && <Notice count={count} />}
    </div>
  );
}

function Notice({ count }: { count: number }) {
  const [closedAt, setClosedAt] = useState(0);
  if (count <= closedAt) return null;
  return (
    <p className={styles.notice}>
      You are offline. This is saved once you are back online.
      {count > 1 && ` (${plural(count, 'change')})`}
      <IconButton label="Dismiss" onClick={() => setClosedAt(count)}>
        <X size={16} aria-hidden="true" />
      </IconButton>
    </p>
  );
}

const isWaiting = ({ meta, state }: Pick<Mutation, 'meta' | 'state'>): boolean =>
  meta?.save !== undefined && state.isPaused;

/** The others may only wait for their turn. */
const hasFailed = (save: Pick<Mutation, 'meta' | 'state'>): boolean =>
  isWaiting(save) && save.state.failureCount > 0;
