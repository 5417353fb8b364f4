import type { HealthDay, HealthEvent, HealthEventType } from '#/apps/health/records.ts';
import type { TreatmentPlanItem } from '#/apps/health/remedies/records.ts';
import type { HealthTrends, TrendDay } from '#/apps/health/trends/records.ts';
import type { Api, Request } from '../family.ts';
import type { Store } from '../store.ts';
import type { SampleCalendar } from './sampleCalendar.ts';

/** One user's Health, for the length of one request. Every rule takes it first. */
export interface Health {
  store: Store;
  userId: string;
  /** The present instant. Stored instants are in UTC as well, and are compared as texts. */
  now: string;
  /** Where the days begin: the request's `tz`. */
  zone: string;
  areas: readonly HealthArea[];
}

/** All that one folder of Health adds to the family. */
export interface HealthArea {
  routes?: HealthRoutes[];
  /** What `/events` does with the types that this area owns. */
  events?: { [Type in HealthEventType]?: EventRules<Extract<HealthEvent, { type: Type }>> };
  /** Its share of each day's answer. It reads its records once, for all the days asked for. */
  day?(health: Health, days: readonly LivedDay[]): (day: LivedDay) => DayShare;
  trends?(health: Health, days: readonly LivedDay[]): TrendsShare;
  /** What the medicines' day lists as `flare`: it cannot ask the symptoms, which use it. */
  treatments?(health: Health, date: string): TreatmentPlanItem[];
  /** By their names, which a data folder remembers. */
  samples?: Record<string, (health: Health, calendar: SampleCalendar) => void>;
}

/** Adds routes below `/api/v1/health`. */
export type HealthRoutes = (api: Api, healthOf: (c: Request) => Health) => void;

/** Events of a type without `create` or `change` are written only through their area's routes. */
export interface EventRules<Event extends HealthEvent> {
  /** Checks the body of a new event, and adds it. */
  create?(health: Health, c: Request): Promise<Event>;
  /** Checks an edit, whose revision is the stored one, and saves it. */
  change?(health: Health, event: Event, c: Request): Promise<Event>;
  /** Removes what belongs to an event that is deleted. */
  onRemoved?(health: Health, event: Event): void;
}

/** A day in the zone asked for, from `start` to just before `end`. */
export interface LivedDay {
  date: string;
  start: string;
  end: string;
  /** By their start: those that began on it, but of sleep those that ended on it. */
  events: HealthEvent[];
}

export interface DayShare extends Partial<Omit<HealthDay, 'date' | 'timezone' | 'totals'>> {
  totals?: Partial<HealthDay['totals']>;
}

export interface TrendsShare {
  lists?: Partial<Pick<HealthTrends, 'symptoms' | 'levels' | 'medicines'>>;
  /** Of its records that are neither events nor doses. */
  firstDay?: string | undefined;
  day(day: LivedDay): Partial<Omit<TrendDay, 'date'>>;
}
