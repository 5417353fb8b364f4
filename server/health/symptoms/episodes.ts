import { type Episode, type EpisodeDetails, eventsOfType } from '#/apps/health/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { boundsOfDay, dayIn } from '../../days.ts';
import type { Health } from '../area.ts';
import { addEvent, allEvents, byStart } from '../events.ts';

/** The episodes of one symptom or of all, newest first. */
export function allEpisodes(health: Health, symptomUuid?: string): Episode[] {
  return eventsOfType(allEvents(health), 'episode')
    .filter((episode) => !symptomUuid || episode.symptom_uuid === symptomUuid)
    .sort(byStart)
    .reverse();
}

/** Includes episodes that started before the first day. */
export function episodesOfDays(health: Health, symptomUuid: string, from: string, to: string) {
  const span = {
    start: boundsOfDay(from, health.zone).start,
    end: boundsOfDay(to, health.zone).end,
  };
  return allEpisodes(health, symptomUuid).filter((episode) => overlaps(episode, span));
}

export const isOpen = (episode: Episode): boolean => episode.ended_at === null;

export function overlaps(
  { started_at, ended_at }: Episode,
  { start, end }: { start: string; end: string },
): boolean {
  return started_at < end && (ended_at === null || ended_at > start || started_at >= start);
}

/** The days between `from` and `to` on which an episode was going on. */
export function daysOfEpisode({ zone }: Health, episode: Episode, from: string, to: string) {
  const { started_at, ended_at } = episode;
  const first = dayIn(started_at, zone);
  // An episode that ends at midnight doesn't include the day that starts then.
  const last = ended_at
    ? dayIn(Math.max(Date.parse(started_at), Date.parse(ended_at) - 1), zone)
    : to;
  const days = [];
  for (let day = first < from ? from : first; day <= last && day <= to; day = addDays(day, 1)) {
    days.push(day);
  }
  return days;
}

export function addEpisode(
  health: Health,
  fields: Pick<Episode, 'symptom_uuid' | 'details'> &
    Partial<Pick<Episode, 'uuid' | 'started_at' | 'ended_at'>>,
): Episode {
  return addEvent<Episode>(health, { type: 'episode', ...fields, ...severityOf(fields.details) });
}

/** Stored with every write, so that all lists of events include it. */
export function severityOf({ intensity_updates }: EpisodeDetails) {
  const readings = intensity_updates.map((reading) => reading.intensity);
  return { intensity: readings.at(-1) ?? null, peak: highest(readings) };
}

export const highest = (numbers: readonly number[]): number | null =>
  numbers.length ? numbers.reduce((most, number) => Math.max(most, number)) : null;
