import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { restoreSaves, type Save } from '#/api/saves.ts';
import { useCurrentUser } from '#/api/tokens.ts';
import { drawIntoReads } from '#/api/useOnTheirWay.ts';
import { tryAgain } from '#/platform/tryAgain.ts';
import { whenBack } from '#/platform/whenBack.ts';
import { useRegistry } from '../registry.ts';

/** Goes on with the user's saves that closed windows have left on this device. */
export function useStoredSaves(): void {
  const cache = useQueryClient();
  const { apps } = useRegistry();
  const userId = useCurrentUser()?.id;
  useEffect(() => {
    const loadSenders = () =>
      Promise.all([
        import('../admin/client.ts'),
        import('../profile/client.ts'),
        ...apps.map((app) => app.senders?.()),
      ]);
    const loadSurely = () => loadSenders().catch(() => tryAgain(loadSenders));
    // What isn't on view by then, or can't be read again, would still be as it was before.
    const draw = (save: Save) => drawIntoReads(cache, save, ({ state }) => state.isInvalidated);
    // If the browser stores nothing, there is nothing to go on with.
    const restore = () => void restoreSaves(cache, loadSurely, draw).catch(() => {});
    if (!userId) return undefined;
    restore();
    // From another window, which may be closed by now.
    return whenBack(restore);
  }, [cache, apps, userId]);
}
