import { useQuery } from '@tanstack/react-query';
import { useId, useMemo } from 'react';
import { tryAgain } from '#/platform/tryAgain.ts';
import { classes } from '#/ui/kit/classes.ts';
import look from '../symptoms.module.css';
import { type BodyPlace, findBodyPlace } from './bodyPlaces.ts';
import styles from './PlacePicture.module.css';

export interface PlacePictureProps {
  place: BodyPlace;
  /** Whether an episode is open there. */
  going?: boolean;
  /** Faint below a drawing. */
  faint?: boolean;
}

/** A place, shown on the part of the body around it. It fills its container, even inside another SVG. */
export function PlacePicture({ place, going = false, faint = false }: PlacePictureProps) {
  const id = useDrawingId();
  const text = usePictures()?.[place.picture];
  const picture = useMemo(() => ({ __html: text?.replaceAll('__ID__', id) ?? '' }), [text, id]);
  return (
    <svg
      viewBox="0 0 512 512"
      className={classes(styles.picture, going && styles.going, faint && styles.faint)}
      aria-hidden="true"
    >
      <g
        transform={place.mirror ? 'translate(512 0) scale(-1 1)' : undefined}
        // biome-ignore lint/security/noDangerouslySetInnerHtml: our own artwork, nothing from outside.
        dangerouslySetInnerHTML={picture}
      />
    </svg>
  );
}

/** The small picture in a row; nothing for a place outside the body. */
export function PlaceThumbnail(props: { placeKey: string | undefined; going?: boolean }) {
  const place = findBodyPlace(props.placeKey);
  return (
    place && (
      <span className={look.thumbnail}>
        <PlacePicture place={place} going={props.going} />
      </span>
    )
  );
}

/** Unique on the page, and valid inside `url(#…)`. */
export const useDrawingId = (): string => useId().replaceAll(/[^a-z\d]/gi, '');

const fetchPictures = async () => (await import('../pictures/pictures.ts')).pictures;

/** A place's name is shown beside it, so the screen works until its picture is there. */
const usePictures = () =>
  useQuery({
    queryKey: ['body pictures'],
    queryFn: () => fetchPictures().catch(() => tryAgain(fetchPictures)),
    staleTime: 'static',
    gcTime: Number.POSITIVE_INFINITY,
  }).data;
