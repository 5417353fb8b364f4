import type { GroceryQuantity, IngredientId, MeasuredQuantity, StoragePlace } from '../records.ts';

/** One line of a receipt as the server read it. */
export interface ReceiptCandidate {
  line_number: number;
  text: string;
  quantity: string | null;
  price: string | null;
}

export interface ReceiptImport {
  /** Made once for a review, so that a second attempt adds nothing twice. */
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
  /** Null, as the rest, when no product of the catalogue has this barcode. */
  product_id: string | null;
  name: string | null;
  default_quantity: GroceryQuantity | null;
}

export interface ScannedStock {
  product_id: string;
  quantity: MeasuredQuantity;
  location: StoragePlace;
  /** Local noon of the chosen day, unlike every other use-by date. */
  expires_at: string | null;
}
