/*
 * Stores moments and level readings as events in the shared health list. The level values of a
 * moment don't stay in its details: each becomes a `level` event that points back through
 * `moment_uuid`. Adding, replacing and removing a moment therefore have to keep two kinds of
 * events in step. A reading can also stand alone, with a null `moment_uuid`.
 */
import type { MomentDraft } from '#/apps/health/feelings/records.ts';
import { eventsOfType, type LevelReading, type MomentEvent } from '#/apps/health/records.ts';
import { found } from '../../family.ts';
import type { Health } from '../area.ts';
import { addEvent, allEvents, changeEvent, removeEvent } from '../events.ts';
import { storedFeelings, storedLevels, storedTags } from './stored.ts';

export function addMoment(health: Health, draft: MomentDraft, arrived = 'pressed'): MomentEvent {
  const moment = addEvent<MomentEvent>(health, {
    type: 'moment',
    started_at: draft.at,
    details: detailsOf(health, draft, arrived),
  });
  addReadingsOf(health, moment, draft);
  return moment;
}

/**
 * Keeps the old `arrived`, so an edit doesn't change how the moment was recorded. The readings are
 * written anew instead of matched up: they get the moment's new time, and a level that the draft
 * leaves out loses its reading.
 */
export function replaceMoment(health: Health, old: MomentEvent, draft: MomentDraft): MomentEvent {
  const moment = changeEvent(health, old, {
    started_at: draft.at,
    details: detailsOf(health, draft, old.details.arrived),
  });
  removeReadingsOf(health, moment);
  addReadingsOf(health, moment, draft);
  return moment;
}

export function removeReadingsOf(health: Health, moment: MomentEvent): void {
  for (const reading of eventsOfType(allEvents(health), 'level')) {
    if (reading.details.moment_uuid === moment.uuid) removeEvent(health, reading);
  }
}

export function addReading(
  health: Health,
  details: Omit<LevelReading['details'], 'arrived'>,
  at: string | undefined,
): LevelReading {
  found(storedLevels(health).get(details.level_uuid), 'Level');
  // The null comes before the spread, so a `moment_uuid` in the details wins over it.
  return addEvent<LevelReading>(health, {
    type: 'level',
    started_at: at,
    details: { moment_uuid: null, ...details, arrived: 'pressed' },
  });
}

/** If two readings have the same instant, the one that was added last. */
export function latestReadings(health: Health): LevelReading[] {
  const latest = new Map<string, LevelReading>();
  for (const reading of eventsOfType(allEvents(health), 'level')) {
    const known = latest.get(reading.details.level_uuid);
    if (!known || reading.started_at >= known.started_at) {
      latest.set(reading.details.level_uuid, reading);
    }
  }
  return [...latest.values()];
}

function detailsOf(health: Health, draft: MomentDraft, arrived: string): MomentEvent['details'] {
  const { feeling_uuid, note } = draft;
  const tag_uuids = [...new Set(draft.tag_uuids)];
  found(storedFeelings(health).get(feeling_uuid), 'Feeling');
  for (const uuid of tag_uuids) found(storedTags(health).get(uuid), 'Tag');
  return { feeling_uuid, tag_uuids, note, arrived };
}

function addReadingsOf(health: Health, moment: MomentEvent, { level_values }: MomentDraft): void {
  // The map leaves one reading per level, with the last value: a = 40, b = 10, a = 60 writes a =
  // 60 and b = 10.
  const values = new Map(level_values.map(({ level_uuid, value }) => [level_uuid, value]));
  for (const [level_uuid, value] of values) {
    addReading(health, { level_uuid, value, moment_uuid: moment.uuid }, moment.started_at);
  }
}
