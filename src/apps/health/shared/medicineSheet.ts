/** A medicine's sheet stands in the address, so that it can open over every page of Health. */

/** The first of these that the address holds decides. */
export const medicineSheetParams = ['medicine', 'pack', 'count'] as const;

/** A form without a uuid is that of a new medicine. */
export type MedicineSheetTarget =
  { kind: 'form'; uuid?: string } | { kind: 'pack' | 'count'; uuid: string };

export function parseMedicineSheet(search: string): MedicineSheetTarget | null {
  const query = new URLSearchParams(search);
  for (const param of medicineSheetParams) {
    const uuid = query.get(param);
    if (!uuid) continue;
    if (param !== 'medicine') return { kind: param, uuid };
    return uuid === 'new' ? { kind: 'form' } : { kind: 'form', uuid };
  }
  return null;
}

export const hasMedicineSheet = (search: string) => parseMedicineSheet(search) !== null;
