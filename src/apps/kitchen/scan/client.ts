/*
 * Sends photos to be read, and what the user accepted to stock. Both kinds of scan go through
 * `useScan`, which leaves the result in the query cache and hands it to the page once. Both ways
 * of adding stock go through `useStockSave`, with a call built from the data to save.
 */
import { skipToken, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { ApiError } from '#/api/ApiError.ts';
import { requestData } from '#/api/appData.ts';
import { create, setValues } from '#/api/calls.ts';
import { adding, drawnAs, listedIn } from '#/api/senders.ts';
import { type SaveOptions, useWork } from '#/api/useSave.ts';
import { useProducts } from '../catalog/client.ts';
import { grocery, kitchenQuery } from '../client.ts';
import { batches, batchOf, useStockSave } from '../stock/client.ts';
import type { BarcodeMatch, ReceiptCandidate, ReceiptImport, ScannedStock } from './records.ts';

export const useScanReceipt = (onFound: (found: ReceiptCandidate[]) => void) =>
  useScan('receipt', scanReceipt, onFound, 'Could not read your receipt.');

export const useScanBarcode = (onFound: (found: BarcodeMatch[]) => void) =>
  useScan('barcode', scanBarcode, onFound, 'Could not read the barcode.');

/** What was found waits in the cache for the page, which may have been left and opened again. */
function useScan<Found extends object>(
  kind: string,
  scan: (photo: File) => Promise<Found>,
  onFound: (found: Found) => void,
  ifFailed: string,
) {
  const cache = useQueryClient();
  // A key for each kind, so that a receipt and barcodes can wait side by side.
  const queryKey = ['grocery-scan', kind];
  // `skipToken` keeps this query from ever fetching: it only watches what the scan stores. The
  // endless `gcTime` keeps a result while no page is there to take it.
  const { data: found } = useQuery<Found | null>({
    queryKey,
    queryFn: skipToken,
    gcTime: Number.POSITIVE_INFINITY,
  });
  // The entry is emptied first, so each result is handed over once. If it stayed, reopening the
  // page would deliver it again and put a new receipt over the edited draft. It is set to null
  // because `setQueryData` ignores undefined.
  const take = useEffectEvent((latest: Found) => {
    cache.setQueryData(queryKey, null);
    onFound(latest);
  });
  // Runs on mount as well, which is when a result that arrived in the meantime is taken.
  useEffect(() => {
    if (found) take(found);
  }, [found]);
  return useWork(scan, {
    source: `photo of a ${kind}`,
    changes: [],
    store: (latest) => cache.setQueryData(queryKey, latest),
    ifFailed,
  });
}

/**
 * An empty answer becomes a failure, so the page gets a reason to show and `onFound` never gets an
 * empty list.
 */
async function scanReceipt(photo: File): Promise<ReceiptCandidate[]> {
  const { candidates } = await sendPhoto<{ candidates: ReceiptCandidate[] }>('receipt', photo);
  if (candidates.length) return candidates;
  throw unreadable('No purchase lines were found. Try a sharper photo in good light.');
}

async function scanBarcode(photo: File): Promise<BarcodeMatch[]> {
  const { products } = await sendPhoto<{ products: BarcodeMatch[] }>('barcode', photo);
  if (products.length) return products;
  throw unreadable('No barcode was found. Fill the frame with the barcode and try again.');
}

/** It takes another photo, as for a file of a wrong type. */
const unreadable = (reason: string) => new ApiError(reason, 415, reason);

/**
 * `kind` is also the last part of the address, so its two values have to match the server's paths.
 */
function sendPhoto<Read>(kind: 'receipt' | 'barcode', photo: File): Promise<Read> {
  const data = new FormData();
  data.set('image', photo);
  return requestData({ url: `${grocery}/scan/${kind}`, method: 'POST', data });
}

/** The server knows a purchase by its id, so that it may arrive twice. */
export const useImportReceipt = (options: SaveOptions<ReceiptImport>) =>
  useStockSave((data) => adding(setValues('POST', `${grocery}/scan/receipt/import`, data)), {
    // Stands before `options`, so a caller's own `ifFailed` would win.
    ifFailed: ({ retailer_name: store }) => `Could not import the receipt from ${store}.`,
    ...options,
  });

export function useAddScannedStock(options: SaveOptions<ScannedStock>) {
  const { data: products } = useProducts();
  return useStockSave((data) => {
    // As for food that is added by hand: one batch answers for one save.
    const url = `${grocery}/scan/barcode/stock`;
    // Undefined while the products are not loaded. The batch is then shown with an empty name, and
    // the request is sent all the same.
    const product = products?.find(({ id }) => id === data.product_id);
    const shown = { ...batchOf(data), ingredient_id: product?.ingredient_id };
    const call = create({ url, data, listed: { url: batches }, shown });
    const named = { ingredient_name: product?.name ?? '' };
    return drawnAs(listedIn(kitchenQuery(batches), { ...call, about: batches }), batches, named);
  }, options);
}
