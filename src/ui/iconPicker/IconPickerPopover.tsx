import { Dialog } from '@base-ui/react/dialog';
import { Popover } from '@base-ui/react/popover';
import type { ReactElement } from 'react';
import type { IconPickerSettings } from './IconPicker.tsx';
import styles from './IconPickerPopover.module.css';
import { IconPickerWindow } from './IconPickerWindow.tsx';
import { LazyIconPicker } from './LazyIconPicker.tsx';
import { usePhoneWidth } from './usePhoneWidth.ts';

export interface IconPickerPopoverProps extends IconPickerSettings {
  open: boolean;
  onOpenChange: (open: boolean) => void;
  /** The button that it hangs on. */
  trigger: ReactElement;
  title?: string;
}

/** The icon picker at a button. It stays open until `open` is false, also when an icon was chosen. */
export function IconPickerPopover({
  open,
  onOpenChange,
  trigger,
  title = 'Choose icon',
  ...picker
}: IconPickerPopoverProps) {
  const changeOpen = (wish: boolean) => onOpenChange(wish);
  if (usePhoneWidth()) {
    return (
      <Dialog.Root open={open} onOpenChange={changeOpen}>
        <Dialog.Trigger render={trigger} />
        <IconPickerWindow title={title} onClose={() => onOpenChange(false)} {...picker} />
      </Dialog.Root>
    );
  }
  return (
    <Popover.Root open={open} onOpenChange={changeOpen}>
      <Popover.Trigger render={trigger} />
      <Popover.Portal>
        <Popover.Positioner
          className={styles.positioner}
          align="start"
          sideOffset={6}
          collisionPadding={8}
          collisionAvoidance={{ fallbackAxisSide: 'none' }}
        >
          <Popover.Popup className={styles.popover} aria-label={title}>
            <LazyIconPicker mode="compact" {...picker} />
          </Popover.Popup>
        </Popover.Positioner>
      </Popover.Portal>
    </Popover.Root>
  );
}
