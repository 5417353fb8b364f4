/*
 * Edits the daily target of each macro in a dialog. The form holds texts, which are parsed when
 * saving, and the save gets both the starting targets and the new ones. If the goals could not be
 * loaded, a retry takes the place of the fields and saving is blocked.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { NumberInput } from '#/ui/fields/NumberInput.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import forms from '#/ui/kit/forms.module.css';
import { Failure } from '#/ui/page/Failure.tsx';
import { parseNonNegativeNumber, parseTwoDecimals } from '../amounts.ts';
import { useNutritionGoal, useSaveNutritionGoal } from './client.ts';
import { eachMacro, macroFields } from './records.ts';

/** Only what was typed is changed, so it can be typed before the current goals have loaded. */
export function DailyGoalsDialog({ onClose }: { onClose: () => void }) {
  const goal = useNutritionGoal();
  // Goals that have not loaded and macros without a target both show as an empty text. A target of
  // 0 stays visible as 0, because `??` replaces just null and undefined.
  const form = useForm(eachMacro((key) => String(goal.data?.[key] ?? '')));
  const { draft, from, change } = form;
  const saving = useSaveNutritionGoal({ form });
  const targetsOf = (texts: typeof draft) => eachMacro((key) => parseNonNegativeNumber(texts[key]));
  // A stored goal may have more decimals than one types.
  const isWrong = eachMacro(
    (key) =>
      draft[key] !== from[key] && draft[key].trim() !== '' && parseTwoDecimals(draft[key]) === null,
  );

  // Loading alone does not block saving. A stored 33.333 that was left alone equals its `from`
  // text, so it is not marked wrong whatever `parseTwoDecimals` makes of it. A cleared field
  // passes as well, since it means no target.
  return (
    <FormDialog
      open
      title="Daily goals"
      description="Leave a goal empty to track that macro without a target."
      submitLabel="Save goals"
      canSubmit={!goal.isLoadingError && !Object.values(isWrong).includes(true)}
      saving={saving}
      failed="Could not save your goals. Try again."
      onSubmit={() => saving.mutate({ from: targetsOf(from), to: targetsOf(draft) }, onClose)}
      onClose={onClose}
    >
      {goal.isLoadingError ? (
        <Failure action={{ label: 'Try again', run: goal.refetch }}>
          Could not load your goals.
        </Failure>
      ) : (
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
    </FormDialog>
  );
}
