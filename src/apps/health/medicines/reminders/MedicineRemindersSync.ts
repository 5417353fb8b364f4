/*
 * Keeps the doses held by the phone in step with the server while rendering nothing. One sync
 * runner lives as long as the service and account stay the same, and every trigger goes through
 * it.
 */
import { matchMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { usePhoneAccount } from '#/api/phoneDevice.ts';
import { startPhoneSync } from '#/api/phoneSync.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { medicineQueryKeys } from '../client.ts';
import { medicineReminderKeys, ringsFor } from './phoneReminders.ts';

/** Makes the phone reload its doses: at the start, when the user returns, and after every save. */
export function MedicineRemindersSync(): null {
  const service = usePlatform().medicineReminders;
  const account = usePhoneAccount();
  const cache = useQueryClient();
  // Carries the current effect's runner out to `useWhenVisible`, which as a hook cannot be called
  // inside the effect.
  const onReturn = useRef<() => void>(undefined);

  useEffect(() => {
    if (!service || !account) return;
    const sync = startPhoneSync(service);
    const syncThenRead = async (...keys: (readonly string[])[]) => {
      // Alarms of another account are left alone.
      if (!ringsFor(await service.status(), account)) return;
      // A failed sync still goes on to the invalidation, so the screen shows the phone's latest
      // status.
      await service.syncNow().catch(() => {});
      // The effect may have been cleaned up during the awaits above.
      if (sync.signal.aborted) return;
      for (const queryKey of keys) void cache.invalidateQueries({ queryKey });
    };
    const afterWrite = () => syncThenRead(medicineReminderKeys.all);
    // Meanwhile the user may have answered a dose in a notification.
    const afterAbsence = () => syncThenRead(medicineReminderKeys.all, medicineQueryKeys.all);

    onReturn.current = () => sync.run(afterAbsence);
    sync.run(afterAbsence);
    const stopListening = cache.getMutationCache().subscribe((event) => {
      // The cache reports every state change of a mutation; only a success means there is
      // something new to fetch.
      if (event.type !== 'updated' || event.action.type !== 'success') return;
      const isOfMedicine = matchMutation(
        { mutationKey: medicineQueryKeys.mutation },
        event.mutation,
      );
      if (isOfMedicine) sync.run(afterWrite);
    });
    return () => {
      stopListening();
      sync.end();
    };
  }, [service, account, cache]);

  useWhenVisible(() => onReturn.current?.());
  return null;
}
