import { PageFrame } from '#/ui/frame/PageFrame.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { SearchCombobox } from './SearchCombobox.tsx';

export function SearchPage() {
  // On a phone, the keyboard would cover the suggestions.
  const onPhone = useDeviceClass() === 'mobile';
  return (
    <PageFrame narrow>
      <SearchCombobox variant="page" autoFocus={!onPhone} />
    </PageFrame>
  );
}
