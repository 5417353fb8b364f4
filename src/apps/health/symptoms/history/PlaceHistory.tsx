/*
 * Shows the history of a single body place: its drawings laid over a faint picture of it, its
 * figures, its timeline and a strip of first photos. The parts read the same `history`, which the
 * caller has to have narrowed to this place, as no flare is filtered out by `placeKey` here.
 * Flares without a drawing or a photo are skipped in those two parts but still count in the
 * others.
 */
import { Link } from 'react-router';
import { Panel } from '#/ui/page/Panel.tsx';
import canvas from '../drawing/DrawingCanvas.module.css';
import { EpisodePhotoImage } from '../drawing/EpisodePhotoImage.tsx';
import photos from '../drawing/photos.module.css';
import { StrokeLayer } from '../drawing/StrokeLayer.tsx';
import { episodePath } from '../paths.ts';
import { findBodyPlace } from '../places/bodyPlaces.ts';
import { PlacePicture } from '../places/PlacePicture.tsx';
import { HistoryFigures, type HistoryProps } from './HistoryFigures.tsx';
import { HistoryTimeline } from './HistoryTimeline.tsx';
import styles from './history.module.css';
import { flareDayLabel } from './records.ts';

/** One place, with all its drawings on top of each other, which shows where it keeps coming back. */
export function PlaceHistory({ placeKey, ...props }: HistoryProps & { placeKey: string }) {
  // `props` is kept whole as well, to be handed on to the figures and the timeline.
  const { history, symptom } = props;
  const word = symptom.episode_word;
  // A key that matches no body place leaves out the picture together with its drawings. The
  // figures, timeline and photos don't depend on it.
  const place = findBodyPlace(placeKey);
  return (
    <>
      <div className={styles.place}>
        {place && (
          <div className={canvas.canvas}>
            <PlacePicture faint place={place} />
            <svg
              viewBox="0 0 512 512"
              role="img"
              aria-label={`${place.name} drawings from every ${word}`}
            >
              {history.flares.map(
                ({ uuid, latest_drawing }) =>
                  latest_drawing && <StrokeLayer key={uuid} strokes={latest_drawing.strokes} />,
              )}
            </svg>
          </div>
        )}
        <HistoryFigures {...props} forPlace />
      </div>
      <HistoryTimeline {...props} />
      {history.flares.some((flare) => flare.first_photo) && (
        <Panel name={`First photo of each ${word}`} framed={false}>
          <div className={photos.strip}>
            {history.flares.map(
              (flare) =>
                flare.first_photo && (
                  <Link
                    key={flare.uuid}
                    to={episodePath(symptom, flare)}
                    className={photos.entry}
                    aria-label={`${word} · ${flareDayLabel(flare)}`}
                  >
                    <EpisodePhotoImage episodeUuid={flare.uuid} photo={flare.first_photo} />
                    {flareDayLabel(flare)}
                  </Link>
                ),
            )}
          </div>
        </Panel>
      )}
    </>
  );
}
