import type { Euros } from '../amounts.ts';
import type {
  GroceryQuantity,
  GroceryUnit,
  IngredientCategory,
  IngredientId,
  IngredientKey,
  MacroTotals,
} from '../records.ts';

export interface IngredientBody {
  name: string;
  category: IngredientCategory;
  default_unit: GroceryUnit;
  /** Dates the food that is added without a date. */
  default_shelf_life_days: number | null;
  notes: string | null;
}

/** What stock, recipes, lists and quick meals refer to. */
export interface Ingredient extends IngredientBody {
  id: IngredientId;
}

export const nutritionBasisUnits = ['g', 'kg', 'ml', 'l', 'piece', 'dozen'] as const;

export interface NutritionFacts extends MacroTotals {
  /** The amount that the values are for. */
  basis_quantity: GroceryQuantity;
  source?: NutritionSource | null;
}

/** The food of the reference that the values were taken from. */
export interface NutritionSource {
  food_id: string;
  food_name: string;
  provider: string;
  version: string;
  url: string;
}

/** Its values are per 100 g, and texts as the reference writes them: "12,5", "traces". */
export interface ReferenceFood {
  code: string;
  name: string;
  /** All four values are numbers. */
  complete: boolean;
  calories: string;
  protein: string;
  carbohydrates: string;
  fat: string;
}

export interface ProductBody {
  name: string;
  brand: string | null;
  barcode: string | null;
  /** The size of the pack. */
  default_quantity: GroceryQuantity | null;
  notes: string | null;
}

/** A brand and pack of one ingredient, which never changes. */
export interface Product extends ProductBody {
  id: string;
  ingredient_id: IngredientKey;
}

export interface NewProduct extends ProductBody {
  ingredient_id: IngredientId;
}

export interface ProductPrice {
  id: string;
  retailer_name: string;
  amount: Euros;
  /** A day. */
  recorded_at: string;
}

export interface NewProductPrice extends Omit<ProductPrice, 'id'> {
  amount: number;
}
