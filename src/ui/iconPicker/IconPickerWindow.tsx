/*
 * Chooses the popup by the width of the window and puts the picker in it, within a portal. The
 * dialog root has to be supplied by the caller.
 */
import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { SheetPopup } from '#/ui/dialogs/SheetPopup.tsx';
import { IconPicker, type IconPickerSettings } from './IconPicker.tsx';
import styles from './IconPickerWindow.module.css';
import { usePhoneWidth } from './usePhoneWidth.ts';

interface IconPickerWindowProps extends IconPickerSettings {
  title?: string;
  onClose: () => void;
}

/** The picker's frame: a centred dialog in a wide window, a bottom sheet on a phone. */
export function IconPickerWindow({ title = 'Choose icon', ...picker }: IconPickerWindowProps) {
  // One value decides the popup, its class and the picker's layout, so they can't disagree. If it
  // changes while the picker is open, `Popup` is another component and React mounts the picker
  // anew, with an empty query.
  const mode = usePhoneWidth() ? 'sheet' : 'wide';
  const Popup = mode === 'sheet' ? SheetPopup : DialogPopup;
  return (
    <DialogPortal>
      <Popup className={styles[mode]} aria-label={title}>
        <IconPicker mode={mode} title={title} {...picker} />
      </Popup>
    </DialogPortal>
  );
}
