import { CircleAlert, X } from 'lucide-react';
import {
  dismissFailedSave,
  retryFailedSave,
  type ShownFailedSave,
  useFailedSaves,
} from '#/api/failedSaves.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import styles from './FailedSavesNotice.module.css';

/** The saves that failed after their screens were left. Each stays until it is saved or dismissed. */
export function FailedSavesNotice() {
  const saves = useFailedSaves();
  if (saves.length === 0) return null;
  return (
    // A live region remains accessible to screen readers while a dialog is open.
    <section className={styles.notice} aria-label="Not saved" aria-live="polite">
      {saves.map((save) => (
        <FailedSaveRow key={save.id} save={save} />
      ))}
    </section>
  );
}

function FailedSaveRow({ save }: { save: ShownFailedSave }) {
  return (
    <div className={styles.row}>
      <CircleAlert className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <p role="alert" className={styles.message}>
        {save.message} <span className={styles.reason}>{save.reason}</span>
      </p>
      <Button
        size="sm"
        variant="ghost"
        loading={save.retrying}
        onClick={() => retryFailedSave(save)}
      >
        Retry
      </Button>
      <IconButton label="Dismiss" onClick={() => dismissFailedSave(save.id)}>
        <X size={16} aria-hidden="true" />
      </IconButton>
      {save.text && (
        <textarea readOnly className={styles.text} aria-label="Unsaved text" value={save.text} />
      )}
    </div>
  );
}
