/*
 * Edits a follow-up's schedule in a dialog, with a live preview of the coming runs. The fields
 * change a local draft; each render turns it into a candidate schedule, which the server previews,
 * and Save unlocks only when that preview has a run. Saving builds the schedule once more from the
 * draft and hands it to the caller, which does the sending. The dialog can't be dismissed while a
 * request is busy.
 */
import { Dialog as Base } from '@base-ui/react/dialog';
import { type FormEvent, useState } from 'react';
import dialog from '#/ui/dialogs/Dialog.module.css';
import { Dialog } from '#/ui/dialogs/Dialog.tsx';
import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { Failure } from '#/ui/page/Failure.tsx';
import { useFollowUpPreview } from './client.ts';
import { FollowUpFailure } from './FollowUpNotices.tsx';
import styles from './FollowUpScheduleEditor.module.css';
import type { ChatFollowUpControls } from './followUpContext.ts';
import parts from './parts.module.css';
import { RunTimes } from './RunTimes.tsx';
import type { FollowUpSchedule } from './records.ts';
import { ScheduleFields } from './ScheduleFields.tsx';
import { type Candidate, draftOfSchedule, scheduleOfDraft } from './scheduleDraft.ts';

interface ScheduleFormProps {
  schedule: FollowUpSchedule;
  controls: ChatFollowUpControls;
  onClose: () => void;
  onSave: (schedule: FollowUpSchedule) => void;
}

/** A schedule can be saved once the server has confirmed that it has a next run. */
export function FollowUpScheduleEditor({
  formKey,
  ...form
}: ScheduleFormProps & { formKey: number }) {
  // The form is keyed, because its draft is taken from the schedule only on mounting: a new
  // formKey discards the edits and starts from the schedule then given. Closing is ignored while
  // busy, so the outcome of a save still has a place to appear.
  return (
    <Dialog open onOpenChange={() => form.controls.busy || form.onClose()}>
      <DialogPortal>
        <DialogPopup className={classes(dialog.frame, dialog.withFooter, styles.frame)}>
          <ScheduleForm key={formKey} {...form} />
        </DialogPopup>
      </DialogPortal>
    </Dialog>
  );
}

function ScheduleForm({ schedule, controls, onClose, onSave }: ScheduleFormProps) {
  const { busy } = controls;
  const [draft, setDraft] = useState(() => draftOfSchedule(schedule));
  // Fixed for the life of the form. The schedule is part of the preview's query key, so taking the
  // current time on each render could turn a delayed start into a new schedule, and a new request,
  // every time.
  const [openedAt] = useState(Date.now);
  const candidate = scheduleOfDraft(draft, openedAt);
  const preview = useFollowUpPreview(candidate.schedule);
  // An edit that changes the schedule also changes the query key, so this turns false until the
  // new preview arrives, unless a cached one exists. An invalid draft has no schedule, requests
  // nothing and can't be saved.
  const canSave = Boolean(preview.data?.next_runs.length);

  const save = (event: FormEvent) => {
    event.preventDefault();
    // React events bubble through portals to the component that rendered the dialog, so without
    // this a form around it would be submitted too.
    event.stopPropagation();
    // The preview counts from the opening of the form, but the saved schedule should count from
    // now: with a delay of 10 minutes and 5 spent in the form, the earlier time would leave only
    // 5. The rebuilt draft may no longer be valid, hence the second check.
    const fromNow = scheduleOfDraft(draft, Date.now()).schedule;
    if (canSave && fromNow) onSave(fromNow);
  };

  return (
    <form className={styles.form} noValidate onSubmit={save}>
      <div className={styles.header}>
        <Button variant="ghost" disabled={busy} onClick={onClose}>
          Cancel
        </Button>
        <Base.Title>Edit schedule</Base.Title>
        <Button type="submit" busy={busy} disabled={!canSave}>
          {busy ? 'Saving…' : 'Save'}
        </Button>
      </div>
      <div className={classes(dialog.body, forms.formStack)}>
        <Base.Description className={parts.note}>
          Runs in this chat. Calendar schedules keep the local time across daylight saving changes.
        </Base.Description>
        <FollowUpFailure controls={controls} />
        <ScheduleFields value={draft} onChange={(changed) => setDraft({ ...draft, ...changed })} />
        <div aria-live="polite" className={styles.preview}>
          <Preview candidate={candidate} preview={preview} />
        </div>
      </div>
    </form>
  );
}

interface PreviewProps {
  candidate: Candidate;
  preview: ReturnType<typeof useFollowUpPreview>;
}

function Preview({ candidate: { schedule, problem }, preview }: PreviewProps) {
  if (!schedule) return <Notice tone="error">{problem}</Notice>;
  // True only when the first load failed. If a later refetch fails, the data already there stays
  // on screen. The query doesn't retry by itself, so the button is the way to try again.
  if (preview.isLoadingError) {
    return (
      <Failure action={{ label: 'Try preview again', run: preview.refetch }}>
        Could not preview this schedule.
      </Failure>
    );
  }
  if (!preview.data) return <div className={parts.box}>Calculating next runs…</div>;
  // Shows at most five runs, and the count in the text is that of the shown ones: 12 returned runs
  // read as Next 5 runs.
  const times = preview.data.next_runs.slice(0, 5);
  return (
    <div className={parts.box}>
      <strong>{preview.data.summary}</strong>
      <p className={parts.note}>
        Next {times.length} runs · {schedule.timezone}
      </p>
      <RunTimes times={times} zone={schedule.timezone} />
      {!times.length && <p className={parts.warning}>No upcoming runs within these bounds.</p>}
    </div>
  );
}
