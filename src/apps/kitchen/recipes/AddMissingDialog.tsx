import { useState } from 'react';
import { useNavigate } from 'react-router';
import { useIsShown } from '#/api/appData.ts';
import { FormDialog } from '#/ui/dialogs/FormDialog.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { plural } from '#/ui/kit/plural.ts';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import rows from '#/ui/page/sectionList.module.css';
import { useAddRecipeItemsToTrip, useCreateTrip, useTrips } from '../shopping/client.ts';
import { isOpenTrip, tripPage } from '../shopping/records.ts';
import styles from './recipe.module.css';
import { type StockShortfall, shortfallText } from './records.ts';

export interface AddMissingDialogProps {
  recipeId: string;
  shortfalls: StockShortfall[];
  onClose: () => void;
}

const newList = { value: 'new', label: 'A new shopping list' };

/** Puts what the stock lacks on an open list or a new one, and goes there. */
export function AddMissingDialog({ recipeId, shortfalls, onClose }: AddMissingDialogProps) {
  const navigate = useNavigate();
  const isShown = useIsShown();
  const [chosen, setChosen] = useState<string>();
  const [name, setName] = useState('');
  const adding = useAddRecipeItemsToTrip((tripId) => {
    if (isShown.current) navigate(tripPage(tripId));
  });
  const addTo = (tripId: string) => adding.mutate({ tripId, recipe_id: recipeId });
  const creating = useCreateTrip(({ id }) => {
    // Should adding fail, the next attempt goes to this list and makes no second one.
    setChosen(id);
    addTo(id);
  });

  const trips = useTrips();
  const open = trips.data?.filter(isOpenTrip) ?? [];
  const created = creating.data;
  // Offered also when the lists could not be read again.
  const lists = created && !open.some(({ id }) => id === created.id) ? [...open, created] : open;
  // While the lists are read, "A new shopping list" would say that there is none.
  const options = trips.isPending
    ? [{ value: '', label: 'Loading…' }]
    : [...lists.map(({ id, name }) => ({ value: id, label: name })), newList];
  const target = (options.find(({ value }) => value === chosen) ?? options[0] ?? newList).value;
  const isNew = target === newList.value;

  return (
    <FormDialog
      open
      title="Add missing ingredients"
      description="Only the amounts your stock does not cover are added."
      submitLabel={`Add ${plural(shortfalls.length, 'ingredient')}`}
      canSubmit={isNew ? name.trim() !== '' : target !== ''}
      pending={creating.isPending || adding.isPending}
      write={isNew ? creating : adding}
      failed="Could not add the ingredients. Try again."
      onSubmit={() => (isNew ? creating.mutate({ name: name.trim() }) : addTo(target))}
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
        error={trips.isLoadingError ? 'Could not load shopping lists.' : undefined}
      >
        <Select options={options} value={target} onChange={setChosen} />
      </FormField>
      {isNew && (
        <FormField label="New list name">
          <TextInput
            placeholder="e.g. Saturday market"
            value={name}
            onChange={(typed) => {
              // Lists that arrive late must not take the field away.
              setChosen(newList.value);
              setName(typed);
            }}
          />
        </FormField>
      )}
    </FormDialog>
  );
}
