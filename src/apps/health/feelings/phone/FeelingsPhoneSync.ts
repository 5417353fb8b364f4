/*
 * Renders nothing, and runs a background job for as long as it is mounted with a phone service and
 * an account. One run connects the phone, syncs it, renders the icons of the offered feelings and
 * hands them over. A run is asked for at mount, when the page becomes visible, and when cached
 * health data is invalidated.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { listCustomIcons } from '#/api/iam.ts';
import { usePhoneAccount } from '#/api/phoneDevice.ts';
import { startPhoneSync } from '#/api/phoneSync.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { type IconResolver, useIconResolver } from '#/ui/icons/iconResolver.ts';
import { healthQueryKeys } from '../../client.ts';
import { keepConnected } from '../../phone/keepConnected.ts';
import { getFeelingsSetup } from '../client.ts';
import { offered } from '../records.ts';
import { feelingsPhoneKey } from './client.ts';
import { renderIconPng } from './renderIconPng.ts';

/** Keeps the phone's widget and reminders set up for this account, with the feelings' icons. */
export function FeelingsPhoneSync(): null {
  const platform = usePlatform();
  const account = usePhoneAccount();
  const resolver = useIconResolver();
  const cache = useQueryClient();

  useEffect(() => {
    const service = platform.feelingsPhone;
    if (!service || !account) return;
    const sync = startPhoneSync(service);
    const { signal } = sync;
    // The order matters: the service is connected for the account before it syncs or receives
    // icons. The abort checks between the steps keep a run that was ended meanwhile from calling
    // the service again.
    const work = async () => {
      await keepConnected(platform, {
        service,
        account,
        name: 'Feelings on this phone',
        installationKey: 'feelings-phone-installation',
        signal,
      });
      signal.throwIfAborted();
      await service.syncNow();
      signal.throwIfAborted();
      const icons = await feelingIcons(resolver);
      signal.throwIfAborted();
      await service.setIcons({ account: account.account, icons });
      // The status query has its key under this one, so the reminders switch and the widget offer
      // read the phone's new state.
      void cache.invalidateQueries({ queryKey: feelingsPhoneKey });
    };
    const whenVisible = () => {
      if (document.visibilityState !== 'visible') return;
      sync.run(work);
      void cache.invalidateQueries({ queryKey: healthQueryKeys.all });
    };

    sync.run(work);
    document.addEventListener('visibilitychange', whenVisible);
    const stopListening = cache.getQueryCache().subscribe((event) => {
      // Reacts to the moment a query is marked stale, not to its new data. Results of ordinary
      // fetches arrive as other actions and start no run.
      const isStale = event.type === 'updated' && event.action.type === 'invalidate';
      if (isStale && event.query.queryKey[0] === healthQueryKeys.all[0]) sync.run(work);
    });
    // The listeners go first, so that no event can ask for another run once the sync has been
    // ended.
    return () => {
      stopListening();
      document.removeEventListener('visibilitychange', whenVisible);
      sync.end(() => service.stop());
    };
  }, [platform, account, resolver, cache]);

  return null;
}

/** An icon that can't be rendered is left out. */
async function feelingIcons(resolver: IconResolver) {
  const { feelings } = await getFeelingsSetup();
  // Feelings may share an icon; the set makes sure that it is rendered and sent once.
  const refs = [...new Set(offered(feelings).map(({ icon }) => icon))];
  const custom = refs.some((ref) => ref.startsWith('custom:'))
    ? (await listCustomIcons()).data
    : [];
  // Each failure becomes null on its own, as one rejection would otherwise lose the whole batch.
  // The results keep the order of `refs`, which the index below relies on.
  const pictures = await Promise.all(
    refs.map((ref) => renderIconPng(ref, resolver, custom).catch(() => null)),
  );
  return refs.flatMap((ref, index) => {
    const png = pictures[index];
    return png ? [{ ref, png }] : [];
  });
}
