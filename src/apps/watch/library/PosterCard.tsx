/*
 * Draws a library entry as a link to its page, either as a text row or as a poster. PosterCard
 * picks the texts and badges from the entry, and Poster lays them out around the cover. Poster is
 * exported too, and takes plain texts and badges instead of an entry.
 */
import { memo, type ReactNode } from 'react';
import { Link } from 'react-router';
import { dotted } from '#/ui/kit/texts.ts';
import { CoverImage } from '../CoverImage.tsx';
import { statusLabel, titlePath, type WatchEntry, type WatchTitle } from '../records.ts';
import styles from './PosterCard.module.css';

interface PosterCardProps {
  entry: WatchEntry;
  /** Shows the priority instead of status and year, for the watchlist. */
  priority?: boolean;
  /**
   * Draws a text row without a cover. It is handled first, so priority has no effect with it.
   */
  list?: boolean;
}

/**
 * Because memo compares props by identity, a changed entry must be a new object, or the card keeps
 * showing the old one.
 */
export const PosterCard = memo(function PosterCard({ entry, priority, list }: PosterCardProps) {
  const { title, status, rating } = entry;
  const to = titlePath(entry.id);
  const year = String(title.year ?? 'Year unknown');
  if (list) {
    return (
      <Link to={to} className={styles.row} aria-label={title.name} title={title.name}>
        <span className={styles.name}>{title.name}</span>
        <span className={styles.line}>
          {dotted(year, statusLabel(status), rating !== null && `★ ${rating}`)}
        </span>
      </Link>
    );
  }
  // Completed titles get no status badge. The rating is compared with null, so a 0 would still be
  // shown.
  return (
    <Poster
      to={to}
      title={title}
      name={title.name}
      line={priority ? `Priority ${entry.priority}` : year}
    >
      {!priority && status !== 'completed' && (
        <span className={styles.status} data-status={status}>
          {statusLabel(status)}
        </span>
      )}
      {rating !== null && (
        <span className={styles.rating} role="img" aria-label={`Rating ${rating}`}>
          ★ {rating}
        </span>
      )}
    </Poster>
  );
});

interface PosterProps {
  to: string;
  title: WatchTitle;
  /** The accessible name of the link, if its whole text would be too long. */
  name?: string;
  line: string;
  /** Badges along the top of the cover. */
  children?: ReactNode;
}

export function Poster({ to, title, name, line, children }: PosterProps) {
  return (
    <Link to={to} className={styles.poster} aria-label={name} title={title.name}>
      <CoverImage title={title} className={styles.cover} />
      <span className={styles.badges}>{children}</span>
      <span className={styles.name}>{title.name}</span>
      <span className={styles.line}>{line}</span>
    </Link>
  );
}
