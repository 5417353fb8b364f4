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
import { isOpenTrip, type ShoppingTrip, tripPage } from '../shopping/records.ts';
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
  const isShown = useIsShown();
  const [chosen, setChosen] = useState<string>();
  const [name, setName] = useState('');
  const adding = useAddRecipeItemsToTrip((tripId) => {
    if (isShown.current) navigate(tripPage(tripId));
  });
  const addTo = (tripId: string) => adding.mutate({ tripId, recipe_id: recipeId });
  const [created, setCreated] = useState<ShoppingTrip>();
  const creating = useCreateTrip({
    onSaved: (_sent, trip) => {
      // If adding fails, the next attempt uses this list instead of creating a second one.
      setCreated(trip);
      setChosen(trip.id);
      addTo(trip.id);
    },
  });

  const trips = useTrips();
  const open = trips.data?.filter(isOpenTrip) ?? [];
  // Includes the new list even if the lists could not be refetched.
  const lists = created && !open.some(({ id }) => id === created.id) ? [...open, created] : open;
  // While the lists are loading, offering only "A new shopping list" would suggest that there are none.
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
              // The field must not disappear when the lists load late.
              setChosen(newList.value);
              setName(typed);
            }}
          />
        </FormField>
      )}
    </FormDialog>
  );
}
