/*
 * Keeps the follow-up of a chat and the history of its runs, and applies the changes that users,
 * the agent and the scheduler make. A change is worked out from the stored follow-up, planned anew
 * where its times may differ, written under a revision, and told to the chat as an event; queueing
 * a due run tells nothing. Deleting only sets a status, so the id and the revision count survive
 * until a later save restores it. Callers that act for a client call from() first, because the
 * changing methods don't compare revisions themselves.
 */
import { randomUUID } from 'node:crypto';
import { isDeepStrictEqual } from 'node:util';
import {
  type ChatFollowUp,
  canSkipNextRun,
  type FollowUpAction,
  type FollowUpFields,
  hasRunFailed,
  pickFollowUpFields,
} from '#/apps/chat/followUps/records.ts';
import type { ChatEvent, FollowUpRun } from '#/apps/chat/records.ts';
import { found, Refusal, type Services } from '../../family.ts';
import type { Store } from '../../store.ts';
import { addChatEvent, chatOf, messagesOf } from '../chats.ts';
import { planOf } from './schedule.ts';

/**
 * The chat id is stored as well, so that code listing all follow-ups of an owner can tell which
 * chat each belongs to.
 */
type Stored = ChatFollowUp & { session_id: string };

/** By chat id. */
export const followUpsOf = (store: Store, owner: string) =>
  store.records<Stored>('chat-follow-ups', owner);

/** The one follow-up that a chat can have, and its runs. */
export class FollowUp {
  private readonly services: Services;
  private readonly owner: string;
  private readonly chatId: string;
  private readonly actor: ChatEvent['actor'];
  private readonly storedRuns;

  constructor(
    services: Services,
    owner: string,
    chatId: string,
    actor: FollowUp['actor'] = 'user',
  ) {
    this.services = services;
    this.owner = owner;
    this.chatId = chatOf(services.store, owner, chatId).id;
    this.actor = actor;
    this.storedRuns = services.store.records<FollowUpRun>(`chat-follow-up-runs/${chatId}`, owner);
  }

  /**
   * This also returns a deleted follow-up; living() is the variant that leaves it out.
   */
  find = (): ChatFollowUp | undefined =>
    followUpsOf(this.services.store, this.owner).get(this.chatId);

  /** Newest first. */
  runs = (): FollowUpRun[] => this.storedRuns.list().reverse();

  /** Rejects a write based on an older revision; 0 means that there was no follow-up. */
  from(revision: number): this {
    // If two clients have read revision 3 and one of them saves, the stored revision is 4 and the
    // other is refused with 409.
    if (revision === (this.find()?.revision ?? 0)) return this;
    throw new Refusal(409, 'This follow-up has changed.');
  }

  /** A paused follow-up stays paused, a deleted one is restored. */
  save(fields: FollowUpFields): ChatFollowUp {
    if (chatOf(this.services.store, this.owner, this.chatId).read_only) {
      throw new Refusal(422, 'This chat is read-only.');
    }
    const before = this.find();
    const status = before?.status === 'paused' ? 'paused' : 'active';
    // A deleted follow-up never matches here, because its new status is 'active', so restoring it
    // always plans from now. The schedule is compared by content, as the one from a request is a
    // different object.
    const keepsTimes =
      before?.status === status && isDeepStrictEqual(before.schedule, fields.schedule);
    const changed = { ...pickFollowUpFields(fields), status } as const;
    // With an unchanged schedule, a skipped run stays skipped and a due one stays due.
    const saved = this.write(keepsTimes ? { ...before, ...changed } : this.planned(changed));
    this.tell('saved', saved.schedule_summary);
    return saved;
  }

  remove(): ChatFollowUp {
    // Planning with this status empties the next runs, so nothing more falls due.
    const deleted = this.write(this.planned({ ...this.living(), status: 'deleted' }));
    for (const run of this.runs()) {
      // Deleted follow-ups are still listed when due runs are started, so a run left as queued
      // would begin after all.
      if (run.status === 'queued') this.changeRun(run, { status: 'skipped' });
    }
    this.tell('deleted');
    return deleted;
  }

  act(action: FollowUpAction): ChatFollowUp {
    // A refused action throws in after(), before a new revision or an event is written.
    const changed = this.write(this.after(action, this.living()));
    this.tell(action);
    return changed;
  }

  /** Queues a single run for all that are due, however many were missed. */
  queueDueRun(): FollowUpRun {
    const followUp = this.living();
    // The user has changed nothing, so an undo that is being offered must stay valid.
    this.write(this.planned(followUp), followUp.revision);
    // This still reads the follow-up from before the write, so the run gets the earliest missed
    // time. With runs missed on 9, 10 and 11 March, it is scheduled for the 9th while the plan
    // moves on to the 12th.
    return this.addRun({ scheduled_at: followUp.next_run_at ?? this.now() });
  }

  private addRun(given: Pick<FollowUpRun, 'scheduled_at'> & Partial<FollowUpRun>): FollowUpRun {
    const id = randomUUID();
    const run = { id, session_id: this.chatId, message_id: null, summary: '', error: '' };
    // The given fields come last, so a skipped run can replace the status 'queued'.
    return this.storedRuns.save(id, { ...run, status: 'queued', ...given });
  }

  /** Updates the run, also in the message that started it. */
  changeRun(run: FollowUpRun, change: Partial<FollowUpRun>): FollowUpRun {
    // The whole run is saved from what the caller passes, so pass the latest version: an older one
    // would undo changes made since.
    const scheduled_run = { ...run, ...change };
    const messages = messagesOf(this.services.store, this.owner, this.chatId);
    const message = messages.get(scheduled_run.message_id ?? '');
    if (message) messages.save(message.id, { ...message, attachments: { scheduled_run } });
    return this.storedRuns.save(run.id, scheduled_run);
  }

  private after(action: FollowUpAction, followUp: ChatFollowUp) {
    if (action === 'pause') return this.planned({ ...followUp, status: 'paused' });
    if (action === 'resume') {
      // Planning starts from now, so runs that would have fallen in the pause are not made up for.
      let resumed = this.planned({ ...followUp, status: 'active' });
      // A run that was skipped before the pause stays skipped.
      for (const { status, scheduled_at } of this.storedRuns.list()) {
        // The comparison uses the plan as moved so far. If the runs of 9 and 10 March were both
        // skipped, the first match moves it to the 10th and the second to the 11th.
        if (status !== 'skipped' || scheduled_at !== resumed.next_run_at) continue;
        resumed = this.planned(resumed, scheduled_at);
      }
      return resumed;
    }
    if (action === 'retry') {
      if (!hasRunFailed(this.runs()[0])) throw new Refusal(422, 'The last run did not fail.');
      // The retry is an extra run due now; the planned times stay as they are.
      this.addRun({ scheduled_at: this.now() });
      return followUp;
    }
    const skipped = canSkipNextRun(followUp) && followUp.next_run_at;
    if (!skipped) throw new Refusal(422, 'There is no run to skip.');
    // The skipped time is kept as a run, where resuming looks for it.
    this.addRun({ scheduled_at: skipped, status: 'skipped' });
    // Planning after the skipped time rather than after now is what drops that run from the plan.
    return this.planned(followUp, skipped);
  }

  /**
   * Takes the runs strictly later than the given instant. A paused or deleted follow-up keeps its
   * summary but has no next runs.
   */
  private planned(followUp: FollowUpFields & Pick<ChatFollowUp, 'status'>, after = this.now()) {
    const plan = planOf(followUp.schedule, after);
    const next_runs = followUp.status === 'active' ? plan.next_runs : [];
    const next_run_at = next_runs[0] ?? null;
    return { ...followUp, schedule_summary: plan.summary, next_runs, next_run_at };
  }

  /**
   * Without a given revision the stored one goes up by one, and the first write gets 1. The id is
   * taken over from the stored follow-up, a deleted one included.
   */
  private write(
    followUp: Omit<ChatFollowUp, 'id' | 'revision'>,
    revision = (this.find()?.revision ?? 0) + 1,
  ): ChatFollowUp {
    const id = this.find()?.id ?? randomUUID();
    const stored = { ...followUp, id, revision, session_id: this.chatId };
    return followUpsOf(this.services.store, this.owner).save(this.chatId, stored);
  }

  private living(): ChatFollowUp {
    const followUp = this.find();
    return found(followUp?.status === 'deleted' ? undefined : followUp, 'Follow-up');
  }

  private tell(action: string, schedule?: string): void {
    // Without a schedule the key is left out instead of being set to undefined.
    const detail = { action, ...(schedule && { schedule }) };
    const event = { kind: 'followup', actor: this.actor, detail };
    addChatEvent(this.services, this.owner, this.chatId, event);
  }

  private now = () => this.services.now().toISOString();
}

/** The message that starts a run. */
export const openingOf = ({ id, instructions }: ChatFollowUp) =>
  `[Scheduled follow-up ${id}]\n${instructions}`;

/** The settings of a follow-up that reports every run in the inbox. */
export const inInbox = {
  notification_mode: 'always',
  condition: '',
  channel: 'inbox',
  recipient_email: null,
  notify_on_failure: true,
} as const satisfies Partial<FollowUpFields>;
