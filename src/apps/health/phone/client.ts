import type { DeviceRegistration } from '#/api/phoneDevice.ts';
import { sendHealth } from '../client.ts';

/** Its removal is `deleteReminderDevice` in `api/`, where a sign-out reaches it. */
export const registerReminderDevice = (name: string, registration_id?: string) =>
  sendHealth<DeviceRegistration>('POST', '/medicines/devices', { name, registration_id });
