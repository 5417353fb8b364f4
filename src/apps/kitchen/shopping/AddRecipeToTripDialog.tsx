/*
 * Lets the user pick one of their recipes and sends its id with the trip's id, so the ingredients
 * to add are worked out behind the `useAddRecipeItemsToTrip` call and not here. The dialog closes
 * through the callback given to that call.
 */
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { useRecipes } from '../recipes/client.ts';
import { sortedByName } from '../records.ts';
import { useAddRecipeItemsToTrip } from './client.ts';

export function AddRecipeToTripDialog({
  tripId,
  onClose,
}: {
  tripId: string;
  onClose: () => void;
}) {
  // The key contains the trip's id, so a choice kept for one list does not turn up in the dialog
  // of another.
  const form = useForm({ recipeId: '' }, { keptAs: `recipe for ${tripId}` });
  const { recipeId } = form.draft;
  const { data: recipes, isLoadingError } = useRecipes();
  const saving = useAddRecipeItemsToTrip({ form });
  // While the recipes load, or if that fails, only the "Choose a recipe" entry remains; its empty
  // value keeps the submit button disabled.
  const options = sortedByName(recipes ?? []).map(({ id, name }) => ({ value: id, label: name }));
  return (
    <FormDialog
      open
      title="Add a recipe's ingredients"
      description="Adds only the amounts your stock does not already cover."
      submitLabel="Add ingredients"
      canSubmit={recipeId !== ''}
      saving={saving}
      failed="Could not add the ingredients. Try again."
      onSubmit={() => saving.mutate({ tripId, recipe_id: recipeId }, onClose)}
      onClose={onClose}
    >
      <FormField
        label="Recipe"
        hint={recipes?.length === 0 && 'Your cookbook is empty.'}
        error={isLoadingError ? 'Could not load your recipes. Reload to try again.' : undefined}
      >
        <Select
          options={[{ value: '', label: 'Choose a recipe' }, ...options]}
          value={recipeId}
          onChange={(id) => form.change({ recipeId: id })}
        />
      </FormField>
    </FormDialog>
  );
}
