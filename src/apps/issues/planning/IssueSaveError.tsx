import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { errorText } from '#/api/ApiError.ts';
import { Failure } from '#/ui/page/Failure.tsx';
import { changesFailureView, changesKey } from '../changes.ts';
import styles from './planning.module.css';

const fallback = 'Could not save this change.';

interface FailedChange {
  text: string;
  /** The id of the latest change that had started when this one failed. */
  lastBegun: number;
}

/** Explains why a change was reverted, until it is dismissed or a later change has succeeded. */
export function IssueSaveError() {
  const cache = useQueryClient();
  const [failures, setFailures] = useState<FailedChange[]>([]);

  useEffect(() => {
    const changes = cache.getMutationCache();
    const close = changesFailureView.open(fallback);
    const stop = changes.subscribe((event) => {
      if (event.type !== 'updated' || event.mutation.options.mutationKey !== changesKey) return;
      const { action, mutation } = event;
      if (action.type === 'error') {
        const text = errorText(action.error, fallback);
        const lastBegun = Math.max(...changes.getAll().map(({ mutationId }) => mutationId));
        setFailures((shown) => [
          ...shown.filter((other) => other.text !== text),
          { text, lastBegun },
        ]);
      } else if (action.type === 'success') {
        setFailures((shown) => shown.filter(({ lastBegun }) => lastBegun >= mutation.mutationId));
      }
    });
    return () => {
      stop();
      close();
    };
  }, [cache]);

  if (!failures.length) return null;
  return (
    <div className={styles.failures}>
      {failures.map((failure) => (
        <Failure
          key={failure.text}
          action={{
            label: 'Dismiss',
            run: () => setFailures(failures.filter((other) => other !== failure)),
          }}
        >
          {failure.text}
        </Failure>
      ))}
    </div>
  );
}
