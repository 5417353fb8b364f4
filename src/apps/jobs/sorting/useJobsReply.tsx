import { useRef, useState } from 'react';
import { type FailingWrite, useFailureText } from '#/api/failureView.ts';
import type { CompanyTrackingCardProps } from '#/ui/app/reply.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { FailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';

const couldNotSave = 'Could not save all changes. Try again.';

export type JobsReply = Omit<CompanyTrackingCardProps, 'block'>;

/**
 * Saves a card's choices in Jobs, then sends a reply to the chat. The task does the saving with `write`,
 * and returns the text of the reply.
 */
export function useJobsReply({ send, disabled }: JobsReply, write: FailingWrite) {
  useFailureText(write, couldNotSave);
  const isRunning = useRef(false);
  const [busy, setBusy] = useState(false);
  const [failure, setFailure] = useState<string>();
  /** The reply about what this card has saved. */
  const [saved, setSaved] = useState<string>();

  const run = async (task: () => Promise<string>) => {
    if (isRunning.current) return;
    isRunning.current = true;
    setBusy(true);
    setFailure(undefined);
    let failureText = couldNotSave;
    try {
      const reply = await task();
      setSaved(reply);
      failureText = 'Saved in Jobs. Could not send your reply.';
      if (!(await send?.(reply))) setFailure(failureText);
    } catch {
      setFailure(failureText);
    }
    isRunning.current = false;
    setBusy(false);
  };

  const feedback = failure && (
    <div className={look.row}>
      <FailureLine>{failure}</FailureLine>
      {saved && (
        <Button
          variant="ghost"
          size="sm"
          disabled={disabled || !send}
          onClick={() => run(async () => saved)}
        >
          Send reply again
        </Button>
      )}
    </div>
  );
  return { run, busy, saved, feedback };
}
