/*
 * Runs shopping trips from a planned list through shopping to a completed or cancelled trip, and
 * adds up the monthly budget from them. Edits read the trip through one check that it is still
 * open, build a changed copy and save it whole, which also stamps the time and returns the trip in
 * its shown form. Food reaches the stock in two ways: by completing a trip that was started, or by
 * importing a receipt, which creates a trip that is completed from the start. Stored items hold
 * only ingredient ids, and catalog details are joined on when a trip is shown.
 */
import { euroText, sumEuros } from '#/apps/kitchen/amounts.ts';
import type { GroceryQuantity, GroceryUnit, IngredientId } from '#/apps/kitchen/records.ts';
import type { ReceiptImport } from '#/apps/kitchen/scan/records.ts';
import {
  isOpenTrip,
  type MonthlyBudget,
  type NewTripItem,
  type ShoppingTrip,
  type TripDetails,
  type TripItem,
  type TripItemChange,
} from '#/apps/kitchen/shopping/records.ts';
import { addMonths } from '#/ui/dates/calendar.ts';
import { instantAt } from '../days.ts';
import { found, Refusal } from '../family.ts';
import type { Records } from '../store.ts';
import type { Catalog } from './catalog.ts';
import { add, type Ground } from './ground.ts';
import type { Stock } from './stock.ts';
import { amountIn, exact, type Need } from './units.ts';

/**
 * The cost stays stored when an item is no longer marked as purchased, so readers must go through
 * paidFor.
 */
type StoredItem = NewTripItem & Pick<TripItem, 'id' | 'status' | 'actual_cost'>;

interface StoredTrip extends Omit<ShoppingTrip, 'items'> {
  items: StoredItem[];
}

/** Shopping lists from planning to completion, and the monthly budget. */
export class Trips {
  private readonly ground: Ground;
  private readonly catalog: Catalog;
  private readonly stock: Stock;
  private readonly storedTrips: Records<StoredTrip>;
  private readonly budgets: Records<{ amount: string }>;
  /** By `purchase_id`. They are kept when their trips are deleted, as the food is. */
  private readonly importedReceipts: Records<{ trip_id: string }>;

  constructor(ground: Ground, catalog: Catalog, stock: Stock) {
    this.ground = ground;
    this.catalog = catalog;
    this.stock = stock;
    this.storedTrips = ground.records('trips');
    this.budgets = ground.records('budgets');
    this.importedReceipts = ground.records('receipts');
  }

  trips(): ShoppingTrip[] {
    return this.storedTrips.list().map((trip) => this.shown(trip));
  }

  trip(id: string): ShoppingTrip {
    return this.shown(this.stored(id));
  }

  uses(id: IngredientId): boolean {
    return this.storedTrips
      .list()
      .some(({ items }) => items.some((item) => item.ingredient_id === id));
  }

  add(details: TripDetails, items: NewTripItem[] = []): ShoppingTrip {
    return this.save({
      ...details,
      id: crypto.randomUUID(),
      status: 'planned',
      items: items.map(pendingItem),
      completed_at: null,
    });
  }

  change(id: string, details: Partial<TripDetails>): ShoppingTrip {
    // Going through open keeps completed and cancelled trips as they are.
    return this.save({ ...this.open(id), ...details });
  }

  remove(id: string): void {
    // Unlike the edits, this works on closed trips too. Stock that came from the trip stays.
    this.storedTrips.remove(this.stored(id).id);
  }

  start(id: string): ShoppingTrip {
    const trip = this.open(id);
    if (trip.status !== 'planned') throw new Refusal(409, 'This trip has started already.');
    if (!trip.items.length) throw new Refusal(409, 'Add an item before you start shopping.');
    return this.save({ ...trip, status: 'in_progress' });
  }

  /** Adds the bought items to the pantry. */
  complete(id: string): ShoppingTrip {
    const trip = this.open(id);
    if (trip.status !== 'in_progress') throw new Refusal(409, 'This trip has not started yet.');
    // Items that were not purchased stay on the trip but add no stock. With no date given, the
    // stock estimates one from the food's shelf life. Once the trip is saved as completed, open
    // refuses it, so a second call can't add the food again.
    for (const { status, ingredient_id, quantity } of trip.items) {
      if (status !== 'purchased') continue;
      this.stock.add(
        { ingredient_id, quantity, location: 'pantry', expires_at: null, notes: null },
        id,
      );
    }
    return this.save({ ...trip, status: 'completed', completed_at: this.ground.now() });
  }

  cancel(id: string): ShoppingTrip {
    return this.save({ ...this.open(id), status: 'cancelled' });
  }

  addItem(id: string, item: NewTripItem): ShoppingTrip {
    const trip = this.open(id);
    return this.save({ ...trip, items: [...trip.items, pendingItem(item)] });
  }

  /** Uses the latest prices. If an item is on the list and not bought yet, its amount is increased. */
  addNeeds(id: string, needs: Need[]): ShoppingTrip {
    const trip = this.open(id);
    const centsOf = this.catalog.pricing();
    // Each pass replaces this list, so a later need finds what an earlier one added. Needs of 200
    // g and 300 g of a food not yet listed give one item of 500 g.
    let { items } = trip;
    for (const need of needs) {
      const cents = centsOf(need);
      // Prices come in cents: 179 becomes 1.79. Null means that no price is known, and the item is
      // still added.
      const cost = cents === null ? null : euroText(cents / 100);
      // The units must be convertible, or the amounts couldn't be summed. A food listed by the
      // piece and needed in grams may therefore get a second item. Bought items are left alone,
      // since their amount is what was bought.
      const listed = items.find(
        ({ status, ingredient_id, quantity }) =>
          status === 'pending' &&
          ingredient_id === need.ingredient_id &&
          amountIn(quantity.unit, need.quantity),
      );
      items = listed
        ? items.map((item) => (item === listed ? grownItem(item, need, cost) : item))
        : [...items, pendingItem({ ...need, planned_cost: cost })];
    }
    return this.save({ ...trip, items });
  }

  changeItem(id: string, itemId: string, change: TripItemChange): ShoppingTrip {
    const trip = this.open(id);
    const changed = { ...itemOf(trip, itemId), ...change };
    return this.save({
      ...trip,
      items: trip.items.map((item) => (item.id === itemId ? changed : item)),
    });
  }

  removeItem(id: string, itemId: string): void {
    const trip = this.open(id);
    const removed = itemOf(trip, itemId);
    // Compares objects, not ids. That works because the item was found in this same trip object.
    this.save({ ...trip, items: trip.items.filter((item) => item !== removed) });
  }

  /** Adds its lines to the stock and a completed trip for it: only once, even if it is sent again. */
  importReceipt({ purchase_id, retailer_name, purchased_at, lines }: ReceiptImport) {
    // The purchase id is the key, so a receipt that is sent again gets the first answer and
    // changes nothing.
    const imported = this.importedReceipts.get(purchase_id);
    if (imported) return imported;
    // This is the imported function; the method of the same name would make a planned trip.
    // Completion is dated by the purchase, so the cost counts in the month of buying, not of
    // importing. The status and cost of each item follow the pending defaults in order to replace
    // them.
    const trip = add(this.storedTrips, {
      name: `Receipt from ${retailer_name}`,
      retailer_type: null,
      retailer_name,
      notes: null,
      status: 'completed',
      completed_at: purchased_at,
      updated_at: this.ground.now(),
      items: lines.map(({ ingredient_id, quantity, actual_cost }) => ({
        ...pendingItem({ ingredient_id, quantity, planned_cost: null }),
        status: 'purchased',
        actual_cost,
      })),
    });
    // Each line names its own storage place, whereas a completed trip puts everything in the
    // pantry. Passing the purchase time makes the shelf life run from that day.
    for (const { ingredient_id, quantity, location, expires_at = null } of lines) {
      this.stock.add(
        { ingredient_id, quantity, location, expires_at, notes: null },
        trip.id,
        purchased_at,
      );
    }
    return this.importedReceipts.save(purchase_id, { trip_id: trip.id });
  }

  budget(month: string): MonthlyBudget {
    const start = instantAt(month, '00:00', this.ground.zone);
    const end = instantAt(addMonths(month, 1), '00:00', this.ground.zone);
    const trips = this.storedTrips.list();
    // The start belongs to the month and the end doesn't, so a trip completed at midnight on 1
    // June counts for June alone. Both limits are midnights in the ground's time zone.
    const ofMonth = trips.filter(({ completed_at: at }) => at !== null && at >= start && at < end);
    const total = (counted: StoredTrip[], costOf: (item: StoredItem) => string | null) =>
      euroText(sumEuros(counted.flatMap(({ items }) => items.map(costOf))));
    // Spending covers trips completed in this month. The planned sum covers the trips open now,
    // whichever month is asked for, as they have no completion time to place them by. A month
    // without a budget gives 0.00.
    return {
      month,
      amount: this.budgets.get(month)?.amount ?? '0.00',
      spent: total(ofMonth, paidFor),
      planned: total(trips.filter(isOpenTrip), (item) => item.planned_cost),
    };
  }

  setBudget(month: string, amount: string): MonthlyBudget {
    this.budgets.save(month, { amount });
    return this.budget(month);
  }

  private stored(id: string): StoredTrip {
    return found(this.storedTrips.get(id), 'Shopping list');
  }

  /**
   * Every edit of a trip or its items starts here, before anything is saved. Only reading and
   * removing skip it.
   */
  private open(id: string): StoredTrip {
    const trip = this.stored(id);
    if (!isOpenTrip(trip)) throw new Refusal(409, `This trip is ${trip.status} already.`);
    return trip;
  }

  private save(trip: Omit<StoredTrip, 'updated_at'>): ShoppingTrip {
    // The time follows the spread, so it replaces the old one that the copied trip brings along.
    return this.shown(this.storedTrips.save(trip.id, { ...trip, updated_at: this.ground.now() }));
  }

  private shown(trip: StoredTrip): ShoppingTrip {
    // The cost must follow the item's own fields, or the stored price of an item that isn't
    // purchased would show.
    const items = trip.items.map((item) => ({
      ...item,
      ...this.catalog.lineOf(item.ingredient_id),
      actual_cost: paidFor(item),
      actual_quantity: null,
    }));
    return { ...trip, items };
  }
}

/**
 * Gives a new id even to an item copied from elsewhere, since changes and removals find items by
 * id.
 */
function pendingItem(item: NewTripItem): StoredItem {
  return { ...item, id: crypto.randomUUID(), status: 'pending', actual_cost: null };
}

/** Only a purchased item has a price. One that was unticked by mistake has it again with its tick. */
const paidFor = ({ status, actual_cost }: StoredItem) =>
  status === 'purchased' ? actual_cost : null;

const spoons: readonly GroceryUnit[] = ['tsp', 'tbsp', 'cup'];

/**
 * Adds a need to a listed item. With 2 tbsp listed, another 1 tbsp gives 3 tbsp, but 250 ml turns
 * the sum into ml. The price paid is cleared, as it was for the smaller amount. A planned 1.79 and
 * a cost of 0.90 make 2.69, and an unknown cost leaves 1.79 as it was.
 */
function grownItem(item: StoredItem, more: Need, cost: string | null): StoredItem {
  const { unit: listed } = item.quantity;
  // Nobody buys half a litre by the spoon.
  const unit = spoons.includes(listed) && listed !== more.quantity.unit ? 'ml' : listed;
  // The caller has matched the units already, so the 0 is only a fallback for an amount that can't
  // be converted.
  const inUnit = (quantity: GroceryQuantity) => amountIn(unit, quantity) ?? 0;
  return {
    ...item,
    actual_cost: null,
    quantity: { amount: exact(inUnit(item.quantity) + inUnit(more.quantity)), unit },
    planned_cost: cost === null ? item.planned_cost : euroText(sumEuros([item.planned_cost, cost])),
  };
}

const itemOf = (trip: StoredTrip, id: string) =>
  found(
    trip.items.find((item) => item.id === id),
    'Item',
  );
