/*
 * Shows the page written from the conversation and saves edits to it by itself. Each way onward
 * (keeping it, having it written again or going back) first waits for the latest edit to be saved.
 * While the text is being written, progress takes the place of the editor.
 */
import type { RefObject } from 'react';
import { isHopeless } from '#/api/ApiError.ts';
import { useStableCallback } from '#/platform/useStableCallback.ts';
import { useSelfSaving } from '#/ui/fields/useSelfSaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { GrowingTextArea } from '#/ui/kit/GrowingTextArea.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { journalDayLabel } from '../days.ts';
import shared from '../journal.module.css';
import type { ReflectionSession } from '../records.ts';
import { useEscapeKey } from '../useEscapeKey.ts';
import { useSavePage } from './client.ts';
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

/** The text written from the conversation, which can be edited and kept. */
export function ReflectionPageReview(props: ReflectionPageReviewProps) {
  const { session, controller, isDiscarded, isKeeping, onKeep } = props;
  const isWriting = controller.state.phase === 'synthesizing';
  const saving = useSavePage(session);
  const page = useSelfSaving(session.prose ?? '', {
    ...saving,
    // The ref is read when a save starts, not when the component renders, so a save on leaving
    // notices a discard from just before. It then resolves to true without sending a request.
    mutateAsync: async (edit, options) => isDiscarded.current || saving.mutateAsync(edit, options),
  });
  // Wraps an action so that it runs only after saveNow has reported success. If saving fails, the
  // user stays here with the text and the error. The action is also skipped while the page is
  // being kept.
  const savedFirst = (act: () => void) => async () => {
    // A failed keep is reported here, so the user can't leave while it is running.
    if (!isKeeping && (await page.saveNow())) act();
  };
  const back = savedFirst(controller.back);
  // With what was typed while the text was being saved.
  const keep = useStableCallback(() => onKeep(page.text));
  // Text that was typed but not yet sent counts as saving. Without it, the status would say
  // "Saved" between a keystroke and its request.
  const isSaving = saving.isPending || page.isUnsent;
  // Escape has two meanings: it stops the writing while that is running, and otherwise goes back
  // to the conversation once the edits are saved.
  useEscapeKey(isWriting ? controller.stop : back);

  // The text is read-only while it is being kept, so nothing typed in the meantime can be lost. An
  // error takes precedence over "Saving…" in the status, and Retry is left out for errors that
  // isHopeless recognizes. "Keep" needs more than white space.
  return (
    <section className={styles.review}>
      <h2 className={styles.reviewHeading}>
        Your page <span className={shared.quiet}>{journalDayLabel(session.session_date)}</span>
      </h2>
      {isWriting ? (
        <ReflectionProgress writing onStop={controller.stop} />
      ) : (
        <>
          <GrowingTextArea
            aria-label="Your page"
            rows={8}
            className={styles.prose}
            readOnly={isKeeping}
            value={page.text}
            onChange={page.change}
            {...page.handlers}
          />
          <div className={shared.row}>
            <Button disabled={!page.text.trim()} loading={isKeeping} onClick={savedFirst(keep)}>
              Keep
            </Button>
            <Button variant="ghost" busy={isKeeping} onClick={savedFirst(controller.synthesize)}>
              Try again
            </Button>
            <Button variant="ghost" busy={isKeeping} onClick={back}>
              Back to conversation
            </Button>
            <span className={styles.saveStatus}>
              <span role="status">
                {saving.error ? 'Not saved' : isSaving ? 'Saving…' : 'Saved'}
              </span>
              {Boolean(saving.error) && !isHopeless(saving.error) && (
                <Button variant="ghost" size="sm" onClick={saving.again}>
                  Retry
                </Button>
              )}
            </span>
          </div>
          <SaveFailure saving={saving}>Could not save your edits.</SaveFailure>
        </>
      )}
    </section>
  );
}
