/*
 * Shows the sheet for a medicine that the address asks for, or nothing. Without a uuid it is the
 * editor for a new medicine; with one, the medicine is read first and the kind picks the sheet.
 */
import modal from '#/ui/dialogs/Modal.module.css';
import { Modal } from '#/ui/dialogs/Modal.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import { useMedicine } from './client.ts';
import { MedicineEditor } from './editor/MedicineEditor.tsx';
import { notFoundText } from './medicineErrorText.ts';
import { AddPackSheet, CorrectCountSheet } from './stock/StockSheets.tsx';
import { useMedicineSheet } from './useMedicineSheet.ts';

const sheets = { form: MedicineEditor, pack: AddPackSheet, count: CorrectCountSheet };

/** The sheet that the address names. */
export function MedicineSheet() {
  const { sheet, close } = useMedicineSheet();
  // Hooks must run on every render, so this comes before the early returns.
  const { data: medicine, isError } = useMedicine(sheet?.uuid ?? '');
  if (!sheet) return null;
  if (!sheet.uuid) return <MedicineEditor onClose={close} />;
  // Data is tested before the error, so an open sheet stays when a later read fails. The `key`
  // starts a fresh sheet for another medicine, so nothing typed carries over.
  if (medicine) {
    const Sheet = sheets[sheet.kind];
    return <Sheet key={medicine.uuid} medicine={medicine} onClose={close} />;
  }
  return (
    isError && (
      <Modal small title="Medicine" onClose={close}>
        <div className={modal.modalBody}>
          <Notice tone="error">{notFoundText}</Notice>
        </div>
      </Modal>
    )
  );
}
