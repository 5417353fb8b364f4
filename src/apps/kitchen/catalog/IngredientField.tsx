/*
 * Joins two reads of the catalogue: the sorted list fills the options, while the query tells
 * loading, failure and emptiness apart. A choice is looked up in that same list, so the parent
 * receives the whole ingredient along with its id.
 */
import { useMemo } from 'react';
import { Link } from 'react-router';
import { FormField } from '#/ui/fields/FormField.tsx';
import { Select, type SelectProps } from '#/ui/kit/Select.tsx';
import type { IngredientId } from '../records.ts';
import { useIngredients, useSortedIngredients } from './client.ts';
import type { Ingredient } from './records.ts';

export interface IngredientFieldProps
  extends Omit<SelectProps<IngredientId>, 'options' | 'onChange'> {
  /**
   * The first option, "Choose an ingredient", stands for no choice.
   */
  value: IngredientId;
  /** Set if the surrounding form reports an empty catalogue itself. */
  isEmptySaid?: boolean;
  /**
   * `ingredient` is undefined if the id isn't in the list, so callers must handle a return to the
   * first option.
   */
  onChange: (id: IngredientId, ingredient: Ingredient | undefined) => void;
}

/** Selects an ingredient from the whole catalogue, and explains why if there is none to select. */
export function IngredientField({
  label = 'Ingredient',
  isEmptySaid = false,
  onChange,
  ...rest
}: IngredientFieldProps) {
  const ingredients = useSortedIngredients();
  // `data` is undefined until something has loaded, so neither a pending nor a failed first load
  // is mistaken for an empty catalogue.
  const { data, isPending, isLoadingError } = useIngredients();
  const options = useMemo(
    () => [
      { value: '', label: isPending ? 'Loading…' : 'Choose an ingredient' },
      ...ingredients.map(({ id, name }) => ({ value: id, label: name })),
    ],
    [ingredients, isPending],
  );
  // The select reports just the id; the ingredient is added here.
  const choose = (id: IngredientId) =>
    onChange(
      id,
      ingredients.find((ingredient) => ingredient.id === id),
    );

  return (
    <FormField
      label={label}
      hint={data?.length === 0 && !isEmptySaid && <EmptyCatalogText />}
      error={isLoadingError ? 'Could not load ingredients. Reload to try again.' : undefined}
    >
      <Select {...rest} options={options} onChange={choose} />
    </FormField>
  );
}

export function EmptyCatalogText() {
  return (
    <>
      Your catalog has no ingredients yet. <Link to="/grocery/catalog">Add one in the catalog</Link>{' '}
      first.
    </>
  );
}
