/*
 * Lays out one found title as a card: cover, heading, kind with year, genres, and below them
 * whatever the caller passes in, such as buttons. Without a cover address the image is left out
 * entirely, and an empty genre list leaves no blank line.
 */
import type { ReactNode } from 'react';
import { dotted } from '#/ui/kit/texts.ts';
import { CoverImage } from './CoverImage.tsx';
import { kindLabel, type WatchTitle } from './records.ts';
import styles from './TitleResultCard.module.css';

interface TitleResultCardProps {
  title: WatchTitle;
  /**
   * Replaces the plain name, for example with a link; left out, the name is shown.
   */
  heading?: ReactNode;
  children: ReactNode;
}

/** A title found at a provider or in the calendar. */
export function TitleResultCard({ title, heading = title.name, children }: TitleResultCardProps) {
  return (
    <article className={styles.card}>
      {title.cover_url && <CoverImage title={title} className={styles.cover} />}
      <div className={styles.text}>
        <h2>{heading}</h2>
        <p className={styles.facts}>{dotted(kindLabel(title.kind), title.year)}</p>
        {title.genres.length > 0 && <p className={styles.facts}>{dotted(...title.genres)}</p>}
        {children}
      </div>
    </article>
  );
}
