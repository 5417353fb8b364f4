/*
 * Lays the user's own changes that are still on their way over what was read from the server, so
 * that a press shows at once. Each function takes a read value and an `OnTheirWay`, which finds
 * the changes by their URL, and returns a value of the same type. `dayAsLeft` builds on
 * `latestAsLeft` for the readings of its day.
 */
import type { Edit } from '#/api/merging.ts';
import { newLast, type OnTheirWay } from '#/api/useOnTheirWay.ts';
import { toIsoDate } from '#/ui/dates/dates.ts';
import { eventPath, healthUrl } from '../client.ts';
import type { LevelReading } from '../records.ts';
import type {
  DefinitionOf,
  FeelingDay,
  FeelingMoment,
  FeelingReminders,
  FeelingsSetup,
  MomentDraft,
  MomentWhy,
  NewDefinition,
  OverallAnswer,
  SetupKind,
} from './records.ts';
import {
  dayPath,
  itemPath,
  listPath,
  readingsPath,
  reminderPath,
  remindersPath,
} from './serverPaths.ts';

/** A day with the feelings and answers as they were pressed. Its counts and pictures are the server's. */
export function dayAsLeft(
  day: FeelingDay,
  { feelings, tags }: FeelingsSetup,
  onTheirWay: OnTheirWay,
): FeelingDay {
  const { list, sent } = onTheirWay;
  const isOfDay = (at: string) => toIsoDate(at) === day.date;
  // Entries can carry `tag_uuids` from a change to the why. The last step turns these into tags,
  // in the order of the set-up rather than of pressing; a uuid that the set-up lacks drops out.
  const moments = list<FeelingMoment & Partial<MomentWhy>, MomentDraft>(day.moments, {
    at: healthUrl(listPath('moments')),
    pathOf: ({ uuid }) => healthUrl(eventPath(uuid)),
    made({ id: uuid, values, pressedAt }) {
      const at = new Date(pressedAt).toISOString();
      const feeling = feelings.find((one) => one.uuid === values.feeling_uuid);
      const why = { tags: [], note: null, level_points: [] };
      // No moment comes of a press on another day, or of a feeling that the set-up doesn't have.
      return feeling && isOfDay(at) ? { uuid, at, arrived: 'pressed', feeling, ...why } : undefined;
    },
    inOrder: newLast,
  }).map(({ tag_uuids, levels: _, ...moment }) =>
    tag_uuids ? { ...moment, tags: tags.filter(({ uuid }) => tag_uuids.includes(uuid)) } : moment,
  );
  // Starting from an empty list leaves only the readings on their way, without any that were read.
  const readings = latestAsLeft([], onTheirWay).filter(({ started_at }) => isOfDay(started_at));
  const once_a_day = day.once_a_day.map(({ level, value }) => {
    const moved = readings.find(({ details }) => details.level_uuid === level.uuid);
    // A level without such a reading keeps the value that the server gave.
    return { level, value: moved?.details.value ?? value };
  });
  // If several answers were sent, the last one counts.
  const answers = sent<Edit<OverallAnswer>>(healthUrl(dayPath(day.date)));
  return { ...day, moments, once_a_day, overall: answers.at(-1)?.to ?? day.overall };
}

interface SentReading {
  level_uuid: string;
  value: number;
  at?: string;
}

/** The newest readings of all levels: new ones stand before the last of their level. */
export const latestAsLeft = (read: LevelReading[], { list }: OnTheirWay): LevelReading[] =>
  list<LevelReading, SentReading>(read, {
    at: healthUrl(readingsPath),
    // `at` is split off so that it becomes `started_at` and stays out of `details`. A reading sent
    // without it gets the time of the press.
    made: ({ id: uuid, values: { at, ...values }, pressedAt }) => ({
      ...{ uuid, type: 'level', revision: 0, source: 'app', ended_at: null },
      started_at: at ?? new Date(pressedAt).toISOString(),
      details: { ...values, arrived: 'pressed' },
    }),
  });

export function remindersAsLeft(read: FeelingReminders, { changed }: OnTheirWay): FeelingReminders {
  const reminders = read.reminders.map((row) => {
    // Only a different object counts as a change; the same row, or no result, keeps the row as it
    // was read.
    const left = changed(row, healthUrl(reminderPath(row)));
    // Whoever sets one has answered.
    return left && left !== row ? { ...left, paused: false } : row;
  });
  // `reminders` comes last, so that the rows worked out above replace those of the spread object.
  return { ...(changed(read, healthUrl(remindersPath)) ?? read), reminders };
}

/** The set-up as it was left, with what was added, changed or archived. */
export function setupAsLeft(read: FeelingsSetup, { list }: OnTheirWay): FeelingsSetup {
  const left = <Kind extends SetupKind>(kind: Kind) =>
    list<DefinitionOf<Kind>, NewDefinition<Kind>>(read[kind] as DefinitionOf<Kind>[], {
      at: healthUrl(listPath(kind)),
      pathOf: ({ uuid }) => healthUrl(itemPath(kind, uuid)),
      // The id of the request serves as the uuid, and is spread last so that no value can override
      // it.
      made: ({ id, values }) => ({ ...values, uuid: id }) as DefinitionOf<Kind>,
      inOrder: newLast,
    });
  return { feelings: left('feelings'), levels: left('levels'), tags: left('tags') };
}
