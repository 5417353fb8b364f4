/*
 * Shows the user's photo with the controls to add, replace or remove it, and opens the sheet or
 * dialog that they lead to. On a phone, a change starts in the sheet, and the file picked there is
 * passed on to the dialog. Elsewhere the dialog opens at once, without a file, and removing has
 * its own button beside the photo.
 */
import { Camera } from 'lucide-react';
import { useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useRemovePhoto } from '../client.ts';
import { PhotoDialog } from './PhotoDialog.tsx';
import { PhotoSheet } from './PhotoSheet.tsx';
import { ProfilePhoto } from './ProfilePhoto.tsx';
import styles from './ProfilePhotoEditor.module.css';

interface ProfilePhotoEditorProps {
  /**
   * Null if there is no photo; then no way to remove one is offered.
   */
  avatarId: string | null;
  /** Its initials are shown if there is no photo. */
  name: string;
}

export function ProfilePhotoEditor({ avatarId, name }: ProfilePhotoEditorProps) {
  const phone = useDeviceClass() === 'mobile';
  // 'sheet' is the phone's list of choices, an object is the dialog with the file it starts from,
  // and null is neither. One value keeps both from being open together: picking a file replaces
  // 'sheet' with `{ file }`, which unmounts the sheet and mounts the dialog in the same render.
  const [open, setOpen] = useState<'sheet' | { file: File | null } | null>(null);
  const remove = useRemovePhoto();
  const change = () => setOpen(phone ? 'sheet' : { file: null });
  const close = () => setOpen(null);

  return (
    <div className={styles.editor}>
      <div className={styles.photo}>
        <ProfilePhoto avatarId={avatarId} name={name} size="2xl" />
        <button
          type="button"
          className={styles.camera}
          aria-label="Change photo"
          {...(phone && { 'aria-hidden': true, tabIndex: -1 })}
          onClick={change}
        >
          <Camera size={16} strokeWidth={1.75} aria-hidden="true" />
        </button>
      </div>
      {phone ? (
        <Button variant="link" onClick={change}>
          Change photo
        </Button>
      ) : (
        <>
          <Button variant="ghost" size="sm" onClick={change}>
            {avatarId ? 'Replace' : 'Add photo'}
          </Button>
          {avatarId && (
            <Button variant="ghost" size="sm" busy={remove} onClick={() => remove.mutate(avatarId)}>
              Remove
            </Button>
          )}
        </>
      )}
      {open === 'sheet' && (
        <PhotoSheet
          onPick={(file) => setOpen({ file })}
          onRemove={
            avatarId
              ? () => {
                  // The sheet closes right away, without waiting for the removal to finish.
                  remove.mutate(avatarId);
                  close();
                }
              : undefined
          }
          onClose={close}
        />
      )}
      {open && open !== 'sheet' && <PhotoDialog file={open.file} onClose={close} />}
    </div>
  );
}
