/*
 * Edits the reminders of an issue as a list of rows and sends the whole list after a change. The
 * rows live in local state, so a half-filled reminder can stay on screen; while any row is
 * incomplete nothing is sent, and the status line says so. Each row picks the input that fits its
 * kind, and that input reports only the part that changed.
 */
import { Plus } from 'lucide-react';
import { useState } from 'react';
import { randomId } from '#/platform/randomId.ts';
import { localDateTimeToInstant } from '#/ui/dates/clock.ts';
import { toLocalDateTimeValue } from '#/ui/dates/dates.ts';
import { DateTimeInput } from '#/ui/fields/DateInput.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Select, type SelectOption } from '#/ui/kit/Select.tsx';
import look from '../issues.module.css';
import type { Issue, IssueReminder } from '../records.ts';
import { useSaveWhen } from './client.ts';
import {
  isReminderComplete,
  mostReminders,
  reminderHours,
  reminderTime,
  typedCount,
} from './reminders.ts';
import { SavingDialog } from './SavingDialog.tsx';
import { SelfSavingClock } from './SelfSavingClock.tsx';
import styles from './when.module.css';

/**
 * The random key ties a row's typed text to its reminder. With the index as key, removing the
 * first row would leave its text in the row that moves up.
 */
const asRow = (reminder: IssueReminder) => ({ key: randomId(), reminder });

export function RemindersDialog({ issue, onClose }: { issue: Issue; onClose: () => void }) {
  // Copied once on opening, so later changes to the issue do not overwrite what is being typed.
  const [rows, setRows] = useState(() => issue.reminders.map(asRow));
  const saving = useSaveWhen(issue, 'the reminders');
  // An empty list counts as complete, so removing the last reminder is saved and turns reminders
  // off.
  const areComplete = (list: typeof rows) =>
    list.every(({ reminder }) => isReminderComplete(reminder));
  // The rows are updated even if they cannot be saved yet. One incomplete row also holds back
  // changes to the others, which are sent together once it is completed or removed.
  const save = (next: typeof rows) => {
    setRows(next);
    if (areComplete(next)) saving.save({ reminders: next.map(({ reminder }) => reminder) });
  };
  return (
    <SavingDialog
      title="Reminders"
      status={
        areComplete(rows)
          ? saving.isPending && 'Saving reminders…'
          : 'Not saved until every reminder is complete.'
      }
      saving={saving}
      failed="Could not save reminders."
      onClose={onClose}
    >
      {rows.map(({ key, reminder }, index) => {
        // The key is kept so that the input is not remounted while typing. Any change clears
        // `resolved_at`, because a reminder that was dealt with counts as new once it is edited.
        // `with` returns a copy, so the state is not mutated.
        const change = (part: Partial<IssueReminder>) =>
          save(rows.with(index, { key, reminder: { ...reminder, ...part, resolved_at: null } }));
        return (
          <div key={key} className={classes(look.stack, styles.reminder)}>
            <div className={styles.fields}>
              <Select
                label={`Reminder ${index + 1}`}
                options={kinds}
                value={reminder.kind}
                onChange={(kind) => change({ kind })}
              />
              <ReminderField reminder={reminder} onChange={change} />
            </div>
            <Button
              variant="ghost"
              size="sm"
              className={look.start}
              onClick={() => save(rows.toSpliced(index, 1))}
            >
              Remove reminder
            </Button>
          </div>
        );
      })}
      {rows.length === 0 && <p className={look.muted}>Reminders off.</p>}
      <Button
        variant="ghost"
        size="sm"
        className={look.start}
        disabled={rows.length >= mostReminders}
        onClick={() => save([...rows, asRow({ kind: 'saturday_before', time: '10:00' })])}
      >
        <Plus size={14} aria-hidden="true" />
        Add reminder
      </Button>
    </SavingDialog>
  );
}

const kinds: SelectOption<IssueReminder['kind']>[] = [
  { value: 'saturday_before', label: 'The Saturday before' },
  { value: 'hours_before', label: 'Hours before' },
  { value: 'absolute', label: 'A date and time' },
];

interface ReminderFieldProps {
  reminder: IssueReminder;
  onChange: (part: Partial<IssueReminder>) => void;
}

function ReminderField({ reminder, onChange }: ReminderFieldProps) {
  // Kept as text so that an empty or unfinished number stays visible. The hook has to run for
  // every kind, before the early returns, since the kind can change while the row stays mounted.
  const [hours, setHours] = useState(String(reminderHours(reminder)));
  if (reminder.kind === 'saturday_before') {
    return (
      <SelfSavingClock
        required
        label="At (24-hour)"
        value={reminderTime(reminder)}
        onChange={(time) => onChange({ time })}
      />
    );
  }
  if (reminder.kind === 'hours_before') {
    return (
      <NumberInput
        whole
        label="Hours before"
        error={!isReminderComplete(reminder)}
        value={hours}
        onChange={(typed) => {
          setHours(typed);
          onChange({ hours: typedCount(typed) });
        }}
      />
    );
  }
  // The record holds an instant but the input works in local time, so the value is converted both
  // ways. Text that gives no instant is stored as null, which shows as an empty input.
  return (
    <DateTimeInput
      label="Date and time"
      value={reminder.at ? toLocalDateTimeValue(reminder.at) : ''}
      onChange={(typed) => onChange({ at: localDateTimeToInstant(typed) ?? null })}
    />
  );
}
