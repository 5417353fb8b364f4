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

/** Search in a dialog over the page. The search field is remounted each time it opens. */
export function SearchDialog() {
  const { open, setOpen } = useSearchDialog();
  const { apps } = useRegistry();
  useEffect(() => {
    // If it opens before the page is idle, fetch the apps' search code in parallel with the dialog's.
    if (open) fetchAppSearches(apps);
    else fetchWhenIdle(() => fetchAppSearches(apps));
  }, [apps, open]);
  return open && <OpenSearchDialog onClose={() => setOpen(false)} />;
}

function OpenSearchDialog({ onClose }: { onClose: () => void }) {
  const [early, setEarly] = useState({ text: '', isEntered: false });
  const keepKey = (key: string) =>
    setEarly((typed) => {
      const { text, isEntered } = typed;
      // What follows is meant for what Enter opens.
      if (isEntered) return typed;
      if (key === 'Enter') return { text, isEntered: true };
      return { text: key === 'Backspace' ? text.slice(0, -1) : text + key, isEntered: false };
    });
  return (
    <OverPage onClose={onClose} waiting={<EarlyKeys onKey={keepKey} />}>
      <SearchDialogFrame early={early} onClose={onClose} />
    </OverPage>
  );
}

/** Catches the keys typed right after the shortcut, while the code of the search field is still loading. */
function EarlyKeys({ onKey }: { onKey: (key: string) => void }) {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // Enter would press what still has the focus.
    const isForField = event.key.length === 1 || ['Enter', 'Backspace'].includes(event.key);
    if (!isForField || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    onKey(event.key);
  });
  // A layout effect, so that this stops the moment the field appears and takes the keys itself.
  useLayoutEffect(() => {
    window.addEventListener('keydown', onKeyDown);
    return () => window.removeEventListener('keydown', onKeyDown);
  }, []);
  return null;
}
