import type {
  Episode,
  EpisodeDetails,
  EpisodePlace,
  FlareReminders,
  HealthEvent,
  HealthEventChange,
  Symptom,
} from '../records.ts';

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

export interface EpisodeChange
  extends Pick<HealthEventChange, 'started_at' | 'ended_at' | 'intensity_update'> {
  details?: Partial<EpisodeDetails>;
  label_change?: { group_uuid: string; name: string } & LabelChange;
}

export type LabelChange = { toggle: string } | { add: string[] };

/** The server expects complete details, so a change is merged into the newest known ones. */
export function episodeEdit(
  episode: Episode,
  { intensity_update, ...change }: EpisodeChange,
  /** The time of a reading that waited for the network; otherwise the server sets it. */
  readAt?: string,
): HealthEventChange {
  if (intensity_update && readAt) {
    const reading = { at: readAt, ...intensity_update };
    const intensity_updates = [...episode.details.intensity_updates, reading];
    return episodeEdit(episode, { ...change, details: { ...change.details, intensity_updates } });
  }
  const { label_change, details, ...rest } = change;
  const edit = {
    ...rest,
    ...(intensity_update && { intensity_update }),
    expected_revision: episode.revision,
  };
  if (!details && !label_change) return edit;

  const before = episode.details.grouped_labels;
  const entries = label_change
    ? [changedLabels(episode, label_change)]
    : (details?.grouped_labels ?? []);
  const others = before.filter((old) => !entries.some((one) => one.group_uuid === old.group_uuid));
  return {
    ...edit,
    details: { ...episode.details, ...details, grouped_labels: [...others, ...entries] },
  };
}

export const labelsOf = ({ details }: Episode, groupUuid: string): string[] =>
  details.grouped_labels.find((entry) => entry.group_uuid === groupUuid)?.labels ?? [];

function changedLabels(episode: Episode, change: NonNullable<EpisodeChange['label_change']>) {
  const { group_uuid, name } = change;
  const labels = new Set(labelsOf(episode, group_uuid));
  if ('add' in change) for (const label of change.add) labels.add(label);
  else if (!labels.delete(change.toggle)) labels.add(change.toggle);
  return { group_uuid, name, labels: [...labels] };
}

/** Shows a reading or a tag before the server has it. Times and the note wait for the answer. */
export function withChangeAhead(episode: Episode, change: EpisodeChange, at: string): Episode {
  const { label_change, intensity_update } = change;
  const details = { ...episode.details, ...(label_change && episodeEdit(episode, change).details) };
  if (!intensity_update) return { ...episode, details };
  const intensity_updates = [...details.intensity_updates, { at, ...intensity_update }];
  return { ...episode, ...intensity_update, details: { ...details, intensity_updates } };
}
