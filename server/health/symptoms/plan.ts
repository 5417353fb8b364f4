/** Which treatments are due on a day during a flare, and which of them were done. */

import type { Episode, FlareReminders } from '#/apps/health/records.ts';
import type { TreatmentPlanItem, TreatmentSchedule } from '#/apps/health/remedies/records.ts';
import { nameWithStrength } from '#/apps/health/remedies/treatmentTexts.ts';
import { findBodyPlace, liesIn } from '#/apps/health/symptoms/places/bodyPlaces.ts';
import type { ComingTreatment } from '#/platform/phoneServices.ts';
import { daysFrom } from '#/ui/dates/calendar.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { dayIn, daysBetween, instantAt, weekdayFromMonday } from '../../days.ts';
import type { Health } from '../area.ts';
import { findUse, removeIntake } from '../intakes.ts';
import { refuse, todayOf } from '../refusals.ts';
import { daysOfEpisode, episodesOfDays, isOpen } from './episodes.ts';
import { addUse, remediesOf, type StoredRemedy, usesOf, withOutcomes } from './remedies.ts';
import type { StoredSymptom } from './symptoms.ts';

/**
 * Narrows a remedy to one with a schedule, so the functions below can read its times and days
 * without checking for null.
 */
type Treatment = StoredRemedy & { schedule: TreatmentSchedule };

export const treatmentsOf = (health: Health, symptom: StoredSymptom) =>
  remediesOf(health, symptom).filter((remedy): remedy is Treatment => remedy.schedule !== null);

/** Sorted by time, followed by one item for each treatment that is paused on this day. */
export function planOfDay(health: Health, symptom: StoredSymptom, day: string) {
  // Treatments are the outer loop, not flares: two flares that need the same cream give one item
  // per time, listing both places.
  const treatments = treatmentsOf(health, symptom);
  if (treatments.length === 0) return [];
  const uses = usesOf(health, symptom);
  // Once a flare is over, nothing more is due, but its past days keep their plans.
  const episodes = episodesOfDays(health, symptom.uuid, day, day).filter(
    (episode) => isOpen(episode) || day < todayOf(health),
  );

  // If the treatment is due for some flares, the item covers just those. Otherwise it covers the
  // flares it applies to at all, and becomes a paused item. With no such flare there is no item.
  const itemsOf = (treatment: Treatment): TreatmentPlanItem[] => {
    const treated = episodes.filter((episode) => isTreated(health, treatment, episode, day));
    const due = treated.filter((episode) => isDue(health, treatment, episode, day));
    const served = due.length ? due : treated;
    if (served.length === 0) return [];
    const times = treatment.schedule.times.toSorted();
    const shared = {
      symptom_uuid: symptom.uuid,
      symptom_name: symptom.name,
      episode_word: symptom.episode_word,
      flare_day: Math.max(...served.map((episode) => flareDay(health, episode, day))),
      remedy: withOutcomes(treatment, uses),
      day,
      due: due.length > 0,
      places: served.flatMap(({ details: { place } }) => (place ? { name: place.name } : [])),
      episode_uuids: served.map((episode) => episode.uuid),
      last_done: lastDone(health, treatment, day),
      next_due: nextDue(health, treatment, served, day),
    };
    // A paused treatment gets a single item at its earliest time, which is why the times are
    // sorted first. With 21:00 and 09:00 scheduled, a due day gives two items and a paused day
    // gives one at 09:00.
    return (shared.due ? times : times.slice(0, 1)).map((time) => ({
      ...shared,
      time,
      status: markedUse(health, treatment, day, time) ? 'done' : null,
    }));
  };
  return treatments
    .flatMap(itemsOf)
    .sort(
      (one, other) => Number(other.due) - Number(one.due) || one.time.localeCompare(other.time),
    );
}

/** A time later today isn't missed, so it only counts once it is done. */
export function treatmentRecord(
  health: Health,
  treatment: Treatment,
  episodes: readonly Episode[],
  span: { from: string; to: string },
) {
  const today = todayOf(health);
  // A set, so a day on which two flares need the treatment is counted once, just as it is marked
  // once.
  const dueDays = new Set(
    episodes.flatMap((episode) =>
      daysOfEpisode(health, episode, span.from, span.to).filter((day) =>
        isDue(health, treatment, episode, day),
      ),
    ),
  );
  const record = { uuid: treatment.uuid, name: nameWithStrength(treatment), due: 0, done: 0 };
  for (const day of dueDays) {
    for (const time of treatment.schedule.times) {
      const isDone = Boolean(markedUse(health, treatment, day, time));
      if (isDone) record.done += 1;
      // With times 09:00 and 21:00 and nothing done, today at noon counts one as due. If the
      // evening one was done early, the record is two due and one done, so done can't exceed due.
      if (isDone || day < today || instantAt(day, time, health.zone) <= health.now) record.due += 1;
    }
  }
  return record;
}

/** The next few reminders within a week. */
export function comingReminders(health: Health, symptom: StoredSymptom): ComingTreatment[] {
  const settings = symptom.flare_reminders;
  if (!settings?.enabled) return [];
  const coming = new Map<string, ComingTreatment>();
  // The days come in order and the due items of a day are sorted by time, so the map below fills
  // up from the soonest reminder. The final slice relies on that.
  const items = daysFrom(todayOf(health), 7).flatMap((day) => planOfDay(health, symptom, day));
  for (const { due, status, day, time, remedy } of items) {
    const at = instantAt(day, time, health.zone);
    // Paused, completed, past and quiet items are dropped. Instants are compared as text, so both
    // sides must use the same format.
    if (!due || status || at <= health.now || isQuiet(settings, time)) continue;
    // Treatments due at the same instant share one reminder that lists their names.
    const reminder = coming.get(at) ?? { id: `${symptom.uuid}_${day}_${time}`, at, items: [] };
    reminder.items.push({ name: nameWithStrength(remedy) });
    coming.set(at, reminder);
  }
  return [...coming.values()].slice(0, 5);
}

/**
 * A quiet period may pass midnight. From 22:00 to 07:00, both 23:00 and 06:30 are quiet, but 07:00
 * is not. If both ends are equal, no time is quiet.
 */
function isQuiet({ quiet_from, quiet_to }: FlareReminders, time: string): boolean {
  return quiet_from <= quiet_to
    ? time >= quiet_from && time < quiet_to
    : time >= quiet_from || time < quiet_to;
}

/**
 * Counts from 1 on the local day the flare started, so two days later is flare day 3.
 */
const flareDay = ({ zone }: Health, episode: Episode, day: string) =>
  daysBetween(dayIn(episode.started_at, zone), day) + 1;

/** A treatment for a hand also applies to its palm. */
function isTreated(health: Health, treatment: Treatment, episode: Episode, day: string): boolean {
  // Null for places means everywhere, and null for the number of days means no end. With 14 days,
  // flare day 14 is still treated and day 15 is not.
  const { places, stop_after_days } = treatment.schedule;
  const key = episode.details.place?.key;
  const since = treatment.scheduled_since;
  const isForPlace = (wanted: string) => {
    const place = findBodyPlace(wanted);
    // A key that isn't on the body map has no parts to look into, so it must match exactly.
    return place ? liesIn(key, place) : wanted === key;
  };
  return (
    (since === null || day >= dayIn(since, health.zone)) &&
    (places?.some(isForPlace) ?? true) &&
    (stop_after_days === null || flareDay(health, episode, day) <= stop_after_days)
  );
}

/**
 * An interval counts from the start of the flare, not from the last use: every 4 days means flare
 * days 1, 5 and 9, even if one was missed. Weekdays ignore the flare's start.
 */
export function isDue(health: Health, treatment: Treatment, episode: Episode, day: string) {
  const { mode, every, weekdays } = treatment.schedule;
  if (!isTreated(health, treatment, episode, day)) return false;
  return mode === 'weekdays'
    ? weekdays.includes(weekdayFromMonday(day))
    : (flareDay(health, episode, day) - 1) % every === 0;
}

function nextDue(health: Health, treatment: Treatment, episodes: Episode[], after: string) {
  // Seven days contain each weekday once, and an interval comes round within its own length, so a
  // longer search would find nothing new. Null is the result when, for example, the treatment
  // stops before its next turn.
  const days = daysFrom(addDays(after, 1), Math.max(7, treatment.schedule.every));
  return days.find((day) => episodes.some((one) => isDue(health, treatment, one, day))) ?? null;
}

/** A completed treatment is a use of its remedy: removing the use or its dose undoes it. */
interface Mark {
  remedy_uuid: string;
  day: string;
  use_uuid: string;
}

const marks = ({ store, userId }: Health) => store.records<Mark>('health-marks', userId);
/**
 * The time is part of the id, so the morning and evening of one day are marked separately.
 */
const markId = (remedy: StoredRemedy, day: string, time: string) => `${remedy.uuid}_${day}_${time}`;

/**
 * A mark alone doesn't prove completion: its use must still exist. That is how deleting the use
 * elsewhere makes the treatment open again.
 */
const markedUse = (health: Health, remedy: StoredRemedy, day: string, time: string) =>
  findUse(health, marks(health).get(markId(remedy, day, time))?.use_uuid ?? '');

function lastDone(health: Health, remedy: StoredRemedy, upTo: string): string | null {
  const days = marks(health)
    .list()
    .filter((mark) => mark.remedy_uuid === remedy.uuid && findUse(health, mark.use_uuid))
    .map((mark) => mark.day);
  // Days sort correctly as text. Marks after the requested day are passed over, so a past plan
  // shows what was known up to that day.
  return days.sort().findLast((day) => day <= upTo) ?? null;
}

/**
 * Sets or clears one scheduled time. Marking something that is already done changes nothing, so a
 * repeated request doesn't record a second use.
 */
export function markTreatment(
  health: Health,
  symptom: StoredSymptom,
  remedy: StoredRemedy,
  { day, time, status }: Pick<TreatmentPlanItem, 'day' | 'time' | 'status'>,
): void {
  const use = markedUse(health, remedy, day, time);
  if (status === null) {
    if (use) removeIntake(health, { use });
    // The mark goes even if its use was already removed, which clears a leftover.
    marks(health).remove(markId(remedy, day, time));
  } else if (!use) {
    if (day > todayOf(health)) refuse('day_in_future');
    const isThis = (item: TreatmentPlanItem) =>
      item.due && item.remedy.uuid === remedy.uuid && item.time === time;
    // The plan decides what may be marked: a paused treatment, a time outside the schedule or a
    // day without a matching flare is refused.
    if (!planOfDay(health, symptom, day).some(isThis)) refuse('treatment_not_due');
    const isToday = day === todayOf(health);
    // Today's use is recorded at the current time, since an evening treatment done early would
    // otherwise lie in the future and be refused. A past day gets the scheduled time.
    addMark(health, remedy, day, time, isToday ? health.now : instantAt(day, time, health.zone));
  }
}

/**
 * Records without checking that the treatment is due, so callers must do that themselves. The use
 * is created first because the mark points to it.
 */
export function addMark(
  health: Health,
  remedy: StoredRemedy,
  day: string,
  time: string,
  at: string,
) {
  const use_uuid = addUse(health, remedy, at).uuid;
  marks(health).save(markId(remedy, day, time), { remedy_uuid: remedy.uuid, day, use_uuid });
}
