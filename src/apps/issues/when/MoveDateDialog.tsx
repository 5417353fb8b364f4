/*
 * Lets the user move an issue to another date or time, note a rough date, drop the date or cancel
 * the issue. There is no submit button: each field passes its change to `save`, which merges it
 * into the schedule being shown and sends the result. Cancelling is a separate update of the
 * issue's status, and failures of either appear in the same place.
 */
import { useState } from 'react';
import { isClockTime } from '#/ui/dates/clock.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import forms from '#/ui/kit/forms.module.css';
import { useUpdateIssue } from '../changes.ts';
import look from '../issues.module.css';
import { useIssuesGround } from '../issuesContext.ts';
import { type Issue, type IssueWhen, statusTitled } from '../records.ts';
import { useSaveWhen } from './client.ts';
import { dateText, timeOf } from './dateText.ts';
import { SavingDialog } from './SavingDialog.tsx';
import { SelfSavingClock } from './SelfSavingClock.tsx';

interface MoveDateDialogProps {
  issue: Issue;
  /**
   * Changes only the title of the dialog.
   */
  appointment: boolean;
  onClose: () => void;
}

export function MoveDateDialog({ issue, appointment, onClose }: MoveDateDialogProps) {
  const { statuses } = useIssuesGround();
  // Set once when the dialog opens, so the text below still names the old date after a new one has
  // been saved.
  const [was] = useState(() => dateText(issue) || 'To book');
  const saving = useSaveWhen(issue, 'the date');
  const { shown } = saving;
  // The typed text is kept apart from the saved time, because something unfinished like "14:" has
  // to stay in the field without being saved.
  const [time, setTime] = useState(timeOf(shown));
  const save = (change: Partial<IssueWhen>) => {
    // Reminders and the repeat are no concern of this dialog.
    const { reminders: _reminders, repeat: _repeat, ...next } = { ...shown, ...change };
    // A time cannot stay without a date, so clearing the date also clears the saved time and the
    // typed text. The first date of an issue without one takes the device's time zone, or keeps
    // the current zone if the device's is unknown. Moving an existing date leaves its zone alone.
    if (!next.scheduled_on) {
      next.scheduled_time = null;
      setTime('');
    } else if (!issue.scheduled_on) next.timezone = deviceTimeZone() ?? next.timezone;
    saving.save(next);
  };

  const cancelling = useUpdateIssue();
  // The status is found by its title. If no status is called "Cancelled", nothing is sent and the
  // dialog stays open.
  const cancel = () => {
    const status = statusTitled('Cancelled', statuses);
    if (status) cancelling.mutate({ issue, patch: { status_id: status.id } }, onClose);
  };

  return (
    <SavingDialog
      title={appointment ? 'Move this appointment' : 'Change date'}
      status={saving.isPending && 'Saving date…'}
      saving={[saving, cancelling]}
      failed="Could not save this change."
      onClose={onClose}
    >
      <div className={forms.formRow}>
        <FormField label="New date">
          <DateInput
            value={shown.scheduled_on ?? ''}
            onChange={(day) => save({ scheduled_on: day || null })}
          />
        </FormField>
        <FormField label="New time (24-hour)">
          <SelfSavingClock
            disabled={!shown.scheduled_on}
            value={time}
            onChange={(typed) => {
              setTime(typed);
              // An emptied field is saved as null, which removes the time but keeps the date.
              if (isClockTime(typed) || !typed) save({ scheduled_time: typed || null });
            }}
          />
        </FormField>
      </div>
      <FormField label="Rough date">
        <CommitOnBlurInput
          maxLength={255}
          placeholder="Around March 2027"
          value={shown.rough_when}
          onCommit={(rough_when) => save({ rough_when })}
        />
      </FormField>
      <p className={look.muted}>
        Was {was}. The old date stays in the history. Reminder rules follow the new date.
      </p>
      <div className={look.controls}>
        <Button variant="ghost" size="sm" onClick={() => save({ scheduled_on: null })}>
          I don't have the new date yet
        </Button>
        <Button variant="danger" size="sm" busy={cancelling} onClick={cancel}>
          Cancel the appointment
        </Button>
      </div>
    </SavingDialog>
  );
}
