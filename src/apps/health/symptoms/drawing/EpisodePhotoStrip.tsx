/*
 * Shows photos as a row of dated buttons, with a picker at the end for adding one. Pressing a
 * photo opens it in a dialog, where it can be deleted. One upload mutation serves the picker, the
 * failure message and the retry, so all three tell of the same upload.
 */
import { Trash2 } from 'lucide-react';
import { useState } from 'react';
import { isUnsaved } from '#/platform/randomId.ts';
import { formatDayLabel, toIsoDate } from '#/ui/dates/dates.ts';
import modal from '#/ui/dialogs/Modal.module.css';
import { Modal } from '#/ui/dialogs/Modal.tsx';
import { RetryUpload } from '#/ui/files/RetryUpload.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { HealthSaveFailure } from '../../HealthSaveFailure.tsx';
import type { Episode } from '../../records.ts';
import look from '../symptoms.module.css';
import { useDeletePhoto, useUploadPhoto } from './client.ts';
import { EpisodePhotoImage } from './EpisodePhotoImage.tsx';
import { PhotoPicker } from './PhotoPicker.tsx';
import styles from './photos.module.css';
import type { EpisodePhoto } from './records.ts';

export interface EpisodePhotoStripProps {
  episode: Episode;
  photos: readonly EpisodePhoto[];
  /**
   * False hides the picker only; photos can still be opened and deleted.
   */
  add?: boolean;
}

export const dayCaption = (day: string) => (day === toIsoDate() ? 'Today' : formatDayLabel(day));

export function EpisodePhotoStrip({ episode, photos, add = true }: EpisodePhotoStripProps) {
  // Holds the photo itself, not its place in the list, so the viewer keeps its photo when the list
  // changes underneath it.
  const [viewed, setViewed] = useState<EpisodePhoto>();
  const uploading = useUploadPhoto(episode);
  // A photo whose uuid is still unsaved is inert, so it can't be opened, and so not deleted,
  // before it is stored. The accessible name gives the date even where the caption says "Today".
  return (
    <>
      <div className={styles.strip}>
        {photos.map((photo) => (
          <button
            key={photo.uuid}
            type="button"
            className={styles.entry}
            inert={isUnsaved(photo.uuid)}
            aria-label={`Photo ${formatDayLabel(toIsoDate(photo.taken_at))}`}
            onClick={() => setViewed(photo)}
          >
            <EpisodePhotoImage episodeUuid={episode.uuid} photo={photo} />
            {dayCaption(toIsoDate(photo.taken_at))}
          </button>
        ))}
        {add && <PhotoPicker compact busy={uploading} onPick={uploading.mutate} />}
      </div>
      <HealthSaveFailure saving={uploading} />
      <RetryUpload saving={uploading} />
      {viewed && (
        <PhotoViewer
          episodeUuid={episode.uuid}
          photo={viewed}
          onClose={() => setViewed(undefined)}
        />
      )}
    </>
  );
}

function PhotoViewer(props: { episodeUuid: string; photo: EpisodePhoto; onClose: () => void }) {
  const { episodeUuid, photo, onClose } = props;
  const deleting = useDeletePhoto(episodeUuid, photo.uuid);
  // The click hands onClose to the mutation instead of calling it, so the dialog doesn't close
  // merely because the button was pressed.
  return (
    <Modal title="Photo" onClose={onClose}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and a hasty Enter must not delete. */}
      <div className={modal.modalBody} tabIndex={0}>
        <EpisodePhotoImage original episodeUuid={episodeUuid} photo={photo} />
        <Button
          variant="ghost"
          size="sm"
          className={look.atStart}
          busy={deleting}
          onClick={() => deleting.mutate(undefined, onClose)}
        >
          <Trash2 size={16} aria-hidden="true" /> Delete photo
        </Button>
        <HealthSaveFailure saving={deleting} />
      </div>
    </Modal>
  );
}
