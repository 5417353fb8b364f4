import { type ReactNode, useState } from 'react';
import { classes } from './classes.ts';
import styles from './Picture.module.css';

export interface PictureProps {
  src: string | null | undefined;
  /** Empty if the name is shown beside it. */
  alt: string;
  /** Shown on a tile when there is no address or the picture can't be loaded: an icon, a letter. */
  fallback: ReactNode;
  /** Sets the size and corners of both the picture and the tile. */
  className?: string | undefined;
}

/** A picture from another site, cropped to fill its box. It is requested without a referrer. */
export function Picture({ src, alt, fallback, className }: PictureProps) {
  const [failedSrc, setFailedSrc] = useState<string>();
  if (!src || src === failedSrc) {
    return (
      <span className={classes(styles.tile, className)} aria-hidden="true">
        {fallback}
      </span>
    );
  }
  return (
    <img
      className={classes(styles.picture, className)}
      loading="lazy"
      decoding="async"
      referrerPolicy="no-referrer"
      src={src}
      alt={alt}
      onError={() => setFailedSrc(src)}
    />
  );
}
