/*
 * Lists the reminders in a card, from which they are added, edited, switched and deleted.
 * Switching and deleting go straight to the `action` that is passed in, while adding and editing
 * open a form with a save of its own. Rows with an unsaved id are inert, so nothing can be done to
 * a reminder before it is saved.
 */
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { useFitnessReminders, type useReminderAction } from '../client.ts';
import { Quiet, Row } from '../Rows.tsx';
import { clockOf, type FitnessReminder, inWords } from '../records.ts';
import { FitnessReminderForm } from './FitnessReminderForm.tsx';
import { weekdayMaskText } from './rules.ts';

/** `action` comes from the page, which shows why a save failed. */
export function Reminders({ action }: { action: ReturnType<typeof useReminderAction> }) {
  const read = useFitnessReminders();
  // Null is closed, an empty object opens the form for a new reminder, and one with a `reminder`
  // opens it for editing. The empty object works because it is truthy.
  const [form, setForm] = useState<{ reminder?: FitnessReminder } | null>(null);
  // The form gets the reminder as last read, found by its id, or the one that was clicked if the
  // list no longer has it. For a new one both are undefined. The key on the switch button changes
  // with `enabled`, so React puts a fresh button there instead of relabelling the old one.
  return (
    <SectionCard
      title="Reminders"
      label="Reminders"
      action={
        <Button variant="ghost" size="sm" onClick={() => setForm({})}>
          Add reminder
        </Button>
      }
    >
      <Loaded read={read} loading="Loading reminders…" failed="Could not load reminders.">
        {(reminders) =>
          reminders.length === 0 ? (
            <Quiet>No reminders yet. Add a time to train, eat, or weigh in.</Quiet>
          ) : (
            <ul>
              {reminders.map((reminder) => (
                <Row
                  key={reminder.uuid}
                  inert={isUnsaved(reminder.uuid)}
                  title={<strong>{reminder.label}</strong>}
                  detail={detailOf(reminder)}
                >
                  <Button variant="ghost" size="sm" onClick={() => setForm({ reminder })}>
                    Edit
                  </Button>
                  <Button
                    key={String(reminder.enabled)}
                    variant="ghost"
                    size="sm"
                    onClick={() => action.mutate({ reminder, action: 'switch' })}
                  >
                    {reminder.enabled ? 'Disable' : 'Enable'}
                  </Button>
                  <Button
                    variant="ghost"
                    size="sm"
                    onClick={() => action.mutate({ reminder, action: 'delete' })}
                  >
                    Delete
                  </Button>
                </Row>
              ))}
            </ul>
          )
        }
      </Loaded>
      {form && (
        <FitnessReminderForm
          reminder={read.data?.find(({ uuid }) => uuid === form.reminder?.uuid) ?? form.reminder}
          onClose={() => setForm(null)}
        />
      )}
    </SectionCard>
  );
}

/**
 * A meal at 12:30:00 with mask 31 in Europe/Paris reads “meal · 12:30 · Weekdays · Europe/Paris”.
 * It may stand below the component because it is first called on rendering, when the module has
 * already run.
 */
const detailOf = ({ kind, time_of_day, weekdays, timezone }: FitnessReminder) =>
  [inWords(kind), clockOf(time_of_day), weekdayMaskText(weekdays), timezone].join(' · ');
