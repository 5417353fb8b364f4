/*
 * Shows what to do next for a role and lets the user edit, finish or postpone it. Edits go through
 * autosaving fields that share one stored record, while Done and Snooze are role actions that
 * carry both the request and the values the role is to have afterwards. Nothing is shown for a
 * role that has no application or is closed.
 */
import { addDays } from '#/ui/dates/dates.ts';
import forms from '#/ui/kit/forms.module.css';
import { dotted } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { AutosaveField } from '../AutosaveField.tsx';
import { type RoleAction, storedApplication } from '../client.ts';
import { Fold } from '../Fold.tsx';
import { JobActionButton, useJobActions } from '../JobActions.tsx';
import look from '../jobs.module.css';
import { jobsDayParams } from '../reads.ts';
import type { JobRole } from '../records.ts';
import { formatShortDate, isLate, textOrNull } from '../texts.ts';

/** The next thing to do for a role, and when. */
export function NextStepPanel({ job }: { job: JobRole }) {
  // Hooks must run in the same order on every render, so this one stays above the early return.
  const { isMoved } = useJobActions();
  const { next_action_due: due } = job;
  if (!job.application || job.closed_reason) return null;

  // Keeps the hours and minutes: "09:30:00" becomes "09:30". A missing time stays null, which also
  // decides whether Snooze is offered.
  const time = job.next_action_time?.slice(0, 5) ?? null;
  const late = isLate(job);
  const day = due ? formatShortDate(due) + (late ? ', late' : '') : 'Choose a day';
  const record = storedApplication(job);
  const { date } = jobsDayParams();
  // The body tells the server the user's day and time zone, and `to` holds the new field values.
  const today = (path: RoleAction['path'], to: RoleAction['to']): RoleAction => ({
    role: job,
    path,
    to,
    body: jobsDayParams(),
  });
  // Snooze counts from today if the step is late, otherwise from its due day. On 12 March, a step
  // due on 10 March moves to 15 March, and one due on 14 March to 17 March. The key of the button
  // row changes with isMoved, which makes React create the buttons afresh.
  return (
    <Panel name="Next step" framed={false}>
      <div className={look.tight}>
        <p className={late ? look.warning : look.subtle}>{dotted(day, time)}</p>
        <b>{job.next_action || 'Choose your next step'}</b>
        <Fold title={due ? 'Change the day or step' : 'Set a day and step'}>
          <AutosaveField label="Next step" record={record} field="next_action" parse={textOrNull} />
          <div className={forms.formRow}>
            <AutosaveField
              label="Day"
              type="date"
              record={record}
              field="next_action_due"
              parse={textOrNull}
            />
            <AutosaveField
              label="Time (optional)"
              type="time"
              record={record}
              field="next_action_time"
              parse={textOrNull}
            />
          </div>
        </Fold>
      </div>
      {due && (
        <div key={`${isMoved(job)}`} className={look.row}>
          {job.done_available && (
            <JobActionButton
              variant="secondary"
              action={today('next-action/done', { next_action: null, next_action_due: null })}
            >
              Done
            </JobActionButton>
          )}
          {!time && (
            <JobActionButton
              variant="ghost"
              action={today('next-action/snooze', {
                next_action_due: addDays(late ? date : due, 3),
              })}
            >
              Snooze 3 days
            </JobActionButton>
          )}
        </div>
      )}
    </Panel>
  );
}
