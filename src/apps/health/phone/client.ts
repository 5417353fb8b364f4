import type { DeviceRegistration } from '#/api/phoneDevice.ts';
import { sendHealth } from '../client.ts';

/** To remove it, use `deleteReminderDevice` in `api/`, which a sign-out can also reach. */
export const registerReminderDevice = (name: string, registration_id?: string) =>
  sendHealth<DeviceRegistration>('POST', '/medicines/devices', { name, registration_id });
