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
  /** Used to estimate the use-by date of food that is added without one. */
  default_shelf_life_days: number | null;
  notes: string | null;
}

/** Referenced by stock, recipes, shopping lists and quick meals. */
export interface Ingredient extends IngredientBody {
  id: IngredientId;
}

export const nutritionBasisUnits = ['g', 'kg', 'ml', 'l', 'piece', 'dozen'] as const;

export interface NutritionFacts extends MacroTotals {
  /** The amount that the values refer to. */
  basis_quantity: GroceryQuantity;
  source?: NutritionSource | null;
}

/** The reference food that the values were taken from. */
export interface NutritionSource {
  food_id: string;
  food_name: string;
  provider: string;
  version: string;
  url: string;
}

/** Its values are per 100 g, as texts in the format of the reference: "12,5", "traces". */
export interface ReferenceFood {
  code: string;
  name: string;
  /** Whether all four values are numbers. */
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
  /** The size of the package. */
  default_quantity: GroceryQuantity | null;
  notes: string | null;
}

/** An ingredient in a brand's package. Its ingredient never changes. */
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
