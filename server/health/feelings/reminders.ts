/*
 * Works out the reminders for feelings and stores changes to them. There is a row for each offered
 * level, one for drawing the day and one for the overall answer, and a row pauses itself when it
 * goes unanswered. The time of a level's reminder lives both in the level and in the reminder
 * records, so `changeReminders` writes both and `saveLevel` copies a new time across.
 */
import {
  type FeelingLevel,
  type FeelingReminders,
  offered,
  type Reminder,
  type ReminderChange,
  type ReminderSetting,
} from '#/apps/health/feelings/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { dayIn } from '../../days.ts';
import { found } from '../../family.ts';
import type { Health } from '../area.ts';
import { todayOf } from '../refusals.ts';
import { latestReadings } from './moments.ts';
import {
  storedChoices,
  storedLevels,
  storedOveralls,
  storedReminders,
  storedStretches,
} from './stored.ts';

const firstTimes = { level: '18:00', draw_day: '21:00', day_overall: '21:30' };

export function remindersOf(health: Health): FeelingReminders {
  const today = todayOf(health);
  const stretches = storedStretches(health).list();
  const overalls = storedOveralls(health);
  const latest = latestReadings(health);

  function rowOf(kind: Reminder['kind'], answered: { date: string }[], level?: FeelingLevel) {
    const stored = storedReminders(health).get(level?.uuid ?? kind);
    const enabled = level ? level.reminder_time !== null : (stored?.enabled ?? false);
    // Setting a reminder restarts its three days, like an answer does.
    const heard = [...answered, { date: dayIn(stored?.since ?? health.now, health.zone) }];
    // If today is 9 March, this is 6 March: a last answer on the 6th keeps the reminder going, one
    // on the 5th pauses it. A reminder that was never set counts as heard today, so it can't be
    // paused.
    const threeDaysAgo = addDays(today, -3);
    return {
      kind,
      level_uuid: level?.uuid ?? null,
      enabled,
      time: stored?.time ?? firstTimes[kind],
      paused: enabled && heard.every(({ date }) => date < threeDaysAgo),
    };
  }
  // A level is answered by drawing it or by a reading. The latest reading is enough, because one
  // recent date already prevents the pause.
  const answersTo = ({ uuid }: FeelingLevel) => [
    ...stretches.filter(({ level_uuid }) => level_uuid === uuid),
    ...latest
      .filter(({ details }) => details.level_uuid === uuid)
      .map(({ started_at }) => ({ date: dayIn(started_at, health.zone) })),
  ];

  // Without a stored choice, this is on.
  const wantsYesterday = storedChoices(health).get('yesterday')?.on ?? true;
  return {
    reminders: [
      ...offered(storedLevels(health).list()).map((one) => rowOf('level', answersTo(one), one)),
      rowOf('draw_day', stretches),
      rowOf('day_overall', overalls.list()),
    ],
    yesterday_if_open: wantsYesterday,
    show_yesterday: wantsYesterday && !overalls.get(addDays(today, -1)),
  };
}

export function changeReminders(health: Health, change: ReminderChange): void {
  if ('levels' in change) {
    for (const { level_uuid, enabled, time } of change.levels) {
      const level = found(storedLevels(health).get(level_uuid), 'Level');
      // Switching off clears the time in the level only. The reminder record keeps it, so the row
      // still shows the chosen time while it is off.
      storedLevels(health).save(level_uuid, { ...level, reminder_time: enabled ? time : null });
      setReminder(health, level_uuid, { enabled, time });
    }
  } else if ('draw_day' in change) setReminder(health, 'draw_day', change.draw_day);
  else if ('day_overall' in change) setReminder(health, 'day_overall', change.day_overall);
  else storedChoices(health).save('yesterday', { on: change.yesterday_if_open });
}

/** A level's `reminder_time` and its entry in the reminders are one value. */
export function saveLevel(health: Health, level: FeelingLevel): FeelingLevel {
  const time = level.reminder_time;
  // Has to run before the level is saved, as it compares with the stored time. Saving a level with
  // an unchanged time, for example to rename it, doesn't restart the three days.
  if (time && time !== storedLevels(health).get(level.uuid)?.reminder_time) {
    setReminder(health, level.uuid, { enabled: true, time });
  }
  return storedLevels(health).save(level.uuid, level);
}

function setReminder(health: Health, id: string, setting: ReminderSetting): void {
  storedReminders(health).save(id, { ...setting, since: health.now });
}
