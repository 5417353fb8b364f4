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
  if (isError) return <Notice tone="error">Could not load photo.</Notice>;
  if (original) return url && <img className={styles.original} src={url} alt="" />;
  return <span className={styles.frame}>{url && <img src={url} alt="" />}</span>;
}
