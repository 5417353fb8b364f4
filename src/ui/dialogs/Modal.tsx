import { Dialog as Base } from '@base-ui/react/dialog';
import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { IconButton } from '#/ui/kit/IconButton.tsx';
import { useBackClosesDialog } from './backClosesDialog.ts';
import { DialogPopup } from './DialogPopup.tsx';
import { DialogPortal } from './DialogPortal.tsx';
import styles from './Modal.module.css';

export interface ModalProps {
  title: ReactNode;
  small?: boolean;
  /** The user asks to close it: by Escape, a press outside or the close button. */
  onClose: () => void;
  /** Laid out with the classes of Modal.module.css: `modalForm`, `modalBody`, `modalFooter`. */
  children: ReactNode;
}

/** A dialog that is open while it is rendered. */
export function Modal({ title, small = false, onClose, children }: ModalProps) {
  useBackClosesDialog(true, onClose);
  return (
    <Base.Root open onOpenChange={(open) => !open && onClose()}>
      <DialogPortal backdropClass={styles.backdrop}>
        <DialogPopup className={classes(styles.frame, small && styles.small)}>
          <div className={styles.header}>
            <Base.Title className={styles.title}>{title}</Base.Title>
          </div>
          {children}
          {/* Last, so that the focus starts in the content. */}
          <Base.Close render={<IconButton label="Close" className={styles.close} />}>
            <X size={18} strokeWidth={1.75} aria-hidden="true" />
          </Base.Close>
        </DialogPopup>
      </DialogPortal>
    </Base.Root>
  );
}
