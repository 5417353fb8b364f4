import type {
  GroceryQuantity,
  GroceryUnit,
  IngredientId,
  MeasuredQuantity,
} from '#/apps/kitchen/records.ts';

/** An amount of an ingredient. */
export interface Need {
  ingredient_id: IngredientId;
  quantity: MeasuredQuantity;
}

const multiples: Partial<Record<GroceryUnit, [GroceryUnit, number]>> = {
  kg: ['g', 1000],
  l: ['ml', 1000],
  tsp: ['ml', 5],
  tbsp: ['ml', 15],
  cup: ['ml', 240],
  dozen: ['piece', 12],
};

/** The amount in another unit; null if the two units measure different things. */
export function amountIn(unit: GroceryUnit, quantity: GroceryQuantity): number | null {
  const [fromBase, from] = multiples[quantity.unit] ?? [quantity.unit, 1];
  const [toBase, to] = multiples[unit] ?? [unit, 1];
  return fromBase === toBase && quantity.amount !== null ? (quantity.amount * from) / to : null;
}

/** Removes floating-point errors: 0.3 kg minus 100 g minus 200 g is 0. */
export const exact = (amount: number): number => Number(amount.toFixed(9));

export const toOneDecimal = (value: number): number => Math.round(value * 10) / 10;
