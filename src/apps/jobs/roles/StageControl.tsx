/*
 * Shows the controls for a role's application: the next stage and a way to end it while it is
 * open, or the reason and a way back once it is closed. StageControl picks between the two from
 * the copy of the role that is at rest, so the buttons don't change under a user who is still
 * pressing. Moves go through the job actions of the client, while the closing form keeps its own
 * draft until it is submitted or cancelled.
 */
import { type FormEvent, useState } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useAtRest } from '#/ui/page/rest.ts';
import { AutosaveField } from '../AutosaveField.tsx';
import { close, moveTo, pass, reopen, storedApplication } from '../client.ts';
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
import { formatShortDate, textOrNull } from '../texts.ts';

/**
 * Moves a role to the next stage, or closes it. It can't go back or skip a stage, and so the next move is
 * only offered once the presses rest: an impatient one would already make it.
 */
export function StageControl({ job }: { job: JobRole }) {
  const { atRest, area } = useAtRest(job);
  return (
    <div ref={area}>
      {atRest.closed_reason ? (
        <ClosedRole job={job} atRest={atRest} reason={atRest.closed_reason} />
      ) : (
        <OpenRole job={atRest} />
      )}
    </div>
  );
}

function OpenRole({ job }: { job: JobRole }) {
  const { run, isMoved } = useJobActions();
  const [closing, setClosing] = useState(false);
  // The role's uuid is part of the key, so a half-filled form for one role isn't offered for
  // another. The day starts as today.
  const form = useForm(
    { reason: 'rejected_by_them' as CloseReason, day: toIsoDate() },
    { keptAs: `closing role ${job.uuid}` },
  );
  const { reason, day } = form.draft;
  const { stage } = job;
  // Without a stage, the first one in the order is next. With one, it is the stage after it, and
  // past the last stage the index is out of range, so next is undefined and no move button is
  // drawn.
  const next = jobStageOrder[stage ? jobStageOrder.indexOf(stage) + 1 : 0];
  // Dismissed is never offered as a reason here, and accepted is offered only at the offer stage,
  // since there is nothing to accept before it.
  const reasons = keysOf(closeReasonLabels)
    .filter((value) => value !== 'dismissed' && (value !== 'accepted' || stage === 'offer'))
    .map((value) => ({ value, label: closeReasonLabels[value] }));
  const submit = (event: FormEvent) => {
    // Without this, the browser would submit the form itself and load the page again.
    event.preventDefault();
    // The action is built from this render's reason and day before the draft is discarded. The
    // form then closes at once, without waiting for the result.
    run(close(job, reason, day));
    form.discard();
    setClosing(false);
  };

  return (
    <div className={look.stack}>
      <div className={look.row}>
        {next && (
          <JobActionButton key={next} action={moveTo(job, next)}>
            {moveLabel(next)}
          </JobActionButton>
        )}
        {stage === null || stage === 'shortlisted' ? (
          <JobActionButton variant="secondary" action={pass(job)}>
            Pass
          </JobActionButton>
        ) : (
          <Button variant="ghost" aria-expanded={closing} onClick={() => setClosing(!closing)}>
            Close application
          </Button>
        )}
      </div>
      {closing && (
        <form className={look.stack} aria-label="Close application" onSubmit={submit}>
          <div className={forms.formRow}>
            <Select
              label="Reason"
              options={reasons}
              value={reason}
              onChange={(reason) => form.change({ reason })}
            />
            <DateInput
              label="Closed on"
              required
              value={day}
              onChange={(day) => form.change({ day })}
            />
          </div>
          <div className={look.row}>
            <Button type="submit" variant="secondary" aria-disabled={isMoved(job)}>
              Close
            </Button>
            <CancelButton form={form} onClose={() => setClosing(false)} />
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

interface ClosedRoleProps {
  job: JobRole;
  /** The same as it was when the user began to press. */
  atRest: JobRole;
  reason: CloseReason;
}

/**
 * Both copies are needed: the autosaved reason is tied to the current job, while the closing date
 * and the reopen action use the one at rest, which matches what the user sees while pressing.
 */
function ClosedRole({ job, atRest, reason }: ClosedRoleProps) {
  const { stage_changed_at } = atRest;
  return (
    <div className={look.stack}>
      <p>
        {dotted(
          closeReasonLabels[reason] ?? reason,
          stage_changed_at && formatShortDate(stage_changed_at),
        )}
      </p>
      <AutosaveField
        label="Why (optional)"
        record={storedApplication(job)}
        field="pass_reason"
        parse={textOrNull}
      />
      <div>
        <JobActionButton variant="secondary" action={reopen(atRest)}>
          Reopen
        </JobActionButton>
      </div>
    </div>
  );
}
