/*
 * Draws a search field and a category select for filters that the caller holds. Nothing is kept
 * here: each change hands `onChange` a new object with the other filter copied over, and the
 * fields show it only once the caller passes it back.
 */
import { FormField } from '#/ui/fields/FormField.tsx';
import forms from '#/ui/kit/forms.module.css';
import { Select } from '#/ui/kit/Select.tsx';
import { TextInput } from '#/ui/kit/TextInput.tsx';
import { type Category, categories } from '../records.ts';

export interface Filters {
  text: string;
  /**
   * Empty means all categories.
   */
  category: Category | '';
}
export const noFilters: Filters = { text: '', category: '' };

/**
 * Has no empty choice, because the exercise form uses it too and an exercise must have a category.
 * The filter puts “All categories” in front itself.
 */
export const categoryOptions = categories.map((value) => ({ value, label: value }));

interface ExerciseFiltersProps {
  filters: Filters;
  onChange: (filters: Filters) => void;
  autoFocus?: boolean;
}

export function ExerciseFilters({ filters, onChange, autoFocus }: ExerciseFiltersProps) {
  return (
    <div className={forms.formRow}>
      <FormField label="Search exercises">
        <TextInput
          type="search"
          autoFocus={autoFocus}
          value={filters.text}
          onChange={(text) => onChange({ ...filters, text })}
        />
      </FormField>
      <FormField label="Category">
        <Select<Filters['category']>
          options={[{ value: '', label: 'All categories' }, ...categoryOptions]}
          value={filters.category}
          onChange={(category) => onChange({ ...filters, category })}
        />
      </FormField>
    </div>
  );
}
