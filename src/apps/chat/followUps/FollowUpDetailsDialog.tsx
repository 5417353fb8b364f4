/*
 * Shows one follow-up with its settings, next times and past runs, and lets the user pause, skip,
 * retry, delete or edit it. Actions go straight to `controls`, whereas edits collect in the draft
 * of `form` until the inner form hands them up: to `onSave`, or together with the schedule to
 * `onEdit`. Either way a revision goes along with the fields. Once the status is 'deleted', the
 * footer goes and the fields lock, while the run list stays.
 */
import type { FormEvent, ReactNode } from 'react';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { LeftOverText } from '#/ui/fields/LeftOverText.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { takeFocus } from '#/ui/kit/whenDrawn.ts';
import { FollowUpFailure, FollowUpFeedback } from './FollowUpNotices.tsx';
import { FollowUpNotifySettings } from './FollowUpNotifySettings.tsx';
import { FollowUpRunList } from './FollowUpRunList.tsx';
import type { ChatFollowUpControls } from './followUpContext.ts';
import { PauseButton } from './PauseButton.tsx';
import parts from './parts.module.css';
import { RunTimes } from './RunTimes.tsx';
import {
  type ChatFollowUp,
  canSkipNextRun,
  type FollowUpFields,
  revisionToSaveFrom,
} from './records.ts';
import type { FollowUpForm } from './useFollowUpForm.ts';

interface DetailsFormProps {
  form: FollowUpForm;
  /**
   * The follow-up as it was on opening, used as long as `controls` has none.
   */
  opened: ChatFollowUp;
  controls: ChatFollowUpControls;
  /** Closes the dialog if it succeeds. */
  onSave: (fields: FollowUpFields, revision: number) => void;
  /** Receives the form's fields, so that saving the schedule saves them too. */
  onEdit: (edited: ChatFollowUp) => void;
}

interface FollowUpDetailsDialogProps extends DetailsFormProps {
  onClose: () => void;
  /** Saving is done by one of the `children`, which then shows any failure. */
  isCovered: boolean;
  /**
   * Rendered inside this dialog's content, so that they are nested in it rather than beside it.
   */
  children: ReactNode;
}

export function FollowUpDetailsDialog({
  isCovered,
  onClose,
  children,
  ...details
}: FollowUpDetailsDialogProps) {
  const { opened, controls } = details;
  // While `busy`, a request to close is dropped, because `busy || onClose()` stops at the first
  // operand. The dialog thus stays until the action has ended and can show its failure.
  const { busy, act } = controls;
  const followUp = controls.followup ?? opened;
  // A deleted follow-up has no footer, so its feedback moves below the run list, and the list gets
  // no `onRetry`.
  const isDeleted = followUp.status === 'deleted';
  return (
    <Dialog open onOpenChange={() => busy || onClose()}>
      <DialogContent
        title="Follow-up in this chat"
        closeLabel="Close follow-up details"
        canClose={!busy}
        className={forms.wideDialog}
        footer={
          !isDeleted && (
            <div className={parts.footer}>
              {controls.feedback && <FollowUpFeedback controls={controls} />}
              <PauseButton controls={controls} />
              <Button
                variant="ghost"
                size="sm"
                busy={busy}
                disabled={!canSkipNextRun(followUp)}
                onClick={() => act('skip')}
              >
                Skip next run
              </Button>
              <Button variant="ghost" size="sm" busy={busy} onClick={controls.confirmDelete}>
                Delete follow-up
              </Button>
            </div>
          )
        }
      >
        <div className={forms.formStack}>
          <div>
            <h3 ref={takeFocus} tabIndex={-1} className={parts.heading}>
              {followUp.title}
            </h3>
            <p className={parts.note}>
              {isDeleted
                ? 'This follow-up was deleted. Future runs have stopped; its settings and past runs remain here.'
                : 'Ostrel will return to this conversation and continue with its context. Runs queue while another chat is working.'}
            </p>
          </div>
          <DetailsForm {...details} />
          {!isCovered && <FollowUpFailure controls={controls} />}
          <FollowUpRunList
            read={controls.runs}
            busy={busy}
            onRetry={isDeleted ? undefined : () => act('retry')}
            onOpen={onClose}
          />
          {isDeleted && controls.feedback && <FollowUpFeedback controls={controls} />}
        </div>
        {children}
      </DialogContent>
    </Dialog>
  );
}

/**
 * Edits the title, instructions and notification settings as one draft. The schedule is only shown
 * here, from the current follow-up, and is changed in an editor of its own.
 */
function DetailsForm({ form, opened, controls, onSave, onEdit }: DetailsFormProps) {
  const { draft, from, change } = form;
  const fields = draft;
  const followUp = controls.followup ?? opened;
  const { status, schedule } = followUp;
  // Worked out from what the draft was begun from and from the current follow-up, since the latter
  // may change while the user types. Both ways of saving have to pass this one on, not
  // `followUp.revision`.
  const revision = revisionToSaveFrom(from, followUp);

  const save = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load a new page.
    event.preventDefault();
    // React events bubble through the component tree, even out of a portal, so a form further up
    // would receive this submit too.
    event.stopPropagation();
    onSave(fields, revision);
  };
  // The error goes along with the draft, so that no failure stays on screen beside fields that
  // have been reset.
  const discard = () => {
    controls.dismissError();
    form.discard();
  };

  // The fieldset disables everything in it at once, also the button that edits the schedule. That
  // keeps the draft from changing during a save, and a deleted follow-up from being edited.
  return (
    <form onSubmit={save}>
      <fieldset className={forms.formStack} disabled={controls.busy || status === 'deleted'}>
        <FormField label="Title">
          <TextInput
            required
            maxLength={120}
            value={fields.title}
            onChange={(title) => change({ title })}
          />
        </FormField>
        <FormField label="Instructions">
          <TextArea
            required
            maxLength={8000}
            rows={5}
            value={fields.instructions}
            onChange={(instructions) => change({ instructions })}
          />
        </FormField>
        <section aria-label="Schedule" className={parts.section}>
          <h3 className={parts.heading}>Schedule</h3>
          <div className={parts.box}>
            <strong>{followUp.schedule_summary}</strong>
            <p className={parts.note}>
              {status} · {schedule.timezone}
            </p>
            <RunTimes times={followUp.next_runs.slice(0, 3)} zone={schedule.timezone} />
            <Button
              variant="ghost"
              size="sm"
              onClick={({ currentTarget }) => {
                // This click doesn't go through the form's submit, so its rules are checked here.
                // With an empty title, the browser points at the field and the schedule editor
                // stays closed.
                const isValid = currentTarget.form?.reportValidity();
                // The order matters: the draft's fields replace the current ones, and `revision`
                // comes last to replace the follow-up's own. With a current title "A" and a typed
                // "B", the schedule editor receives "B" and later saves it with the new schedule.
                if (isValid) onEdit({ ...followUp, ...fields, revision });
              }}
            >
              Edit schedule
            </Button>
          </div>
        </section>
        <FollowUpNotifySettings value={fields} onChange={change} />
        {status !== 'deleted' && (
          <div className={forms.formActions}>
            <Button type="submit" className={forms.last}>
              {controls.busy ? 'Saving…' : 'Save changes'}
            </Button>
            <CancelButton form={{ isBegun: form.isBegun, discard }} />
          </div>
        )}
        <LeftOverText form={form} />
      </fieldset>
    </form>
  );
}
