import { type FormEvent, useState } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { AutosaveField, useFieldWrite } from '../AutosaveField.tsx';
import { onToday, useChangeApplication } from '../client.ts';
import { JobActionButton, useJobActions } from '../JobActions.tsx';
import look from '../jobs.module.css';
import {
  type CloseReason,
  closeReasonLabels,
  type JobRole,
  jobStageLabels,
  jobStageOrder,
  keysOf,
  type Stage,
} from '../records.ts';
import { formatShortDate } from '../texts.ts';

/** Moves a role to the next stage, or closes it. It can't go back or skip a stage. */
export function StageControl({ job }: { job: JobRole }) {
  const { run, pending } = useJobActions();
  const [closing, setClosing] = useState(false);
  const [reason, setReason] = useState<CloseReason>('rejected_by_them');
  const [day, setDay] = useState(toIsoDate);
  const { uuid, stage, closed_reason } = job;
  if (closed_reason) return <ClosedRole job={job} reason={closed_reason} />;

  const next = jobStageOrder[stage ? jobStageOrder.indexOf(stage) + 1 : 0];
  const reasons = keysOf(closeReasonLabels)
    .filter((value) => value !== 'dismissed' && (value !== 'accepted' || stage === 'offer'))
    .map((value) => ({ value, label: closeReasonLabels[value] }));
  const close = (event: FormEvent) => {
    event.preventDefault();
    if (pending) return;
    run({ uuid, path: 'close', body: { reason, ...onToday(), on: day } });
    setClosing(false);
  };

  return (
    <div className={look.stack}>
      <div className={look.row}>
        {next && (
          <Button
            busy={pending}
            onClick={() => run({ uuid, path: 'stage', body: { to_stage: next, ...onToday() } })}
          >
            {moveLabel(next)}
          </Button>
        )}
        {stage === null || stage === 'shortlisted' ? (
          <JobActionButton variant="secondary" action={{ uuid, path: 'dismiss' }}>
            Pass
          </JobActionButton>
        ) : (
          <Button variant="ghost" aria-expanded={closing} onClick={() => setClosing(!closing)}>
            Close application
          </Button>
        )}
      </div>
      {closing && (
        <form className={look.stack} aria-label="Close application" onSubmit={close}>
          <div className={forms.formRow}>
            <Select label="Reason" options={reasons} value={reason} onChange={setReason} />
            <DateInput label="Closed on" required value={day} onChange={setDay} />
          </div>
          <div>
            <Button type="submit" variant="secondary" busy={pending}>
              Close
            </Button>
          </div>
        </form>
      )}
    </div>
  );
}

function moveLabel(stage: Stage): string {
  if (stage === 'shortlisted') return 'Go for it';
  return stage === 'applied' ? 'I sent it' : `Move to ${jobStageLabels[stage].toLowerCase()}`;
}

function ClosedRole({ job, reason }: { job: JobRole; reason: CloseReason }) {
  const { uuid, stage_changed_at } = job;
  const save = useFieldWrite(useChangeApplication(uuid));
  return (
    <div className={look.stack}>
      <p>
        {dotted(
          closeReasonLabels[reason] ?? reason,
          stage_changed_at && formatShortDate(stage_changed_at),
        )}
      </p>
      <AutosaveField
        record={uuid}
        label="Why (optional)"
        value={job.pass_reason}
        save={(text) => save({ pass_reason: text || null })}
      />
      <div>
        <JobActionButton variant="secondary" action={{ uuid, path: 'reopen' }}>
          Reopen
        </JobActionButton>
      </div>
    </div>
  );
}
