import { randomUUID } from 'node:crypto';
import type { HealthEvent } from '#/apps/health/records.ts';
import type { EventRules, Health } from './area.ts';
import { isInFuture, refuse } from './refusals.ts';

/** The events of all areas. They are only written through the functions below. */
const stored = ({ store, userId }: Health) => store.records<HealthEvent>('health-events', userId);

/** In the order in which they were added; `eventsOfType` filters them. */
export const allEvents = (health: Health): HealthEvent[] => stored(health).list();

export const findEvent = (health: Health, uuid: string) => stored(health).get(uuid);

type Defaulted = 'uuid' | 'source' | 'started_at' | 'ended_at';
export type EventToAdd<Event extends HealthEvent> = Omit<Event, Defaulted | 'revision'> &
  Partial<Pick<Event, Defaulted>>;

/** By default, its source is the app, and it starts now and has no end. */
export function addEvent<Event extends HealthEvent>(
  health: Health,
  fields: EventToAdd<Event>,
): Event {
  return keep(health, {
    ...fields,
    uuid: fields.uuid ?? randomUUID(),
    revision: 1,
    source: fields.source ?? 'app',
    started_at: fields.started_at ?? health.now,
    ended_at: fields.ended_at ?? null,
  } as Event);
}

/** Saves the next revision. Undefined members don't change. */
export function changeEvent<Event extends HealthEvent>(
  health: Health,
  event: Event,
  change: Partial<Omit<Event, 'uuid' | 'type' | 'revision'>>,
): Event {
  const given = Object.entries(change).filter(([, value]) => value !== undefined);
  return keep(health, { ...event, ...Object.fromEntries(given), revision: event.revision + 1 });
}

/** Also removes what belongs to the event. */
export function removeEvent(health: Health, event: HealthEvent): void {
  stored(health).remove(event.uuid);
  rulesOfType(health, event.type).onRemoved?.(health, event);
}

export function rulesOfType({ areas }: Health, type: HealthEvent['type']): EventRules<HealthEvent> {
  return areas.find((area) => area.events?.[type])?.events?.[type] ?? {};
}

export const byStart = (one: HealthEvent, other: HealthEvent): number =>
  Date.parse(one.started_at) - Date.parse(other.started_at);

function keep<Event extends HealthEvent>(health: Health, event: Event): Event {
  const { started_at, ended_at } = event;
  if (isInFuture(health, started_at)) refuse('started_at_in_future');
  if (ended_at && isInFuture(health, ended_at)) refuse('ended_at_in_future');
  if (ended_at && ended_at < started_at) refuse('ended_before_started');
  if (event.type === 'sleep') {
    if (!ended_at) refuse('ended_at_required');
    if (Date.parse(ended_at) - Date.parse(started_at) > 86_400_000) refuse('sleep_too_long');
  }
  stored(health).save(event.uuid, event);
  return event;
}
