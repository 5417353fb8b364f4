/*
 * Shows an episode's newest drawing as a link to the editor, beside a strip of its photos, both
 * from one media read. When the symptom has a map and the episode a known place, a button can open
 * a dialog that compares the first drawing with the newest. Without a place, only the photos
 * remain.
 */
import { Pencil } from 'lucide-react';
import { useState } from 'react';
import { Link } from 'react-router';
import { formatDayLabel } from '#/ui/dates/dates.ts';
import modal from '#/ui/dialogs/Modal.module.css';
import { Modal } from '#/ui/dialogs/Modal.tsx';
import { Button } from '#/ui/kit/Button.tsx';
import { KeptRoom } from '#/ui/page/KeptRoom.tsx';
import { Panel } from '#/ui/page/Panel.tsx';
import { ReadFailure } from '#/ui/page/ReadFailure.tsx';
import { useRoom } from '#/ui/page/rooms.ts';
import type { Episode, Symptom } from '../../records.ts';
import { episodePath } from '../paths.ts';
import { type BodyPlace, findBodyPlace } from '../places/bodyPlaces.ts';
import look from '../symptoms.module.css';
import { useEpisodeMedia } from './client.ts';
import { DrawingCanvas } from './DrawingCanvas.tsx';
import styles from './EpisodeDrawings.module.css';
import { dayCaption, EpisodePhotoStrip } from './EpisodePhotoStrip.tsx';
import type { EpisodeMedia } from './records.ts';

/** An episode's newest drawing next to its photos. */
export function EpisodeDrawings({ episode, symptom }: { episode: Episode; symptom: Symptom }) {
  const read = useEpisodeMedia(episode.uuid);
  const [isComparing, setIsComparing] = useState(false);
  const place = symptom.map ? findBodyPlace(episode.details.place?.key) : undefined;
  // 265 stands in until useRoom knows a height for this room.
  const { height = 265, contents } = useRoom('drawings');
  // Fetched but without data means that the first load failed, and the failure then takes the
  // place of everything. If a later refetch fails, read.data is still there, so the notice appears
  // above the older content.
  const isMissing = read.isFetched && !read.data;
  const failure = (isMissing || read.isError) && (
    <ReadFailure isFirst={isMissing}>Could not load drawings and photos.</ReadFailure>
  );
  if (isMissing) return <div style={{ minHeight: height }}>{failure}</div>;

  // During the first load both lists are empty: the place is already shown without strokes, and
  // KeptRoom is told to wait for the photos.
  const { drawings, photos } = read.data ?? { drawings: [], photos: [] };
  // The comparison needs something to compare: at least two drawings, or one photo. A single
  // drawing without photos offers no button.
  return (
    <>
      {failure}
      <div ref={contents} className={place && styles.columns}>
        {place && (
          <Link
            to={`${episodePath(symptom, episode)}/draw`}
            className={styles.drawing}
            aria-label={`Draw ${place.name}`}
          >
            <DrawingCanvas place={place} strokes={drawings.at(-1)?.strokes ?? []} />
            <span className={styles.caption}>
              {place.name}
              <Pencil size={14} aria-hidden="true" />
            </span>
          </Link>
        )}
        <KeptRoom name="photos" isWaiting={read.isLoading} guess={265}>
          <div className={look.stack}>
            <Panel name="Photos" framed={false}>
              <EpisodePhotoStrip episode={episode} photos={photos} />
            </Panel>
            {place && (drawings.length > 1 || photos.length > 0) && (
              <Button
                variant="ghost"
                size="sm"
                className={look.atStart}
                onClick={() => setIsComparing(true)}
              >
                How it changed
              </Button>
            )}
          </div>
        </KeptRoom>
      </div>
      {place && isComparing && (
        <HowItChanged
          episode={episode}
          place={place}
          media={{ drawings, photos }}
          onClose={() => setIsComparing(false)}
        />
      )}
    </>
  );
}

interface HowItChangedProps {
  episode: Episode;
  place: BodyPlace;
  media: EpisodeMedia;
  onClose: () => void;
}

/**
 * Compares only the two ends of the list. With drawings A, B and C, the left figure shows A alone,
 * the right one shows C with A passed as first, and B is left out. With one drawing both figures
 * have the same date, and with none only the photos appear.
 */
function HowItChanged({ episode, place, media, onClose }: HowItChangedProps) {
  const [first] = media.drawings;
  const newest = media.drawings.at(-1);
  return (
    <Modal title="How it changed" onClose={onClose}>
      <div className={modal.modalBody}>
        {first && newest && (
          <div className={styles.comparison}>
            <figure>
              <DrawingCanvas place={place} strokes={[]} first={first.strokes} />
              <figcaption className={styles.caption}>{formatDayLabel(first.date)}</figcaption>
            </figure>
            <figure>
              <DrawingCanvas place={place} strokes={newest.strokes} first={first.strokes} />
              <figcaption className={styles.caption}>{dayCaption(newest.date)}</figcaption>
            </figure>
          </div>
        )}
        <Panel name="Photos" framed={false}>
          <EpisodePhotoStrip episode={episode} photos={media.photos} add={false} />
          {media.photos.length === 0 && <p className={look.quiet}>No photos yet</p>}
        </Panel>
      </div>
    </Modal>
  );
}
