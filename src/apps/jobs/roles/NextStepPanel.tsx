import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { dotted } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { AutosaveField, useFieldWrite } from '../AutosaveField.tsx';
import { type RoleAction, useChangeApplication } from '../client.ts';
import { Fold } from '../Fold.tsx';
import { useJobActions } from '../JobActions.tsx';
import look from '../jobs.module.css';
import { jobsDayParams } from '../reads.ts';
import type { JobRole } from '../records.ts';
import { formatShortDate, isLate } from '../texts.ts';

/** The next thing to do for a role, and when. */
export function NextStepPanel({ job }: { job: JobRole }) {
  const { uuid, next_action_due: due } = job;
  const save = useFieldWrite(useChangeApplication(uuid));
  const { run, pending } = useJobActions();
  if (!job.application || job.closed_reason) return null;

  const time = job.next_action_time?.slice(0, 5) ?? null;
  const late = isLate(job);
  const day = due ? formatShortDate(due) + (late ? ', late' : '') : 'Choose a day';
  const today = (path: RoleAction['path']) => ({
    busy: pending,
    // Identifies the step, so that a double press doesn't affect the next one too.
    value: due ?? '',
    onClick: () => run({ uuid, path, body: jobsDayParams() }),
  });
  return (
    <Panel name="Next step" framed={false}>
      <div className={look.tight}>
        <p className={late ? look.warning : look.subtle}>{dotted(day, time)}</p>
        <b>{job.next_action || 'Choose your next step'}</b>
        <Fold title={due ? 'Change the day or step' : 'Set a day and step'}>
          <AutosaveField
            record={uuid}
            label="Next step"
            value={job.next_action}
            save={(text) => save({ next_action: text || null })}
          />
          <div className={forms.formRow}>
            <AutosaveField
              record={uuid}
              label="Day"
              type="date"
              value={due}
              save={(text) => save({ next_action_due: text || null })}
            />
            <AutosaveField
              record={uuid}
              label="Time (optional)"
              type="time"
              value={time}
              save={(text) => save({ next_action_time: text || null })}
            />
          </div>
        </Fold>
      </div>
      {due && (
        <div className={look.row}>
          {job.done_available && (
            <Button variant="secondary" {...today('next-action/done')}>
              Done
            </Button>
          )}
          {!time && (
            <Button variant="ghost" {...today('next-action/snooze')}>
              Snooze 3 days
            </Button>
          )}
        </div>
      )}
    </Panel>
  );
}
