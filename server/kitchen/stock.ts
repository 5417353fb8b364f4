/*
 * Keeps the batches of food and a log of what happened to them. Additions store a batch and log it
 * as acquired; consuming, discarding and cooking go through one private path that lowers the
 * amount, drops the batch once it is empty, and logs what was taken. Amounts may be asked for in
 * another unit than the batch has, so they are converted on the way. Stored batches hold only an
 * ingredient id, and the catalog's details are joined on when they are read. Order by use-by date
 * decides both what is shown first and what is used first.
 */
import {
  formatAmountWithUnit,
  formatGroceryAmount,
  isNothing,
  takenOf,
} from '#/apps/kitchen/amounts.ts';
import { compareDueDates, dayAtNoonUtc } from '#/apps/kitchen/days.ts';
import type {
  GroceryUnit,
  IngredientId,
  MeasuredQuantity,
  StoragePlace,
} from '#/apps/kitchen/records.ts';
import {
  batchUseBy,
  type NewBatch,
  type StockBatch,
  type StockEvent,
  type StockEventKind,
} from '#/apps/kitchen/stock/records.ts';
import { addDays } from '#/ui/dates/dates.ts';
import { dayIn } from '../days.ts';
import { found, Refusal } from '../family.ts';
import type { Records } from '../store.ts';
import type { Catalog } from './catalog.ts';
import { add, type Ground } from './ground.ts';
import { amountIn, exact, type Need } from './units.ts';

/**
 * Here quantity is what is left now, not what was bought. It goes out as remaining_quantity.
 */
interface StoredBatch extends NewBatch, Pick<StockBatch, 'estimated_expiry_at' | 'acquired_at'> {
  id: string;
}

/** The amount of an ingredient in stock in one unit, and the first date by which some of it is due. */
export type Holdings = (
  id: IngredientId,
  unit: GroceryUnit,
) => { amount: number; due: string | null };

/** The batches of food. Every change adds an event, and empty batches are removed. */
export class Stock {
  private readonly ground: Ground;
  private readonly catalog: Catalog;
  private readonly storedBatches: Records<StoredBatch>;
  private readonly storedEvents: Records<StockEvent>;

  constructor(ground: Ground, catalog: Catalog) {
    this.ground = ground;
    this.catalog = catalog;
    this.storedBatches = ground.records('batches');
    this.storedEvents = ground.records('stock-events');
  }

  /** Sorted by expiry, soonest first. */
  batches(): StockBatch[] {
    return soonestFirst(this.storedBatches.list()).map((batch) => this.shown(batch));
  }

  /** Includes batches that are past their date. */
  dueWithin(days: number): StockBatch[] {
    // Days are compared as year-month-day text, which sorts as dates do. With 0 days this gives
    // what is due today or earlier.
    const lastDay = addDays(this.today(), days);
    return this.batches().filter((batch) => {
      const due = batchUseBy(batch);
      return due !== null && this.dayOf(due) <= lastDay;
    });
  }

  /** Latest first. */
  events(kind?: StockEventKind): StockEvent[] {
    // The filter makes a new array, so reversing it leaves the stored list alone. The sort is
    // stable, so events with the same time keep the reversed order.
    return this.storedEvents
      .list()
      .filter((event) => !kind || event.activity_type === kind)
      .reverse()
      .sort(
        (one, other) =>
          Number(one.occurred_at < other.occurred_at) - Number(one.occurred_at > other.occurred_at),
      );
  }

  uses(id: IngredientId): boolean {
    return this.storedBatches.list().some((batch) => batch.ingredient_id === id);
  }

  add(body: NewBatch, tripId: string | null = null, acquiredAt = this.ground.now()): StockBatch {
    // Without a shelf life, or with 0, there is no estimate. With 7 days, food acquired on 3 May
    // gets noon UTC on 10 May, counted from the local day of acquiring it.
    const keeps = this.catalog.ingredient(body.ingredient_id).default_shelf_life_days;
    // This is the imported function, not the method around it.
    const batch = add(this.storedBatches, {
      ...body,
      acquired_at: acquiredAt,
      estimated_expiry_at: keeps
        ? dayAtNoonUtc(addDays(dayIn(acquiredAt, this.ground.zone), keeps))
        : null,
    });
    this.record(batch, 'acquired', {
      occurred_at: acquiredAt,
      trip_id: tripId,
      to_location: batch.location,
      notes: batch.notes,
    });
    return this.shown(batch);
  }

  consume(id: string, amount: number, notes: string | null): void {
    const batch = this.stored(id);
    // Null means that the batch holds too little. Otherwise this result is taken, not the amount
    // asked for.
    const taken = takenOf(batch.quantity.amount, amount);
    if (taken === null) {
      throw new Refusal(409, `Only ${formatGroceryAmount(batch.quantity)} is left in this batch.`);
    }
    this.takeFrom(batch, { ...batch.quantity, amount: taken }, 'consumed', notes);
  }

  discard(id: string): void {
    const batch = this.stored(id);
    // Taking the whole quantity leaves nothing, so the batch is removed.
    this.takeFrom(batch, batch.quantity, 'discarded', null);
  }

  /**
   * The amount is the new level, not a difference. Correcting 500 g to 350 g passes 350, and the
   * event carries 350 too.
   */
  adjust(id: string, amount: number, notes: string | null): void {
    const batch = this.stored(id);
    this.leave(batch, amount);
    this.record(batch, 'adjusted', { quantity_change: { ...batch.quantity, amount }, notes });
  }

  move(id: string, location: StoragePlace): void {
    const batch = this.stored(id);
    if (batch.location === location) throw new Refusal(409, 'This food is kept there already.');
    this.storedBatches.save(id, { ...batch, location });
    // The batch read above still has the old place, since a copy was saved. The event gets the
    // batch's whole quantity by default.
    this.record(batch, 'moved', { from_location: batch.location, to_location: location });
  }

  setExpiry(id: string, expires_at: string | null): void {
    this.storedBatches.save(id, { ...this.stored(id), expires_at });
  }

  /** Takes the stock that expires first. Fails if there is too little. */
  take({ ingredient_id, quantity }: Need, kind: 'consumed' | 'cooked', notes: string): void {
    const { unit } = quantity;
    const batches = this.storedBatches.list().filter((one) => one.ingredient_id === ingredient_id);
    // The total is checked before anything is taken, so a refusal leaves every batch as it was.
    // Batches that can't be converted to this unit count as 0.
    const held = heldIn(unit, batches);
    let wanted = takenOf(held, quantity.amount);
    if (wanted === null) {
      const { name } = this.catalog.ingredient(ingredient_id);
      const short = formatAmountWithUnit(quantity.amount - held, unit);
      throw new Refusal(409, `Not enough in stock: this needs another ${short} of ${name}.`);
    }
    // Wanting 300 g from batches of 200 g and 250 g takes 200, then 100, and logs two events.
    // Later batches get 0 and are skipped. The loop runs over a filtered copy, so removing an
    // emptied batch doesn't disturb it.
    for (const batch of soonestFirst(batches)) {
      const amount = exact(Math.min(wanted, amountIn(unit, batch.quantity) ?? 0));
      if (amount > 0) this.takeFrom(batch, { amount, unit }, kind, notes);
      wanted -= amount;
    }
  }

  /** Computed once, for the lines of all recipes. */
  holdings(): Holdings {
    const batches = new Map<IngredientId, StoredBatch[]>();
    for (const batch of soonestFirst(this.storedBatches.list())) {
      batches.set(batch.ingredient_id, [...(batches.get(batch.ingredient_id) ?? []), batch]);
    }
    return (id, unit) => {
      // Drops batches that are empty or can't be converted. The rest are still in order of date,
      // so the first one gives the due date.
      const alike = (batches.get(id) ?? []).filter((batch) => amountIn(unit, batch.quantity));
      return { amount: heldIn(unit, alike), due: alike[0] ? batchUseBy(alike[0]) : null };
    };
  }

  private takeFrom(
    batch: StoredBatch,
    taken: MeasuredQuantity,
    kind: StockEventKind,
    notes: string | null,
  ): void {
    // The batch keeps its own unit and the event the one that was asked for: 500 g from 2.5 kg
    // leaves 2 kg and logs 500 g.
    this.leave(batch, batch.quantity.amount - (amountIn(batch.quantity.unit, taken) ?? 0));
    this.record(batch, kind, { quantity_change: taken, notes });
  }

  private leave(batch: StoredBatch, amount: number): void {
    const quantity = { ...batch.quantity, amount: exact(amount) };
    if (isNothing(amount)) this.storedBatches.remove(batch.id);
    else this.storedBatches.save(batch.id, { ...batch, quantity });
  }

  private record(batch: StoredBatch, kind: StockEventKind, details: Partial<StockEvent>): void {
    // The details come last to replace these defaults. An acquisition sets its own time this way,
    // so food from a receipt is dated by its purchase.
    add(this.storedEvents, {
      activity_type: kind,
      occurred_at: this.ground.now(),
      ingredient_id: this.catalog.lineOf(batch.ingredient_id).ingredient_id,
      quantity_change: batch.quantity,
      trip_id: null,
      from_location: null,
      to_location: null,
      notes: null,
      ...details,
    });
  }

  /** A selected day is sent as noon UTC, except by the barcode form, which sends local noon. */
  private dayOf(useBy: string): string {
    // Noon UTC is read as the day it names. In a zone 13 hours ahead it is already 01:00 on the
    // next day, so converting it would show the food as due a day late.
    const day = useBy.slice(0, 10);
    return useBy === dayAtNoonUtc(day) ? day : dayIn(useBy, this.ground.zone);
  }

  private today(): string {
    return dayIn(this.ground.now(), this.ground.zone);
  }

  private stored(id: string): StoredBatch {
    return found(this.storedBatches.get(id), 'Batch');
  }

  private shown({ quantity, ...batch }: StoredBatch): StockBatch {
    return { ...batch, ...this.catalog.lineOf(batch.ingredient_id), remaining_quantity: quantity };
  }
}

const heldIn = (unit: GroceryUnit, batches: StoredBatch[]): number =>
  exact(batches.reduce((sum, batch) => sum + (amountIn(unit, batch.quantity) ?? 0), 0));

/**
 * Reorders the array it is given and returns that same array.
 */
const soonestFirst = (batches: StoredBatch[]) =>
  batches.sort((one, other) => compareDueDates(batchUseBy(one), batchUseBy(other)));
