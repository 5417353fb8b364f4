/*
 * Draws a scrolling column chart of flare lengths, with a line across it at the usual length.
 * Heights are relative to the longest flare, and each column links to its episode. Only the
 * columns near the scroll position are in the document, and an empty gap on either side takes the
 * room of the others, so the scroll width stays that of the full list.
 */
import { type UIEvent, useState } from 'react';
import { Panel } from '#/ui/page/Panel.tsx';
import { episodePath } from '../paths.ts';
import { findBodyPlace } from '../places/bodyPlaces.ts';
import { PlacePicture } from '../places/PlacePicture.tsx';
import type { HistoryProps } from './HistoryFigures.tsx';
import styles from './HistoryLengths.module.css';
import { flareColour, flareDayLabel, formatEpisodeLength } from './records.ts';
import { useFollowLink } from './useFollowLink.ts';

/** How long each flare lasted, compared with the usual length. */
export function HistoryLengths({ history, symptom }: HistoryProps) {
  const follow = useFollowLink();
  const { flares, figures, short_episodes } = history;
  // Called before the early return below, since hooks must run in the same order on every render.
  const { scroller, first, end } = useColumnsOnView(flares.length);
  if (flares.length === 0) return null;
  // Starting from 1 keeps `heightOf` from dividing by zero when every flare has 0 minutes.
  const longest = flares.reduce((most, flare) => Math.max(most, flare.minutes), 1);
  // The longest flare gets 75%. With a longest of 2880 minutes, one of 1440 gets 37.5%, and a
  // usual length of 1440 has its line at 20 + 37.5 = 57.5%.
  const heightOf = (minutes: number) => (75 * minutes) / longest;
  const usual = formatEpisodeLength(figures.usual_minutes, short_episodes);

  return (
    <Panel name="How long" framed={false}>
      <div className={styles.chart}>
        <div className={styles.bars} {...scroller}>
          <div className={styles.gap} style={{ width: first * columnWidth }} />
          {flares.slice(first, end).map((flare) => {
            // Without a matching body place, the foot of the column shows the day instead of a
            // picture.
            const place = findBodyPlace(flare.place?.key);
            const length = formatEpisodeLength(flare.minutes, short_episodes);
            const label = `${flare.place?.name ?? symptom.episode_word} · ${length}`;
            return (
              <a
                key={flare.uuid}
                href={episodePath(symptom, flare)}
                onClick={follow}
                className={styles.flare}
                aria-label={label}
                title={flare.worst ? `${label} · ${flare.worst}/10` : label}
              >
                <span
                  className={styles.bar}
                  style={{
                    height: `${heightOf(flare.minutes)}%`,
                    backgroundColor: flareColour(flare),
                  }}
                  data-open={!flare.ended_at || undefined}
                />
                <span className={styles.foot}>
                  {place ? <PlacePicture place={place} /> : inTwoLines(flareDayLabel(flare))}
                </span>
              </a>
            );
          })}
          <div className={styles.gap} style={{ width: (flares.length - end) * columnWidth }} />
        </div>
        {figures.usual_minutes !== null && (
          <div
            className={styles.usual}
            style={{ bottom: `${20 + heightOf(figures.usual_minutes)}%` }}
          >
            <span title={`Usually ${usual}`}>
              usually <span className={styles.length}>{usual}</span>
            </span>
          </div>
        )}
      </div>
    </Panel>
  );
}

/** "Wed 29" above "Oct" */
const inTwoLines = (dayLabel: string) => dayLabel.replace(/ (?=\S+$)/, '\n');

/**
 * In pixels. Both the gaps and the scroll position are worked out from it, so a column must really
 * take up this width or the bars shift while scrolling.
 */
const columnWidth = 44;

/** Of more columns than fit, only those near the visible part are rendered. It starts at the newest. */
function useColumnsOnView(count: number) {
  const fitting = Math.ceil(Math.min(window.innerWidth, 1152) / columnWidth);
  // Negative if all columns fit, which `first` below raises to 0.
  const [leftmost, setLeftmost] = useState(count - fitting);
  const onScroll = ({ currentTarget }: UIEvent) =>
    setLeftmost(Math.floor(currentTarget.scrollLeft / columnWidth));
  // Three spare columns on the left and four on the right. With 100 flares and 27 fitting, it
  // starts at 73 and renders 70 to 99; scrolled to 880 pixels, `leftmost` is 20 and it renders 17
  // to 50.
  const first = Math.max(0, Math.min(leftmost, count - fitting) - 3);
  return {
    scroller: { ref: scrollToEnd, onScroll },
    first,
    end: Math.min(count, first + fitting + 7),
  };
}

/**
 * React calls this ref with the element when it is mounted. It stays outside the hook to be the
 * same function on every render, as a new one would be called again and throw the reader back to
 * the end.
 */
function scrollToEnd(element: HTMLElement | null): void {
  element?.scrollTo({ left: element.scrollWidth });
}
