/*
 * Summarises a symptom's episodes over a range of days: the flares themselves, their places,
 * overall figures and the record of its treatments. The range is settled first, then the episodes
 * in it are filtered by place, and nearly everything else is computed from that filtered list.
 * Days are handled as text that sorts by date.
 */
import { median } from '#/apps/health/figures.ts';
import type { Episode } from '#/apps/health/records.ts';
import type { Flare, SymptomHistory } from '#/apps/health/symptoms/history/records.ts';
import { minutesBetween } from '#/ui/dates/dates.ts';
import { dayIn, daysBetween } from '../../days.ts';
import type { Health } from '../area.ts';
import { todayOf } from '../refusals.ts';
import { allEpisodes, daysOfEpisode, episodesOfDays, highest } from './episodes.ts';
import { mediaOf } from './media.ts';
import { treatmentRecord, treatmentsOf } from './plan.ts';
import type { StoredSymptom } from './symptoms.ts';

/** By default, `from` is the day of the symptom's first episode. */
export function historyOf(
  health: Health,
  symptom: StoredSymptom,
  asked: { from?: string | undefined; to: string; place?: string | undefined },
): SymptomHistory {
  // Days to come are cut off, as they would otherwise count as clear.
  const to = earlier(asked.to, todayOf(health));
  const ever = allEpisodes(health, symptom.uuid);
  // The list is newest first, so its last entry is the earliest episode. Without any episode, the
  // range begins today or at `to`, if that is earlier.
  const firstStart = ever.at(-1)?.started_at ?? health.now;
  // A start after the end is pulled back to it, which leaves a range of one day.
  const from = earlier(asked.from ?? dayIn(firstStart, health.zone), to);
  // Reversed to oldest first.
  const episodes = episodesOfDays(health, symptom.uuid, from, to)
    .filter((episode) => asked.place === undefined || episode.details.place?.key === asked.place)
    .reverse();
  // The set counts a day once even if several episodes touch it. In a range of 10 days, two
  // episodes on days 2 to 3 and 3 to 4 make 3 flare days and 7 clear ones.
  const countDays = (some: readonly Episode[]) =>
    new Set(some.flatMap((episode) => daysOfEpisode(health, episode, from, to))).size;

  const flares = episodes.map((episode) => flareOf(health, episode));
  // The final length of an open episode is unknown.
  const lengths = flares.flatMap((flare) => (flare.ended_at ? flare.minutes : []));
  const usual = median(lengths);
  // Later entries overwrite earlier ones, so a renamed place gets the name from its newest
  // episode.
  const names = new Map(flares.flatMap(({ place }) => (place ? [[place.key, place.name]] : [])));
  // The requested place needs its name even if the range has no episode there.
  const named = ever.find(({ details }) => details.place?.key === asked.place)?.details.place;
  if (named) names.set(named.key, named.name);
  const places = [...names].map(([key, name]) => {
    const there = episodes.filter((episode) => episode.details.place?.key === key);
    return { key, name, count: there.length, flare_days: countDays(there) };
  });

  // Episodes count as short if the usual length is below 1440 minutes, a full day. If none has
  // ended, the longest one so far decides, and without any episode the answer is true.
  return {
    from,
    to,
    flares,
    places: places.sort((one, other) => other.flare_days - one.flare_days),
    figures: {
      count: flares.length,
      usual_minutes: usual,
      longest_minutes: highest(lengths),
      clear_days: daysBetween(from, to) + 1 - countDays(episodes),
      worst: highest(flares.flatMap((flare) => flare.worst ?? [])),
    },
    short_episodes: (usual ?? highest(flares.map((flare) => flare.minutes)) ?? 0) < 1440,
    treatments: treatmentsOf(health, symptom).map((treatment) =>
      treatmentRecord(health, treatment, episodes, { from, to }),
    ),
  };
}

/**
 * An open episode is measured up to now, so its minutes grow from one request to the next.
 */
function flareOf(health: Health, { uuid, started_at, ended_at, peak, details }: Episode): Flare {
  const { drawings, photos } = mediaOf(health, uuid);
  const latest = drawings.at(-1);
  return {
    uuid,
    place: details.place && { key: details.place.key, name: details.place.name },
    started_at,
    ended_at,
    worst: peak,
    minutes: minutesBetween(started_at, ended_at ?? health.now),
    latest_drawing: latest ? { strokes: latest.strokes } : null,
    first_photo: photos[0] ?? null,
  };
}

const earlier = (one: string, other: string) => (one < other ? one : other);
