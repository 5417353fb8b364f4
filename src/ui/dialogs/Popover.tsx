import { Dialog as BaseDialog } from '@base-ui/react/dialog';
import { Popover as Base } from '@base-ui/react/popover';
import { X } from 'lucide-react';
import type { FocusEvent, ReactElement, ReactNode } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { Dialog, DialogTrigger } from './Dialog.tsx';
import { DialogPortal } from './DialogPortal.tsx';
import styles from './Popover.module.css';
import { SheetPopup } from './SheetPopup.tsx';
import { useFirstFocus } from './useFirstFocus.ts';

export interface PopoverProps {
  open: boolean;
  /** The user asks to open or close it; nothing happens until `open` changes. */
  onOpenChange: (open: boolean) => void;
  /** The button that opens it, and that it is attached to. */
  trigger?: ReactElement;
  /** What it is attached to if its button is rendered elsewhere: that button, or a place in the window. */
  anchor?: Element | { getBoundingClientRect: () => DOMRect };
  /** Its heading and its accessible name. */
  title: string;
  /** Hides the title visually: the content has its own heading, or needs none. */
  hideTitle?: boolean;
  /** Shown below the sheet's heading. */
  description?: ReactNode;
  /** A text in place of the sheet's close icon: "Cancel". */
  closeLabel?: string;
  side?: 'top' | 'bottom';
  align?: 'start' | 'center' | 'end';
  /** The distance from the button, in px. */
  offset?: number;
  /** Makes the page inert while it is open, even beside a bubble. */
  modal?: boolean;
  /** Whether it is a sheet; by default, only on a phone. */
  asSheet?: boolean;
  /** For the bubble, which is as wide as its content. */
  className?: string | undefined;
  sheetClass?: string | undefined;
  children: ReactNode;
}

/** A few controls in a bubble at their button; on a phone, in a sheet that Back closes. */
export function Popover({ asSheet, ...props }: PopoverProps) {
  const onPhone = useDeviceClass() === 'mobile';
  return (asSheet ?? onPhone) ? <Sheet {...props} /> : <Bubble {...props} />;
}

function Bubble({
  open,
  onOpenChange,
  trigger,
  anchor,
  title,
  hideTitle = false,
  side = 'bottom',
  align = 'start',
  offset = 8,
  modal = false,
  className,
  children,
}: PopoverProps) {
  const button = buttonOf(anchor);
  const firstFocus = useFirstFocus();
  // Without a trigger it is at the end of the page: Tab would continue at the top and leave it open.
  const closeWhenLeft = ({ currentTarget, relatedTarget }: FocusEvent) => {
    if (relatedTarget && !currentTarget.contains(relatedTarget)) onOpenChange(false);
  };
  return (
    <Base.Root
      open={open}
      modal={modal}
      onOpenChange={(wish, { reason, event }) => {
        // The button that opened it handles its own presses.
        const onButton = reason === 'outside-press' && button?.contains(event.target as Node);
        if (!onButton) onOpenChange(wish);
      }}
    >
      {trigger && <Base.Trigger render={trigger} />}
      <Base.Portal>
        <Base.Positioner
          className={styles.positioner}
          anchor={anchor}
          side={side}
          align={align}
          sideOffset={offset}
          collisionPadding={16}
          collisionAvoidance={{ fallbackAxisSide: 'none' }}
        >
          <Base.Popup
            {...firstFocus}
            className={classes(styles.bubble, className)}
            aria-label={title}
            {...(!trigger && { finalFocus: () => button, onBlur: closeWhenLeft })}
          >
            {!hideTitle && <h2 className={styles.title}>{title}</h2>}
            {children}
            {/* The library keeps the focus inside only if there is a close button. */}
            {modal && (
              <Base.Close className="visuallyHidden" tabIndex={-1}>
                Close
              </Base.Close>
            )}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  );
}

function Sheet({
  open,
  onOpenChange,
  trigger,
  anchor,
  title,
  hideTitle = false,
  description,
  closeLabel,
  sheetClass,
  children,
}: PopoverProps) {
  const button = buttonOf(anchor);
  const close = closeLabel ? (
    <Button variant="ghost" size="sm">
      {closeLabel}
    </Button>
  ) : (
    <IconButton label="Close">
      <X size={18} strokeWidth={1.75} aria-hidden="true" />
    </IconButton>
  );
  return (
    <Dialog open={open} onOpenChange={onOpenChange}>
      {trigger && <DialogTrigger>{trigger}</DialogTrigger>}
      <DialogPortal>
        <SheetPopup
          className={classes(styles.sheet, sheetClass)}
          aria-label={title}
          {...(button && { finalFocus: () => button })}
        >
          {!hideTitle && (
            <div className={styles.header}>
              <h2 className={styles.title}>{title}</h2>
              <BaseDialog.Close render={close} />
            </div>
          )}
          {description && (
            <BaseDialog.Description className={styles.description}>
              {description}
            </BaseDialog.Description>
          )}
          {children}
        </SheetPopup>
      </DialogPortal>
    </Dialog>
  );
}

const buttonOf = (anchor: PopoverProps['anchor']) =>
  anchor instanceof HTMLElement ? anchor : null;
