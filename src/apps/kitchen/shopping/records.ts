/*
 * Defines the shapes of shopping trips, their items and the monthly budget, along with the rules
 * that are derived from them. The functions are pure: they read a trip or a budget and return a
 * number, a text or a new array, so components can call them while rendering. Totals, progress and
 * summaries all rest on the status of the trip or its items. Amounts arrive as strings and become
 * numbers only for sums and display.
 */
import { plural } from '#/ui/kit/plural.ts';
import { formatEuro, sumEuros, toCents } from '../amounts.ts';
import type {
  GroceryQuantity,
  IngredientId,
  IngredientLine,
  MeasuredQuantity,
} from '../records.ts';

export type TripStatus = 'planned' | 'in_progress' | 'completed' | 'cancelled';

export interface TripDetails {
  name: string;
  retailer_type: ShopKind | null;
  retailer_name: string | null;
  notes: string | null;
}

/** A shopping list: first planned, then in progress, and finally completed or cancelled. */
export interface ShoppingTrip extends TripDetails {
  id: string;
  status: TripStatus;
  items: TripItem[];
  completed_at: string | null;
  updated_at: string;
}

/** A new list while it is on its way. */
export const listedTrip = (
  details: Partial<TripDetails>,
  id: string,
  pressedAt: number,
): ShoppingTrip => ({
  ...{ name: '', retailer_type: null, retailer_name: null, notes: null },
  ...details,
  id,
  status: 'planned',
  items: [],
  completed_at: null,
  updated_at: new Date(pressedAt).toISOString(),
});

export type TripItemStatus = 'pending' | 'in_cart' | 'not_found' | 'skipped' | 'purchased';

export interface TripItem extends IngredientLine {
  id: string;
  quantity: GroceryQuantity;
  /** The amount bought, if the server has recorded one. */
  actual_quantity: GroceryQuantity | null;
  status: TripItemStatus;
  /**
   * Null means that no price is set, which is not the same as a price of zero.
   */
  planned_cost: string | null;
  actual_cost: string | null;
}

export interface NewTripItem {
  ingredient_id: IngredientId;
  quantity: MeasuredQuantity;
  planned_cost: string | null;
}

export type ListedTripItem = IngredientLine & Pick<TripItem, 'quantity' | 'planned_cost'>;

/** A new item while it is on its way. */
export const listedTripItem = (item: ListedTripItem, id: string): TripItem => ({
  ...item,
  id,
  actual_quantity: null,
  status: 'pending',
  actual_cost: null,
});

export interface TripItemChange {
  status: TripItemStatus;
  planned_cost?: string;
  actual_cost?: string;
}

export interface MonthlyBudget {
  /** The first day of the month. */
  month: string;
  /** 0 if no budget is set. */
  amount: string;
  /** Spent on the month's completed trips. */
  spent: string;
  /** Planned on open lists. */
  planned: string;
}

export const shopKinds = [
  { value: 'supermarket', label: 'Supermarket' },
  { value: 'greengrocer', label: 'Greengrocer' },
  { value: 'butcher', label: 'Butcher' },
  { value: 'fishmonger', label: 'Fishmonger' },
  { value: 'bakery', label: 'Bakery' },
  { value: 'farmers_market', label: 'Farmers market' },
  { value: 'online', label: 'Online' },
  { value: 'other', label: 'Other' },
] as const;
/**
 * Derived from the list above, so a new entry there extends the type, the choices in the dialog,
 * the parser and the label lookup together.
 */
export type ShopKind = (typeof shopKinds)[number]['value'];

/**
 * Narrows free text to a known kind: "butcher" passes through, while text that isn't listed gives
 * null.
 */
export const parseShopKind = (text: string): ShopKind | null =>
  shopKinds.find(({ value }) => value === text)?.value ?? null;

/**
 * The store's own name wins over the kind of shop. With neither, the result is undefined and the
 * card leaves the label out.
 */
export const tripShopLabel = ({ retailer_name, retailer_type }: TripDetails): string | undefined =>
  retailer_name || shopKinds.find(({ value }) => value === retailer_type)?.label;

export const tripStatusLabels: Record<TripStatus, string> = {
  planned: 'Planned',
  in_progress: 'Shopping now',
  completed: 'Completed',
  cancelled: 'Cancelled',
};

export const tripItemStatusLabels: Record<TripItemStatus, string> = {
  pending: 'Not bought',
  in_cart: 'Not bought',
  not_found: 'Not in the shop',
  skipped: 'Skipped',
  purchased: 'Purchased',
};

export const tripPage = (id: string): string => `/grocery/shopping/${encodeURIComponent(id)}`;

export const isOpenTrip = ({ status }: Pick<ShoppingTrip, 'status'>): boolean =>
  status === 'planned' || status === 'in_progress';

/** Whether the item was skipped, or not found in the shop. */
export const isTripItemPassedOver = ({ status }: TripItem): boolean =>
  status === 'not_found' || status === 'skipped';

/**
 * Done means that nothing is left to do in the shop, not that the item was bought. An item in the
 * cart is still open.
 */
export const isTripItemDone = (item: TripItem): boolean =>
  item.status === 'purchased' || isTripItemPassedOver(item);

export function tripProgress({ items }: ShoppingTrip): { done: number; total: number } {
  // With 8 items, of which 2 are purchased and 1 is skipped, this gives 3 of 8. An empty list
  // gives 0 of 0, so check the total before dividing by it.
  return { done: items.filter(isTripItemDone).length, total: items.length };
}

/** "3 of 8 done" */
export function tripProgressText(trip: ShoppingTrip): string {
  const { done, total } = tripProgress(trip);
  return `${done} of ${total} done`;
}

export const tripPlannedTotal = ({ items }: ShoppingTrip): number =>
  sumEuros(items.map((item) => item.planned_cost));

export const tripPaidTotal = ({ items }: Pick<ShoppingTrip, 'items'>): number =>
  sumEuros(items.map((item) => item.actual_cost));

/**
 * Tells a list without prices from one whose prices add up to zero; only the second gets a planned
 * sum in its summary.
 */
export const tripHasPlannedCosts = ({ items }: ShoppingTrip): boolean =>
  items.some((item) => item.planned_cost !== null);

export function tripSummaryText(trip: ShoppingTrip): string {
  const { status, items } = trip;
  if (status === 'planned') {
    const planned = ` · ${formatEuro(tripPlannedTotal(trip))} planned`;
    return plural(items.length, 'item') + (tripHasPlannedCosts(trip) ? planned : '');
  }
  // What was put back keeps its price until the server has answered.
  const bought = items.filter((item) => item.status === 'purchased');
  // Both the check and the sum use bought items only. If one was bought for 2.40 and a pending one
  // still carries 5.00, the 5.00 is left out. Without any price among them, the paid part is
  // dropped.
  const hasPaid = bought.some((item) => item.actual_cost !== null);
  const paid = hasPaid ? ` · ${formatEuro(tripPaidTotal({ items: bought }))} paid` : '';
  if (status === 'in_progress') return tripProgressText(trip) + paid;
  // Completed and cancelled trips both end up here.
  return `${plural(bought.length, 'item')} bought${paid}`;
}

/**
 * The position is the sort rank. A status missing from this array would get -1 and come before all
 * the others.
 */
const statusOrder: TripStatus[] = ['in_progress', 'planned', 'completed', 'cancelled'];

/** Trips in progress come first. Within a status, the most recent comes first. */
export function sortTrips(trips: readonly ShoppingTrip[]): ShoppingTrip[] {
  // The completion time is preferred, so a later update doesn't move a completed trip up.
  const timeOf = (trip: ShoppingTrip) => Date.parse(trip.completed_at ?? trip.updated_at);
  // Returns a new array and leaves the given one alone. An in-progress trip against a planned one
  // gives 0 - 1 = -1 and comes first; equal statuses give 0, which lets the time decide.
  return trips.toSorted(
    (one, other) =>
      statusOrder.indexOf(one.status) - statusOrder.indexOf(other.status) ||
      timeOf(other) - timeOf(one),
  );
}

/** In euros. */
export interface BudgetSummary {
  budget: number;
  spent: number;
  planned: number;
  /** Negative if the budget is exceeded. */
  left: number;
}

/**
 * What is left is worked out in whole cents, because fractions of euros leave remainders. For 0.30
 * less 0.10 and 0.20, cents give exactly 0, while plain numbers give a tiny negative value that
 * would read as an exceeded budget.
 */
export function budgetSummary({ amount, spent, planned }: MonthlyBudget): BudgetSummary {
  return {
    budget: Number(amount),
    spent: Number(spent),
    planned: Number(planned),
    left: (toCents(amount) - toCents(spent) - toCents(planned)) / 100,
  };
}
