import { useFailureText } from '#/api/failureView.ts';
import { useWork } from '#/api/useSave.ts';
import type { CompanyTrackingCardProps } from '#/ui/app/reply.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { type CompanyMove, useMoveCompanies } from '../client.ts';
import { FailureLine, SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';

const notSent = 'Saved in Jobs. Could not send your reply.';

export type JobsReply = Omit<CompanyTrackingCardProps, 'block'>;

/** Saves a card's choices in Jobs, then sends a reply to the chat. */
export function useJobsReply({ id, send, disabled }: JobsReply) {
  const sending = useWork(
    async (text: string) => {
      if (!(await send?.(text))) throw new Error(notSent);
    },
    { changes: [] },
  );
  // The reply need not wait for the catalogue.
  const moving = useMoveCompanies({ waitsForReads: false, source: `moves of ${id}` });
  const failure = useFailureText(sending, notSent);
  return {
    /** Forgets what was refused, and sends the reply even if the user has left the chat by then. */
    move: (moves: readonly CompanyMove[], reply: string) => {
      moving.reset();
      moving.mutateAsync(moves).then(
        () => sending.mutate(reply),
        () => {},
      );
    },
    /** Also while it waits for the network: the reply is sent only once. */
    busy: moving.isPending || sending.isPending,
    /** The reply about what this card has saved. */
    saved: sending.variables,
    feedback: (
      <>
        <SaveFailureLine saving={moving}>Could not save all changes. Try again.</SaveFailureLine>
        {failure && (
          <div className={look.row}>
            <FailureLine>{failure}</FailureLine>
            <Button variant="ghost" size="sm" disabled={disabled || !send} onClick={sending.again}>
              Send reply again
            </Button>
          </div>
        )}
      </>
    ),
  };
}
