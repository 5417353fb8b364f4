import type { Platform } from '#/platform/platform.ts';
import { apiRequest } from './apiRequest.ts';
import { serverPath } from './serverPath.ts';

/**
 * Turns this phone's medicine alarms off. Call it, and wait for it, while the user is still signed
 * in and about to sign out or change the server. Alarms outlive a sign-in that merely ran out.
 */
export async function endMedicineAlarms({ medicineReminders }: Platform): Promise<void> {
  if (!medicineReminders) return;
  try {
    const status = await medicineReminders.status().catch(() => null);
    if (status?.configured === false) return;
    if (status?.deviceId) {
      // A server that answers nothing, not even the renewal of the sign-in, keeps nobody signed in.
      const patience = new Promise((resolve) => setTimeout(resolve, 3000));
      await Promise.race([deleteReminderDevice(status.deviceId).catch(() => {}), patience]);
    }
    await medicineReminders.stop();
  } catch (error) {
    console.error('Could not turn off the medicine alarms on this phone.', error);
  }
}

/** The server keeps no idle device of a phone that no longer rings. */
export const deleteReminderDevice = (deviceId: string) =>
  apiRequest<void>({
    url: serverPath`/api/v1/health/medicines/devices/${deviceId}`,
    method: 'DELETE',
  });
