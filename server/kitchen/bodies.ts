/*
 * Describes what the kitchen routes accept in request bodies and queries, as schemas that check
 * the input and fill in defaults. Small building blocks at the top, such as amounts, ids and
 * places, are combined into the exported schemas, so a changed limit applies wherever its block is
 * used. The important distinction is between fields that may be omitted and become null, fields
 * that must be sent but may be null, and optional fields that stay absent.
 */
import * as z from 'zod/mini';
import { nutritionBasisUnits } from '#/apps/kitchen/catalog/records.ts';
import { eachMacro } from '#/apps/kitchen/meals/records.ts';
import { groceryUnits, ingredientCategories, storagePlaces } from '#/apps/kitchen/records.ts';
import { shopKinds } from '#/apps/kitchen/shopping/records.ts';
import * as field from '../schemas.ts';

/**
 * Takes the allowed values from the same table that holds the app's choices, so a new row there is
 * accepted here without further change.
 */
const oneOf = <Value extends string>(table: readonly { value: Value }[]) =>
  z.enum(table.map(({ value }) => value));
/** If omitted, it is null. */
const orNull = <Value>(schema: z.ZodMiniType<Value>) => z._default(z.nullable(schema), null);
/**
 * At most 500 items. The minimum is 0 unless given, so an empty list passes where the caller does
 * not ask for 1.
 */
const listOf = <Value>(schema: z.ZodMiniType<Value>, least = 0) =>
  z
    .array(schema)
    .check(z.minLength(least, 'This list is empty'), z.maxLength(500, 'This list is too long'));
/**
 * Whole numbers from 0 to the limit, both included.
 */
const upTo = (most: number) => z.int().check(z.gte(0), z.lte(most, 'This number is too large'));

const id = z.string().check(z.minLength(1), z.maxLength(100));
/**
 * Adds a lower bound to the common quantity, so 0 is refused and 0.001 is the smallest amount. Use
 * it where an action on nothing would be meaningless.
 */
const positive = field.quantity.check(z.gte(0.001, 'Enter an amount greater than zero'));
const quantity = z.object({ amount: positive, unit: z.enum(groceryUnits) });
/**
 * A plain object and not a schema, so that it can be spread into others beside their own fields.
 */
const need = { ingredient_id: id, quantity };
const location = oneOf(storagePlaces);
/**
 * Whole portions from 1 to 1000; half a portion is refused.
 */
const portions = upTo(1000).check(z.gte(1, 'Enter at least one portion'));
const notes = orNull(field.text());
/**
 * Null is allowed but must be sent: leaving the field out is an error, unlike with the notes
 * above.
 */
const shortText = z.nullable(field.text(200));
const useBy = orNull(field.instant);
/**
 * 2026-03-01 stands for March 2026, while 2026-03-09 is refused. One month thus has one spelling
 * and can be compared as text.
 */
const month = field.day.check(z.endsWith('-01', 'A month is named by its first day'));

export const ingredient = z.object({
  name: field.name(),
  category: oneOf(ingredientCategories),
  default_unit: z.enum(groceryUnits),
  default_shelf_life_days: z.nullable(upTo(36_500)),
  notes: z.nullable(field.text()),
});

export const nutrition = z.object({
  basis_quantity: z.object({ amount: positive, unit: z.enum(nutritionBasisUnits) }),
  ...eachMacro(() => field.quantity),
});

export const referenceFood = z.object({ food_code: id });

export const product = z.object({
  name: field.name(),
  brand: shortText,
  barcode: shortText,
  default_quantity: z.nullable(quantity),
  notes: z.nullable(field.text()),
});

/**
 * A product is tied to its ingredient on creation only; the plain product schema has no such
 * field.
 */
export const newProduct = z.extend(product, { ingredient_id: id });

export const price = z.object({
  retailer_name: field.name(),
  amount: field.quantity,
  recorded_at: field.day,
});

export const batch = z.object({ ...need, location, expires_at: useBy, notes });
export const use = z.object({ amount: positive, notes });
/**
 * Uses the plain quantity, without the lower bound of 0.001, because a count may show that nothing
 * is left. Using some of a batch, above, needs a positive amount.
 */
export const correction = z.object({ new_amount: field.quantity, notes });
export const move = z.object({ location });
/**
 * The date must be sent, so that removing it takes an explicit null and cannot happen by omission.
 */
export const expiry = z.object({ expires_at: z.nullable(field.instant) });

/**
 * Query values arrive as text and are converted first: "14" becomes 14, while "2.5" and "soon" are
 * refused. Without the parameter it is 7 days.
 */
export const dueQuery = z.object({
  within_days: z._default(z.pipe(z.coerce.number(), upTo(3660)), 7),
});

export const eventQuery = z.object({
  activity_type: z.optional(
    z.enum([
      'acquired',
      'consumed',
      'cooked',
      'moved',
      'adjusted',
      'discarded',
      'expired',
      'gifted',
    ]),
  ),
});

export const dish = z.object({
  name: field.name(),
  total_portions: portions,
  location,
  expires_at: useBy,
  notes,
});

export const eating = z.object({ portions, notes });

export const recipe = z.object({
  name: field.name(),
  creator_name: shortText,
  description: z.nullable(field.text()),
  servings: z.nullable(upTo(10_000)),
  prep_time_minutes: z.nullable(upTo(100_000)),
  cook_time_minutes: z.nullable(upTo(100_000)),
  tags: z.nullable(listOf(field.name())),
  instructions: z.nullable(listOf(field.name(10_000))),
  notes: z.nullable(field.text(50_000)),
  source_url: z.nullable(field.text(2000)),
});

/**
 * The extension comes first, so is_saved is optional too. The recipe's fields have no default of
 * null, so an omitted field stays absent and can be told apart from one that is cleared with null.
 */
export const recipeChange = z.partial(z.extend(recipe, { is_saved: z.boolean() }));
export const recipeLine = z.object({ ...need, optional: z.optional(z.boolean()) });
export const ofRecipe = z.object({ recipe_id: id });
export const creator = z.object({ creator_name: field.name() });
export const pastedNotes = z.object({ text: field.name(50_000) });

export const recipeLink = z.object({
  url: z
    .url({ protocol: /^https$/, error: 'Enter a link that begins with https://' })
    .check(z.maxLength(2000)),
});

/**
 * The optional wrapper is outside the conversion. Inside, a missing value would be turned into NaN
 * and refused.
 */
export const suggestionQuery = z.object({
  max_cost_per_serving: z.optional(z.pipe(z.coerce.number(), field.quantity)),
});

/**
 * Servings eaten may be a fraction, while the portions put away are whole numbers. Only the recipe
 * is required.
 */
export const cooking = z.object({
  recipe_id: id,
  log_servings: z.optional(positive),
  create_prepared_food: z.optional(z.boolean()),
  prepared_food_name: z.optional(field.name()),
  prepared_food_portions: z.optional(portions),
  prepared_food_location: z.optional(location),
});

export const tripDetails = z.object({
  name: field.name(),
  retailer_type: orNull(oneOf(shopKinds)),
  retailer_name: orNull(field.text(200)),
  notes,
});

export const tripItem = z.object({ ...need, planned_cost: orNull(field.amount) });

/**
 * The status must be sent with each change, even if only a cost is new. Costs that are left out
 * stay absent and do not become null.
 */
export const tripItemChange = z.object({
  status: z.enum(['pending', 'in_cart', 'not_found', 'skipped', 'purchased']),
  planned_cost: z.optional(field.amount),
  actual_cost: z.optional(field.amount),
});

export const monthQuery = z.object({ month });
export const budget = z.object({ month, amount: field.amount });

/**
 * Needs at least one item, unlike the lists of a recipe, which may be empty.
 */
export const quickMeal = z.object({ name: field.name(), notes, items: listOf(z.object(need), 1) });
export const ofQuickMeal = z.object({ quick_meal_id: id });
/**
 * Each macro must be present, but any of them can be null.
 */
export const goal = z.object(eachMacro(() => z.nullable(field.quantity)));
export const dayQuery = z.object({ day: field.day });

/**
 * One purchase with 1 to 500 lines. Its id must be a UUID and is supplied by the client, whereas
 * the other ids here are any text of 1 to 100 characters. A line's product and expiry may be left
 * out and then stay absent, not null.
 */
export const receipt = z.object({
  purchase_id: z.uuid(),
  retailer_name: field.name(),
  purchased_at: field.instant,
  lines: listOf(
    z.object({
      ...need,
      product_id: z.optional(id),
      actual_cost: field.amount,
      location,
      expires_at: z.optional(field.instant),
    }),
    1,
  ),
});

/**
 * Names only the product, with no ingredient_id, so it cannot reuse the shared pair of ingredient
 * and quantity. An omitted expiry becomes null here, unlike in a receipt line.
 */
export const scannedStock = z.object({ product_id: id, quantity, location, expires_at: useBy });
