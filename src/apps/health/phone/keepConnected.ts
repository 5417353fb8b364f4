import { deleteReminderDevice } from '#/api/medicineAlarms.ts';
import { connectPhone, installationId, type PhoneConnection } from '#/api/phoneDevice.ts';
import type { Platform } from '#/platform/platform.ts';
import { registerReminderDevice } from './client.ts';

export interface StandingConnection extends Omit<PhoneConnection, 'register' | 'remove'> {
  service: PhoneConnection['service'] & {
    status(): Promise<{ configured: boolean; account: string | null }>;
  };
  /** What the device is called on the server. */
  name: string;
  /** Where the device store keeps this service's installation id. */
  installationKey: string;
}

/** Sets up a service that needs no switch, unless it already works for this account. */
export async function keepConnected(
  platform: Platform,
  { name, installationKey, ...connection }: StandingConnection,
): Promise<void> {
  const { configured, account } = await connection.service.status();
  if (configured && account === connection.account.account) return;
  await connection.service.stop();
  // After a change of user the registration would go out with the next one's sign-in.
  connection.signal?.throwIfAborted();
  await connectPhone({
    ...connection,
    register: () => registerReminderDevice(name, installationId(platform, installationKey)),
    remove: deleteReminderDevice,
  });
}
