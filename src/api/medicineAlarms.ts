import type { Platform } from '#/platform/platform.ts';
import { apiRequest } from './apiRequest.ts';
import { phoneSetUpEnd } from './phoneDevice.ts';
import { serverPath } from './serverPath.ts';

/**
 * Turns this phone's medicine alarms off. Call it, and wait for it, while the user is still signed
 * in and about to sign out or change the server. Alarms outlive a sign-in that merely ran out.
 */
export async function endMedicineAlarms({ medicineReminders }: Platform): Promise<void> {
  if (!medicineReminders) return;
  try {
    // Alarms that are just being turned on would ring on, or leave their device on the server.
    await withPatience(phoneSetUpEnd(medicineReminders));
    const status = await medicineReminders.status().catch(() => null);
    if (status?.configured === false) return;
    if (status?.deviceId) {
      await withPatience(deleteReminderDevice(status.deviceId).catch(() => {}));
    }
    await medicineReminders.stop();
  } catch (error) {
    console.error('Could not turn off the medicine alarms on this phone.', error);
  }
}

/** A server that answers nothing, not even the renewal of the sign-in, keeps nobody signed in. */
const withPatience = (work: Promise<void>) =>
  Promise.race([work, new Promise((resolve) => setTimeout(resolve, 3000))]);

/** The server keeps no idle device of a phone that no longer rings. */
export const deleteReminderDevice = (deviceId: string) =>
  apiRequest<void>({
    url: serverPath`/api/v1/health/medicines/devices/${deviceId}`,
    method: 'DELETE',
  });
