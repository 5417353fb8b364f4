/*
 * Works out what a user has spent, still plans to spend and has left in a month. Nothing of this
 * is stored except the amounts that were set; the rest is calculated from the list of things on
 * each call. A month is written as its first day, so that texts can be compared in date order.
 */
import { centsOf, currencyOf, priceOfCents } from '#/apps/shopping/prices.ts';
import { type PriceAmount, type ShoppingMonth, shownOption } from '#/apps/shopping/records.ts';
import { monthStart } from '#/ui/dates/calendar.ts';
import { dayIn } from '../days.ts';
import type { Services } from '../family.ts';
import type { Records } from '../store.ts';
import { Things } from './things.ts';

/** Each month's purchases and its amount, which stays the same until it is changed. */
export class Months {
  readonly current: string;
  /** The current month in any time zone: the user may not be in the server's. */
  private readonly currentAnywhere: string[];
  private readonly amounts: Records<{ month: string; amount: PriceAmount }>;
  private readonly things: Things;

  constructor(services: Services, owner: string) {
    const monthIn = (zone: string) => monthStart(dayIn(services.now(), zone));
    this.current = monthIn(services.zone);
    // The signs of these zones are reversed: Etc/GMT+12 is twelve hours behind UTC, Etc/GMT-14
    // fourteen ahead. At 11:00 UTC on 31 March they give March and April, so both count as
    // current.
    this.currentAnywhere = [monthIn('Etc/GMT+12'), monthIn('Etc/GMT-14')];
    this.amounts = services.store.records('shopping-months', owner);
    this.things = new Things(services, owner);
  }

  /** Purchases in another currency than the amount are listed, but not summed. */
  get(month = this.current): ShoppingMonth {
    const amount = this.amountIn(month);
    const currency = currencyOf(amount);
    // Adds whole cents, because adding decimal fractions would collect rounding errors.
    const sum = (prices: (PriceAmount | null)[]) =>
      prices.reduce(
        (cents, price) => cents + (price && currencyOf(price) === currency ? centsOf(price) : 0),
        0,
      );
    const all = this.things.list();
    const purchases = all
      .flatMap((thing) => thing.purchases)
      .filter(({ on }) => monthStart(on) === month)
      .sort((one, other) => other.on.localeCompare(one.on));
    // Plans have no date of their own, so things that are ready count only in the current month.
    const things = all
      .filter(({ stage }) => stage === 'ready' && this.currentAnywhere.includes(month))
      .map((thing) => ({
        thing_id: thing.uuid,
        title: thing.title,
        amount: shownOption(thing)?.price ?? thing.amount ?? priceOfCents(0, currency),
      }));
    const bought = sum(purchases.map(({ paid }) => paid));
    const planned = sum(things.map((thing) => thing.amount));
    // With 250.00 set, 57.85 bought and 107.40 planned, 84.75 is left. It goes below 0 when more
    // is spent, and is null when no amount applies.
    return {
      month,
      amount,
      bought: priceOfCents(bought, currency),
      planned: priceOfCents(planned, currency),
      left: amount && (centsOf(amount) - bought - planned) / 100,
      things,
      purchases,
    };
  }

  setAmount(month: string, amount: PriceAmount): ShoppingMonth {
    this.amounts.save(month, { month, amount });
    return this.get(month);
  }

  /**
   * Takes the latest amount set for this month or an earlier one. One set for January also holds
   * in March, unless February or March has its own; before the first one there is null.
   */
  private amountIn(month: string): PriceAmount | null {
    const earlier = this.amounts.list().filter((set) => set.month <= month);
    return earlier.sort((one, other) => other.month.localeCompare(one.month))[0]?.amount ?? null;
  }
}
