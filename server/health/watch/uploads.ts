/*
 * Stores, removes and sums up what a phone uploads from the watch. Sleep becomes ordinary sleep
 * events with the source `watch`, while the measures of a day are kept in a record under its date.
 * The time of the last upload has a record of its own. Removal and replacement go through
 * `watchSleep`, so sleep from another source is left alone.
 */
import { eventsOfType, type SleepEvent } from '#/apps/health/records.ts';
import type { WatchSummary } from '#/apps/health/watch/records.ts';
import type { Health } from '../area.ts';
import { addEvent, allEvents, removeEvent } from '../events.ts';
import type { UploadedDay, UploadedReadings, UploadedSleep } from './bodies.ts';
import { isNight, sleepsOf } from './nights.ts';

export const uploadedDays = ({ store, userId }: Health) =>
  store.records<UploadedDay>('health-watch-days', userId);

const lastUpload = ({ store, userId }: Health) =>
  store.records<{ at: string }>('health-watch-upload', userId);

const watchSleep = (health: Health) =>
  eventsOfType(allEvents(health), 'sleep').filter(({ source }) => source === 'watch');

/** A phone uploads the last days again: a day, or sleep at the same time, replaces the stored one. */
export function storeReadings(health: Health, { sleep, days }: UploadedReadings): void {
  // Stored sleep is removed before any is added, so the sleeps of one upload can't replace each
  // other.
  for (const stored of watchSleep(health)) {
    if (sleep.some((sent) => isAtSameTime(sent, stored))) removeEvent(health, stored);
  }
  for (const { stage_spans, ...times } of sleep) {
    const details = { stage_spans };
    addEvent<SleepEvent>(health, { type: 'sleep', source: 'watch', ...times, details });
  }
  for (const day of days) {
    // A kind without read permission is missing in the upload; its stored values are kept.
    const stored = uploadedDays(health).get(day.day);
    // Old values are kept only if the day starts at the same moment. After a change of time zone
    // the day starts at another one, and the upload replaces the record as a whole.
    uploadedDays(health).save(day.day, {
      ...(stored?.started_at === day.started_at && stored),
      ...day,
    });
  }
  lastUpload(health).save('last', { at: health.now });
}

/**
 * Sleeps that only touch, one ending at 01:00 and the other starting then, are not at the same
 * time. The equal start is checked separately because a stored sleep without an end has no length
 * to overlap with.
 */
const isAtSameTime = (sent: UploadedSleep, { started_at, ended_at }: SleepEvent) =>
  sent.started_at === started_at ||
  (sent.started_at < (ended_at ?? started_at) && sent.ended_at > started_at);

export function removeReadings(health: Health): void {
  for (const sleep of watchSleep(health)) removeEvent(health, sleep);
  for (const { day } of uploadedDays(health).list()) uploadedDays(health).remove(day);
  lastUpload(health).remove('last');
}

/** Oldest first. */
export const uploadedDates = (health: Health): string[] =>
  uploadedDays(health)
    .list()
    .map(({ day }) => day)
    .sort();

/**
 * Parts are merged before counting, so an interrupted night counts once and a short nap not at
 * all.
 */
export function watchSummary(health: Health): WatchSummary {
  const dates = uploadedDates(health);
  return {
    sleeps: sleepsOf(watchSleep(health)).filter(isNight).length,
    days: dates.length,
    last_day: dates.at(-1) ?? null,
    watch_synced_at: lastUpload(health).get('last')?.at ?? null,
  };
}
