/*
 * Shows a recommended title with its cover, facts, cast and the reason given for it. Parts without
 * data are left out, except the cover, whose place is taken by an icon with a label of its own.
 */
import { ExternalLink, Film } from 'lucide-react';
import { useState } from 'react';
import type { WatchRecommendation } from '#/ui/app/reply.ts';
import { dotted } from '#/ui/kit/texts.ts';
import { OutsideLink } from '#/ui/page/OutsideLink.tsx';
import result from './TitleResultCard.module.css';
import styles from './WatchRecommendationCard.module.css';

/**
 * Needs an entry for each kind that a recommendation can have, since the card looks its label up
 * directly.
 */
const recommendationKindLabels = { movie: 'Movie', tv: 'Series', anime: 'Anime' };

/** A title that the assistant recommends, shown below its reply. */
export function WatchRecommendationCard({ card }: { card: WatchRecommendation }) {
  const { name, kind, year, cover_url, source_url, genres, cast } = card.title;
  // Holds the address that failed rather than a flag. If the card is later given another cover,
  // the two differ and the new image is tried; a flag would keep the icon.
  const [failedCover, setFailedCover] = useState<string>();
  return (
    <article className={styles.card} aria-label={`${name} recommendation`}>
      {cover_url && cover_url !== failedCover ? (
        <img
          className={styles.cover}
          src={cover_url}
          alt={`${name} cover`}
          loading="lazy"
          referrerPolicy="no-referrer"
          onError={() => setFailedCover(cover_url)}
        />
      ) : (
        <span className={styles.cover} role="img" aria-label={`No cover for ${name}`}>
          <Film size={24} strokeWidth={1.5} aria-hidden="true" />
        </span>
      )}
      <div className={result.text}>
        <h2>{name}</h2>
        <p className={result.facts}>{dotted(year, recommendationKindLabels[kind])}</p>
        {genres.length > 0 && <p className={result.facts}>{dotted(...genres)}</p>}
        {cast.length > 0 && <p className={result.facts}>Cast: {cast.slice(0, 5).join(', ')}</p>}
        <p>{card.reason}</p>
        {source_url && (
          <OutsideLink className={styles.source} href={source_url}>
            Source <ExternalLink size={14} aria-hidden="true" />
          </OutsideLink>
        )}
      </div>
    </article>
  );
}
