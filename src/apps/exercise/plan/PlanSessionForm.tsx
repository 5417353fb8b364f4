import { useState } from 'react';
import { Link } from 'react-router';
import { weekdayNames } from '#/ui/dates/calendar.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { TimeInput } from '#/ui/fields/DateInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useDraft } from '#/ui/fields/useDraft.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { useChangePlan, usePlan } from '../client.ts';
import { longestName, type Routine } from '../records.ts';
import { withSession } from './rules.ts';

interface PlanSessionFormProps {
  weekday: number;
  routines: Routine[];
  onClose: () => void;
}

export function PlanSessionForm({ weekday, routines, onClose }: PlanSessionFormProps) {
  const { draft, change } = useDraft({ routineId: routines[0]?.uuid ?? '', time: '', label: '' });
  const plan = usePlan().data;
  const [before] = useState(plan?.sessions ?? []);
  const save = useChangePlan(onClose);
  const session = {
    weekday,
    routine_id: draft.routineId,
    time_of_day: draft.time || null,
    label: draft.label || null,
  };
  return (
    <FormDialog
      open
      title={`Plan ${weekdayNames[weekday]}`}
      description="Choose a routine and an optional time for this weekday."
      submitLabel="Add session"
      canSubmit={draft.routineId !== ''}
      write={save}
      failed="Could not save session."
      onSubmit={() => save.mutate((now) => withSession(now, session, before))}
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
              options={routines.map(({ uuid, name }) => ({ value: uuid, label: name }))}
              value={draft.routineId}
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
