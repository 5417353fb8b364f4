import { centsOf } from '../prices.ts';
import type { ShoppingMonth } from '../records.ts';

/** The four parts of the bar in cents, and the remaining amount in whole units. */
export function monthFigures(month: ShoppingMonth) {
  const bought = centsOf(month.bought);
  const planned = centsOf(month.planned);
  const total = month.amount ? centsOf(month.amount) : bought + planned;
  // Each one is rounded first, so that the figures on screen add up.
  const whole = (cents: number) => Math.round(cents / 100);
  const ofAmount = whole(total) - whole(bought) - whole(planned);
  return {
    bought,
    planned: Math.min(planned, Math.max(0, total - bought)),
    over: Math.max(0, bought + planned - total),
    rest: Math.max(0, total - bought - planned),
    left: month.left == null ? null : month.amount ? ofAmount : Math.round(month.left),
  };
}
