/*
 * Renders the phone's sheet of ways to change the profile photo: take one, choose one, remove the
 * current one, or cancel. It holds no state; its choices are passed on through the props, and the
 * parent decides what follows. Both pickers hand their file to the same `onPick`, so the parent
 * isn't told whether it was just taken or came from the gallery.
 */
import { Camera, Image, Trash2 } from 'lucide-react';
import { profilePhotoTypes } from '#/api/iamRecords.ts';
import { Dialog, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import styles from './PhotoSheet.module.css';

interface PhotoSheetProps {
  /**
   * Neither this nor `onRemove` is followed by `onClose` here, so the handler itself must unmount
   * the sheet.
   */
  onPick: (file: File) => void;
  /** Only given if there is a photo. */
  onRemove: (() => void) | undefined;
  /**
   * Called by Cancel and when the dialog asks to close. As `open` is fixed to true, the sheet
   * stays until the parent stops rendering it.
   */
  onClose: () => void;
}

/** On a phone: the ways to change the photo. Open while it is mounted. */
export function PhotoSheet({ onPick, onRemove, onClose }: PhotoSheetProps) {
  return (
    <Dialog open onOpenChange={(open) => !open && onClose()}>
      <DialogContent title="Profile photo" sheet>
        <div className={styles.choices}>
          <PickFileButton variant="ghost" accept="image/*" capture="user" onPick={onPick}>
            <Camera size={20} strokeWidth={1.75} aria-hidden="true" />
            Take photo
          </PickFileButton>
          <PickFileButton variant="ghost" accept={profilePhotoTypes.join()} onPick={onPick}>
            <Image size={20} strokeWidth={1.75} aria-hidden="true" />
            Choose from gallery
          </PickFileButton>
          {onRemove && (
            <Button variant="ghost" className={styles.remove} onClick={onRemove}>
              <Trash2 size={20} strokeWidth={1.75} aria-hidden="true" />
              Remove photo
            </Button>
          )}
          <Button variant="ghost" className={styles.cancel} onClick={onClose}>
            Cancel
          </Button>
        </div>
      </DialogContent>
    </Dialog>
  );
}
