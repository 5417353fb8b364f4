/*
 * Creates the update store, starts its regular checks and shows the dialog or a covering screen in
 * front of the app. `UpdateInFront` is rendered inside the context, because it reads the store
 * from there like any other screen. It is a sibling of the children, so they stay mounted while it
 * covers them.
 */
import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { unsaved } from '#/api/saves.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { isVoiceBusy } from '#/platform/voiceBusy.ts';
import { lazyScreen } from '#/ui/page/lazyScreen.tsx';
import { OverPage } from '#/ui/page/OverPage.tsx';
import { StartScreen } from '#/ui/start/StartScreen.tsx';
import { followTyping, userHasTyped } from './unsavedWork.ts';
import { createUpdateStore } from './updateStore.ts';
import { useRegularChecks } from './useRegularChecks.ts';
import { UpdateContext, useUpdates } from './useUpdates.ts';

/** Here before it is needed, since an update on the server may delete the files of this build. */
const UpdateDialog = lazyScreen(async () => (await import('./UpdateDialog.tsx')).UpdateDialog);

/** Provides the update store to every screen, and covers the screen while an update is being applied. */
export function UpdateProvider({ children }: { children: ReactNode }) {
  const platform = usePlatform();
  const queryCache = useQueryClient();
  // Any one of these is enough: typed text, voice in use or a save that is not finished. The
  // callback stays the same for as long as the query client does, so it doesn't change at every
  // render.
  const losesWork = useCallback(
    () => userHasTyped(document) || isVoiceBusy() || unsaved(queryCache).length > 0,
    [queryCache],
  );
  // The initial state is computed once, so one store lasts as long as the provider. It keeps the
  // platform and the callback of the first render.
  const [store] = useState(() => createUpdateStore(platform, losesWork));
  useRegularChecks(store, losesWork);
  useEffect(() => followTyping(document), []);

  return (
    <UpdateContext value={store}>
      {children}
      <UpdateInFront />
    </UpdateContext>
  );
}

function UpdateInFront() {
  const { info } = usePlatform();
  const updates = useUpdates();
  if (!updates) return null;
  // `busy` is tested before `open`, so once an update is being applied, its screen replaces the
  // dialog even if that is still open.
  const { busy, open, release, notifies } = updates.state;
  if (busy === 'interface') return <StartScreen />;
  if (busy === 'app') {
    return info.shell === 'android' ? (
      <StartScreen
        title={`Installing ${release}`}
        detail={
          notifies
            ? 'Ostrel closes for a few seconds. Tap the notification to come back.'
            : 'Open Ostrel again in a few seconds.'
        }
      />
    ) : (
      <StartScreen
        title={`Updating to ${release}`}
        detail="Enter your password when Fedora asks. Ostrel restarts when it is done."
      />
    );
  }
  return (
    open && (
      <OverPage onClose={updates.store.close}>
        <UpdateDialog />
      </OverPage>
    )
  );
}
