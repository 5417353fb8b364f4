/*
 * Shows a chat's follow-up as a panel with its title, schedule, next run, latest result and the
 * buttons that change it. The controls come from context and are handed down to the facts and the
 * actions, which keep no state: a button calls a control, and the changed record comes back
 * through the context. A deleted follow-up still gets a panel, reduced to a note and the Details
 * button.
 */
import { CalendarClock, Ellipsis } from 'lucide-react';
import { Badge } from '#/ui/kit/Badge.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import styles from './FollowUpPanel.module.css';
import { FollowUpRunStatus } from './FollowUpRunStatus.tsx';
import { type ChatFollowUpControls, useChatFollowUp } from './followUpContext.ts';
import { PauseButton } from './PauseButton.tsx';
import parts from './parts.module.css';
import {
  type ChatFollowUp,
  canSkipNextRun,
  followUpNotifySummary,
  formatDateTimeInZone,
  hasRunFailed,
} from './records.ts';

/** A chat's follow-up, shown among its messages. */
export function FollowUpPanel() {
  const controls = useChatFollowUp();
  const followUp = controls?.followup;
  // The controls can be missing as well as the follow-up. Past this check neither is, so the parts
  // below take both as plain props.
  if (!controls || !followUp) return null;
  const isDeleted = followUp.status === 'deleted';
  const details = (
    <Button variant="ghost" size="sm" onClick={controls.showDetails}>
      Details
    </Button>
  );
  return (
    <section aria-label="Chat follow-up" className={styles.panel}>
      <p className={styles.kind}>
        <CalendarClock size={16} strokeWidth={1.75} aria-hidden="true" />
        {isDeleted ? 'Follow-up in this chat · Deleted' : 'Follow-up in this chat'}
        {!isDeleted && (
          <Badge size="sm" variant={followUp.status === 'active' ? 'success' : 'muted'}>
            {followUp.status}
          </Badge>
        )}
      </p>
      <h2 className={parts.heading}>{followUp.title}</h2>
      {isDeleted ? (
        <p className={parts.note}>Deleted · Past runs and replies remain in this chat.</p>
      ) : (
        <Facts followUp={followUp} controls={controls} />
      )}
      <div className={parts.buttons}>
        {details}
        {!isDeleted && <Actions followUp={followUp} controls={controls} />}
      </div>
    </section>
  );
}

/**
 * For the parts that are left out once the follow-up is deleted. The record is the one in
 * controls.followup, passed separately because there it may be absent.
 */
interface LivingProps {
  followUp: ChatFollowUp;
  controls: ChatFollowUpControls;
}

function Facts({ followUp, controls }: LivingProps) {
  const { next_run_at, schedule, status } = followUp;
  // Relies on the list having the newest run first. Until the runs have loaded this is undefined,
  // and both the run status and the delivery warning are left out.
  const newest = controls.runs.data?.[0];
  // Used only if next_run_at is empty: a paused follow-up that still has a next run shows its
  // time, not this word.
  const withoutRun = status === 'paused' ? 'Paused' : 'No upcoming runs';
  return (
    <>
      <dl className={styles.facts}>
        <dt>When</dt>
        <dd>{followUp.schedule_summary}</dd>
        <dt>Next</dt>
        <dd>{next_run_at ? formatDateTimeInZone(next_run_at, schedule.timezone) : withoutRun}</dd>
        <dt>Notify</dt>
        <dd>{followUpNotifySummary(followUp)}</dd>
      </dl>
      {newest && <FollowUpRunStatus run={newest} />}
      {newest?.notification_status === 'failed' && (
        <p className={parts.warning}>
          Notification delivery failed. Open Details for the run result.
        </p>
      )}
    </>
  );
}

/**
 * Skipping, retrying and pausing act at once, while editing and deleting only open a dialog. Retry
 * is offered for the first run in the list alone, so a failure followed by a newer run that
 * succeeded gets no button here. While an action is under way, the others are held back so that
 * two don't overlap, but the schedule can still be opened.
 */
function Actions({ followUp, controls }: LivingProps) {
  const { busy, act } = controls;
  return (
    <>
      <Button variant="ghost" size="sm" onClick={controls.editSchedule}>
        Edit schedule
      </Button>
      <PauseButton controls={controls} />
      {hasRunFailed(controls.runs.data?.[0]) && (
        <Button variant="ghost" size="sm" busy={busy} onClick={() => act('retry')}>
          Retry run
        </Button>
      )}
      <Menu
        trigger={
          <IconButton label="Follow-up actions" className={styles.more}>
            <Ellipsis size={16} aria-hidden="true" />
          </IconButton>
        }
      >
        <MenuItem disabled={busy || !canSkipNextRun(followUp)} onSelect={() => act('skip')}>
          Skip next run
        </MenuItem>
        <MenuItem danger disabled={busy} onSelect={controls.confirmDelete}>
          Delete follow-up
        </MenuItem>
      </Menu>
    </>
  );
}
