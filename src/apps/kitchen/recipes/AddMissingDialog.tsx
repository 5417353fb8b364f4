import { useNavigate } from 'react-router';
import { factsOf } from '#/api/saves.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { useForm } from '#/ui/fields/useForm.ts';
import { plural } from '#/ui/kit/plural.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useAddRecipeItemsToTrip, useTrips } from '../shopping/client.ts';
import { isOpenTrip, tripPage } from '../shopping/records.ts';
import styles from './recipe.module.css';
import { type StockShortfall, shortfallText } from './records.ts';

export interface AddMissingDialogProps {
  recipeId: string;
  shortfalls: StockShortfall[];
  onClose: () => void;
}

const newList = { value: 'new', label: 'A new shopping list' };

/** Adds the ingredients missing from stock to an open or new shopping list, and opens the list. */
export function AddMissingDialog({ recipeId, shortfalls, onClose }: AddMissingDialogProps) {
  const navigate = useNavigate();
  const form = useForm({ list: '', name: '' }, { keptAs: `shopping list for ${recipeId}` });
  const { list, name } = form.draft;
  const adding = useAddRecipeItemsToTrip({ form });
  const trips = useTrips();
  const lists = trips.data?.filter(isOpenTrip) ?? [];
  // While the lists are loading, offering only "A new shopping list" would suggest that there are none.
  const options = trips.isFetched
    ? [...lists.map(({ id, name }) => ({ value: id, label: name })), newList]
    : [{ value: '', label: 'Loading…' }];
  // If only adding has failed, the next attempt uses the list that was made for it.
  const failed = list === newList.value && adding.error && adding.lastSave;
  const made = failed && factsOf(failed).memory.newIds?.[0];
  const optionOf = (id: unknown) => options.find(({ value }) => value === id);
  const chosen = optionOf(made) ?? optionOf(list);
  const target = (chosen ?? options[0] ?? newList).value;
  const isNew = target === newList.value;

  return (
    <FormDialog
      open
      title="Add missing ingredients"
      description="Only the amounts your stock does not cover are added."
      submitLabel={`Add ${plural(shortfalls.length, 'ingredient')}`}
      canSubmit={isNew ? name.trim() !== '' : target !== ''}
      saving={adding}
      failed="Could not add the ingredients. Try again."
      onSubmit={() =>
        adding.mutate(
          { recipe_id: recipeId, ...(isNew ? { name: name.trim() } : { tripId: target }) },
          (id) => (id ? navigate(tripPage(id)) : onClose()),
        )
      }
      onClose={onClose}
    >
      <ul className={styles.lines} aria-label="Ingredients to buy">
        {shortfalls.map((shortfall) => (
          <li key={shortfall.ingredient_id}>
            <span className={styles.lineName}>{shortfall.ingredient_name}</span>
            <span className={rows.sectionAmount}>{shortfallText(shortfall)}</span>
          </li>
        ))}
      </ul>
      <FormField
        label="Shopping list"
        error={trips.isFetched && !trips.data ? 'Could not load shopping lists.' : undefined}
      >
        <Select options={options} value={target} onChange={(list) => form.change({ list })} />
      </FormField>
      {isNew && (
        <FormField label="New list name">
          <TextInput
            placeholder="e.g. Saturday market"
            value={name}
            // The field must not disappear when the lists load late.
            onChange={(name) => form.change({ list: newList.value, name })}
          />
        </FormField>
      )}
    </FormDialog>
  );
}
