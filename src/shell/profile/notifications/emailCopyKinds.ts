import type { NotificationSettings, UserProfile } from '#/api/iamRecords.ts';

/** The messages that can also be sent by email. */
export const emailCopyKinds = [
  {
    key: 'chat-followup',
    label: 'Chat follow-ups',
    detail: 'When a scheduled follow-up in a chat finishes',
  },
  {
    key: 'fitness-reminder',
    label: 'Exercise reminders',
    detail: 'Workouts planned for today',
  },
] as const;

/** The kinds currently sent by email: none until the address is confirmed. */
export function emailedKinds({ email_copies }: NotificationSettings, email: UserProfile['email']) {
  return emailCopyKinds.filter(({ key }) => email?.verified && email_copies[key]);
}
