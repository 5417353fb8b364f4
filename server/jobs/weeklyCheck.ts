/*
 * Saves a weekly follow-up for a chat and then notes the chat in the user's profile as the one
 * that watches companies. If saving the follow-up fails, the profile stays as it was.
 */
import { FollowUp, inInbox } from '../chat/followUps/followUps.ts';
import { scheduleOf } from '../chat/followUps/schedule.ts';
import { dayIn, instantAt } from '../days.ts';
import type { Services } from '../family.ts';
import { LookingFor } from './lookingFor.ts';

/** Makes a chat's follow-up the weekly check of watched companies. */
export function setUpWeeklyCheck(services: Services, owner: string, chatId: string) {
  const timezone = services.zone;
  // 08:00 today in the server's zone, which may already be past; weekday 0 in the schedule is
  // Monday.
  const starts_at = instantAt(dayIn(services.now(), timezone), '08:00', timezone);
  const followUp = new FollowUp(services, owner, chatId, 'agent').save({
    ...inInbox,
    title: 'Check the watched companies',
    instructions: 'Read the careers pages of my watched companies, and judge every new role.',
    notification_mode: 'conditional',
    condition: 'A new role fits my flags, places, pay, rules and kept corrections.',
    schedule: scheduleOf({ frequency: 'weekly', weekdays: [0], starts_at, timezone }),
  });
  new LookingFor(services.store, owner).changeProfile({ watch_chat_session: chatId });
  return followUp;
}
