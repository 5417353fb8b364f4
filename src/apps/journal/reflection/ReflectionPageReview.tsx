import type { RefObject } from 'react';
import { useAutosave } from '#/ui/autosave/useAutosave.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { WriteFailure } from '#/ui/page/WriteFailure.tsx';
import { journalDayLabel } from '../days.ts';
import shared from '../journal.module.css';
import type { ReflectionSession } from '../records.ts';
import { useEscapeKey } from '../useEscapeKey.ts';
import { savePage } from './client.ts';
import { ReflectionProgress } from './ReflectionProgress.tsx';
import styles from './reflection.module.css';
import type { ReflectionController } from './useReflectionSession.ts';

interface ReflectionPageReviewProps {
  session: ReflectionSession;
  controller: ReflectionController;
  /** Set when the reflection was discarded, so that leaving doesn't try to save the text. */
  isDiscarded: RefObject<boolean>;
  isKeeping: boolean;
  onKeep: (prose: string) => void;
}

const statusTexts = {
  untouched: 'Saved',
  saved: 'Saved',
  waiting: 'Saving…',
  saving: 'Saving…',
  failed: 'Not saved',
};

/** The text written from the conversation, which can be edited and kept. */
export function ReflectionPageReview(props: ReflectionPageReviewProps) {
  const { session, controller, isDiscarded, isKeeping, onKeep } = props;
  const { phase, startedAt = 0 } = controller.state;
  const isWriting = phase === 'synthesizing';
  const page = useAutosave({
    record: session.id,
    what: 'your page',
    value: session.prose ?? '',
    save: async (prose, id, from) => {
      if (!isDiscarded.current) controller.store(await savePage(id, { from, to: prose }));
    },
  });
  const savedFirst = (act: () => void) => async () => {
    // A failed keep is reported here, so the user can't leave while it is running.
    if (!isKeeping && (await page.flush())) act();
  };
  const back = savedFirst(controller.back);
  useEscapeKey(isWriting ? controller.stop : back);

  return (
    <section className={styles.review}>
      <h2 className={styles.reviewHeading}>
        Your page <span className={shared.quiet}>{journalDayLabel(session.session_date)}</span>
      </h2>
      {isWriting ? (
        <ReflectionProgress writing startedAt={startedAt} onStop={controller.stop} />
      ) : (
        <>
          <GrowingTextArea
            aria-label="Your page"
            rows={8}
            className={styles.prose}
            readOnly={isKeeping}
            value={page.draft}
            onChange={page.update}
          />
          <div className={shared.row}>
            <Button
              disabled={!page.draft.trim()}
              loading={isKeeping}
              onClick={savedFirst(() => onKeep(controller.savedProse()))}
            >
              Keep
            </Button>
            <Button variant="ghost" busy={isKeeping} onClick={savedFirst(controller.synthesize)}>
              Try again
            </Button>
            <Button variant="ghost" busy={isKeeping} onClick={back}>
              Back to conversation
            </Button>
            <span className={styles.saveStatus}>
              <span role="status">{statusTexts[page.status]}</span>
              {page.status === 'failed' && (
                <Button variant="ghost" size="sm" onClick={page.retry}>
                  Retry
                </Button>
              )}
            </span>
          </div>
          <WriteFailure error={page.error}>Could not save your edits.</WriteFailure>
        </>
      )}
    </section>
  );
}
