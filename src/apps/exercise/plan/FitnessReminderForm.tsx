/*
 * Edits the fields of one reminder in a dialog, for a new reminder as well as an existing one. The
 * draft starts from the reminder or from defaults, each field changes its own part of it, and
 * submitting sends the form's `from` along with the draft. The weekdays are one number with a bit
 * for each day, which the checkboxes flip one at a time.
 */
import { weekdayShortNames } from '#/ui/dates/calendar.ts';
import { deviceTimeZone } from '#/ui/dates/dates.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { TimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Checkbox } from '#/ui/kit/Checkbox.tsx';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useSaveReminder } from '../client.ts';
import { clockOf, type FitnessReminder, longestName, type ReminderFields } from '../records.ts';
import styles from './FitnessReminderForm.module.css';
import { everyDay, hasWeekday } from './rules.ts';

/**
 * A kind that is added to `reminderKinds` must be added here too, because an array type doesn't
 * demand that every kind is present.
 */
const kinds: SelectOption<ReminderFields['kind']>[] = [
  { value: 'workout', label: 'Workout' },
  { value: 'meal', label: 'Meal' },
  { value: 'weigh_in', label: 'Weigh in' },
  { value: 'custom', label: 'Custom' },
];

export function FitnessReminderForm({
  reminder,
  onClose,
}: {
  /**
   * Left out for a new reminder, which changes the defaults, the title and the id that is saved
   * to.
   */
  reminder?: FitnessReminder | undefined;
  /**
   * Given both to the dialog and to `mutate`, so it must suit closing without a save as well.
   */
  onClose: () => void;
}) {
  // A new reminder starts as a workout at 08:00 on all seven days. A stored time such as 08:00:00
  // is cut to 08:00 for the input. `??` keeps a stored `enabled` of false, and if the device gives
  // no timezone the field starts empty.
  const form = useForm<ReminderFields>(
    {
      kind: reminder?.kind ?? 'workout',
      label: reminder?.label ?? '',
      time_of_day: clockOf(reminder?.time_of_day ?? '08:00'),
      weekdays: reminder?.weekdays ?? everyDay,
      timezone: reminder?.timezone ?? deviceTimeZone() ?? '',
      enabled: reminder?.enabled ?? true,
    },
    { keptAs: reminder ? undefined : 'new fitness reminder' },
  );
  const { draft, from, change } = form;
  const save = useSaveReminder(reminder?.uuid, {
    form,
    // Names the label that was sent, not the one now in the draft.
    ifFailed: ({ to }) => `Could not save the reminder “${to.label}”.`,
  });
  // Submitting needs every part: a label of spaces trims to nothing, and a mask without days is 0,
  // which is falsy too. Each checkbox flips its bit with XOR: from 127, Tuesday (1 << 1, so 2)
  // gives 125, and pressing it again gives 127.
  return (
    <FormDialog
      open
      title={reminder ? 'Edit reminder' : 'Add reminder'}
      description="Choose when to receive a reminder in your timezone."
      submitLabel="Save reminder"
      canSubmit={Boolean(
        draft.label.trim() && draft.time_of_day && draft.weekdays && draft.timezone,
      )}
      saving={save}
      failed="Could not save reminder."
      onSubmit={() => save.mutate({ from, to: draft }, onClose)}
      onClose={onClose}
    >
      <FormField label="Kind">
        <Select options={kinds} value={draft.kind} onChange={(kind) => change({ kind })} />
      </FormField>
      <FormField label="Label">
        <TextInput
          autoFocus
          maxLength={longestName}
          value={draft.label}
          onChange={(label) => change({ label })}
        />
      </FormField>
      <FormField label="Local time">
        <TimeInput value={draft.time_of_day} onChange={(time_of_day) => change({ time_of_day })} />
      </FormField>
      <fieldset className={styles.weekdays}>
        <legend>Weekdays</legend>
        {weekdayShortNames.map((name, weekday) => (
          <Checkbox
            key={name}
            label={name}
            checked={hasWeekday(draft.weekdays, weekday)}
            onChange={() => change({ weekdays: draft.weekdays ^ (1 << weekday) })}
          />
        ))}
      </fieldset>
      <FormField label="Timezone">
        <TextInput value={draft.timezone} onChange={(timezone) => change({ timezone })} />
      </FormField>
      <Checkbox
        label="Enabled"
        checked={draft.enabled}
        onChange={(enabled) => change({ enabled })}
      />
    </FormDialog>
  );
}
