import type { Platform } from '#/platform/platform.ts';
import { withPatience } from '#/platform/withPatience.ts';
import { apiRequest } from './apiRequest.ts';
import { phoneSetUpEnd } from './phoneDevice.ts';
import { serverPath } from './serverPath.ts';

/**
 * Turns off this phone's medicine alarms. Await it before the user signs out or changes the server,
 * while they are still signed in. If a sign-in merely expires, the alarms stay on.
 */
export async function endMedicineAlarms({ medicineReminders }: Platform): Promise<void> {
  if (!medicineReminders) return;
  // An unresponsive server must not prevent the user from signing out.
  const longEnough = 3000;
  try {
    // Alarms that are just being set up would keep ringing, or leave their device on the server.
    await withPatience(phoneSetUpEnd(medicineReminders), longEnough);
    const status = await medicineReminders.status().catch(() => null);
    if (status?.configured === false) return;
    if (status?.deviceId) {
      await withPatience(
        deleteReminderDevice(status.deviceId).catch(() => {}),
        longEnough,
      );
    }
    await medicineReminders.stop();
  } catch (error) {
    console.error('Could not turn off the medicine alarms on this phone.', error);
  }
}

/** Removes a phone whose alarms are off from the server's list of devices. */
export const deleteReminderDevice = (deviceId: string) =>
  apiRequest<void>({
    url: serverPath`/api/v1/health/medicines/devices/${deviceId}`,
    method: 'DELETE',
  });
