/*
 * Reads the phone's reminder status and switches the service on or off, registering or removing
 * the phone as a device on the server along the way.
 */
import { useQuery } from '@tanstack/react-query';
import { requestData, requestDeletion } from '#/api/appData.ts';
import {
  connectPhone,
  type DeviceRegistration,
  disconnectPhone,
  installationId,
  phoneName,
  usePhoneAccount,
} from '#/api/phoneDevice.ts';
import { serverPath } from '#/api/serverPath.ts';
import { rememberUser } from '#/api/tokens.ts';
import { useWork } from '#/api/useSave.ts';
import { usePlatform } from '#/platform/PlatformProvider.tsx';
import type { AppointmentReminderService } from '#/platform/phoneServices.ts';
import { issuesUrl } from '../collections.ts';

/**
 * The start of each status key. The account is appended when reading, and invalidating this prefix
 * reaches the entries of all accounts.
 */
export const appointmentPhoneKey = ['appointment-phone'];

const registerAppointmentDevice = (name: string, registration_id: string) =>
  requestData<DeviceRegistration>({
    url: issuesUrl('devices'),
    method: 'POST',
    data: { name, registration_id },
  });

const removeAppointmentDevice = (uuid: string) =>
  requestDeletion(issuesUrl(serverPath`devices/${uuid}`));

/** The state of the phone's reminders, and how to turn them on and off for this account. */
export function useAppointmentReminders(service: AppointmentReminderService) {
  const platform = usePlatform();
  const account = usePhoneAccount();
  const status = useQuery({
    queryKey: [...appointmentPhoneKey, account?.account],
    queryFn: () => service.status(),
    staleTime: 0,
  });

  const turnOn = async () => {
    if (!account) throw new Error('Sign in to turn appointment reminders on.');
    // Taken before the first `await`, so that `finish` can tell whether the user has changed while
    // the phone was being set up.
    const isSameUser = rememberUser();
    const id = installationId(platform, 'issues-reminder-installation');
    const name = await phoneName(platform);
    // A refused or failed permission request doesn't stop the reminders from being turned on. The
    // switch shows a hint instead.
    await platform.notifications.request().catch(() => 'denied');
    await connectPhone({
      service,
      account,
      register: () => registerAppointmentDevice(name, id),
      remove: removeAppointmentDevice,
      // If the user signed out meanwhile, the service wasn't running yet and so was not stopped.
      finish: async () => {
        if (!isSameUser()) throw new Error('Sign in to turn appointment reminders on.');
      },
    });
  };
  // The device id is passed on only if the current account owns it. For another owner it is null.
  const turnOff = async () => {
    const { deviceId, account: owner } = await service.status();
    await disconnectPhone(
      { service, remove: removeAppointmentDevice },
      owner === account?.account ? deviceId : null,
    );
  };
  const change = useWork((on: boolean) => (on ? turnOn() : turnOff()), {
    changes: appointmentPhoneKey,
  });

  // A service configured for another account counts as off here.
  const isOn = Boolean(status.data?.configured) && status.data?.account === account?.account;
  return { status, isOn, change };
}
