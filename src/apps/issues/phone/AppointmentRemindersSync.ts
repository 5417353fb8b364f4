/*
 * Renders nothing and only runs an effect, which ties the phone's reminder service to the page's
 * visibility and to saved changes.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { usePhoneAccount } from '#/api/phoneDevice.ts';
import { startPhoneSync } from '#/api/phoneSync.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { followSavedChanges } from '../client.ts';
import { issuesKey } from '../collections.ts';
import { appointmentPhoneKey } from './client.ts';

/** Makes the phone refetch its reminders when the user returns, and after every change. */
export function AppointmentRemindersSync() {
  const service = usePlatform().appointmentReminders;
  const account = usePhoneAccount()?.account;
  const cache = useQueryClient();

  useEffect(() => {
    if (!service) return;
    const sync = startPhoneSync(service);
    // Does nothing once the sync has been aborted, so a pass that outlives the effect doesn't
    // touch the cache.
    const markStale = (queryKey: string[]) =>
      sync.signal.aborted || void cache.invalidateQueries({ queryKey });
    // Leaves a phone without reminders alone, and stops a service that belongs to another account
    // or to nobody signed in. Otherwise it syncs, and the phone's status is marked stale even if
    // that throws.
    const pass = async (rereadsIssues: boolean) => {
      const status = await service.status();
      if (!status.configured) return;
      if (!account || status.account !== account) return service.stop();
      try {
        await service.syncNow();
        // Something may have been ticked or moved from a notification.
        if (rereadsIssues) markStale(issuesKey);
      } finally {
        // A failed sync is reported below the switch.
        markStale(appointmentPhoneKey);
      }
    };
    const afterChange = () => pass(false);
    const afterReturn = () => pass(true);
    const whenVisible = () => document.visibilityState === 'visible' && sync.run(afterReturn);

    // Run once by hand, since `visibilitychange` doesn't fire for a page that is already visible.
    whenVisible();
    document.addEventListener('visibilitychange', whenVisible);
    const stopFollowing = followSavedChanges(cache, () => sync.run(afterChange));
    return () => {
      document.removeEventListener('visibilitychange', whenVisible);
      stopFollowing();
      sync.end();
    };
  }, [service, account, cache]);

  return null;
}
