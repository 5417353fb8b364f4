import { Dialog as Base } from '@base-ui/react/dialog';
import { X } from 'lucide-react';
import type { ComponentProps, ReactElement, ReactNode } from 'react';
import { type FailingSaves, useDismissFailures } from '#/api/failureView.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useBackClosesDialog } from './backClosesDialog.ts';
import styles from './Dialog.module.css';
import { DialogPopup } from './DialogPopup.tsx';
import { DialogPortal } from './DialogPortal.tsx';
import { SheetPopup } from './SheetPopup.tsx';

export interface DialogProps {
  open: boolean;
  /** The user asks to open or close the dialog; nothing happens until `open` changes. */
  onOpenChange: (open: boolean) => void;
  /** What it asks for: closing it throws that away if it was refused. */
  saving?: FailingSaves;
  /** A `DialogContent`, and a `DialogTrigger` if one element opens the dialog. */
  children: ReactNode;
}

/** A modal dialog: the page behind is inert, and gets the focus back when the dialog closes. */
export function Dialog({ open, onOpenChange, saving = [], children }: DialogProps) {
  const dismissFailures = useDismissFailures(saving);
  const close = () => {
    dismissFailures();
    onOpenChange(false);
  };
  useBackClosesDialog(open, close);
  return (
    <Base.Root open={open} onOpenChange={(wish) => (wish ? onOpenChange(true) : close())}>
      {children}
    </Base.Root>
  );
}

/** Wraps the one element that opens the dialog. */
export function DialogTrigger({ children }: { children: ReactElement }) {
  return <Base.Trigger render={children} />;
}

/** "Cancel", or whatever closes the dialog without an answer. */
export function DialogClose(props: ComponentProps<'button'>) {
  return <Base.Close {...props} render={<Button variant="ghost" />} />;
}

export interface DialogContentProps {
  title: ReactNode;
  description?: ReactNode;
  /** Stays visible below the content, which then scrolls on its own and fills a phone's screen. */
  footer?: ReactNode;
  /** On a phone, a sheet at the bottom edge. A tall one is also larger on other screens. */
  sheet?: boolean | 'tall';
  closeLabel?: string;
  /** False disables the close button: something is being saved. */
  canClose?: boolean;
  className?: string | undefined;
  children?: ReactNode;
}

export function DialogContent({
  title,
  description,
  footer,
  sheet = false,
  closeLabel = 'Close',
  canClose = true,
  className,
  children,
}: DialogContentProps) {
  const asSheet = useDeviceClass() === 'mobile' && sheet !== false;
  const Popup = asSheet ? SheetPopup : DialogPopup;
  return (
    <DialogPortal>
      <Popup
        className={classes(
          asSheet ? styles.sheet : styles.frame,
          footer ? styles.withFooter : styles.plain,
          sheet === 'tall' && styles.tall,
          className,
        )}
      >
        <Base.Title className={styles.title}>{title}</Base.Title>
        {description && (
          <Base.Description className={styles.description}>{description}</Base.Description>
        )}
        <div className={styles.body}>{children}</div>
        {footer && <div className={styles.footer}>{footer}</div>}
        {/* Last, so that the focus starts in the content. */}
        <Base.Close
          disabled={!canClose}
          render={<IconButton label={closeLabel} className={styles.close} />}
        >
          <X size={16} aria-hidden="true" />
        </Base.Close>
      </Popup>
    </DialogPortal>
  );
}
