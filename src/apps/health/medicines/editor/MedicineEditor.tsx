/*
 * Shows the dialog for adding or editing a medicine, with a draft of mostly typed text behind all
 * its fields. `draftFromMedicine` or `newMedicineDraft` gives the start, the sections change parts
 * of the draft, and each render validates the whole of it. On submit `medicineBody` turns both the
 * start and the current draft into bodies for the save. Whether `medicine` is given decides the
 * titles, the stock field and what is saved. Fields that the chosen kind hides stay in the draft,
 * and leaving them out is the work of `medicineBody`.
 */
import { useMemo } from 'react';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { DateInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { ChoiceButtons } from '#/ui/kit/ChoiceButtons.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { dotted } from '#/ui/kit/texts.ts';
import { useToast } from '#/ui/page/ToastProvider.tsx';
import { nameWithStrength } from '../../remedies/treatmentTexts.ts';
import { amountText } from '../amounts.ts';
import { useSaveMedicine } from '../client.ts';
import { MedicineColourPicker, MedicineShapePicker } from '../LookPickers.tsx';
import { type Medicine, soundSchedule } from '../records.ts';
import rows from '../rows.module.css';
import { ReminderSwitches } from '../SwitchRow.tsx';
import { daysText } from '../scheduleTexts.ts';
import { DaysPicker, type DraftProps } from './DaysPicker.tsx';
import { DoseTimesEditor } from './DoseTimesEditor.tsx';
import {
  type DraftProblems,
  draftFromMedicine,
  firstDraftProblem,
  longestName,
  longestStrength,
  type MedicineDraft,
  medicineBody,
  newMedicineBody,
  newMedicineDraft,
  validateMedicineDraft,
} from './draft.ts';
import styles from './editor.module.css';
import { FieldGroup, FoldOutSection, Optional, Problem } from './formPieces.tsx';

export interface MedicineEditorProps {
  /** Omitted for a new medicine. */
  medicine?: Medicine;
  /**
   * Serves the dialog's own closing and is also handed to the save.
   */
  onClose: () => void;
}

export function MedicineEditor({ medicine, onClose }: MedicineEditorProps) {
  const toast = useToast();
  // Kept by `useMemo` so that the form sees the same start on every render. Otherwise each
  // keystroke would build a new one.
  const start = useMemo(
    () => (medicine ? draftFromMedicine(medicine) : newMedicineDraft(toIsoDate())),
    [medicine],
  );
  // A draft gets a name to be kept under just when the medicine is new. An edit passes undefined
  // and starts from the stored medicine.
  const form = useForm(start, { keptAs: medicine ? undefined : 'new medicine' });
  const { draft, from, change } = form;
  const saving = useSaveMedicine(medicine, {
    form,
    onSaved: (_sent, { name }) => toast(`${name} ${medicine ? 'saved' : 'added'}`),
  });
  // Both sides go through `medicineBody` with the same stored medicine, so a field the user left
  // alone is equal in `from` and `to`. Changing a strength from 400 mg to 500 mg makes the two
  // differ in `strength` alone. For a new medicine just `to` can carry a stock. Closing is left to
  // the save, so submitting doesn't close the dialog by itself.
  const submit = () =>
    saving.mutate(
      medicine
        ? { from: medicineBody(from, medicine), to: medicineBody(draft, medicine) }
        : { from: medicineBody(from), to: newMedicineBody(draft) },
      onClose,
    );
  // The second argument asks for the stock to be checked, which applies to a new medicine because
  // an edit has no stock field.
  const problems = validateMedicineDraft(draft, !medicine);
  // Controls both the submit button and the review. The review builds a body from the draft, and
  // an unfinished draft could put a wrong number or an empty time into it.
  const isComplete = !firstDraftProblem(problems);
  const fields = { draft, change, problems };
  // In the shape picker's callback `form` is the picked shape and hides the form handle above. The
  // reminder switches may report one value alone, and the defaults in that callback fill in the
  // other from the draft. Without them the missing one would be written as undefined.
  return (
    <FormDialog
      open
      sheet="tall"
      title={medicine ? 'Edit medicine' : 'Add a medicine'}
      submitLabel={medicine ? 'Save' : 'Add medicine'}
      canSubmit={isComplete}
      hint="Check the highlighted fields."
      saving={saving}
      onSubmit={submit}
      onClose={onClose}
    >
      <NameFields {...fields} />
      <ScheduleFields {...fields} />
      <div>
        <FoldOutSection label="Appearance">
          <MedicineShapePicker value={draft.form} onChange={(form) => change({ form })} />
          <FieldGroup label="Colour">
            <MedicineColourPicker value={draft.color} onChange={(color) => change({ color })} />
          </FieldGroup>
        </FoldOutSection>
        {draft.kind === 'scheduled' && (
          <FoldOutSection label="Phone reminders">
            <ReminderSwitches
              reminders={{ snooze: draft.snooze, last_call: draft.lastCall }}
              onChange={({ snooze = draft.snooze, last_call = draft.lastCall }) =>
                change({ snooze, lastCall: last_call })
              }
            />
          </FoldOutSection>
        )}
        <StockFields {...fields} isNew={!medicine} />
      </div>
      {isComplete && <MedicineReview draft={draft} />}
    </FormDialog>
  );
}

/**
 * Each section gets the whole draft and all problems, and shows the messages for its own fields.
 */
type FieldsProps = DraftProps & { problems: DraftProblems };

/**
 * `maxLength` counts the text as typed, while the validation counts it trimmed. Text within the
 * first limit is therefore within the second as well.
 */
function NameFields({ draft, change, problems }: FieldsProps) {
  return (
    <div className={styles.pair}>
      <FormField label="Name" error={problems.name}>
        <TextInput
          autoComplete="off"
          maxLength={longestName}
          aria-invalid={problems.name !== undefined}
          value={draft.name}
          onChange={(name) => change({ name })}
        />
      </FormField>
      <FormField label={<Optional>Strength</Optional>} error={problems.strength}>
        <TextInput
          autoComplete="off"
          maxLength={longestStrength}
          placeholder="400 mg"
          value={draft.strength}
          onChange={(strength) => change({ strength })}
        />
      </FormField>
    </div>
  );
}

const kindOptions = [
  { value: 'scheduled', label: 'At set times' },
  { value: 'as_needed', label: 'As needed' },
] as const;

/**
 * Switching to "As needed" hides the times, days and end date without clearing them, so switching
 * back brings them home. The start date is asked for both kinds, which is why the problem with the
 * dates stands outside the scheduled part.
 */
function ScheduleFields({ draft, change, problems }: FieldsProps) {
  const isScheduled = draft.kind === 'scheduled';
  return (
    <>
      <FieldGroup label="Taken">
        <ChoiceButtons
          label="Taken"
          hideLabel
          options={kindOptions}
          value={draft.kind}
          onChange={(kind) => change({ kind })}
        />
      </FieldGroup>
      {isScheduled && (
        <>
          <FieldGroup label="Dose times" problem={problems.times}>
            <DoseTimesEditor times={draft.times} onChange={(times) => change({ times })} />
          </FieldGroup>
          <FieldGroup label="Days" problem={problems.days}>
            <DaysPicker draft={draft} change={change} />
          </FieldGroup>
        </>
      )}
      <div className={rows.stack}>
        <div className={styles.pair}>
          <FormField label="Starts">
            <DateInput value={draft.startsOn} onChange={(startsOn) => change({ startsOn })} />
          </FormField>
          {isScheduled && (
            <FormField label={<Optional>Ends</Optional>}>
              {/* No `min`: the input wouldn't report an earlier day, and nothing would show why. */}
              <DateInput value={draft.endsOn} onChange={(endsOn) => change({ endsOn })} />
            </FormField>
          )}
        </div>
        <Problem text={problems.dates} />
      </div>
    </>
  );
}

/**
 * The two kinds warn by different measures, days left or count left, each with a draft field of
 * its own, so a change of kind doesn't turn 7 days into a count of 7. The section shows one
 * problem at a time, the warning's before the stock's. A problem with the stock can come up just
 * for a new medicine, where its field is shown.
 */
function StockFields({ draft, change, problems, isNew }: FieldsProps & { isNew: boolean }) {
  return (
    <FoldOutSection label="Stock and low-stock warnings" problem={problems.low ?? problems.stock}>
      <FieldGroup label="Running low">
        {draft.kind === 'scheduled' ? (
          <div className={rows.inline}>
            Warn me
            <div className={rows.number}>
              <NumberInput
                whole
                aria-label="Days before it runs out"
                value={draft.lowDays}
                onChange={(lowDays) => change({ lowDays })}
              />
            </div>
            days before it runs out
          </div>
        ) : (
          <div className={rows.inline}>
            Warn me when
            <div className={rows.number}>
              <NumberInput
                aria-label="Count that is running low"
                value={draft.lowCount}
                onChange={(lowCount) => change({ lowCount })}
              />
            </div>
            <Optional>or fewer are left</Optional>
          </div>
        )}
      </FieldGroup>
      {isNew && (
        <FormField label={<Optional>In stock now</Optional>}>
          <NumberInput value={draft.stock} onChange={(stock) => change({ stock })} />
        </FormField>
      )}
    </FoldOutSection>
  );
}

/**
 * Sums up the draft in one line before it is saved. It is drawn for complete drafts alone, so it
 * can format the values without checking them.
 */
function MedicineReview({ draft }: { draft: MedicineDraft }) {
  // Starts from the body and not from the draft, so that hidden fields don't show up. An as-needed
  // medicine has no times and no end here, even if some were typed before the kind was changed.
  const body = soundSchedule(medicineBody(draft));
  return (
    <section aria-label="Medicine review" className={styles.review}>
      <strong>{nameWithStrength(body)}</strong>
      {' · '}
      {dotted(
        body.kind === 'scheduled' ? daysText(body.days) : 'As needed',
        ...body.times.map(({ time, amount }) => `${time} × ${amountText(amount)}`),
        `Starts ${body.starts_on}`,
        body.ends_on && `Ends ${body.ends_on}`,
      )}
    </section>
  );
}
