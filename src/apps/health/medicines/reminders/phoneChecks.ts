/*
 * Translates the phone's reminder status into words: a row for each permission, a single warning
 * for other pages, and the time of the last sync. The warning is derived from the same checks as
 * the rows, so the two cannot disagree about what is failing.
 */
import type { MedicineReminderStatus } from '#/platform/phoneServices.ts';
import { formatClockTime, formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';

export interface PhoneCheck {
  /**
   * Also the key by which the phone section finds the fix for a check.
   */
  id: 'notifications' | 'exact-alarms' | 'full-screen' | 'battery';
  ok: boolean;
  title: string;
  /** Only if it is not ok. */
  detail?: string;
}

export const phoneChecks = (status: MedicineReminderStatus): PhoneCheck[] => [
  check('notifications', status.notifications === 'granted', 'Notifications are allowed', {
    title: 'Notifications are off',
    detail:
      status.notifications === 'denied'
        ? 'Allow notifications for Ostrel in Android settings'
        : 'No reminder can show without them',
  }),
  check('exact-alarms', status.exactAlarms, 'Reminders ring on the minute', {
    title: 'Reminders may ring late',
    detail: '“Alarms & reminders” is off for Ostrel in Android settings',
  }),
  check('full-screen', status.fullScreen, 'The last call can take the screen', {
    title: 'The last call cannot take the screen',
    detail: '“Full screen notifications” is off for Ostrel',
  }),
  check('battery', status.batteryUnrestricted, 'Battery saving will not stop reminders', {
    title: 'Battery saving may delay reminders',
    detail: 'Ostrel is not allowed unrestricted battery use',
  }),
];

/**
 * A passing check gets no `detail`; a failing one takes both its texts from `failing`.
 */
const check = (
  id: PhoneCheck['id'],
  ok: boolean,
  title: string,
  failing: { title: string; detail: string },
): PhoneCheck => (ok ? { id, ok, title } : { id, ok, ...failing });

/** Null if the phone will ring as it should. */
export function phoneWarningText(status: MedicineReminderStatus): string | null {
  const failing = phoneChecks(status).filter(({ ok }) => !ok);
  // Battery is the one check that only delays. If it alone fails, the milder text below applies;
  // with notifications off as well, this one does.
  if (!status.configured || failing.some(({ id }) => id !== 'battery')) {
    return 'This phone will not ring for medicines.';
  }
  return failing.length > 0 ? 'Reminders may arrive late on this phone.' : null;
}

export function lastSyncedText(instant: string): string {
  // Both sides are ISO dates, so comparing the strings compares the days.
  const day = toIsoDate(instant);
  const dayWords = day === toIsoDate() ? 'today' : formatDayLabel(day);
  return `Last synced ${dayWords} at ${formatClockTime(instant)}`;
}
