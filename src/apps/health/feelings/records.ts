import { isUnsaved } from '#/platform/randomId.ts';
import type { LevelReading } from '../records.ts';

interface Definition {
  uuid: string;
  name: string;
  icon: string;
  /** An index into the palette; null is neutral. */
  colour: number | null;
  order: number;
  /** It stays in the history, but is no longer offered. */
  archived: boolean;
}

/** A named mood, logged with one press. */
export interface Feeling extends Definition {
  pleasant: boolean;
}

/** A scale from 0 to 100. */
export interface FeelingLevel extends Definition {
  low_word: string;
  high_word: string;
  rhythm: 'through_day' | 'once_a_day';
  high_is_good: boolean;
  reminder_time: string | null;
  /** Set by the server, and never sent back. */
  key?: string;
}

/** A reason for a feeling. */
export interface FeelingTag {
  uuid: string;
  label: string;
  icon: string;
  archived: boolean;
}

/** Includes archived ones. */
export interface FeelingsSetup {
  feelings: Feeling[];
  levels: FeelingLevel[];
  tags: FeelingTag[];
}

export type SetupKind = keyof FeelingsSetup;

export type DefinitionOf<Kind extends SetupKind> = FeelingsSetup[Kind][number];

export type NewDefinition<Kind extends SetupKind> = {
  [One in Kind]: Omit<DefinitionOf<One>, 'uuid'>;
}[Kind];

export const definitionOf = <Kind extends SetupKind>(
  setup: FeelingsSetup,
  kind: Kind,
  uuid: string | undefined,
): DefinitionOf<Kind> | undefined => setup[kind].find((item) => item.uuid === uuid);

/** A moment as it is sent, always complete. Without `at` the server uses the current time. */
export interface MomentDraft {
  feeling_uuid: string;
  at?: string | undefined;
  tag_uuids: string[];
  note: string | null;
  level_values: { level_uuid: string; value: number }[];
}

/** A moment as a day lists it. */
export interface FeelingMoment {
  uuid: string;
  at: string;
  /** "later" for one that was added afterwards. */
  arrived: string;
  feeling: Pick<Feeling, 'uuid' | 'name' | 'icon' | 'colour'>;
  tags: Pick<FeelingTag, 'uuid' | 'label'>[];
  note: string | null;
  level_points: LevelReading[];
  /** As they were moved, until the day is read again. */
  levels?: Record<string, number>;
}

/** A moment as it is changed: its levels' values stand by their uuid. */
export interface MomentWhy extends Omit<MomentDraft, 'level_values'> {
  levels: Record<string, number>;
}

export const whyOf = ({ feeling, at, tags, note, ...read }: FeelingMoment): MomentWhy => ({
  feeling_uuid: feeling.uuid,
  at,
  tag_uuids: tags.map(({ uuid }) => uuid),
  note,
  levels:
    read.levels ??
    Object.fromEntries(read.level_points.map(({ details }) => [details.level_uuid, details.value])),
});

export interface LevelPoint {
  at: string;
  value: number;
}

/** A drawn curve of one level over part of a day. */
export interface LevelStretch {
  uuid: string;
  date: string;
  level_uuid: string;
  /** At least two, sorted by time. */
  points: LevelPoint[];
  arrived: string;
}

export type LevelLine = Omit<LevelStretch, 'date' | 'level_uuid'>;

export type DrawingInput = 'touch' | 'pen' | 'mouse';

/** The raw input behind drawn curves; it is only sent, never fetched. */
export interface LevelDrawing {
  date: string;
  level_uuid: string;
  input: DrawingInput;
  /** `ms` counts from the start of the stroke. */
  samples: (LevelPoint & { ms: number })[];
}

export interface LevelPicture {
  level: FeelingLevel;
  dots: LevelReading[];
  lines: LevelLine[];
  joins: LevelPoint[][];
}

export interface OverallAnswer {
  value: number;
  note: string | null;
}

export interface FeelingDay {
  date: string;
  /** Only an open day can be drawn. */
  open: boolean;
  /** "unknown" if nothing was recorded. */
  state: string;
  window: { start: string; end: string };
  moments: FeelingMoment[];
  /** Of the through-the-day levels. */
  levels: LevelPicture[];
  counts: Record<(typeof arrivals)[number], number>;
  overall: OverallAnswer | null;
  once_a_day: { level: FeelingLevel; value: number | null }[];
}

export const arrivals = ['pressed', 'told', 'later'] as const;

export interface Reminder {
  kind: 'level' | 'draw_day' | 'day_overall';
  level_uuid: string | null;
  enabled: boolean;
  time: string;
  /** The server paused it after three days without an answer. */
  paused: boolean;
}

export interface FeelingReminders {
  reminders: Reminder[];
  yesterday_if_open: boolean;
  show_yesterday: boolean;
}

export type ReminderSetting = Pick<Reminder, 'enabled' | 'time'>;

export type ReminderChange =
  | { levels: (ReminderSetting & { level_uuid: string })[] }
  | { draw_day: ReminderSetting }
  | { day_overall: ReminderSetting }
  | { yesterday_if_open: boolean };

export const reminderChange = (
  { kind, level_uuid }: Pick<Reminder, 'kind' | 'level_uuid'>,
  setting: ReminderSetting,
): ReminderChange => {
  if (kind === 'level' && level_uuid) return { levels: [{ level_uuid, ...setting }] };
  return kind === 'draw_day' ? { draw_day: setting } : { day_overall: setting };
};

export function levelWord(
  level: Pick<FeelingLevel, 'low_word' | 'high_word'>,
  value: number,
): string {
  if (value < 34) return level.low_word;
  return value > 66 ? level.high_word : 'half';
}

export function dayOverallWord(value: number | null): string {
  if (value === null) return 'Not answered';
  if (value < 34) return 'rough';
  return value > 66 ? 'good' : 'fine';
}

/** Those that are not archived, in order. */
export const offered = <Item extends Definition>(items: readonly Item[]): Item[] =>
  items.filter((item) => !item.archived).sort((one, other) => one.order - other.order);

/** One that the server doesn't know yet can't be moved. */
export const throughDayLevels = (levels: readonly FeelingLevel[]): FeelingLevel[] =>
  offered(levels).filter(({ uuid, rhythm }) => rhythm === 'through_day' && !isUnsaved(uuid));

export const pictureOf = (day: FeelingDay, levelUuid: string): LevelPicture | undefined =>
  day.levels.find(({ level }) => level.uuid === levelUuid);

/** Each level's last reading before a moment, by the level's uuid. */
export function previousLevelReadings(
  moment: Pick<FeelingMoment, 'uuid' | 'at'>,
  latest: readonly LevelReading[],
  pictures: readonly Pick<LevelPicture, 'dots'>[],
): ReadonlyMap<string, LevelReading> {
  const previous = new Map<string, LevelReading>();
  for (const reading of [...latest, ...pictures.flatMap(({ dots }) => dots)]) {
    const { level_uuid, moment_uuid } = reading.details;
    const at = Date.parse(reading.started_at);
    if (moment_uuid === moment.uuid || at > Date.parse(moment.at)) continue;
    const known = previous.get(level_uuid);
    if (!known || at > Date.parse(known.started_at)) previous.set(level_uuid, reading);
  }
  return previous;
}
