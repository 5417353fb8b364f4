import { useLocation } from 'react-router';
import { useAddressDialog } from '#/ui/dialogs/useAddressDialog.ts';
import { medicineSheetParams, parseMedicineSheet } from '../shared/medicineSheet.ts';

/** Opens a medicine's sheet over the current page. Health's layout renders it, and Back closes it. */
export function useMedicineSheet() {
  const { show, close } = useAddressDialog(medicineSheetParams);
  return {
    sheet: parseMedicineSheet(useLocation().search),
    openForm: (uuid = 'new') => show('medicine', uuid),
    openPack: (uuid: string) => show('pack', uuid),
    openCount: (uuid: string) => show('count', uuid),
    close,
  };
}
