/*
 * Tells the user how the saving of a draft stands: a status word at all times, and a notice with
 * choices when there is an error. Both parts only read the draft's state; retrying and reloading
 * are left to the caller's callbacks.
 */
import { Check } from 'lucide-react';
import { useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { type DraftState, draftAsText } from './DraftKeeper.ts';
import styles from './NotePage.module.css';

/**
 * Pending and saving read alike, so the text doesn't flicker when a waiting change is sent.
 */
const words = { saved: 'Saved', pending: 'Saving…', saving: 'Saving…', error: 'Not saved' };

export function SaveIndicator({ status }: Pick<DraftState, 'status'>) {
  return (
    <span role="status" className={styles.indicator} data-status={status}>
      {status === 'saved' && <Check size={14} aria-hidden="true" />}
      {words[status]}
    </span>
  );
}

interface SaveFailureProps {
  draft: DraftState;
  onRetry: () => void;
  onReload: () => void;
}

/**
 * The error text is the key, so a different message mounts a new notice, open even if the last one
 * was dismissed. The same message stays dismissed until the error has cleared in between.
 */
export const SaveFailure = (props: SaveFailureProps) =>
  props.draft.error && <OpenFailure key={props.draft.error} {...props} />;

/** While it is closed, the header still says "Not saved". */
function OpenFailure({ draft, onRetry, onReload }: SaveFailureProps) {
  const [isClosed, setIsClosed] = useState(false);
  if (isClosed) return null;
  return (
    <div className={styles.failure}>
      <Notice tone="error">
        {draft.error}
        <div className={styles.choices}>
          {!draft.isRefused && (
            <Button variant="ghost" size="sm" onClick={onRetry}>
              Retry
            </Button>
          )}
          <CopyButton text={draftAsText(draft)} label="Copy draft" asButton />
          <Button variant="ghost" size="sm" onClick={onReload}>
            Reload saved version
          </Button>
          <Button variant="ghost" size="sm" onClick={() => setIsClosed(true)}>
            Dismiss
          </Button>
        </div>
      </Notice>
    </div>
  );
}
