import { Check } from 'lucide-react';
import { useRef } from 'react';
import forms from '#/ui/kit/forms.module.css';
import styles from './AutosaveStatus.module.css';
import type { AutosaveState } from './autosaveQueue.ts';

export interface AutosaveStatusProps extends AutosaveState {
  retry: () => void;
  retryLabel?: string;
}

/** Shows the state of a queue: `<AutosaveStatus {...queue} />`. */
export function AutosaveStatus({
  status,
  error,
  retry,
  retryLabel = 'Try again',
}: AutosaveStatusProps) {
  const line = useRef<HTMLDivElement>(null);
  const tryAgain = () => {
    // The button disappears during the retry; the keyboard continues from here.
    line.current?.focus();
    retry();
  };

  return (
    <div ref={line} tabIndex={-1} className={styles.line}>
      {/* Always rendered, so that changes in it are announced. */}
      <span role="status" className={styles.status}>
        {status === 'saving' && 'Saving…'}
        {status === 'saved' && (
          <>
            <Check size={14} aria-hidden="true" />
            Saved
          </>
        )}
      </span>
      {status === 'error' && (
        <span role="alert" className={styles.error}>
          {error}{' '}
          <button type="button" className={forms.linkButton} onClick={tryAgain}>
            {retryLabel}
          </button>
        </span>
      )}
    </div>
  );
}
