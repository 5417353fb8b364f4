/*
 * Shows an option's price, or nothing without a full price. A pack of 6 also gets the price for
 * one, while a pack size of 1 adds nothing.
 */
import { formatPriceCents, formatPriceEach, hasFullPrice } from '../prices.ts';
import type { ShoppingOption } from '../records.ts';

export function OptionPrice({ option }: { option: ShoppingOption }) {
  if (!hasFullPrice(option)) return null;
  const { price, pack_size, pack_unit } = option;
  return (
    <>
      <b>{formatPriceCents(price)}</b>
      {pack_size != null && pack_size > 1 && (
        <small>
          {formatPriceEach(price, pack_size)} {pack_unit || 'each'}
        </small>
      )}
    </>
  );
}
