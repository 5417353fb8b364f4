/*
 * Draws the flares on a shared time axis, one row for each place, with ticks for months or years
 * behind the bars. The rows are cut into batches, and the batches appear over successive frames in
 * the order of the rows. Each batch is a memoised group of links, so the ones already drawn are
 * left alone when more are added.
 */
import { memo, useMemo } from 'react';
import { capitalised } from '#/ui/kit/texts.ts';
import { Panel } from '#/ui/page/Panel.tsx';
import { useFrameByFrame } from '#/ui/page/useFrameByFrame.ts';
import { episodePath } from '../paths.ts';
import look from '../symptoms.module.css';
import type { HistoryProps } from './HistoryFigures.tsx';
import styles from './HistoryTimeline.module.css';
import {
  type Flare,
  flareBar,
  flareColour,
  flareDayLabel,
  historySpan,
  historyTicks,
  timelineRows,
} from './records.ts';
import { useFollowLink } from './useFollowLink.ts';

/** Every flare as a bar, in the row of its place. */
export function HistoryTimeline({ history, symptom }: HistoryProps) {
  const word = symptom.episode_word;
  const span = historySpan(history);
  const ticks = historyTicks(span.from, span.to);
  // The batches have to remain the same arrays between renders, because `Bars` is memoised and
  // compares `flares` by reference. Without this, every frame would render all earlier bars again.
  const rows = useMemo(
    () =>
      timelineRows(history, `${capitalised(word)}s`).map(({ flares, ...row }) => ({
        ...row,
        batches: inBatches(flares),
      })),
    [history, word],
  );
  const shown = useBatchesOnView(rows.flatMap((row) => row.batches));
  return (
    <Panel name="Over time" framed={false}>
      {history.flares.length === 0 ? (
        <p className={look.quiet}>No {word}s in this period</p>
      ) : (
        <div className={styles.timeline}>
          {rows.map(({ key, name, batches }) => (
            <div key={key} className={styles.row}>
              <span className={styles.name} title={name}>
                {name}
              </span>
              <div className={styles.track}>
                {ticks.map(({ position }) => (
                  <span key={position} className={styles.tick} style={{ left: `${position}%` }} />
                ))}
                {batches
                  .filter((batch) => shown.has(batch))
                  .map((batch) => (
                    <Bars
                      key={batch[0]?.uuid}
                      flares={batch}
                      uuid={symptom.uuid}
                      word={word}
                      {...span}
                    />
                  ))}
              </div>
            </div>
          ))}
          <div className={styles.labels} aria-hidden="true">
            {ticks
              .filter(({ position }) => position <= 90)
              .map(({ position, label }) => (
                <span key={position} style={{ left: `${position}%` }}>
                  {label}
                </span>
              ))}
          </div>
        </div>
      )}
    </Panel>
  );
}

const barsInAFrame = 60;

/**
 * 130 flares become batches of 60, 60 and 10, and an empty row has no batch.
 */
const inBatches = (flares: Flare[]): Flare[][] =>
  Array.from({ length: Math.ceil(flares.length / barsInAFrame) }, (_batch, index) =>
    flares.slice(index * barsInAFrame, (index + 1) * barsInAFrame),
  );

/** Years of bars are too many for one frame, so they are rendered over several. */
function useBatchesOnView(batches: Flare[][]): Set<Flare[]> {
  // The count is of bars, not batches, since many places with few flares give many small batches.
  const frames = useFrameByFrame(Math.ceil(batches.flat().length / barsInAFrame));
  let count = 0;
  // The running count makes this a prefix of the list. For batches of 60, 10 and 60, the first
  // shows at frame 0, the second at frame 1 (70 of 120), and the third at frame 2 (130 of 180).
  const shown = batches.filter((batch) => {
    count += batch.length;
    return count <= barsInAFrame * (frames + 1);
  });
  // Looked up by reference, so the caller must test the very arrays it passed in.
  return new Set(shown);
}

interface BarsProps {
  flares: Flare[];
  /** The symptom's uuid. */
  uuid: string;
  /**
   * Labels a bar whose flare has no place.
   */
  word: string;
  /**
   * The span's start and end, in milliseconds as `historySpan` gives them.
   */
  from: number;
  to: number;
}

/**
 * Takes strings and numbers rather than the symptom and the span: the span is a new object on each
 * render, which would defeat `memo`, while its two numbers compare equal.
 */
const Bars = memo(function Bars({ flares, uuid, word, ...span }: BarsProps) {
  const follow = useFollowLink();
  return (
    <div className={styles.bars}>
      {flares.map((flare) => {
        // In percent of the track, and cut to the span, so a flare that began earlier starts at
        // the left edge.
        const { left, width } = flareBar(flare, span);
        const label = `${flare.place?.name ?? word} · ${flareDayLabel(flare)}`;
        return (
          // biome-ignore lint/a11y/useAnchorContent: a bar has a label and no content.
          <a
            key={flare.uuid}
            href={episodePath({ uuid }, flare)}
            onClick={follow}
            className={styles.bar}
            style={{ left: `${left}%`, width: `${width}%`, backgroundColor: flareColour(flare) }}
            data-open={!flare.ended_at || undefined}
            aria-label={label}
            title={label}
          />
        );
      })}
    </div>
  );
});
