/*
 * Turns an option's price readings into SVG path data, two dates and a spoken label. Readings are
 * filtered to one currency and sorted by time, then scaled together with the user's own price so
 * that both fit the box.
 */
import { currencyOf, formatPrice } from '../prices.ts';
import { type ShoppingOption, type ShoppingThing, shortDate } from '../records.ts';

/** An option's prices as a step line in a box of 100 by 84. Prices in other currencies are left out. */
export function priceChart({ your_price }: ShoppingThing, option: ShoppingOption) {
  const currency = currencyOf(option.price ?? your_price);
  // `filter` returns a new array, so sorting in place leaves the option's own readings in their
  // order.
  const readings = option.price_readings
    .filter(({ price }) => currencyOf(price) === currency)
    .sort((one, other) => Date.parse(one.read_at) - Date.parse(other.read_at));
  const [oldest] = readings;
  const newest = readings.at(-1);
  if (!oldest || !newest) return undefined;

  // Empty or a single number, so it can be spread into the scale and mapped to `markAt`, which is
  // undefined without a price in this currency.
  const mark = your_price && currencyOf(your_price) === currency ? [Number(your_price.amount)] : [];
  const values = [...readings.map(({ price }) => Number(price.amount)), ...mark];
  const low = Math.min(...values);
  const range = Math.max(...values) - low;
  // At least 1, so equal prices don't divide by zero: a range of 0 puts the line at 70 - (1 / 2) *
  // 60 = 40.
  const pad = Math.max(1, 0.3 * range);
  // SVG's y grows downwards, hence the subtraction. Prices of 100 and 200 give a pad of 30, so 100
  // lands at 58.75 and 200 at 21.25.
  const y = (value: number | string) => 70 - ((Number(value) - low + pad) / (range + 2 * pad)) * 60;
  const first = Date.parse(oldest.read_at);
  const span = Date.parse(newest.read_at) - first;
  // A single reading has no span, so it goes to the right edge, where the newest dot is drawn.
  const x = (instant: string) => (span ? ((Date.parse(instant) - first) / span) * 100 : 100);

  // Across first, then up or down: a price holds until the next reading.
  const steps = readings.slice(1).map(({ read_at, price }) => `H${x(read_at)}V${y(price.amount)}`);
  const spoken = readings.map(({ price, read_at, shop, source }) =>
    [formatPrice(price), shortDate(read_at), shop, source].join(', '),
  );
  if (your_price) spoken.push(`your price ${formatPrice(your_price)}`);
  return {
    from: oldest.read_at,
    to: newest.read_at,
    path: `M0 ${y(oldest.price.amount)}${steps.join('')}`,
    newestAt: y(newest.price.amount),
    markAt: mark.map(y)[0],
    label: `Price over time: ${spoken.join('; ')}`,
  };
}
