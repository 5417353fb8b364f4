/*
 * Draws one titled row of library entries with links to the full list. Entries become
 * ContinueWatchingCards when watching is set, otherwise PosterCards followed by a "See all" tile.
 * A poster whose id is still unsaved is inert, so its link can't be followed or focused.
 */
import { useId } from 'react';
import { Link } from 'react-router';
import { isUnsaved } from '#/platform/randomId.ts';
import type { WatchEntryList } from '../records.ts';
import text from '../text.module.css';
import { ContinueWatchingCard } from './ContinueWatchingCard.tsx';
import { PosterCard } from './PosterCard.tsx';
import { RailScroller } from './RailScroller.tsx';
import styles from './TitleRail.module.css';

interface TitleRailProps {
  title: string;
  /**
   * The items may be fewer than the total, which is what the heading and the last tile show.
   */
  data: WatchEntryList;
  to: string;
  /** The text after the total in the last tile, such as "movies". */
  things?: string | undefined;
  watching?: boolean | undefined;
  /**
   * Reaches the posters only, so it does nothing together with watching.
   */
  priority?: boolean | undefined;
}

export function TitleRail({ title, data, to, things, watching, priority = false }: TitleRailProps) {
  const heading = useId();
  // Stays below useId, since hooks must run on every render. An empty rail draws nothing, not even
  // its heading.
  if (data.items.length === 0) return null;
  return (
    <section aria-labelledby={heading}>
      <div className={styles.head}>
        <h2 id={heading} className={text.heading}>
          {title}
        </h2>
        <small>{data.total}</small>
        <Link to={to}>See all</Link>
      </div>
      <RailScroller label={`${title} titles`}>
        {data.items.map((entry) =>
          watching ? (
            <ContinueWatchingCard key={entry.id} entry={entry} />
          ) : (
            <div key={entry.id} className={styles.poster} inert={isUnsaved(entry.id)}>
              <PosterCard entry={entry} priority={priority} />
            </div>
          ),
        )}
        {!watching && (
          <Link to={to} className={styles.all}>
            <span aria-hidden="true">→</span>
            See all
            <small>
              {data.total} {things}
            </small>
          </Link>
        )}
      </RailScroller>
    </section>
  );
}
