/*
 * Connects the picker to a controlled dialog: the caller holds `open`, and each way of closing
 * ends in `onOpenChange(false)`.
 */
import { Dialog } from '@base-ui/react/dialog';
import type { IconPickerSettings } from './IconPicker.tsx';
import { IconPickerWindow } from './IconPickerWindow.tsx';

export interface IconPickerDialogProps extends IconPickerSettings {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  title?: string;
}

/** The icon picker in a dialog, which closes when an icon is selected. */
export function IconPickerDialog({ open, onOpenChange, onSelect, ...rest }: IconPickerDialogProps) {
  // Selecting and removing both close the dialog. A new colour leaves it open only if
  // `onColorChange` is given, since the picker otherwise reports the colour through `onSelect`.
  return (
    <Dialog.Root open={open} onOpenChange={(wish) => onOpenChange(wish)}>
      <IconPickerWindow
        {...rest}
        onClose={() => onOpenChange(false)}
        onSelect={(icon, color) => {
          onSelect(icon, color);
          onOpenChange(false);
        }}
      />
    </Dialog.Root>
  );
}
