/*
 * Lays out the top of a title's page: cover, name, key facts, status, rating, synopsis, genres and
 * labels. Changes to the rating and the labels go to `saves.personal` as single fields, and the
 * status and actions menus get the same `saves` object. The component keeps no copy of the entry.
 * The only local state is in Synopsis, which measures its own paragraph to decide whether a button
 * for the full text is needed.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { dotted } from '#/ui/kit/texts.ts';
import { BackLink } from '#/ui/page/BackLink.tsx';
import header from '#/ui/page/PageHeader.module.css';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import { CoverImage } from '../CoverImage.tsx';
import { RatingPicker } from '../RatingPicker.tsx';
import { averageText, kindLabel, ratingsOf, type WatchEntry } from '../records.ts';
import text from '../text.module.css';
import type { TitleSaves } from '../useTitleSaves.ts';
import { LabelsEditor } from './LabelsEditor.tsx';
import { StatusMenu } from './StatusMenu.tsx';
import { TitleActionsMenu } from './TitleActionsMenu.tsx';
import styles from './TitleHeader.module.css';

interface TitleHeaderProps {
  entry: WatchEntry;
  saves: TitleSaves;
  onDelete: () => void;
}

export function TitleHeader({ entry, saves, onDelete }: TitleHeaderProps) {
  const { title, rating } = entry;
  const kind = kindLabel(title.kind);
  // Drops a genre that would repeat the kind shown under the name. Case is ignored, so with the
  // label "Anime" a genre "anime" goes too. If no genre remains, the whole line is left out.
  const genres = title.genres.filter((genre) => genre.toLowerCase() !== kind.toLowerCase());
  return (
    <header className={styles.header}>
      <BackLink to="/watch" className={styles.back}>
        Your library
      </BackLink>
      <CoverImage title={title} className={styles.cover} />
      <div className={styles.name}>
        <div>
          <h1 className={header.title}>{title.name}</h1>
          <p className={text.quiet}>
            <PartsLine
              parts={[
                kind,
                title.year && String(title.year),
                title.kind !== 'movie' &&
                  title.episode_count !== null &&
                  `${title.episode_count} episodes`,
                title.runtime_minutes && `${title.runtime_minutes} min`,
              ]}
            />
          </p>
        </div>
        <TitleActionsMenu entry={entry} saves={saves} onDelete={onDelete} />
      </div>
      <div className={styles.details}>
        <div className={styles.controls}>
          <StatusMenu entry={entry} saves={saves} />
          <RatingPicker
            value={rating}
            label={rating === null ? 'Rate title' : `Title rating: ${rating}`}
            hint={episodeRatingsHint(ratingsOf(entry.episodes))}
            onSave={(chosen) => saves.personal({ rating: chosen })}
          />
        </div>
        <Synopsis>{title.synopsis || 'No synopsis saved.'}</Synopsis>
        {genres.length > 0 && <p className={text.quiet}>{dotted(...genres)}</p>}
        <LabelsEditor entry={entry} onChange={(labels) => saves.personal({ labels })} />
      </div>
    </header>
  );
}

/**
 * With no ratings the hint is left out, which also keeps `averageText` from getting an empty list.
 * One rating is quoted as it is: [8] gives "Your one rated episode scored 8."
 */
function episodeRatingsHint(ratings: number[]): string | undefined {
  if (ratings.length === 0) return undefined;
  if (ratings.length === 1) return `Your one rated episode scored ${ratings[0]}.`;
  return `Your ${ratings.length} episode ratings average ${averageText(ratings)}.`;
}

function Synopsis({ children }: { children: string }) {
  const paragraph = useRef<HTMLParagraphElement>(null);
  const [isWhole, setWhole] = useState(false);
  // Decides whether the button exists, while `isWhole` decides what it says and whether the text
  // is cut.
  const [overflows, setOverflows] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a different text may overflow the same box
  useLayoutEffect(() => {
    const { current } = paragraph;
    // Nothing is measured while the whole text is shown. The uncut paragraph would fit its box,
    // `overflows` would become false, and the "Show less" button would vanish. Skipping keeps the
    // last result from the cut state.
    if (!current || isWhole) return;
    // Both heights are rounded to whole pixels, so a difference of 1 may be mere rounding. A text
    // of 101 in a box of 100 counts as fitting, and one of 120 overflows.
    const measure = () => setOverflows(current.scrollHeight - current.clientHeight > 1);
    // Immediately, since the observer is first called after the page was painted.
    measure();
    // A narrower box wraps the text into more lines, so the answer can change without a new text.
    const observer = new ResizeObserver(measure);
    observer.observe(current);
    return () => observer.disconnect();
  }, [isWhole, children]);

  return (
    <div>
      <p ref={paragraph} className={classes(styles.synopsis, !isWhole && styles.cut)}>
        {children}
      </p>
      {overflows && (
        <button
          type="button"
          className={forms.linkButton}
          aria-expanded={isWhole}
          onClick={() => setWhole(!isWhole)}
        >
          {isWhole ? 'Show less' : 'Read more'}
        </button>
      )}
    </div>
  );
}
