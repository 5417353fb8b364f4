/*
 * Turns a request such as "remind me" into the saved follow-up of the current chat. The reply
 * takes a title and a schedule from the message, saves both inside a step, then reads the
 * follow-up back so that the confirmation shows what was stored. scheduleIn does the parsing and
 * falls back to a daily run at 09:00 when the text names no time or day.
 */
import { formatDateTimeInZone } from '#/apps/chat/followUps/records.ts';
import { weekdayNames } from '#/ui/dates/calendar.ts';
import { capitalised } from '#/ui/kit/texts.ts';
import { dayIn, instantAt } from '../../days.ts';
import type { Services } from '../../family.ts';
import { excerpt } from '../chats.ts';
import { FollowUp, inInbox } from '../followUps/followUps.ts';
import { scheduleOf } from '../followUps/schedule.ts';
import { call, type Script, say, think } from '../script.ts';

/** Really saves the chat's follow-up: in some minutes, every day, or on weekdays. */
export const saveFollowUp: Script = {
  example: 'Remind me every Monday at 08:00 to water the plants',
  fits: ({ text }) => /\b(remind me|follow up|check back)\b/i.test(text),
  *reply({ services, owner, chatId, text, reader }) {
    const followUp = new FollowUp(services, owner, chatId, 'agent');
    // Takes what follows the first "to", "about" or "on whether": the example above gives "water
    // the plants". Without such a word the whole message is the task.
    const task = /\b(?:to|about|on whether)\s+(.+)/i.exec(text)?.[1] ?? text;
    const title = excerpt(capitalised(task), 100) || 'Follow up';
    const schedule = scheduleIn(text, services);

    yield think('This is wanted later, so it becomes the follow-up of this chat.');
    const step = yield call('save_chat_followup', { title, schedule }, () => ({
      output: followUp.save({ ...inInbox, title, instructions: text, schedule }),
    }));
    const saved = step?.status === 'ok' && followUp.find();
    if (!saved) return void (yield say(`I could not save that. ${step?.error}`));
    const next = saved.next_run_at
      ? `The first run is on ${formatDateTimeInZone(saved.next_run_at, services.zone, reader?.language)}.`
      : 'It is paused until you resume it.';
    yield say(`Saved: **${saved.schedule_summary}**. ${next}`);
  },
};

function scheduleIn(text: string, { now, zone: timezone }: Services) {
  // A delay wins over any time or weekday in the text. "In 2 hours" is 2 * 60 * 60,000 = 7,200,000
  // ms from now, run once.
  const [, count, unit] = /\bin (\d{1,3}) (minute|hour|day)/i.exec(text) ?? [];
  if (count && unit) {
    const minutes = { minute: 1, hour: 60, day: 1440 }[unit.toLowerCase()] ?? 1;
    const starts_at = new Date(now().getTime() + Number(count) * minutes * 60_000).toISOString();
    return scheduleOf({ frequency: 'once', starts_at, timezone });
  }
  // "8:00" is padded to "08:00".
  const time = /\b([01]?\d|2[0-3]):[0-5]\d\b/.exec(text)?.[0].padStart(5, '0') ?? '09:00';
  const starts_at = instantAt(dayIn(now(), timezone), time, timezone);
  // A weekday is stored as its index in weekdayNames. Unnamed days give an empty array, which
  // flatMap drops.
  const weekdays = weekdayNames.flatMap((name, day) =>
    text.toLowerCase().includes(name.toLowerCase()) ? day : [],
  );
  if (weekdays.length) return scheduleOf({ frequency: 'weekly', weekdays, starts_at, timezone });
  return scheduleOf({ frequency: /week/i.test(text) ? 'weekly' : 'daily', starts_at, timezone });
}
