import { Suspense } from 'react';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { useSearchDialog } from './searchDialog.ts';

const SearchDialogFrame = lazyScreen(
  async () => (await import('./SearchDialogFrame.tsx')).SearchDialogFrame,
);

/** Search and jump over the page. Its box is made anew each time it opens. */
export function SearchDialog() {
  const { open, setOpen } = useSearchDialog();
  return <Suspense>{open && <SearchDialogFrame onClose={() => setOpen(false)} />}</Suspense>;
}
