/*
 * Writes sample follow-ups into two sample chats by using the ordinary methods with services set
 * to past moments. This way the plans, revisions and chat events come about as they would in use.
 * The order of the calls matters: a follow-up must be saved before its runs are added, and the
 * runs go from oldest to newest.
 */
import type { FollowUpRun } from '#/apps/chat/records.ts';
import { found, type Sample, type Services } from '../../family.ts';
import { asAt, sampleDays } from '../../sampling.ts';
import { addMessage } from '../chats.ts';
import type { Written } from '../reply.ts';
import { addAnswer } from '../runs.ts';
import { sampleChatTitled } from '../sampleChats.ts';
import { loadingOf } from '../skills/sample.ts';
import { FollowUp, inInbox, openingOf } from './followUps.ts';
import { scheduleOf } from './schedule.ts';

/** A weekly follow-up whose last run has failed, and a paused one. */
export const writeSampleFollowUps: Sample = (services, owner) => {
  // The first argument counts days back, so -1 is tomorrow.
  const { at } = sampleDays(services);
  const timezone = services.zone;

  const bicycle = sampleChatTitled(services, owner, 'Which bicycle for the quay').id;
  // Saved three days before its first run. The weekday is taken from the start, so the runs 16, 9
  // and 2 days ago lie a week apart, as the schedule says.
  new FollowUp(asAt(services, at(19, '18:00')), owner, bicycle, 'agent').save({
    ...inInbox,
    title: 'Watch the bicycle’s price',
    instructions: 'Look up the price of the bicycle, new and used, and compare it with last week.',
    notification_mode: 'conditional',
    condition: 'It costs less than 600.',
    schedule: scheduleOf({ frequency: 'weekly', starts_at: at(16, '09:00'), timezone }),
  });
  const run = (daysAgo: number, result: Partial<FollowUpRun>, content: string) =>
    addPastRun(services, owner, bicycle, at(daysAgo, '09:00'), result, {
      ...loadingOf(services, owner, 'shopping'),
      content,
    });
  run(
    16,
    { outcome: 'quiet', summary: 'Still 649.' },
    'Nothing has moved: **649** new, and no used one in your size.',
  );
  run(
    9,
    { outcome: 'notified', notification_status: 'sent', summary: 'A used one for 480.' },
    'A used one in your size is offered for **480**, two years old. New it is still 649.',
  );
  // Added last, so this is the run that a retry looks at. Its status replaces the 'completed' that
  // past runs get otherwise.
  run(
    2,
    { status: 'failed', outcome: 'failed', error: 'The shop’s page did not answer.' },
    'I could not reach the shop this week.',
  );

  const plants = sampleChatTitled(services, owner, 'Plants for a windy balcony').id;
  new FollowUp(asAt(services, at(2, '19:00')), owner, plants, 'agent').save({
    ...inInbox,
    title: 'Water the balcony',
    instructions: 'Remind me to water the pots, unless it has rained.',
    schedule: scheduleOf({ frequency: 'daily', every: 3, starts_at: at(-1, '19:30'), timezone }),
  });
  // No actor is given, so the pause counts as the user's, whereas the agent saved the follow-up.
  new FollowUp(asAt(services, at(1, '08:10')), owner, plants).act('pause');
};

/** For a sample: a finished run, with its messages in the chat. The next run is scheduled after it. */
export function addPastRun(
  services: Services,
  owner: string,
  chatId: string,
  at: string,
  result: Partial<FollowUpRun>,
  reply: Partial<Written>,
): void {
  const then = asAt(services, at);
  // The clock of these services stands at the time of the run, so planning moves on to the first
  // run after it.
  const followUp = new FollowUp(then, owner, chatId);
  const content = openingOf(found(followUp.find(), 'Follow-up'));
  // The message has to exist before the run is changed, because changeRun attaches the run to the
  // message whose id it is given.
  const message_id = addMessage(then, owner, chatId, { role: 'user', content }).id;
  const ended = { message_id, scheduled_at: at, started_at: at };
  // The result is spread last and may replace the status. The scheduled time is set explicitly,
  // whatever time the queued run was given.
  followUp.changeRun(followUp.queueDueRun(), { ...ended, status: 'completed', ...result });
  // The answer is dated 40 seconds after the start of the run.
  addAnswer(then, owner, chatId, reply, new Date(Date.parse(at) + 40_000).toISOString());
}
