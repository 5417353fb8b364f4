import { FormField } from '#/ui/fields/FormField.tsx';
import { IngredientSelect, type IngredientSelectProps } from '../fields.tsx';
import { useIngredients, useSortedIngredients } from './client.ts';

export interface IngredientFieldProps extends Omit<IngredientSelectProps, 'ingredients'> {
  label?: string;
}

/** A choice among the whole catalogue, which says so when that could not be read. */
export function IngredientField({ label = 'Ingredient', ...rest }: IngredientFieldProps) {
  const ingredients = useSortedIngredients();
  const { isLoadingError } = useIngredients();
  return (
    <FormField
      label={label}
      error={isLoadingError ? 'Could not load ingredients. Reload to try again.' : undefined}
    >
      <IngredientSelect {...rest} ingredients={ingredients} />
    </FormField>
  );
}
