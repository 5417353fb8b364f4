/*
 * Shows how the weekly check of the watched companies stands, above fixed terms for when it
 * reports. The profile decides what appears: with a recorded chat, `Schedule` reads the follow-up
 * and the runs of that chat; without one, a link sends the set-up prompt to the assistant.
 */
import { Link } from 'react-router';
import { ChatPromptLink } from '#/apps/chat/shared/ChatPromptLink.tsx';
import { type FollowUpRun, useFollowUpAndRuns } from '#/apps/chat/shared/followUp.ts';
import { formatWeekdayDateTime } from '#/ui/dates/clock.ts';
import { classes } from '#/ui/kit/classes.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { useJobsProfile } from '../client.ts';
import { FailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import styles from './WeeklyCheckCard.module.css';

/**
 * The final request matters to this card: it switches from the link to the schedule only once the
 * profile has a `watch_chat_session`.
 */
const setUpPrompt =
  'Set up weekly checking for my watched companies. Find and save any missing careers pages. Schedule a follow-up on Mondays at 08:00 in my timezone, alert only when a new role fits my flags, places, pay, rules and kept corrections, and record this chat as my watch session in Jobs.';

/** The assistant's weekly check of the watched companies. It is the follow-up of a chat. */
export function WeeklyCheckCard() {
  const { data: profile, isError } = useJobsProfile();

  // The profile is tested before the error, so settings that are already loaded stay in view if a
  // later read fails.
  const state = () => {
    if (profile?.watch_chat_session) return <Schedule chat={profile.watch_chat_session} />;
    if (profile) {
      return (
        <ChatPromptLink send className={look.link} text={setUpPrompt}>
          Set up weekly checking
        </ChatPromptLink>
      );
    }
    if (isError) return <FailureLine>Could not load checking settings.</FailureLine>;
    return <p className={look.subtle}>Loading checking settings…</p>;
  };

  return (
    <Panel name="Checking">
      {state()}
      <dl className={styles.terms}>
        <dt>Tell me when</dt>
        <dd>
          A new role has no issue flags, is in a place you can take now, and respects your kept
          corrections.
        </dd>
        <dt>Nearly fits</dt>
        <dd>In the weekly summary only</dd>
      </dl>
    </Panel>
  );
}

function Schedule({ chat }: { chat: string }) {
  const { followup: stored, item, runs } = useFollowUpAndRuns(chat);
  // A deleted follow-up counts as none, which hides its summary and next run. `stored` is still
  // used for the timezone, so the last run keeps being shown in the zone it was scheduled in.
  const followup = stored?.status === 'deleted' ? null : stored;
  const timeText = (moment: string) => formatWeekdayDateTime(moment, stored?.schedule.timezone);
  const next = dotted(
    followup?.status === 'paused' && 'Paused',
    followup?.next_run_at && `Next: ${timeText(followup.next_run_at)}`,
  );
  // Taken as the latest run, so the runs must arrive newest first.
  const last = runs.data?.[0];

  // A known follow-up wins over any read state. A deleted one falls through to 'No active weekly
  // check'.
  const summary = () => {
    if (followup) return followup.schedule_summary;
    if (item.isLoadingError) return 'Could not read the schedule';
    return item.isPending ? 'Loading schedule…' : 'No active weekly check';
  };
  // A run that has not started yet is dated by its scheduled time.
  const lastCheck = () => {
    if (runs.isLoadingError) return 'Could not read the last check.';
    if (last)
      return dotted(
        `Last check: ${timeText(last.started_at ?? last.scheduled_at)}`,
        resultOf(last),
      );
    // An empty list of runs, or an item known to be null, proves that there was no check. While
    // both are still undefined the result is false and the line stays empty, rather than claiming
    // that nothing has run.
    const isKnown = runs.data !== undefined || item.data === null;
    return isKnown && 'No check has run yet.';
  };

  return (
    <div className={look.tight}>
      <p className={look.spread}>
        <b>{summary()}</b>
        <Link
          className={classes(look.link, styles.change)}
          to={`/chat/${encodeURIComponent(chat)}`}
        >
          Change ›
        </Link>
      </p>
      {next && <p className={look.subtle}>{next}</p>}
      <p className={last?.status === 'failed' ? look.warning : look.subtle}>{lastCheck()}</p>
    </div>
  );
}

/**
 * `||` also passes over empty strings: a failed run with an empty error and the summary 'Timed
 * out' reads 'Could not check: Timed out'.
 */
const resultOf = ({ status, error, summary }: FollowUpRun) =>
  status === 'failed'
    ? `Could not check: ${error || summary || 'No reason was recorded.'}`
    : summary;
