/** Types and terms shared by the whole kitchen. Each folder has the records of its own paths. */

/** An ingredient's `id` in the catalogue. All requests use it, even in fields named `ingredient_id`. */
export type IngredientId = string;

/** The `ingredient_id` in responses. Only for matching lines with each other, never to be sent. */
export type IngredientKey = number;

/** How batches, recipe lines and list items refer to their ingredient. */
export interface IngredientLine {
  ingredient_id: IngredientKey;
  ingredient_uuid: IngredientId;
  ingredient_name: string;
}

/** An ingredient, as far as lines need it. */
export interface NamedIngredient {
  id: IngredientId;
  name: string;
}

/** The same for what is on its way. Only the server knows the key. */
export const unsavedLine = (
  uuid: IngredientId,
  ingredients: readonly NamedIngredient[] | undefined,
): IngredientLine => ({
  ingredient_id: Number.NaN,
  ingredient_uuid: uuid,
  ingredient_name: ingredients?.find(({ id }) => id === uuid)?.name ?? '',
});

export const groceryUnits = [
  'g',
  'kg',
  'ml',
  'l',
  'piece',
  'pack',
  'dozen',
  'bunch',
  'tsp',
  'tbsp',
  'cup',
  'pinch',
  'handful',
  'some',
] as const;
export type GroceryUnit = (typeof groceryUnits)[number];

export interface GroceryQuantity {
  amount: number | null;
  unit: GroceryUnit;
}

/** A quantity to send, which must have an amount. */
export interface MeasuredQuantity extends GroceryQuantity {
  amount: number;
}

export const storagePlaces = [
  { value: 'fridge', label: 'Fridge' },
  { value: 'freezer', label: 'Freezer' },
  { value: 'pantry', label: 'Pantry' },
  { value: 'counter', label: 'Counter' },
  { value: 'other', label: 'Other' },
] as const;
export type StoragePlace = (typeof storagePlaces)[number]['value'];

export const ingredientCategories = [
  { value: 'produce_vegetable', label: 'Vegetables' },
  { value: 'produce_fruit', label: 'Fruit' },
  { value: 'dairy', label: 'Dairy' },
  { value: 'meat', label: 'Meat' },
  { value: 'poultry', label: 'Poultry' },
  { value: 'seafood', label: 'Seafood' },
  { value: 'grain', label: 'Grains' },
  { value: 'legume', label: 'Legumes' },
  { value: 'nut', label: 'Nuts' },
  { value: 'spice', label: 'Spices' },
  { value: 'herb', label: 'Herbs' },
  { value: 'oil', label: 'Oils' },
  { value: 'condiment', label: 'Condiments' },
  { value: 'sweetener', label: 'Sweeteners' },
  { value: 'beverage', label: 'Drinks' },
  { value: 'baking', label: 'Baking' },
  { value: 'frozen', label: 'Frozen' },
  { value: 'canned', label: 'Tins & jars' },
  { value: 'snack', label: 'Snacks' },
  { value: 'other', label: 'Other' },
] as const;
export type IngredientCategory = (typeof ingredientCategories)[number]['value'];

export const toGroceryUnit = (text: string): GroceryUnit =>
  groceryUnits.find((unit) => unit === text) ?? 'piece';

export const toStoragePlace = (text: string): StoragePlace =>
  rowOf(storagePlaces, text)?.value ?? 'fridge';

export const placeLabel = (place: string): string => rowOf(storagePlaces, place)?.label ?? place;

export const toIngredientCategory = (text: string): IngredientCategory =>
  rowOf(ingredientCategories, text)?.value ?? 'other';

export const categoryLabel = (category: string | undefined): string =>
  rowOf(ingredientCategories, category)?.label ?? 'Other';

const rowOf = <Row extends { value: string }>(table: readonly Row[], value: string | undefined) =>
  table.find((row) => row.value === value);

/** The four macros of an ingredient, a serving, a meal or a day. */
export interface MacroTotals {
  calories_kcal: number;
  protein_g: number;
  carbohydrates_g: number;
  fat_g: number;
}

/** Notes that start with "seed:" are markers that a server sets on its own records. */
export function shownNotes(notes: string | null): string | null {
  return notes && !notes.startsWith('seed:') ? notes : null;
}

/** The value that an optional text field sends. */
export const trimmedOrNull = (typed: string): string | null => typed.trim() || null;

/** Several times faster than `localeCompare`, which is noticeable with a thousand names. */
export const compareNames = new Intl.Collator().compare;

export function sortedByName<Named extends { name: string }>(all: readonly Named[]): Named[] {
  return all.toSorted((one, other) => compareNames(one.name, other.name));
}

/** Whether a text contains the search text. An empty search matches everything. */
export function containsSearch(text: string, search: string): boolean {
  return text.toLocaleLowerCase().includes(search.trim().toLocaleLowerCase());
}
