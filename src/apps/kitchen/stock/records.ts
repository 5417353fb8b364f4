import { formatGroceryAmount, parsePositiveNumber } from '../amounts.ts';
import { compareDueDates, dayDifference } from '../days.ts';
import type {
  GroceryQuantity,
  IngredientId,
  IngredientKey,
  IngredientLine,
  MeasuredQuantity,
  StoragePlace,
} from '../records.ts';
import { compareNames, placeLabel } from '../records.ts';

/** An amount of one ingredient in one place. */
export interface StockBatch extends IngredientLine {
  id: string;
  remaining_quantity: GroceryQuantity;
  location: StoragePlace;
  expires_at: string | null;
  /** Based on the ingredient's shelf life, for food without a use-by date. */
  estimated_expiry_at: string | null;
  acquired_at: string;
  notes: string | null;
}

export interface NewBatch {
  ingredient_id: IngredientId;
  quantity: MeasuredQuantity;
  location: StoragePlace;
  expires_at: string | null;
  notes: string | null;
}

/** New food while it is on its way; the server estimates the date if there is none. */
export const listedBatch = (
  batch: Omit<StockBatch, 'id' | 'estimated_expiry_at' | 'acquired_at'>,
  id: string,
): StockBatch => ({
  ...batch,
  id,
  estimated_expiry_at: null,
  acquired_at: new Date().toISOString(),
});

/** A cooked dish, counted in portions. */
export interface PreparedFood {
  id: string;
  name: string;
  status: 'active' | 'finished' | 'discarded';
  total_portions: number;
  remaining_portions: number;
  location: StoragePlace;
  prepared_at: string;
  expires_at: string | null;
  notes: string | null;
}

export type NewPreparedFood = Pick<
  PreparedFood,
  'name' | 'total_portions' | 'location' | 'expires_at' | 'notes'
>;

export const listedPreparedFood = (food: NewPreparedFood, id: string): PreparedFood => ({
  ...food,
  id,
  status: 'active',
  remaining_portions: food.total_portions,
  prepared_at: new Date().toISOString(),
});

export interface PreparedFoodWithHistory extends PreparedFood {
  activities: PreparedFoodActivity[];
}

export interface PreparedFoodActivity {
  id: string;
  /** "consumed" for portions that were eaten. Any other value means they were thrown away. */
  activity_type: string;
  portions: number;
  notes: string | null;
  occurred_at: string;
}

export const preparedFoodStatusLabels: Record<PreparedFood['status'], string> = {
  active: 'In stock',
  finished: 'Finished',
  discarded: 'Thrown away',
};

export type StockEventKind =
  'acquired' | 'consumed' | 'cooked' | 'moved' | 'adjusted' | 'discarded' | 'expired' | 'gifted';

export interface StockEvent {
  id: string;
  activity_type: StockEventKind;
  occurred_at: string;
  ingredient_id: IngredientKey;
  /** The amount added or removed. For a correction, the new total. */
  quantity_change: GroceryQuantity | null;
  trip_id: string | null;
  from_location: StoragePlace | null;
  to_location: StoragePlace | null;
  notes: string | null;
}

export type InventorySummaryItem = Omit<IngredientLine, 'ingredient_uuid'>;

export const batchUseBy = (
  batch: Pick<StockBatch, 'expires_at' | 'estimated_expiry_at'>,
): string | null => batch.expires_at ?? batch.estimated_expiry_at;

export type UseSoonItem = { id: string; name: string; expiresAt: string | null } & (
  | { kind: 'batch'; batch: StockBatch }
  | { kind: 'prepared'; food: PreparedFood }
);

/** The batches chosen by the server and the cooked food due within `days`, the earliest first. */
export function foodToUseSoon(
  batches: readonly StockBatch[],
  foods: readonly PreparedFood[],
  days: number,
  today: string,
): UseSoonItem[] {
  const isDue = ({ status, expires_at }: PreparedFood) =>
    status === 'active' && expires_at !== null && dayDifference(expires_at, today) <= days;
  return [...batches.map(batchItem), ...foods.filter(isDue).map(preparedItem)].sort((one, other) =>
    compareDueDates(one.expiresAt, other.expiresAt),
  );
}

function batchItem(batch: StockBatch): UseSoonItem {
  const { id, ingredient_name: name } = batch;
  return { kind: 'batch', id, name, expiresAt: batchUseBy(batch), batch };
}

function preparedItem(food: PreparedFood): UseSoonItem {
  return { kind: 'prepared', id: food.id, name: food.name, expiresAt: food.expires_at, food };
}

export const isInStock = ({ status }: PreparedFood): boolean => status === 'active';

export const preparedFoodPage = (id: string): string =>
  `/grocery/prepared-food/${encodeURIComponent(id)}`;

/** A whole number of portions from 1 to `most`, otherwise null. */
export function parsePortions(typed: string, most = Number.POSITIVE_INFINITY): number | null {
  const portions = parsePositiveNumber(typed);
  return portions !== null && Number.isInteger(portions) && portions <= most ? portions : null;
}

/** Sorted by name, then by date. */
export function sortBatches(batches: readonly StockBatch[]): StockBatch[] {
  return batches.toSorted(
    (one, other) =>
      compareNames(one.ingredient_name, other.ingredient_name) ||
      compareDueDates(batchUseBy(one), batchUseBy(other)),
  );
}

/** "Used 250 g of Flour" */
export function stockEventText(event: StockEvent, name: string): string {
  const amount = formatGroceryAmount(event.quantity_change);
  const what = amount ? `${amount} of ${name}` : name;
  switch (event.activity_type) {
    case 'acquired':
      return event.trip_id === null ? `Added ${what}` : `Bought ${what}`;
    case 'consumed':
      return `Used ${what}`;
    case 'cooked':
      return `Cooked with ${what}`;
    case 'moved': {
      const { from_location: from, to_location: to } = event;
      return from && to
        ? `Moved ${name} from ${placeWord(from)} to ${placeWord(to)}`
        : `Moved ${name}`;
    }
    case 'adjusted':
      return amount ? `Corrected ${name} to ${amount}` : `Corrected ${name}`;
    case 'discarded':
      return `Threw away ${what}`;
    case 'expired':
      return `${name} expired`;
    case 'gifted':
      return `Gave away ${what}`;
    default:
      return `${event.activity_type}: ${what}`;
  }
}

/** The name of a place for use in a sentence: "the fridge". */
export const placeWord = (place: string): string => placeLabel(place).toLowerCase();

export function newestFirst<Event extends { occurred_at: string }>(
  events: readonly Event[],
): Event[] {
  // Each instant is parsed only once, since a history can have tens of thousands.
  return events
    .map((event) => ({ event, time: Date.parse(event.occurred_at) }))
    .sort((one, other) => other.time - one.time)
    .map(({ event }) => event);
}
