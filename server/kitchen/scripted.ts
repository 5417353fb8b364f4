/** This server can't read pictures or fetch pages. Its answers say that they are samples. */
import type { Product } from '#/apps/kitchen/catalog/records.ts';
import type { ImportedRecipe } from '#/apps/kitchen/recipes/records.ts';
import type { BarcodeMatch, ReceiptCandidate } from '#/apps/kitchen/scan/records.ts';

export const sampleReceiptLines: ReceiptCandidate[] = [
  {
    line_number: 1,
    text: 'SAMPLE RECEIPT: this server reads no pictures',
    quantity: null,
    price: '0.00',
  },
  { line_number: 2, text: 'FREE RANGE EGGS', quantity: '6', price: '2.49' },
  { line_number: 3, text: 'WHOLE MILK 1L', quantity: '1', price: '1.19' },
  { line_number: 4, text: 'LEMONS LOOSE', quantity: '3', price: '1.35' },
  { line_number: 5, text: 'BANANAS', quantity: '5', price: null },
];

/** Both are in the range reserved for shops' internal use. The sample has a product with the first one. */
export const sampleBarcodes = ['2000000000015', '2000000000992'] as const;

const saysSample = 'sample: this server reads no pictures';

/** Users without a product for the first code must see that it is a sample, too. */
const unknownName = (barcode: string) =>
  barcode === sampleBarcodes[0] ? `Not in your catalog (${saysSample})` : null;

export function sampleBarcodeMatches(products: readonly Product[]): BarcodeMatch[] {
  return sampleBarcodes.map((barcode) => {
    const product = products.find((one) => one.barcode === barcode);
    return {
      barcode,
      product_id: product?.id ?? null,
      name: product ? `${product.name} (${saysSample})` : unknownName(barcode),
      default_quantity: product?.default_quantity ?? null,
    };
  });
}

export const sampleRecipeOf = (link: string): ImportedRecipe => ({
  name: 'Lemon potatoes',
  creator_name: 'Eleni Varda',
  description: 'A sample: this server fetches no pages, so every link gives this recipe.',
  servings: 4,
  prep_time_minutes: 10,
  cook_time_minutes: 60,
  source_url: link,
  ingredients: ['1 kg potatoes', '2 lemons', '60 ml olive oil'],
  instructions: [
    'Cut the potatoes into wedges and lay them in a roasting tin.',
    'Pour over the oil, the juice of the lemons and a glass of water.',
    'Roast at 200 °C for an hour, turning once.',
  ],
});
