/** A medicine's sheet stands in the address, so that it can open over every page of Health. */

import { dialogInAddress } from '#/ui/dialogs/dialogInAddress.ts';

/** The first of these that the address holds decides. */
export const medicineSheetParams = ['medicine', 'pack', 'count'] as const;

/** A form without a uuid is that of a new medicine. */
export type MedicineSheetTarget =
  { kind: 'form'; uuid?: string } | { kind: 'pack' | 'count'; uuid: string };

export function parseMedicineSheet(search: string): MedicineSheetTarget | null {
  const shown = dialogInAddress(search, medicineSheetParams);
  if (!shown) return null;
  const { name, value: uuid } = shown;
  if (name !== 'medicine') return { kind: name, uuid };
  return uuid === 'new' ? { kind: 'form' } : { kind: 'form', uuid };
}

export const hasMedicineSheet = (search: string) => parseMedicineSheet(search) !== null;
