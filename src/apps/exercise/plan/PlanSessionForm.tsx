/*
 * Adds one session to a given weekday of the plan. The draft holds the routine, time and label
 * together with the plan to start from; submitting sends that plan as `from`, and the same plan
 * with the session at its end as `to`. If there are no routines, a link for creating one takes the
 * place of the fields.
 */
import { Link } from 'react-router';
import { weekdayNames } from '#/ui/dates/calendar.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { TimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { longestName, type Routine, type SessionFields } from '../records.ts';
import { useChangePlan } from './client.ts';

interface PlanSessionFormProps {
  /**
   * 0 is Monday, as in `SessionFields`; it can't be changed in the form.
   */
  weekday: number;
  /** The plan so far. */
  sessions: SessionFields[];
  /**
   * The page leaves out routines that are still unsaved, as a session refers to its routine by id.
   */
  routines: Routine[];
  onClose: () => void;
}

export function PlanSessionForm({ weekday, sessions, routines, onClose }: PlanSessionFormProps) {
  // The first routine is preselected; without one the id is empty and matches nothing. The weekday
  // is part of the `keptAs` name, so each day has a name of its own.
  const form = useForm(
    // With the plan as it was: once the session is in there, pressing again must not add another.
    () => ({ routineId: routines[0]?.uuid ?? '', time: '', label: '', before: sessions }),
    { keptAs: `new session ${weekday}` },
  );
  const { draft, change } = form;
  // Looked up on each render because the draft may name a routine that is no longer in the list.
  // The select then shows its placeholder, and submitting is disabled until another is chosen.
  const routine = routines.find(({ uuid }) => uuid === draft.routineId);
  const save = useChangePlan({
    form,
    ifFailed: `Could not add a session on ${weekdayNames[weekday]}.`,
  });
  // Empty text is sent as null, which is how a session without a time or label is stored.
  const session = {
    weekday,
    routine_id: draft.routineId,
    time_of_day: draft.time || null,
    label: draft.label || null,
  };
  // The new list is built on `draft.before` and not on `sessions`: if the draft began with two
  // sessions, a second press sends three again, not four.
  return (
    <FormDialog
      open
      title={`Plan ${weekdayNames[weekday]}`}
      description="Choose a routine and an optional time for this weekday."
      submitLabel="Add session"
      canSubmit={routine !== undefined}
      saving={save}
      failed="Could not save session."
      onSubmit={() =>
        save.mutate(
          {
            from: { sessions: draft.before },
            to: { sessions: [...draft.before, session] },
          },
          onClose,
        )
      }
      onClose={onClose}
    >
      {routines.length === 0 ? (
        <Text>
          <Link to="/exercise/routines/new">Create a routine</Link> before assigning a session.
        </Text>
      ) : (
        <>
          <FormField label="Routine">
            <Select
              placeholder="Choose a routine"
              options={routines.map(({ uuid, name }) => ({ value: uuid, label: name }))}
              value={routine ? draft.routineId : ''}
              onChange={(routineId) => change({ routineId })}
            />
          </FormField>
          <FormField label="Time (optional)">
            <TimeInput value={draft.time} onChange={(time) => change({ time })} />
          </FormField>
          <FormField label="Label (optional)">
            <TextInput
              maxLength={longestName}
              value={draft.label}
              onChange={(label) => change({ label })}
            />
          </FormField>
        </>
      )}
    </FormDialog>
  );
}
