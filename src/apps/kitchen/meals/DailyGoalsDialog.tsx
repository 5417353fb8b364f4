import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Loaded } from '#/ui/page/Loaded.tsx';
import { parseNonNegativeNumber } from '../amounts.ts';
import { useNutritionGoal, useSaveNutritionGoal } from './client.ts';
import { eachMacro, macroFields } from './records.ts';

/** All four targets are saved together, so they can't be edited until the current ones have loaded. */
export function DailyGoalsDialog({ onClose }: { onClose: () => void }) {
  const goal = useNutritionGoal();
  const form = useForm(eachMacro((key) => String(goal.data?.[key] ?? '')));
  const { draft, from, change } = form;
  const saving = useSaveNutritionGoal({ form, onSaved: onClose });
  const targetsOf = (texts: typeof draft) => eachMacro((key) => parseNonNegativeNumber(texts[key]));
  const isWrong = eachMacro(
    (key) => parseNonNegativeNumber(draft[key]) === null && draft[key].trim() !== '',
  );

  return (
    <FormDialog
      open
      title="Daily goals"
      description="Leave a goal empty to track that macro without a target."
      submitLabel="Save goals"
      canSubmit={goal.data !== undefined && !Object.values(isWrong).includes(true)}
      saving={saving}
      failed="Could not save your goals. Try again."
      onSubmit={() => saving.mutate({ from: targetsOf(from), to: targetsOf(draft) })}
      onClose={onClose}
    >
      <Loaded
        read={goal}
        loading="Loading your goals…"
        failed="Could not load your goals."
        canRetry
      >
        {() => (
          <div className={forms.formRow}>
            {macroFields.map(({ key, label, unit }) => (
              <FormField key={key} label={`${label} (${unit})`}>
                <NumberInput
                  error={isWrong[key]}
                  value={draft[key]}
                  onChange={(text) => change({ [key]: text })}
                />
              </FormField>
            ))}
          </div>
        )}
      </Loaded>
    </FormDialog>
  );
}
