/*
 * Shows the search field in a dialog, with a visually hidden title and a legend of its keys.
 * Closing the dialog and opening a result both end in onClose.
 */
import { Dialog } from '@base-ui/react/dialog';
import { DialogPopup } from '#/ui/dialogs/DialogPopup.tsx';
import { DialogPortal } from '#/ui/dialogs/DialogPortal.tsx';
import { type EarlyText, SearchCombobox } from './SearchCombobox.tsx';
import styles from './SearchDialogFrame.module.css';

interface SearchDialogFrameProps {
  /**
   * Used only for the field's initial state; later changes have no effect.
   */
  early: EarlyText;
  onClose: () => void;
}

export function SearchDialogFrame({ early, onClose }: SearchDialogFrameProps) {
  // Open is constant here, so a request to close only calls onClose; the dialog goes away when the
  // parent unmounts it.
  return (
    <Dialog.Root open onOpenChange={(open) => !open && onClose()}>
      <DialogPortal>
        <DialogPopup className={styles.frame}>
          <Dialog.Title className="visuallyHidden">Search and jump</Dialog.Title>
          <SearchCombobox variant="dialog" autoFocus early={early} onOpened={onClose} />
          <div className={styles.keys} aria-hidden="true">
            <span>
              <kbd>↑</kbd>
              <kbd>↓</kbd> move
            </span>
            <span>
              <kbd>↵</kbd> open
            </span>
            <span>
              <kbd>esc</kbd> close
            </span>
          </div>
        </DialogPopup>
      </DialogPortal>
    </Dialog.Root>
  );
}
