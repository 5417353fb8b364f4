import type { HealthDay, HealthEvent, HealthEventType } from '#/apps/health/records.ts';
import type { TreatmentPlanItem } from '#/apps/health/remedies/records.ts';
import type { HealthTrends, TrendDay } from '#/apps/health/trends/records.ts';
import type { Api, Request } from '../family.ts';
import type { Store } from '../store.ts';
import type { SampleCalendar } from './sampleCalendar.ts';

/** A user's Health for the duration of one request. It is the first argument of every rule. */
export interface Health {
  store: Store;
  userId: string;
  /** The current instant. Stored instants are in UTC too, and are compared as texts. */
  now: string;
  /** The time zone of the days: the request's `tz`. */
  zone: string;
  areas: readonly HealthArea[];
}

/** Everything that one folder of Health adds to the family. */
export interface HealthArea {
  routes?: HealthRoutes[];
  /** How `/events` handles the types that belong to this area. */
  events?: { [Type in HealthEventType]?: EventRules<Extract<HealthEvent, { type: Type }>> };
  /** Its part of each day's answer. It reads its records once, for all requested days. */
  day?(health: Health, days: readonly LivedDay[]): (day: LivedDay) => DayShare;
  trends?(health: Health, days: readonly LivedDay[]): TrendsShare;
  /** The `flare` list of the medicines' day. Medicines can't import it: symptoms depend on them. */
  treatments?(health: Health, date: string): TreatmentPlanItem[];
  /** By name. The names of written samples are stored in the data folder. */
  samples?: Record<string, (health: Health, calendar: SampleCalendar) => void>;
}

/** Adds routes under `/api/v1/health`. */
export type HealthRoutes = (api: Api, healthOf: (c: Request) => Health) => void;

/** Events of a type without `create` or `change` can only be written through their area's routes. */
export interface EventRules<Event extends HealthEvent> {
  /** Validates the body of a new event, and adds the event. */
  create?(health: Health, c: Request): Promise<Event>;
  /** Validates an edit that is based on the stored revision, and saves it. */
  change?(health: Health, event: Event, c: Request): Promise<Event>;
  /** Removes records that belong to a deleted event. */
  onRemoved?(health: Health, event: Event): void;
}

/** A day in the requested time zone, from `start` until just before `end`. */
export interface LivedDay {
  date: string;
  start: string;
  end: string;
  /** Events that started on this day, but sleep that ended on it. */
  events: HealthEvent[];
}

export interface DayShare extends Partial<Omit<HealthDay, 'date' | 'timezone' | 'totals'>> {
  totals?: Partial<HealthDay['totals']>;
}

export interface TrendsShare {
  lists?: Partial<Pick<HealthTrends, 'symptoms' | 'levels' | 'medicines'>>;
  /** The first day with records that are neither events nor doses. */
  firstDay?: string | undefined;
  day(day: LivedDay): Partial<Omit<TrendDay, 'date'>>;
}
