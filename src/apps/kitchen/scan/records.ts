import { euroText, parsePositiveNumber, parseTwoDecimals, sumEuros } from '../amounts.ts';
import { dayAtNoonUtc } from '../days.ts';
import type {
  GroceryQuantity,
  GroceryUnit,
  IngredientId,
  MeasuredQuantity,
  StoragePlace,
} from '../records.ts';

/** A line of a receipt as the server read it. */
export interface ReceiptCandidate {
  line_number: number;
  text: string;
  quantity: string | null;
  price: string | null;
}

export interface ReceiptImport {
  /** Stays the same for a review, so that a retry doesn't add anything twice. */
  purchase_id: string;
  retailer_name: string;
  purchased_at: string;
  lines: ReceiptImportLine[];
}

export interface ReceiptImportLine {
  ingredient_id: IngredientId;
  product_id?: string;
  quantity: MeasuredQuantity;
  actual_cost: string;
  location: StoragePlace;
  expires_at?: string;
}

export interface BarcodeMatch {
  barcode: string;
  /** Null, like the fields below, if no product in the catalogue has this barcode. */
  product_id: string | null;
  name: string | null;
  default_quantity: GroceryQuantity | null;
}

export interface ScannedStock {
  product_id: string;
  quantity: MeasuredQuantity;
  location: StoragePlace;
  /** Noon local time on the chosen day, unlike all other use-by dates. */
  expires_at: string | null;
}

/** A line of a receipt under review, with its numbers as typed. */
export interface ReceiptReviewLine {
  lineNumber: number;
  text: string;
  included: boolean;
  ingredientId: IngredientId;
  productId: string;
  amount: string;
  unit: GroceryUnit;
  cost: string;
  location: StoragePlace;
  useBy: string;
}

/** The receipt under review. Without lines, there is none. */
export interface Receipt {
  purchaseId: string;
  lines: ReceiptReviewLine[];
  store: string;
  /** In the format of the date field. */
  boughtOn: string;
}

export const receiptLineFromCandidate = (candidate: ReceiptCandidate): ReceiptReviewLine => ({
  lineNumber: candidate.line_number,
  text: candidate.text,
  included: true,
  ingredientId: '',
  productId: '',
  amount: candidate.quantity ?? '1',
  unit: 'piece',
  cost: candidate.price ?? '',
  location: 'fridge',
  useBy: '',
});

export function receiptLineProblem(line: ReceiptReviewLine): string | null {
  if (!line.included) return null;
  if (!line.ingredientId) return 'Choose the ingredient this line is.';
  if (parsePositiveNumber(line.amount) === null) return 'Enter how much you bought.';
  if (parseTwoDecimals(line.cost) === null) return 'Enter what this line cost.';
  return null;
}

export const receiptReviewTotal = (lines: readonly ReceiptReviewLine[]): number =>
  sumEuros(lines.filter((line) => line.included).map((line) => parseTwoDecimals(line.cost)));

export const toReceiptImportLine = (line: ReceiptReviewLine): ReceiptImportLine => ({
  ingredient_id: line.ingredientId,
  ...(line.productId && { product_id: line.productId }),
  quantity: { amount: parsePositiveNumber(line.amount) ?? 0, unit: line.unit },
  actual_cost: euroText(parseTwoDecimals(line.cost) ?? 0),
  location: line.location,
  ...(line.useBy && { expires_at: dayAtNoonUtc(line.useBy) }),
});
