/*
 * Shows one set of a workout as a row of number inputs with a Done button and a menu. The row
 * stores nothing itself: each action becomes a change that goes to the parent through onSetChange.
 * Numbers are held as text while someone types and are sent on leaving the field, so half-typed
 * values don't reach the parent.
 */
import { Ellipsis } from 'lucide-react';
import { memo, useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useSaveOnLeaving } from '#/ui/fields/useSaveOnLeaving.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { Menu, MenuItem } from '#/ui/kit/Menu.tsx';
import { MenuTick } from '#/ui/kit/MenuTick.tsx';
import {
  fieldsOfKind,
  isWholeField,
  type Measurement,
  type SetChanges,
  type SetField,
  setFieldLabels,
  setFieldText,
  setFieldValue,
  type WorkoutSet,
} from '../records.ts';
import type { SetChange } from './client.ts';
import styles from './SetRow.module.css';

export interface SetRowProps {
  entryId: string;
  set: WorkoutSet;
  kind: Measurement;
  /**
   * Should keep its identity between renders. SetRow is memoized, and a new function each time
   * would make every row render again.
   */
  onSetChange: (change: SetChange) => void;
}

export const SetRow = memo(function SetRow({ entryId, set, kind, onSetChange }: SetRowProps) {
  // Positions count from 0, so the set at position 0 is shown as 1.
  const number = set.position + 1;
  // A change names just the fields that differ, such as completed; null removes the set.
  const change = (to: SetChanges | null) => onSetChange({ entryId, set, to });
  // The row is inert while isUnsaved holds for its uuid, so no change can be made to a set that
  // has no stored id yet.
  return (
    <fieldset
      aria-label={`Set ${number}`}
      className={styles.set}
      data-completed={set.completed}
      inert={isUnsaved(set.uuid)}
    >
      <span className={styles.number}>
        {number}
        {set.is_warmup && <abbr title="Warm-up">W</abbr>}
      </span>
      {fieldsOfKind(kind).map((field) => (
        <SetFieldInput
          key={field}
          field={field}
          value={set[field]}
          onSave={(value) => change({ [field]: value })}
        />
      ))}
      <Button
        className={styles.done}
        variant={set.completed ? 'ghost' : 'primary'}
        aria-label={`Complete set ${number}`}
        aria-pressed={set.completed}
        onClick={() => change({ completed: !set.completed })}
      >
        {set.completed ? 'Done ✓' : 'Done'}
      </Button>
      <Menu
        trigger={
          <IconButton label={`Options for set ${number}`}>
            <Ellipsis size={16} aria-hidden="true" />
          </IconButton>
        }
      >
        <MenuTick closes checked={set.is_warmup} onChange={(is_warmup) => change({ is_warmup })}>
          Warm-up
        </MenuTick>
        <MenuItem danger onSelect={() => change(null)}>
          Remove set
        </MenuItem>
      </Menu>
    </fieldset>
  );
});

interface SetFieldInputProps {
  field: SetField;
  value: number | null;
  onSave: (value: number | null) => void;
}

/** Saved on blur. An invalid text is replaced by the stored value. */
function SetFieldInput({ field, value, onSave }: SetFieldInputProps) {
  // Null means that nothing has been typed, and the input then shows the stored value. An empty
  // string is different: the user has cleared the field.
  const [typed, setTyped] = useState<string | null>(null);
  const leave = () => {
    // Passing through a field without typing saves nothing.
    if (typed === null) return;
    const next = setFieldValue(field, typed);
    // With 8 stored, typing 8 again sends nothing and 10 is sent. NaN needs its own check, because
    // it differs from every value and would pass the comparison.
    if (!Number.isNaN(next) && next !== value) onSave(next);
    // Goes back to the stored value, and makes a further call stop at the first check.
    setTyped(null);
  };
  useSaveOnLeaving(leave);
  // Enter just takes the focus away, so it saves through onBlur like leaving by any other means,
  // and not twice.
  return (
    <div className={styles.field}>
      <span aria-hidden="true">{setFieldLabels[field]}</span>
      <NumberInput
        aria-label={setFieldLabels[field]}
        whole={isWholeField(field)}
        enterKeyHint="done"
        value={typed ?? setFieldText(field, value)}
        onChange={setTyped}
        onBlur={leave}
        onKeyDown={(event) => event.key === 'Enter' && event.currentTarget.blur()}
      />
    </div>
  );
}
