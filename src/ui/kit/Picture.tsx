import { type ReactNode, useState } from 'react';
import { classes } from './classes.ts';
import styles from './Picture.module.css';

export interface PictureProps {
  src: string | null | undefined;
  /** Empty where the name stands beside it. */
  alt: string;
  /** Shown on a tile when there is no address or it gives no picture: an icon, a letter. */
  fallback: ReactNode;
  /** Gives the size and the corners, to the picture and the tile alike. */
  className?: string | undefined;
}

/** A picture from elsewhere, cropped to fill its place. Its host is not told which page asks. */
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
