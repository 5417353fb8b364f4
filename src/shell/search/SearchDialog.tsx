import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react';
import { fetchWhenIdle } from '#/ui/kit/idleFetches.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { useRegistry } from '../registry.ts';
import { fetchAppSearches } from './appSearches.ts';
import { useSearchDialog } from './searchDialog.ts';

const SearchDialogFrame = lazyScreen(
  async () => (await import('./SearchDialogFrame.tsx')).SearchDialogFrame,
);

/** Search and jump over the page. Its box is made anew each time it opens. */
export function SearchDialog() {
  const { open, setOpen } = useSearchDialog();
  const { apps } = useRegistry();
  useEffect(() => {
    // Opened before the page was idle, the apps' parts come beside the box and not after it.
    if (open) fetchAppSearches(apps);
    else fetchWhenIdle(() => fetchAppSearches(apps));
  }, [apps, open]);
  return open && <OpenSearchDialog onClose={() => setOpen(false)} />;
}

function OpenSearchDialog({ onClose }: { onClose: () => void }) {
  const [typedEarly, setTypedEarly] = useState('');
  const keepKey = (key: string) => setTypedEarly((text) => text + key);
  return (
    <OverPage onClose={onClose} waiting={<EarlyKeys onKey={keepKey} />}>
      <SearchDialogFrame firstText={typedEarly} onClose={onClose} />
    </OverPage>
  );
}

/** Who opens search by key types on at once, also while the box is still being fetched. */
function EarlyKeys({ onKey }: { onKey: (key: string) => void }) {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key.length > 1 || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    onKey(event.key);
  });
  // Not a moment longer than it is drawn: the box then takes the keys itself.
  useLayoutEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
  return null;
}
