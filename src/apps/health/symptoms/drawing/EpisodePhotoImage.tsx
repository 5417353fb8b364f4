import { Notice } from '#/ui/kit/Notice.tsx';
import { useEpisodePhoto } from './client.ts';
import styles from './photos.module.css';
import type { EpisodePhoto } from './records.ts';

export interface EpisodePhotoImageProps {
  episodeUuid: string;
  photo: EpisodePhoto;
  /** The whole photo, instead of a square preview. */
  original?: boolean;
}

/** It has no accessible name: the button or link around it has one. */
export function EpisodePhotoImage({
  episodeUuid,
  photo,
  original = false,
}: EpisodePhotoImageProps) {
  const { url, isError } = useEpisodePhoto(episodeUuid, photo, !original);
  const failure = isError && 'Could not load photo.';
  if (!original) {
    return <span className={styles.frame}>{failure || (url && <img src={url} alt="" />)}</span>;
  }
  if (failure) return <Notice tone="error">{failure}</Notice>;
  return url && <img className={styles.original} src={url} alt="" />;
}
