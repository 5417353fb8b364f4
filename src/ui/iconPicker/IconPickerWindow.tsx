import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { SheetPopup } from '#/ui/dialogs/SheetPopup.tsx';
import type { IconPickerSettings } from './IconPicker.tsx';
import styles from './IconPickerWindow.module.css';
import { LazyIconPicker } from './LazyIconPicker.tsx';
import { usePhoneWidth } from './usePhoneWidth.ts';

interface IconPickerWindowProps extends IconPickerSettings {
  title?: string;
  onClose: () => void;
}

/** The picker's part of a dialog: in the middle of a wide window, a sheet from a phone's bottom. */
export function IconPickerWindow({ title = 'Choose icon', ...picker }: IconPickerWindowProps) {
  const mode = usePhoneWidth() ? 'sheet' : 'wide';
  const Popup = mode === 'sheet' ? SheetPopup : DialogPopup;
  return (
    <DialogPortal>
      <Popup className={styles[mode]} aria-label={title}>
        <LazyIconPicker mode={mode} title={title} {...picker} />
      </Popup>
    </DialogPortal>
  );
}
