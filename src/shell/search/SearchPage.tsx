import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { SearchCombobox } from './SearchCombobox.tsx';

export function SearchPage() {
  // On a phone the keyboard would cover what there is to choose.
  const onPhone = useDeviceClass() === 'mobile';
  return <SearchCombobox variant="page" autoFocus={!onPhone} />;
}
