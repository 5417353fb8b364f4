/*
 * Creates, changes and removes episodes while keeping two rules: the place must suit the symptom,
 * and no conflicting episode may be open. Both are checked before anything is written, and a
 * violation throws, so a refused request leaves the data as it was. The intensity and peak stored
 * with an episode are derived again from its readings on each write.
 */
import type { Episode, EpisodePlace } from '#/apps/health/records.ts';
import { detailsAt, needsPlace } from '#/apps/health/symptoms/records.ts';
import { Refusal } from '../../family.ts';
import { readBody } from '../../requests.ts';
import type { EventRules, Health } from '../area.ts';
import { changeEvent } from '../events.ts';
import { allUses, saveIntake } from '../intakes.ts';
import { refuse } from '../refusals.ts';
import * as bodies from './bodies.ts';
import { addEpisode, allEpisodes, isOpen, severityOf } from './episodes.ts';
import { removeMedia } from './media.ts';
import { isSavedPlace, type StoredSymptom, symptomNamed } from './symptoms.ts';

export const episodeRules: EventRules<Episode> = {
  async create(health, c) {
    const { details = detailsAt(null), ...fields } = await readBody(c, bodies.newEpisode);
    const symptom = symptomNamed(health, fields.symptom_uuid);
    if (symptom.archived) refuse('symptom_archived');
    checkPlace(symptom, details.place);
    checkNoneIsOpen(health, symptom, details.place);
    return addEpisode(health, { ...fields, details });
  },

  async change(health, episode, c) {
    // The single reading is split off because it isn't a field of the episode; it is appended to
    // the readings below.
    const { intensity_update, ...change } = await readBody(c, bodies.episodeChange);
    const symptom = symptomNamed(health, episode.symptom_uuid);
    // A copy, so that appending a reading doesn't alter the episode passed in.
    const details = { ...(change.details ?? episode.details) };
    if (intensity_update) {
      const reading = { at: health.now, ...intensity_update };
      details.intensity_updates = [...details.intensity_updates, reading];
    }
    const hasMoved = details.place?.key !== episode.details.place?.key;
    // An unchanged place isn't checked again, so an episode can still be edited after its place
    // has been removed from the symptom.
    if (hasMoved) checkPlace(symptom, details.place);
    // Judges the episode as it will be after the change. A conflict can arise only by moving it or
    // opening it again; other edits skip the check.
    if (isOpen({ ...episode, ...change })) {
      if (hasMoved || !isOpen(episode)) checkNoneIsOpen(health, symptom, details.place, episode);
    }
    return changeEvent(health, episode, { ...change, details, ...severityOf(details) });
  },

  onRemoved(health, episode) {
    removeMedia(health, episode.uuid);
    // Remedies taken during the episode are kept.
    for (const use of allUses(health)) {
      if (use.episode_uuid !== episode.uuid) continue;
      saveIntake(health, { use: { ...use, episode_uuid: null } });
    }
  },
};

function checkPlace(symptom: StoredSymptom, place: EpisodePlace | null): void {
  if (!place && needsPlace(symptom)) refuse('place_required');
  // A place that the user has just added has an icon.
  if (place && !place.icon && !isSavedPlace(symptom, place.key)) refuse('unknown_place');
}

function checkNoneIsOpen(
  health: Health,
  symptom: StoredSymptom,
  place: EpisodePlace | null,
  but?: Episode,
): void {
  // Without `several_at_once`, any other open episode conflicts. With it, only one at the same
  // place does, and two episodes without a place count as the same place.
  const event = allEpisodes(health, symptom.uuid)
    .filter((other) => isOpen(other) && other.uuid !== but?.uuid)
    .find((other) => !symptom.several_at_once || other.details.place?.key === place?.key);
  if (!event) return;
  throw new Refusal(409, {
    code: 'open_episode_exists',
    message: 'An episode is still going.',
    event,
    place: event.details.place,
  });
}
