/*
 * Stores a user's symptoms and joins them with their episodes when they are read. Saving goes
 * through one function that checks the name, the groups and the open episodes before it writes.
 * For days and trends, symptoms and episodes are loaded once, and the returned function then picks
 * out what belongs to each day.
 */
import { randomUUID } from 'node:crypto';
import type { Episode, Symptom } from '#/apps/health/records.ts';
import { findBodyPlace } from '#/apps/health/symptoms/places/bodyPlaces.ts';
import { inOrder, type SymptomFields, whereTags } from '#/apps/health/symptoms/records.ts';
import { found, type Request } from '../../family.ts';
import type { DayShare, Health, LivedDay, TrendsShare } from '../area.ts';
import { refuse } from '../refusals.ts';
import { allEpisodes, isOpen, overlaps } from './episodes.ts';

/**
 * Open episodes are left out because they change without the symptom being saved; withOpenEpisodes
 * adds them from the current list.
 */
export type StoredSymptom = Omit<Symptom, 'open_episodes'>;

const mostGroups = 20;

const stored = ({ store, userId }: Health) =>
  store.records<StoredSymptom>('health-symptoms', userId);

export const storedSymptoms = (health: Health) => inOrder(stored(health).list());

export const symptomNamed = (health: Health, uuid: string) =>
  found(stored(health).get(uuid), 'Symptom');

export const symptomOfPath = (health: Health, c: Request) =>
  symptomNamed(health, c.req.param('symptom') ?? '');

export function withOpenEpisodes(symptom: StoredSymptom, episodes: readonly Episode[]): Symptom {
  const isOwn = (episode: Episode) => episode.symptom_uuid === symptom.uuid;
  return { ...symptom, open_episodes: episodes.filter((one) => isOpen(one) && isOwn(one)) };
}

/**
 * Creates a symptom under a new id, or saves one under the id given. Each check relies on refuse()
 * throwing, since nothing else stops the save at the end.
 */
export function saveSymptom(
  health: Health,
  fields: SymptomFields,
  uuid: string = randomUUID(),
): StoredSymptom {
  const { name, groups, place_group_uuid, several_at_once } = fields;
  // Skips the symptom itself, so that it can be saved again under its own name. Archived symptoms
  // count as well: 'RASH' is refused while an archived 'Rash' exists.
  const isNamesake = (other: StoredSymptom) =>
    other.uuid !== uuid && other.name.toLowerCase() === name.toLowerCase();
  if (storedSymptoms(health).some(isNamesake)) refuse('duplicate_symptom_name');
  if (groups.length > mostGroups) refuse('too_many_groups');
  // Looks at the groups in this same save, so a group cannot be dropped while it is still the
  // place group.
  if (place_group_uuid && !groups.some((group) => group.uuid === place_group_uuid)) {
    refuse('place_group_not_found');
  }
  // One open episode may remain when several are no longer allowed, but not two. A new symptom has
  // none and passes.
  if (!several_at_once && allEpisodes(health, uuid).filter(isOpen).length > 1) {
    refuse('several_open_episodes');
  }
  return stored(health).save(uuid, { ...fields, uuid });
}

/** A place on the body, or a tag in the symptom's Where group. */
export const isSavedPlace = (symptom: StoredSymptom, key: string): boolean =>
  Boolean(findBodyPlace(key)) || whereTags(symptom).some((tag) => tag.label.toLowerCase() === key);

export function symptomsOfDays(health: Health): (day: LivedDay) => DayShare {
  const episodes = allEpisodes(health);
  // The open episodes are the same for each day asked for; the day's own episodes are added below.
  const symptoms = storedSymptoms(health).map((symptom) => withOpenEpisodes(symptom, episodes));
  return (day) => {
    const ofDay = episodes.filter((episode) => overlaps(episode, day));
    return {
      symptoms: symptoms.map((symptom) => ({
        ...symptom,
        episodes: ofDay.filter((episode) => episode.symptom_uuid === symptom.uuid),
      })),
    };
  };
}

export function symptomTrends(health: Health): TrendsShare {
  const episodes = allEpisodes(health).reverse();
  const symptoms = storedSymptoms(health).map(({ uuid, name, archived, order }) => ({
    uuid,
    name,
    archived,
    order,
  }));
  return {
    lists: { symptoms },
    // Days that have not begun get no episodes, since one without an end could otherwise reach
    // into the future.
    day: (day) => ({
      episodes: episodes
        .filter((episode) => day.start <= health.now && overlaps(episode, day))
        .map(({ uuid, symptom_uuid, started_at, ended_at, details }) => ({
          uuid,
          symptom_uuid,
          started_at,
          ended_at,
          grouped_labels: details.grouped_labels.map(({ name, labels }) => ({ name, labels })),
        })),
    }),
  };
}
