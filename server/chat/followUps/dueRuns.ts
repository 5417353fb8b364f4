/*
 * Queues the due runs of one owner, starts at most one of them, and records how it ended. A pass
 * goes through the follow-ups in turn: it queues what is due, marks interrupted runs as stopped,
 * and begins a waiting run if no chat of the owner is busy. The result and the notifications are
 * settled later, when the started run calls back.
 */
import type { ChatFollowUp } from '#/apps/chat/followUps/records.ts';
import type { FollowUpRun } from '#/apps/chat/records.ts';
import type { Services } from '../../family.ts';
import { chatsOf } from '../chats.ts';
import { isRunning, startRun } from '../runs.ts';
import { type Moves, say, think } from '../script.ts';
import { FollowUp, followUpsOf, openingOf } from './followUps.ts';

/** The small server has no scheduler: it looks for due runs when their user's chats are requested. */
export function startDueRuns(services: Services, owner: string): void {
  const { store } = services;
  const now = services.now().toISOString();
  // Busy means any chat of this owner, not just the one with the follow-up, so scheduled runs
  // don't start beside an ordinary reply.
  let isBusy = chatsOf(store, owner)
    .list()
    .some(({ id }) => isRunning(store, id));

  for (const stored of followUpsOf(store, owner).list()) {
    const followUp = new FollowUp(services, owner, stored.session_id);
    // This comes before the runs are listed, so a run queued here can start in the same pass.
    // Paused and deleted follow-ups have no next run and are passed over.
    if (stored.next_run_at && stored.next_run_at <= now) followUp.queueDueRun();
    // Reversing the newest-first list lets the run that has waited longest begin first.
    for (const run of followUp.runs().reverse()) {
      // It was interrupted when the server stopped.
      if (run.status === 'running' && !isRunning(store, run.session_id)) {
        followUp.changeRun(run, { status: 'stopped' });
      }
      if (run.status === 'queued' && !isBusy) {
        begin(services, owner, stored, run);
        // Further queued runs keep their status until a later request finds the chats idle.
        isBusy = true;
      }
    }
  }
}

function begin(services: Services, owner: string, stored: ChatFollowUp, queued: FollowUpRun) {
  const followUp = new FollowUp(services, owner, queued.session_id);
  const { message } = startRun(services, owner, queued.session_id, {
    content: openingOf(stored),
    scheduled_run: queued,
    script: { reply: () => replyTo(stored) },
    // This reads the run assigned below, so it must not be called before startRun has returned.
    // That version carries the message id, through which changeRun also updates the opening
    // message.
    onEnd: (end) => followUp.changeRun(run, resultOf(services, stored, end)),
  });
  const run = followUp.changeRun(queued, {
    status: 'running',
    message_id: message.id,
    started_at: message.created_at,
  });
}

function* replyTo({ title, notification_mode }: ChatFollowUp): Moves {
  yield think('This is a scheduled run. A script can come back on time, and no more.');
  yield say(`It is time for “${title}”. A full server would carry out the instructions now.`);
  if (notification_mode === 'conditional') {
    yield say('I cannot judge your condition, so this run stays quiet.');
  }
}

/**
 * A stop is looked at before a failure and notifies nobody. After a normal end, both 'never' and
 * 'conditional' give a quiet outcome.
 */
function resultOf(
  services: Services,
  { title, notification_mode, notify_on_failure, channel }: ChatFollowUp,
  { stopped, failed }: { stopped: boolean; failed: boolean },
): Partial<FollowUpRun> {
  if (stopped) return { status: 'stopped' };
  if (failed) {
    if (notify_on_failure) services.say(`Notification (inbox): “${title}” has failed.`);
    return { status: 'failed', outcome: 'failed', error: 'The script failed.' };
  }
  const ended = { status: 'completed', summary: 'A script answered this run.' } as const;
  if (notification_mode !== 'always') return { ...ended, outcome: 'quiet' };
  services.say(`Notification (${channel}): “${title}” has run.`);
  return { ...ended, outcome: 'notified', notification_status: 'sent' };
}
