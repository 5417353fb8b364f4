import type { ReactElement } from 'react';
import { Popover } from '#/ui/dialogs/Popover.tsx';
import { IconPicker, type IconPickerSettings } from './IconPicker.tsx';
import styles from './IconPickerWindow.module.css';
import { usePhoneWidth } from './usePhoneWidth.ts';

export interface IconPickerPopoverProps extends IconPickerSettings {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** The button that it is attached to. */
  trigger: ReactElement;
  title?: string;
}

/** The icon picker at a button. It stays open until `open` is false, even when an icon is selected. */
export function IconPickerPopover({
  open,
  onOpenChange,
  trigger,
  title = 'Choose icon',
  ...picker
}: IconPickerPopoverProps) {
  const asSheet = usePhoneWidth();
  return (
    <Popover
      open={open}
      onOpenChange={onOpenChange}
      trigger={trigger}
      title={title}
      hideTitle
      offset={6}
      asSheet={asSheet}
      className={styles.compact}
      sheetClass={styles.sheet}
    >
      <IconPicker
        mode={asSheet ? 'sheet' : 'compact'}
        title={title}
        onClose={() => onOpenChange(false)}
        {...picker}
      />
    </Popover>
  );
}
