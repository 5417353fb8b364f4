import type { NotificationPermissionState, Platform } from './platform.ts';

const wishKey = 'ostrel-notify-reply-ready';
const askedKey = 'ostrel-notify-reply-ready-asked';

/** Whether this device shows a notification for a chat reply while the app is in the background. */
export function replyReadyEnabled({ storage }: Platform): boolean {
  return storage.local.get(wishKey) !== 'false';
}

export function setReplyReadyNotifications({ storage }: Platform, on: boolean): void {
  storage.local.set(wishKey, String(on));
}

/** Asks the user once; afterwards only returns the current permission. */
export async function askReplyReadyPermission(
  platform: Platform,
): Promise<NotificationPermissionState> {
  const { notifications, storage } = platform;
  if (!replyReadyEnabled(platform) || storage.local.get(askedKey) === 'true') {
    return notifications.permission();
  }
  storage.local.set(askedKey, 'true');
  return notifications.request();
}
