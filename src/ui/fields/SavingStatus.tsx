import { Check } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { isHopeless } from '#/api/ApiError.ts';
import { type FailingSave, useFailureText } from '#/api/failureView.ts';
import forms from '#/ui/kit/forms.module.css';
import styles from './SavingStatus.module.css';

export interface SavingStatusProps {
  /** The `useSave` of settings that save themselves. */
  saving: FailingSave & {
    isPending: boolean;
    isSuccess: boolean;
    variables: unknown;
    again: () => void;
  };
  /** Shown if it fails and the server gives no reason. */
  failed: string;
  retryLabel?: string;
}

const savedShownFor = 2000;

/** "Saving…", "Saved" for a moment, or why it failed. */
export function SavingStatus({ saving, failed, retryLabel = 'Try again' }: SavingStatusProps) {
  const line = useRef<HTMLDivElement>(null);
  const failure = useFailureText(saving, failed);
  const { isSuccess, variables: sent } = saving;
  const [over, setOver] = useState<unknown>();
  const isOver = over === sent;
  useEffect(() => {
    if (!isSuccess) return;
    const timer = setTimeout(() => setOver(sent), savedShownFor);
    return () => clearTimeout(timer);
  }, [isSuccess, sent]);
  const tryAgain = () => {
    // The button disappears; the keyboard continues from here.
    line.current?.focus();
    saving.again();
  };

  return (
    <div ref={line} tabIndex={-1} className={styles.line}>
      {/* Always rendered, so that changes in it are announced. */}
      <span role="status" className={styles.status}>
        {saving.isPending && 'Saving…'}
        {saving.isSuccess && !isOver && (
          <>
            <Check size={14} aria-hidden="true" />
            Saved
          </>
        )}
      </span>
      {failure && (
        <span role="alert" className={styles.error}>
          {failure}{' '}
          {!isHopeless(saving.error) && (
            <button type="button" className={forms.linkButton} onClick={tryAgain}>
              {retryLabel}
            </button>
          )}
        </span>
      )}
    </div>
  );
}
