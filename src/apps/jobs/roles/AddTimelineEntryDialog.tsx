/*
 * Asks for a new timeline entry of a role and sends it to the server. All fields live in one draft
 * held by useForm, and the chosen kind decides which of them are shown and sent. Submitting turns
 * the draft's texts into the request: empty ones become null or a default, and a local time
 * becomes an instant. The same form object goes to the mutation and the cancel button, so they all
 * work on one draft.
 */
import type { FormEvent } from 'react';
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { CancelButton } from '#/ui/fields/CancelButton.tsx';
import { DateInput, DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Tabs } from '#/ui/kit/Tabs.tsx';
import { TextArea } from '#/ui/kit/TextArea.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import { useAddEvent } from '../client.ts';
import { SaveFailureLine } from '../JobsLoadState.tsx';
import look from '../jobs.module.css';
import { jobsDayParams } from '../reads.ts';
import { addableEventKinds, jobEventLabels } from '../records.ts';
import styles from './AddTimelineEntryDialog.module.css';

/**
 * Only the addable kinds get a tab. The label table also holds "outreach" and "call", which
 * therefore can be displayed but not chosen here.
 */
const tabs = addableEventKinds.map((value) => ({ value, label: jobEventLabels[value] }));

export function AddTimelineEntryDialog({ uuid, onClose }: { uuid: string; onClose: () => void }) {
  // The key contains the role's uuid, so the draft of one role is not mixed up with that of
  // another.
  const form = useForm(
    { kind: 'reply', day: toIsoDate(), when: '', round: '', whom: '', notes: '' },
    { keptAs: `new timeline entry: ${uuid}` },
  );
  const { draft, change } = form;
  const add = useAddEvent(uuid, { form });
  // An interview has a round, a time and a person in place of the plain day. Switching the kind
  // changes only that field, so what was typed for the other kind stays in the draft.
  const isInterview = draft.kind === 'interview';

  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    const { date, tz } = jobsDayParams();
    // The day falls back to today when it is empty. For an interview its field is hidden, so the
    // draft's day is sent as it stands, while the planned time goes in scheduled_at. Spreading
    // false adds nothing, so other kinds leave the three interview fields out altogether. A round
    // of "2" is sent as 2, "007" as 7, and an empty one as null rather than the 0 that Number
    // would give.
    add.mutate(
      {
        kind: draft.kind,
        at: draft.day || date,
        body: draft.notes,
        tz,
        ...(isInterview && {
          round: draft.round ? Number(draft.round) : null,
          scheduled_at: localDateTimeToInstant(draft.when) ?? null,
          with_whom: draft.whom || null,
        }),
      },
      onClose,
    );
  };

  return (
    <Dialog open onOpenChange={onClose}>
      <DialogContent title={<span className="visuallyHidden">Add to timeline</span>} sheet="tall">
        <form className={classes(look.text, forms.formStack, styles.form)} onSubmit={submit}>
          <Tabs
            label="Entry kind"
            tabs={tabs}
            value={draft.kind}
            onChange={(kind) => change({ kind })}
          />
          {isInterview ? (
            <>
              <div className={styles.roundAndTime}>
                <TextInput
                  label="Round"
                  inputMode="numeric"
                  pattern="0*[1-9][0-9]{0,5}"
                  title="A whole number, 1 or more"
                  value={draft.round}
                  onChange={(round) => change({ round })}
                />
                <DateTimeInput
                  label="When"
                  value={draft.when}
                  onChange={(when) => change({ when })}
                />
              </div>
              <TextInput
                label="With"
                maxLength={500}
                value={draft.whom}
                onChange={(whom) => change({ whom })}
              />
            </>
          ) : (
            <DateInput
              label="When"
              required
              value={draft.day}
              onChange={(day) => change({ day })}
            />
          )}
          <FormField label="Notes">
            <TextArea
              autoFocus={!hasTouchScreen()}
              placeholder={isInterview ? 'How it went, what they asked' : undefined}
              value={draft.notes}
              onChange={(notes) => change({ notes })}
            />
          </FormField>
          <SaveFailureLine saving={add}>Could not add entry. Try again.</SaveFailureLine>
          <div className={forms.formActions}>
            <Button type="submit" className={forms.last} busy={add}>
              Add
            </Button>
            <CancelButton form={form} onClose={onClose} />
          </div>
        </form>
      </DialogContent>
    </Dialog>
  );
}
