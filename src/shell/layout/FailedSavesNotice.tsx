import { useQueryClient } from '@tanstack/react-query';
import { CircleAlert, X } from 'lucide-react';
import { isHopeless } from '#/api/ApiError.ts';
import { useUnsaidFailures } from '#/api/failureView.ts';
import { dismiss, factsOf, repeat } from '#/api/saves.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './FailedSavesNotice.module.css';

/** What failed to save, and nobody on the page says so. Each stays until it is saved or dismissed. */
export function FailedSavesNotice() {
  const cache = useQueryClient();
  const saves = useUnsaidFailures();
  if (saves.length === 0) return null;
  return (
    // A live region remains accessible to screen readers while a dialog is open.
    <section className={styles.notice} aria-label="Not saved" aria-live="polite">
      {saves.map((save) => {
        const {
          id,
          message = 'Could not save your last change.',
          reason = '',
          text,
        } = factsOf(save);
        return (
          <FailedSaveRow
            key={id}
            {...{ message, reason, text }}
            retrying={save.state.status === 'pending'}
            onRetry={isHopeless(save.state.error) ? undefined : () => repeat(cache, save)}
            onDismiss={() => dismiss(cache, save)}
          />
        );
      })}
    </section>
  );
}

interface FailedSaveRowProps {
  message: string;
  reason: string;
  text?: string | undefined;
  retrying: boolean;
  onRetry: (() => void) | undefined;
  onDismiss: () => void;
}

function FailedSaveRow({
  message,
  reason,
  text,
  retrying,
  onRetry,
  onDismiss,
}: FailedSaveRowProps) {
  return (
    <div className={styles.row}>
      <CircleAlert className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <p role="alert" className={styles.message}>
        {message} <span className={styles.reason}>{reason}</span>
      </p>
      {onRetry && (
        <Button size="sm" variant="ghost" loading={retrying} onClick={onRetry}>
          Retry
        </Button>
      )}
      <IconButton label="Dismiss" onClick={onDismiss}>
        <X size={16} aria-hidden="true" />
      </IconButton>
      {text && <textarea readOnly className={styles.text} aria-label="Unsaved text" value={text} />}
    </div>
  );
}
