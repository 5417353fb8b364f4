import { deleteReminderDevice } from '#/api/medicineAlarms.ts';
import { connectPhone, installationId, type PhoneConnection } from '#/api/phoneDevice.ts';
import type { Platform } from '#/platform/platform.ts';
import { registerReminderDevice } from './client.ts';

export interface StandingConnection extends Omit<PhoneConnection, 'register' | 'remove'> {
  service: PhoneConnection['service'] & {
    status(): Promise<{ configured: boolean; account: string | null }>;
  };
  /** The device's name on the server. */
  name: string;
  /** The key in the device's storage for this service's installation id. */
  installationKey: string;
}

/** Sets up a service that has no switch, unless it is already set up for this account. */
export async function keepConnected(
  platform: Platform,
  { name, installationKey, ...connection }: StandingConnection,
): Promise<void> {
  const { configured, account } = await connection.service.status();
  if (configured && account === connection.account.account) return;
  await connection.service.stop();
  // After a change of user, the registration would be sent with the next user's token.
  connection.signal?.throwIfAborted();
  await connectPhone({
    ...connection,
    register: () => registerReminderDevice(name, installationId(platform, installationKey)),
    remove: deleteReminderDevice,
  });
}
