/*
 * Stores ingredients and products, and works out the macros and the price of a needed quantity.
 * Nutrition is kept inside the ingredient and prices inside the product, so a change to either
 * saves the whole record again. Lookups by id go through `stored` and `storedProduct`, and answers
 * lose the fields that stay internal. `macrosOf` and `pricing` share one method: they convert a
 * reference quantity into the unit of the need and then scale by the ratio.
 */
import { euroText, toCents } from '#/apps/kitchen/amounts.ts';
import type {
  Ingredient,
  IngredientBody,
  NewProduct,
  NewProductPrice,
  NutritionFacts,
  Product,
  ProductBody,
  ProductPrice,
} from '#/apps/kitchen/catalog/records.ts';
import { eachMacro } from '#/apps/kitchen/meals/records.ts';
import type {
  IngredientId,
  IngredientKey,
  IngredientLine,
  MacroTotals,
} from '#/apps/kitchen/records.ts';
import type { InventorySummaryItem } from '#/apps/kitchen/stock/records.ts';
import { found } from '../family.ts';
import type { Records } from '../store.ts';
import { add, type Ground } from './ground.ts';
import { amountIn, type Need } from './units.ts';

interface StoredIngredient extends Ingredient {
  key: IngredientKey;
  nutrition?: NutritionFacts;
}

/**
 * `ingredient_id` holds the id of the ingredient here, but its key in the `Product` that leaves
 * this class.
 */
interface StoredProduct extends NewProduct {
  id: string;
  prices: ProductPrice[];
}

/** Ingredients with their nutrition, and products with their prices. */
export class Catalog {
  private readonly storedIngredients: Records<StoredIngredient>;
  private readonly storedProducts: Records<StoredProduct>;

  constructor(ground: Ground) {
    this.storedIngredients = ground.records('ingredients');
    this.storedProducts = ground.records('products');
  }

  ingredients(): Ingredient[] {
    return this.storedIngredients.list().map(shownIngredient);
  }

  ingredient(id: IngredientId): Ingredient {
    return shownIngredient(this.stored(id));
  }

  /** The name and key of an ingredient, as part of an answer. */
  lineOf(id: IngredientId): IngredientLine {
    const { key, name } = this.stored(id);
    // The outward `ingredient_id` is the key, and the id that the lookups here accept goes out as
    // `ingredient_uuid`.
    return { ingredient_id: key, ingredient_uuid: id, ingredient_name: name };
  }

  /** The names of all ingredients, so that the history can show food that is used up. */
  names(): InventorySummaryItem[] {
    return this.storedIngredients
      .list()
      .map(({ key, name }) => ({ ingredient_id: key, ingredient_name: name }));
  }

  addIngredient(body: IngredientBody, nutrition?: NutritionFacts): Ingredient {
    const key = this.storedIngredients.nextId();
    return shownIngredient(add(this.storedIngredients, { ...body, key, nutrition }));
  }

  changeIngredient(id: IngredientId, change: Partial<IngredientBody>): Ingredient {
    // The change is spread last, so its fields win and the others, such as the key and the
    // nutrition, survive.
    return shownIngredient(this.storedIngredients.save(id, { ...this.stored(id), ...change }));
  }

  /**
   * Callers must first check `hasProducts` and `Cookbook.uses`: showing a product or a recipe line
   * looks its ingredient up again.
   */
  removeIngredient(id: IngredientId): void {
    this.storedIngredients.remove(id);
  }

  nutrition(id: IngredientId): NutritionFacts {
    return found(this.stored(id).nutrition, 'Nutrition');
  }

  setNutrition(id: IngredientId, nutrition: NutritionFacts): NutritionFacts {
    this.storedIngredients.save(id, { ...this.stored(id), nutrition });
    return nutrition;
  }

  /** Null without nutrition, or if the nutrition is for another kind of unit. */
  macrosOf({ ingredient_id, quantity }: Need): MacroTotals | null {
    const { nutrition } = this.stored(ingredient_id);
    // The basis in the unit of the need: for 0.5 kg and a basis of 100 g it is 0.1, so 350 kcal
    // become 350 * 0.5 / 0.1 = 1750.
    const basis = nutrition && amountIn(quantity.unit, nutrition.basis_quantity);
    return basis ? eachMacro((key) => (nutrition[key] * quantity.amount) / basis) : null;
  }

  products(): Product[] {
    return this.storedProducts.list().map((product) => this.shownProduct(product));
  }

  hasProducts(id: IngredientId): boolean {
    return this.storedProducts.list().some((product) => product.ingredient_id === id);
  }

  /**
   * Gives the id of the ingredient, which a shown product no longer contains.
   */
  ingredientOfProduct(id: string): IngredientId {
    return this.storedProduct(id).ingredient_id;
  }

  addProduct(body: NewProduct): Product {
    return this.shownProduct(add(this.storedProducts, { ...body, prices: [] }));
  }

  changeProduct(id: string, change: Partial<ProductBody>): Product {
    return this.shownProduct(
      this.storedProducts.save(id, { ...this.storedProduct(id), ...change }),
    );
  }

  removeProduct(id: string): void {
    this.storedProducts.remove(this.storedProduct(id).id);
  }

  /** Sorted by when they were recorded, latest first. */
  prices(id: string): ProductPrice[] {
    return this.storedProduct(id).prices;
  }

  recordPrice(id: string, body: NewProductPrice): ProductPrice {
    const product = this.storedProduct(id);
    const price = { ...body, id: crypto.randomUUID(), amount: euroText(body.amount) };
    // The newest entry goes in front, whatever its `recorded_at` says; `pricing` does its own
    // sorting by that field.
    this.storedProducts.save(id, { ...product, prices: [price, ...product.prices] });
    return price;
  }

  /** Returns a function for the price of an amount in cents, by the latest matching pack; or null. */
  pricing(): (need: Need) => number | null {
    // Grouped once, so that pricing many lines doesn't scan the products again. Prices recorded
    // later aren't seen by a function returned earlier.
    const offers = new Map<IngredientId, { product: StoredProduct; price: ProductPrice }[]>();
    // Prices of different products compete here, so the latest price for an ingredient wins across
    // its packs.
    const latestFirst = this.storedProducts
      .list()
      .flatMap((product) => product.prices.map((price) => ({ product, price })))
      .sort((one, other) => other.price.recorded_at.localeCompare(one.price.recorded_at));
    for (const offer of latestFirst) {
      const id = offer.product.ingredient_id;
      offers.set(id, [...(offers.get(id) ?? []), offer]);
    }
    return ({ ingredient_id, quantity }) => {
      for (const { product, price } of offers.get(ingredient_id) ?? []) {
        // A product without a pack size, or with one in another kind of unit, is passed over for
        // the next latest offer. At 2 euros for 1 kg, 500 g cost 200 * 500 / 1000 = 100 cents.
        const pack = product.default_quantity && amountIn(quantity.unit, product.default_quantity);
        if (pack) return (toCents(price.amount) * quantity.amount) / pack;
      }
      return null;
    };
  }

  private stored(id: IngredientId): StoredIngredient {
    return found(this.storedIngredients.get(id), 'Ingredient');
  }

  private storedProduct(id: string): StoredProduct {
    return found(this.storedProducts.get(id), 'Product');
  }

  private shownProduct({ prices: _, ...product }: StoredProduct): Product {
    return { ...product, ingredient_id: this.stored(product.ingredient_id).key };
  }
}

const shownIngredient = ({ key, nutrition, ...ingredient }: StoredIngredient): Ingredient =>
  ingredient;
