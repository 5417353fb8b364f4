import { apiRequest } from '#/api/apiRequest.ts';
import { requestData, useWrite } from '#/api/appData.ts';
import { grocery, useKitchenAction, useKitchenWrite } from '../client.ts';
import { useBatchMade } from '../stock/client.ts';
import type { BarcodeMatch, ReceiptCandidate, ReceiptImport, ScannedStock } from './records.ts';

/** Doesn't store anything. `onRead` is called even if the page was left in the meantime. */
export const useScanReceipt = (onRead: (found: ReceiptCandidate[]) => void) =>
  useWrite(scanReceipt, {
    changes: [],
    onSaved: (_photo, found) => onRead(found),
    failedAfterLeaving: () => ({ message: 'Could not read your receipt.' }),
  });

export const useScanBarcode = (onRead: (found: BarcodeMatch[]) => void) =>
  useWrite(scanBarcode, {
    changes: [],
    onSaved: (_photo, found) => onRead(found),
    failedAfterLeaving: () => ({ message: 'Could not read the barcode.' }),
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

export const useImportReceipt = (onSaved: (sent: ReceiptImport) => void) =>
  useKitchenWrite(
    (data: ReceiptImport) =>
      apiRequest({ url: `${grocery}/scan/receipt/import`, method: 'POST', data }),
    {
      onSaved,
      failedAfterLeaving: ({ retailer_name: store }) => ({
        message: `Could not import the receipt from ${store}.`,
      }),
    },
  );

export const useAddScannedStock = () =>
  useKitchenAction<ScannedStock>(
    'POST',
    `${grocery}/scan/barcode/stock`,
    undefined,
    useBatchMade(),
  );
