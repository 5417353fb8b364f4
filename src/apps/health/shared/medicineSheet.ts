/** The address names a medicine's sheet, so that it can open over every page of Health. */

import { dialogInAddress } from '#/ui/dialogs/dialogInAddress.ts';

/** If the address has several of these, the first one counts. */
export const medicineSheetParams = ['medicine', 'pack', 'count'] as const;

/** A form without a uuid is for a new medicine. */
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
