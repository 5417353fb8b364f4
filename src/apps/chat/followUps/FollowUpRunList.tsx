/*
 * Lists a follow-up's earlier runs, with links to their replies and a retry for the latest one.
 * The list grows as more is shown, and loading, failure and an empty list each have their own
 * text. Opening a run tells the caller first, then either scrolls to the reply on the page or lets
 * the link navigate to it.
 */
import type { MouseEvent } from 'react';
import { Link } from 'react-router';
import { backFromDialog } from '#/ui/frame/pageHistory.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { useGrowingList } from '#/ui/page/useGrowingList.tsx';
import type { FollowUpRun } from '../records.ts';
import { useLastingFailure } from '../useLastingFailure.ts';
import { FollowUpRunStatus } from './FollowUpRunStatus.tsx';
import parts from './parts.module.css';
import { formatDateTimeInZone, hasRunFailed } from './records.ts';
import type { FollowUpController } from './useFollowUpController.ts';

interface RunActions {
  busy: boolean;
  /** Without it, no retry is offered. */
  onRetry: (() => void) | undefined;
  /**
   * Called on each click on Open run, before it is known to the caller whether the page scrolls or
   * navigates.
   */
  onOpen: () => void;
}

/**
 * Only the run at index 0 is given onRetry, since the index serves as the condition: 0 is falsy
 * and passes it on, while 1 and above pass undefined. An older run that failed therefore shows its
 * status without a button.
 */
export function FollowUpRunList({
  read,
  onRetry,
  ...actions
}: RunActions & { read: FollowUpController['runs'] }) {
  const { shown, end } = useGrowingList(read.data?.length ?? 0);
  // Replaces the query's own isError, which is why Loaded gets an object built by hand and not the
  // query itself.
  const isError = Boolean(useLastingFailure(read));
  return (
    <section aria-label="Previous runs" className={parts.section}>
      <h3 className={parts.heading}>Previous runs</h3>
      <Loaded
        read={{ data: read.data, isError, refetch: read.refetch }}
        loading="Loading previous runs…"
        failed="Could not load previous runs."
        canRetry
      >
        {(runs) =>
          runs.length ? (
            runs
              .slice(0, shown)
              .map((run, index) => (
                <Run key={run.id} run={run} onRetry={index ? undefined : onRetry} {...actions} />
              ))
          ) : (
            <p className={parts.note}>No runs yet. Replies will appear in this chat.</p>
          )
        }
      </Loaded>
      {end}
    </section>
  );
}

function Run({ run, busy, onRetry, onOpen }: RunActions & { run: FollowUpRun }) {
  const open = async (event: MouseEvent) => {
    // Looked up before anything closes. If the reply isn't on the page there is no anchor, and the
    // link is left to follow its path.
    const anchor = document.getElementById(`scheduled-run-${run.id}`);
    onOpen();
    if (!anchor) return;
    // Has to come before the await: once the handler yields, the link has already acted on the
    // click.
    event.preventDefault();
    // On a phone, leaving the dialog's history entry scrolls the page back to where it was.
    await backFromDialog();
    // Waits for the next frame, so that the smooth scroll starts after the history step and isn't
    // undone by it.
    requestAnimationFrame(() => anchor.scrollIntoView({ behavior: 'smooth', block: 'center' }));
  };
  // The fragment matches the id that is looked up above, so the link names the same reply when
  // opened in a new tab.
  const path = `/chat/${encodeURIComponent(run.session_id)}#scheduled-run-${encodeURIComponent(run.id)}`;
  return (
    <article className={parts.box}>
      <strong>{formatDateTimeInZone(run.scheduled_at)}</strong>
      <FollowUpRunStatus run={run} />
      {run.notification_status === 'failed' && (
        <p className={parts.warning}>
          The reply finished, but notification delivery failed. Retrying the reply will run the task
          again.
        </p>
      )}
      {run.notification_status === 'pending' && <p className={parts.note}>Notification pending</p>}
      <div className={parts.buttons}>
        {run.message_id && (
          <Button asChild variant="ghost" size="sm">
            <Link to={path} onClick={open}>
              Open run
            </Link>
          </Button>
        )}
        {onRetry && hasRunFailed(run) && (
          <Button variant="ghost" size="sm" busy={busy} onClick={onRetry}>
            Retry run
          </Button>
        )}
      </div>
    </article>
  );
}
