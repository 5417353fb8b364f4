import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { SearchCombobox } from './SearchCombobox.tsx';

export function SearchPage() {
  // On a phone, the keyboard would cover the suggestions.
  const onPhone = useDeviceClass() === 'mobile';
  return <SearchCombobox variant="page" autoFocus={!onPhone} />;
}
