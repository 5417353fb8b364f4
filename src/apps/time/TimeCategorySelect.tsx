/*
 * Offers the pickable categories by path, after a first choice that stands for none. Value and
 * change handler pass through to `Select`.
 */
import { Select, type SelectProps } from '#/ui/kit/Select.tsx';
import { pickableCategories, type TimeCategoryIndex } from './categories.ts';

export function TimeCategorySelect({
  index,
  ...rest
}: { index: TimeCategoryIndex } & Omit<SelectProps<string>, 'options'>) {
  const choices = pickableCategories(index).map(({ id, path }) => ({ value: id, label: path }));
  return <Select {...rest} options={[{ value: '', label: 'Choose a category' }, ...choices]} />;
}
