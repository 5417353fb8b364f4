import { useId } from 'react';
import { Link } from 'react-router';
import { useNewTitles } from '../client.ts';
import type { WatchEntryList, WatchKind } from '../records.ts';
import { ContinueWatchingCard } from './ContinueWatchingCard.tsx';
import { Poster, PosterCard, yearText } from './PosterCard.tsx';
import { RailScroller } from './RailScroller.tsx';
import styles from './TitleRail.module.css';

interface TitleRailProps {
  title: string;
  data: WatchEntryList;
  /** The kind that it has all titles of, also those that are being added. */
  kind?: WatchKind | undefined;
  to: string;
  /** The text after the total in the last tile, such as "movies". */
  things?: string | undefined;
  watching?: boolean | undefined;
  priority?: boolean | undefined;
}

export function TitleRail(props: TitleRailProps) {
  const { title, data, kind, to, things, watching, priority = false } = props;
  const heading = useId();
  const coming = useNewTitles().filter((one) => one.kind === kind);
  if (data.total + coming.length === 0) return null;
  return (
    <section aria-labelledby={heading}>
      <div className={styles.head}>
        <h2 id={heading}>{title}</h2>
        <small>{data.total}</small>
        <Link to={to}>See all</Link>
      </div>
      <RailScroller label={`${title} titles`}>
        {coming.map((one) => (
          <div key={one.id} className={styles.poster} inert>
            <Poster to={to} title={one} line={yearText(one)} />
          </div>
        ))}
        {data.items.map((entry) =>
          watching ? (
            <ContinueWatchingCard key={entry.id} entry={entry} />
          ) : (
            <div key={entry.id} className={styles.poster}>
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
