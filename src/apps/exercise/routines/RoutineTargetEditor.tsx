/*
 * Shows one target of a routine as a card with its number fields, notes and buttons to move or
 * remove it. It holds no state: the texts come from the target draft, and each edit goes up
 * through onChange as a partial draft, which comes back as a new target. Which fields appear
 * between sets and rest depends on the measurement of the exercise.
 */
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { SectionCard } from '#/ui/page/SectionCard.tsx';
import { Actions } from '../Rows.tsx';
import { type Exercise, fieldsOfKind, isWholeField, setFieldLabels } from '../records.ts';
import { type TargetDraft, targetOf } from './drafts.ts';
import styles from './RoutineTargetEditor.module.css';

interface RoutineTargetEditorProps {
  target: TargetDraft;
  exercise: Exercise;
  /**
   * Place among the cards shown, not in the routine's full list. With count it tells which card is
   * first and which is last.
   */
  index: number;
  count: number;
  /**
   * Receives just the changed part, such as the sets text; the parent must merge it into the
   * target.
   */
  onChange: (part: Partial<TargetDraft>) => void;
  /**
   * Must accept a step past either end. The Up and Down buttons are marked with aria-disabled,
   * which leaves them focusable and clickable, so the first card can still send -1.
   */
  onMove: (step: -1 | 1) => void;
  onRemove: () => void;
}

export function RoutineTargetEditor({
  target,
  exercise: { name, measurement },
  index,
  count,
  onChange,
  onMove,
  onRemove,
}: RoutineTargetEditorProps) {
  // Parsed on each render just to find errors: a NaN marks its input as wrong. The inputs show the
  // texts of target instead, so an invalid entry stays visible and can be corrected. The lookup by
  // field relies on targetOf naming its values target_ plus the field, as in target_reps for reps.
  const values = targetOf(target);
  return (
    <SectionCard
      title={name}
      label={name}
      action={
        <Actions>
          <Button
            variant="ghost"
            size="sm"
            aria-label={`Move ${name} up`}
            aria-disabled={index === 0}
            onClick={() => onMove(-1)}
          >
            Up
          </Button>
          <Button
            variant="ghost"
            size="sm"
            aria-label={`Move ${name} down`}
            aria-disabled={index === count - 1}
            onClick={() => onMove(1)}
          >
            Down
          </Button>
          <Button variant="ghost" size="sm" onClick={onRemove}>
            Remove
          </Button>
        </Actions>
      }
    >
      <div className={styles.numbers}>
        <FormField label="Target sets">
          <NumberInput
            whole
            error={Number.isNaN(values.target_sets)}
            value={target.sets}
            onChange={(sets) => onChange({ sets })}
          />
        </FormField>
        {fieldsOfKind(measurement).map((field) => (
          <FormField key={field} label={setFieldLabels[field]}>
            <NumberInput
              whole={isWholeField(field)}
              error={Number.isNaN(values[`target_${field}`])}
              value={target[field]}
              onChange={(text) => onChange({ [field]: text })}
            />
          </FormField>
        ))}
        <FormField label="Rest (s)">
          <NumberInput
            whole
            error={Number.isNaN(values.rest_seconds)}
            value={target.rest}
            onChange={(rest) => onChange({ rest })}
          />
        </FormField>
      </div>
      <FormField label="Exercise notes">
        <TextInput value={target.notes} onChange={(notes) => onChange({ notes })} />
      </FormField>
    </SectionCard>
  );
}
