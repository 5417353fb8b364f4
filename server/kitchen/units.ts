import type {
  GroceryQuantity,
  GroceryUnit,
  IngredientId,
  MeasuredQuantity,
} from '#/apps/kitchen/records.ts';

/** So much of an ingredient. */
export interface Need {
  ingredient_id: IngredientId;
  quantity: MeasuredQuantity;
}

const multiples: Partial<Record<GroceryUnit, [GroceryUnit, number]>> = {
  kg: ['g', 1000],
  l: ['ml', 1000],
  dozen: ['piece', 12],
};

/** A quantity's amount in another unit; null when the two measure different things. */
export function amountIn(unit: GroceryUnit, quantity: GroceryQuantity): number | null {
  const [fromBase, from] = multiples[quantity.unit] ?? [quantity.unit, 1];
  const [toBase, to] = multiples[unit] ?? [unit, 1];
  return fromBase === toBase && quantity.amount !== null ? (quantity.amount * from) / to : null;
}

/** Without the dust of floating numbers: 0.3 kg less 100 g less 200 g is nothing. */
export const exact = (amount: number): number => Number(amount.toFixed(9));

export const toOneDecimal = (value: number): number => Math.round(value * 10) / 10;
