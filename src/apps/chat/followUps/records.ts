import { ApiError } from '#/api/ApiError.ts';
import { isSame } from '#/api/isSame.ts';
import { zonedDateText } from '#/ui/dates/clock.ts';
import type { FollowUpRun } from '../records.ts';

/** A task that the server runs in one chat, at the times of its schedule. */
export interface ChatFollowUp extends FollowUpFields {
  id: string;
  schedule_summary: string;
  /** A deleted one keeps its settings and its past runs. */
  status: 'active' | 'paused' | 'deleted';
  revision: number;
  next_run_at: string | null;
  next_runs: string[];
}

/** The fields that the user sets. */
export interface FollowUpFields {
  title: string;
  instructions: string;
  schedule: FollowUpSchedule;
  notification_mode: 'never' | 'always' | 'conditional';
  condition: string;
  channel: 'inbox' | 'email' | 'both';
  recipient_email: string | null;
  notify_on_failure: boolean;
}

export interface FollowUpSchedule {
  frequency: 'once' | 'daily' | 'weekly' | 'monthly' | 'yearly' | 'interval';
  every: number;
  interval_unit: 'minutes' | 'hours' | 'days';
  /** 0 is Monday. */
  weekdays: number[];
  monthly_mode: 'date' | 'nth_weekday' | 'last_day';
  /** Null means the day of the start, and so does a `weekday` of null. */
  month_day: number | null;
  /** 1 to 5, or -1 for the last. */
  ordinal: number;
  weekday: number | null;
  starts_at: string;
  ends_at: string | null;
  max_runs: number | null;
  timezone: string;
}

export interface FollowUpPreview {
  summary: string;
  next_runs: string[];
}

export type FollowUpAction = 'pause' | 'resume' | 'skip' | 'retry';

export function pickFollowUpFields(followUp: FollowUpFields): FollowUpFields {
  return {
    title: followUp.title,
    instructions: followUp.instructions,
    schedule: followUp.schedule,
    notification_mode: followUp.notification_mode,
    condition: followUp.condition,
    channel: followUp.channel,
    recipient_email: followUp.recipient_email,
    notify_on_failure: followUp.notify_on_failure,
  };
}

/**
 * The revision that a form's changes are based on. A pause or a run since it was opened is no
 * conflict. A change of its fields is one, which the server detects by an old revision.
 */
export const revisionToSaveFrom = (opened: FollowUpFields, polled: ChatFollowUp): number =>
  isSame(opened, pickFollowUpFields(polled)) ? polled.revision : polled.revision - 1;

export const isRunUnderWay = ({ status }: FollowUpRun) =>
  status === 'queued' || status === 'running';

export const hasRunFailed = (run: FollowUpRun | undefined) =>
  run?.status === 'failed' || run?.outcome === 'failed';

export const canSkipNextRun = ({ status, next_run_at }: ChatFollowUp) =>
  status === 'active' && Boolean(next_run_at);

export function runStatusText(run: FollowUpRun): string {
  if (hasRunFailed(run)) return 'Failed';
  if (run.status === 'stopped') return 'Stopped';
  if (run.status === 'skipped') return 'Skipped';
  if (run.outcome === 'notified') return 'Notified';
  if (run.outcome === 'quiet') return 'Quiet';
  if (run.status === 'running') return 'Running in this chat';
  if (run.status === 'queued') return 'Queued · waiting for your other chat to finish';
  return 'Completed';
}

export function followUpNotifySummary({ notification_mode, channel }: FollowUpFields): string {
  if (notification_mode === 'never') return 'Results stay in this chat';
  const when =
    notification_mode === 'always' ? 'Every successful run' : 'When the condition is met';
  return `${when} · ${channel === 'both' ? 'inbox and email' : channel}`;
}

export function followUpErrorText(failure: unknown): string {
  if (failure instanceof ApiError && failure.status === 409) {
    return 'This follow-up changed elsewhere. Reload the latest version before making changes.';
  }
  const detail = failure instanceof ApiError && failure.detail;
  return detail || 'Could not update the follow-up. Please try again.';
}

export function formatDateTimeInZone(instant: string, zone?: string, locale?: string): string {
  return zonedDateText(instant, { dateStyle: 'medium', timeStyle: 'short' }, zone, locale);
}
