import { useMutation } from '@tanstack/react-query';
import { apiRequest } from '#/api/apiRequest.ts';
import { requestData } from '#/api/appData.ts';
import { grocery, useKitchenAction, useKitchenWrite } from '../client.ts';
import { useBatchMade } from '../stock/client.ts';
import type { BarcodeMatch, ReceiptCandidate, ReceiptImport, ScannedStock } from './records.ts';

export const useScanReceipt = () => useMutation({ mutationFn: scanReceipt });

export const useScanBarcode = () => useMutation({ mutationFn: scanBarcode });

async function scanReceipt(photo: File): Promise<ReceiptCandidate[]> {
  return (await sendPhoto<{ candidates: ReceiptCandidate[] }>('receipt', photo)).candidates;
}

async function scanBarcode(photo: File): Promise<BarcodeMatch[]> {
  return (await sendPhoto<{ products: BarcodeMatch[] }>('barcode', photo)).products;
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
