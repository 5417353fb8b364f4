/*
 * Renders nothing and ties the phone's nudge service to the signed-in account. One effect starts
 * the sync, connects the service and listens for fresh health data; a second hands over the
 * switches when they change. Both go through the sync kept in the ref, so the effect that fills it
 * must stay above the one that uses it.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef } from 'react';
import { usePhoneAccount } from '#/api/phoneDevice.ts';
import { type PhoneSync, startPhoneSync } from '#/api/phoneSync.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { healthQueryKeys } from '../client.ts';
import { keepConnected } from './keepConnected.ts';
import { useHealthNudges } from './useHealthNudges.ts';

/** Keeps the phone's nudge service set up for this account, with current switches and data. */
export function HealthNudgesSync(): null {
  const platform = usePlatform();
  const service = platform.healthNudges;
  const account = usePhoneAccount();
  const cache = useQueryClient();
  const { settings } = useHealthNudges();
  const running = useRef<{ sync: PhoneSync; connect: () => Promise<void> }>(undefined);

  // As an effect event this reads the latest settings, so a changed switch does not tear down and
  // restart the connection.
  const handOverSwitches = useEffectEvent(async () => {
    await service?.preferences(settings);
    await service?.syncNow();
  });

  useEffect(() => {
    if (!service || !account) return;
    const sync = startPhoneSync(service);
    const connect = () =>
      keepConnected(platform, {
        service,
        account,
        name: 'Health nudges on this phone',
        installationKey: 'health-nudge-installation',
        signal: sync.signal,
        finish: () => handOverSwitches(),
      });
    running.current = { sync, connect };
    sync.run(connect);
    const stopListening = cache.getQueryCache().subscribe((event) => {
      // Only successful fetches count. A result written with setQueryData is marked manual and is
      // ignored here.
      const isRead =
        event.type === 'updated' && event.action.type === 'success' && !event.action.manual;
      if (isRead && event.query.queryKey[0] === healthQueryKeys.all[0])
        service.syncNow().catch(() => {});
    });
    return () => {
      stopListening();
      // Cleared before the sync ends, so that a return to the page cannot start work on a sync
      // that is being stopped.
      running.current = undefined;
      sync.end(() => service.stop());
    };
  }, [platform, service, account, cache]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: at each start, and when a switch changes.
  useEffect(() => running.current?.sync.run(() => handOverSwitches()), [account, settings]);

  // On return to the page the connection is checked again, and health data is marked stale so that
  // queries in use refetch.
  useWhenVisible(() => {
    if (!running.current) return;
    running.current.sync.run(running.current.connect);
    service?.syncNow().catch(() => {});
    void cache.invalidateQueries({ queryKey: healthQueryKeys.all });
  });

  return null;
}
