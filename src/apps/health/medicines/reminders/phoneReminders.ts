/*
 * Reads and switches the reminders of this phone. A configured phone may belong to another
 * account, so both the status query and the switch go through `ringsFor` before they treat it as
 * the user's own.
 */
import { skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import { deleteReminderDevice } from '#/api/medicineAlarms.ts';
import {
  connectPhone,
  disconnectPhone,
  type PhoneAccount,
  phoneName,
  usePhoneAccount,
} from '#/api/phoneDevice.ts';
import { useWork } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { MedicineReminderService, MedicineReminderStatus } from '#/platform/phoneServices.ts';
import { useWhenVisible } from '#/ui/page/useWhenVisible.ts';
import { registerReminderDevice } from '../../phone/client.ts';

/**
 * `status` begins with the key in `all`, so invalidating `all` also refreshes the status.
 */
export const medicineReminderKeys = {
  all: ['medicine-reminders'],
  status: ['medicine-reminders', 'status'],
} as const;

/** Alarms outlive an expired sign-in, so those on this phone may be another user's. */
export const ringsFor = (status: MedicineReminderStatus, phone: PhoneAccount | null): boolean =>
  status.configured && (status.account === null || status.account === phone?.account);

/** Here `configured` means: for the signed-in user. */
export function useMedicineReminderStatus() {
  const service = usePlatform().medicineReminders;
  const phone = usePhoneAccount();
  const cache = useQueryClient();
  // The user may have returned from the phone's settings.
  useWhenVisible(() => void cache.invalidateQueries({ queryKey: medicineReminderKeys.status }));
  // Without a service the query never runs and `data` stays undefined.
  return useQuery({
    queryKey: medicineReminderKeys.status,
    queryFn: service ? () => service.status() : skipToken,
    // The cache keeps the phone's own answer, and the account is applied on reading. After a
    // change of user the same answer is judged anew.
    select: (status) => ({ ...status, configured: ringsFor(status, phone) }),
    staleTime: 0,
  });
}

export function usePhoneRemindersSwitch(service: MedicineReminderService) {
  const platform = usePlatform();
  const account = usePhoneAccount();
  const connection = { service, remove: deleteReminderDevice };

  const turnOn = async () => {
    // Checked first, so nobody is asked for a permission that could not be used.
    if (!account) throw new Error('Choose an Ostrel server before turning reminders on.');
    // A refusal does not stop the setup; the notifications check reports it afterwards.
    await platform.notifications.request().catch(() => {});
    const name = await phoneName(platform);
    // Three cases follow. Configured for account "a" while "b" is signed in: stop, then connect.
    // Configured for "b", or with a null account: nothing to do. Not configured: connect.
    const status = await service.status();
    // The service must not keep anything of another user's doses.
    if (status.configured && !ringsFor(status, account)) await service.stop();
    else if (status.configured) return;
    await connectPhone({ ...connection, account, register: () => registerReminderDevice(name) });
  };
  // The device id comes from the service at that moment, as this hook keeps none.
  const turnOff = async () => disconnectPhone(connection, (await service.status()).deviceId);

  return useWork((on: boolean) => (on ? turnOn() : turnOff()), {
    changes: medicineReminderKeys.all,
    scope: 'medicine-reminders',
  });
}
