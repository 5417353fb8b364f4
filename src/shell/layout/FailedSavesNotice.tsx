import { useQueryClient } from '@tanstack/react-query';
import { CircleAlert, X } from 'lucide-react';
import { useState } from 'react';
import { isHopeless } from '#/api/ApiError.ts';
import { useUnsaidFailures, wordsOf } from '#/api/failureView.ts';
import { dismiss, factsOf, repeat, type Save } from '#/api/saves.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { groupBy } from '#/ui/kit/groupBy.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { plural } from '#/ui/kit/plural.ts';
import styles from './FailedSavesNotice.module.css';

/**
 * What failed to save, and nobody on the page says so. Each stays until it is saved or dismissed, and what
 * would be said in the same words is said once.
 */
export function FailedSavesNotice() {
  const saves = useUnsaidFailures();
  const [showsAll, setShowsAll] = useState(false);
  if (saves.length === 0) return null;
  const alike = groupBy(saves, wordsOf);
  // Many at once must not cover half a phone.
  const shown = showsAll || alike.size <= 3 ? alike.size : 2;
  return (
    // A live region remains accessible to screen readers while a dialog is open.
    <section className={styles.notice} aria-label="Not saved" aria-live="polite">
      {[...alike].slice(0, shown).map(([words, saves]) => (
        <FailedSaves key={words} saves={saves} />
      ))}
      {shown < alike.size && (
        <Button size="sm" variant="link" className={styles.more} onClick={() => setShowsAll(true)}>
          {alike.size - shown} more not saved
        </Button>
      )}
    </section>
  );
}

function FailedSaves({ saves }: { saves: readonly Save[] }) {
  const cache = useQueryClient();
  const {
    message = 'Could not save your last change.',
    reason,
    text,
  } = saves.map(factsOf)[0] ?? {};
  const retriable = saves.filter(({ state }) => !isHopeless(state.error));
  return (
    <div className={styles.row}>
      <CircleAlert className={styles.icon} size={16} strokeWidth={1.75} aria-hidden="true" />
      <p role="alert" className={styles.message}>
        {message} {saves.length > 1 && `(${plural(saves.length, 'change')})`}
        <span className={styles.reason}>{reason}</span>
      </p>
      {retriable.length > 0 && (
        <Button
          size="sm"
          variant="ghost"
          loading={retriable.some(({ state }) => state.status === 'pending')}
          onClick={() => retriable.map((save) => repeat(cache, save))}
        >
          Retry
        </Button>
      )}
      <IconButton label="Dismiss" onClick={() => saves.map((save) => dismiss(cache, save))}>
        <X size={16} aria-hidden="true" />
      </IconButton>
      {text && <textarea readOnly className={styles.text} aria-label="Unsaved text" value={text} />}
    </div>
  );
}
