import type {
  Episode,
  EpisodeDetails,
  EpisodePlace,
  FlareReminders,
  HealthEvent,
  HealthEventChange,
  Symptom,
} from '../records.ts';
import { correctedTimes, type Times } from './episodeTime.ts';

/** What a save sends, always complete. */
export type SymptomFields = Omit<Symptom, 'uuid' | 'open_episodes'>;

export function writableFields(symptom: SymptomFields): SymptomFields {
  return {
    name: symptom.name,
    order: symptom.order,
    archived: symptom.archived,
    icon: symptom.icon,
    groups: symptom.groups,
    reminders: symptom.reminders,
    flare_reminders: symptom.flare_reminders,
    episode_word: symptom.episode_word,
    history_range: symptom.history_range,
    several_at_once: symptom.several_at_once,
    map: symptom.map,
    place_group_uuid: symptom.place_group_uuid,
  };
}

export const defaultFlareReminders = (): FlareReminders => ({
  enabled: false,
  level: 'gentle',
  vibrate: false,
  quiet_from: '22:00',
  quiet_to: '08:30',
  ask_again: false,
});

export const flareReminderLevels = [
  { value: 'silent', name: 'Silent', description: 'Shows up, no sound' },
  { value: 'gentle', name: 'Gentle', description: 'One soft sound' },
  { value: 'ring', name: 'Ring', description: "Your phone's notification sound" },
] as const;

export const defaultSymptomSettings: Omit<SymptomFields, 'name' | 'order' | 'archived'> = {
  flare_reminders: defaultFlareReminders(),
  icon: 'icon:activity',
  episode_word: 'episode',
  history_range: '6m',
  several_at_once: false,
  map: null,
  place_group_uuid: null,
  groups: [],
  reminders: { two_hour: false, daily: false, daily_time: '10:00', evening: false },
};

export const inOrder = <Ordered extends { order: number }>(symptoms: readonly Ordered[]) =>
  symptoms.toSorted((one, other) => one.order - other.order);

/** An archived symptom stays visible until its last episode has ended. */
export const shownSymptoms = <Shown extends Symptom>(symptoms: readonly Shown[]) =>
  inOrder(symptoms).filter((symptom) => !symptom.archived || symptom.open_episodes.length > 0);

/**
 * Whether its episodes are listed by place and counted in calendar days. A word other than "episode",
 * such as "flare", is the user's way of telling that they last for days.
 */
export const isDaily = (symptom: SymptomFields): boolean =>
  symptom.several_at_once || symptom.episode_word !== 'episode';

/** Whether a new episode starts with the question where it is. */
export const needsPlace = (symptom: SymptomFields): boolean =>
  Boolean(symptom.map) || symptom.several_at_once;

export const isToldByPlaces = (symptom: SymptomFields): boolean =>
  isDaily(symptom) || needsPlace(symptom);

/** "New flare", "New headache" */
export const newEpisodeText = (symptom: SymptomFields): string =>
  `New ${isToldByPlaces(symptom) ? symptom.episode_word : symptom.name.toLowerCase()}`;

/** The places outside the body map. */
export const whereTags = ({ groups, place_group_uuid }: SymptomFields) =>
  groups.find((group) => group.uuid === place_group_uuid)?.tags ?? [];

export const detailsAt = (place: EpisodePlace | null): EpisodeDetails => ({
  place,
  intensity_updates: [],
  grouped_labels: [],
  note: null,
});

/** The address may name any event. */
export const episodeOfSymptom = (event: HealthEvent | undefined, symptomUuid: string) =>
  event?.type === 'episode' && event.symptom_uuid === symptomUuid ? event : undefined;

const intensityWords = ['Barely there', 'Mild', 'Moderate', 'Strong', 'Severe'];

export const intensityWord = (intensity: number): string =>
  intensityWords[Math.ceil(intensity / 2) - 1] ?? String(intensity);

interface LabelGroup {
  group_uuid: string;
  name: string;
}

/** Whether each of these tags is chosen. */
export type LabelChange = Record<string, boolean>;

/** New values of an episode. A reading is added to the earlier ones. */
export type EpisodeChange =
  { group: LabelGroup; to: LabelChange } | { group?: undefined; to: Times | NewReading };

interface NewReading {
  intensity: number;
  /** In ms. */
  pressed: number;
}

export const isReading = (to: EpisodeChange['to']): to is NewReading => 'pressed' in to;

/** What the server is sent. It sets the time of a reading, unless that had to wait for the network. */
export function episodeEdit(
  episode: Episode,
  { group, to }: EpisodeChange,
  readAt?: string,
): HealthEventChange {
  const { details } = episode;
  if (group) {
    const others = details.grouped_labels.filter((one) => one.group_uuid !== group.group_uuid);
    const labels = new Set(labelsOf(episode, group.group_uuid));
    for (const [label, isChosen] of Object.entries(to))
      isChosen ? labels.add(label) : labels.delete(label);
    // Details are always sent complete.
    return {
      details: { ...details, grouped_labels: [...others, { ...group, labels: [...labels] }] },
    };
  }
  if (!isReading(to)) return correctedTimes(episode, to);
  const { intensity } = to;
  if (!readAt) return { intensity_update: { intensity } };
  const { intensity_updates: readings } = details;
  // It may have had to wait while later ones arrived.
  const before = readings.filter(({ at }) => at <= readAt);
  const after = readings.slice(before.length);
  const intensity_updates = [...before, { at: readAt, intensity }, ...after];
  return { details: { ...details, intensity_updates } };
}

export const labelsOf = ({ details }: Episode, groupUuid: string): string[] =>
  details.grouped_labels.find((entry) => entry.group_uuid === groupUuid)?.labels ?? [];

/** Shows a change before the server has it. The highest reading is the server's figure. */
export function withChange(episode: Episode, change: EpisodeChange): Episode {
  const { group, to } = change;
  if (group || !isReading(to)) return { ...episode, ...episodeEdit(episode, change) } as Episode;
  const at = new Date(to.pressed).toISOString();
  if (episode.details.intensity_updates.some((reading) => reading.at === at)) return episode;
  const { intensity } = to;
  return { ...episode, ...episodeEdit(episode, change, at), intensity } as Episode;
}
