import { requestData } from '#/api/appData.ts';
import { create, request } from '#/api/calls.ts';
import { useWork } from '#/api/useSave.ts';
import { grocery, type KitchenSave, useKitchenSave } from '../client.ts';
import { batchesKey } from '../stock/client.ts';
import type { BarcodeMatch, ReceiptCandidate, ReceiptImport, ScannedStock } from './records.ts';

/** Doesn't store anything. `onRead` is called even if the page was left in the meantime. */
export const useScanReceipt = (onRead: (found: ReceiptCandidate[]) => void) =>
  useWork(scanReceipt, {
    changes: [],
    onSaved: (_photo, found) => onRead(found),
    ifFailed: 'Could not read your receipt.',
  });

export const useScanBarcode = (onRead: (found: BarcodeMatch[]) => void) =>
  useWork(scanBarcode, {
    changes: [],
    onSaved: (_photo, found) => onRead(found),
    ifFailed: 'Could not read the barcode.',
  });

async function scanReceipt(photo: File): Promise<ReceiptCandidate[]> {
  const { candidates } = await sendPhoto<{ candidates: ReceiptCandidate[] }>('receipt', photo);
  if (candidates.length) return candidates;
  throw new Error('No purchase lines were found. Try a sharper photo in good light.');
}

async function scanBarcode(photo: File): Promise<BarcodeMatch[]> {
  const { products } = await sendPhoto<{ products: BarcodeMatch[] }>('barcode', photo);
  if (products.length) return products;
  throw new Error('No barcode was found. Fill the frame with the barcode and try again.');
}

function sendPhoto<Read>(kind: 'receipt' | 'barcode', photo: File): Promise<Read> {
  const data = new FormData();
  data.set('image', photo);
  return requestData({ url: `${grocery}/scan/${kind}`, method: 'POST', data });
}

/** The server knows a purchase by its id, so that it may arrive twice. */
export const useImportReceipt = (onSaved: (sent: ReceiptImport) => void) =>
  useKitchenSave(
    (data: ReceiptImport) =>
      request({ url: `${grocery}/scan/receipt/import`, method: 'POST', data, isRepeatable: true }),
    {
      onSaved,
      ifFailed: ({ retailer_name: store }) => `Could not import the receipt from ${store}.`,
    },
  );

export const useAddScannedStock = (options: KitchenSave<ScannedStock>) =>
  useKitchenSave(
    (data) =>
      create({
        url: `${grocery}/scan/barcode/stock`,
        data,
        listed: { url: `${grocery}/inventory/batch` },
        shown: {
          remaining_quantity: data.quantity,
          location: data.location,
          expires_at: data.expires_at,
        },
      }),
    { madeIn: batchesKey(), ...options },
  );
