/*
 * Takes the user from choosing a picture to cropping and uploading it, in one dialog with two
 * views. The chosen file goes through useOpenedPicture, whose result picks the view: a picture
 * brings the cropper, anything else the drop area. The crop is kept here, so that the cropper can
 * change it and the save can send it with the picture.
 */
import { useState } from 'react';
import { profilePhotoTypes } from '#/api/iamRecords.ts';
import { Dialog, DialogClose, DialogContent } from '#/ui/dialogs/Dialog.tsx';
import { PickFileButton } from '#/ui/files/PickFileButton.tsx';
import { useFileDrop } from '#/ui/files/useFileDrop.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Notice } from '#/ui/kit/Notice.tsx';
import { SaveFailure } from '#/ui/page/SaveFailure.tsx';
import { useSavePhoto } from '../client.ts';
import { startCrop } from './crop.ts';
import { PhotoCropper } from './PhotoCropper.tsx';
import styles from './PhotoDialog.module.css';
import { useOpenedPicture } from './useOpenedPicture.ts';

interface PhotoDialogProps {
  /** On a phone, the file is chosen before the dialog opens. */
  file: File | null;
  /**
   * The parent has to unmount the dialog in response, because open is fixed below. It is called
   * when the dialog asks to close and is also handed to the save.
   */
  onClose: () => void;
}

/** The user chooses a picture and then crops it. Open while it is mounted. */
export function PhotoDialog({ file: firstFile, onClose }: PhotoDialogProps) {
  // The prop only gives the first value; after that the choice is the dialog's own, and a later
  // change of the prop has no effect.
  const [file, setFile] = useState(firstFile);
  const [crop, setCrop] = useState(startCrop);
  // The kind of empty result matters below: null brings the notice that the file can't be used,
  // while undefined shows the drop area without it.
  const picture = useOpenedPicture(file);
  const save = useSavePhoto();
  // The three belong together: a crop made for the old picture would be applied to the new one,
  // and the message of a failed upload would stay above it. "Choose another" passes null to drop
  // the file.
  const choose = (chosen: File | null) => {
    setFile(chosen);
    setCrop(startCrop);
    save.reset();
  };

  return (
    <Dialog open saving={save} onOpenChange={(open) => !open && onClose()}>
      {picture ? (
        <DialogContent
          title="Crop your photo"
          description="This is how it will look in the menu and on your profile."
          footer={
            <div className={classes(forms.formActions, styles.actions)}>
              <Button variant="ghost" onClick={() => choose(null)}>
                Choose another
              </Button>
              <DialogClose>Cancel</DialogClose>
              <Button loading={save} onClick={() => save.mutate({ picture, crop }, onClose)}>
                Save photo
              </Button>
            </div>
          }
        >
          <div className={forms.formStack}>
            <SaveFailure saving={save}>Couldn't upload your photo. Try again.</SaveFailure>
            <PhotoCropper picture={picture} crop={crop} onChange={setCrop} />
          </div>
        </DialogContent>
      ) : (
        <DialogContent title="Change photo" description="Your photo is only shown inside Ostrel.">
          <div className={forms.formStack}>
            {picture === null && (
              <Notice tone="error">
                {file?.name} can't be used. Choose a JPG, PNG or WebP image.
              </Notice>
            )}
            <DropArea onChoose={choose} />
          </div>
        </DialogContent>
      )}
    </Dialog>
  );
}

function DropArea({ onChoose }: { onChoose: (file: File) => void }) {
  // Of several files dropped together, the first is taken.
  const drop = useFileDrop(([file]) => onChoose(file));
  // An undefined data-over leaves the attribute out. With false, React would write
  // data-over="false", which a [data-over] selector still matches.
  return (
    <div className={styles.drop} data-over={drop.isOver || undefined} {...drop.handlers}>
      <strong>Drop an image here</strong>
      <span>JPG, PNG or WebP</span>
      <PickFileButton accept={profilePhotoTypes.join()} onPick={onChoose}>
        Choose file
      </PickFileButton>
    </div>
  );
}
