import { Panel } from '#/ui/page/Panel.tsx';
import { episodePath } from '../paths.ts';
import { capitalised } from '../records.ts';
import look from '../symptoms.module.css';
import type { HistoryProps } from './HistoryFigures.tsx';
import styles from './HistoryTimeline.module.css';
import {
  flareBar,
  flareColour,
  flareDayLabel,
  historySpan,
  historyTicks,
  timelineRows,
} from './records.ts';
import { useFollowLink } from './useFollowLink.ts';

/** Every flare as a bar, on a row for its place. */
export function HistoryTimeline({ history, symptom }: HistoryProps) {
  const follow = useFollowLink();
  const word = symptom.episode_word;
  const span = historySpan(history);
  const ticks = historyTicks(span.from, span.to);
  return (
    <Panel name="Over time" framed={false}>
      {history.flares.length === 0 ? (
        <p className={look.quiet}>No {word}s in this period</p>
      ) : (
        <div className={styles.timeline}>
          {timelineRows(history, `${capitalised(word)}s`).map(({ key, name, flares }) => (
            <div key={key} className={styles.row}>
              <span className={styles.name} title={name}>
                {name}
              </span>
              <div className={styles.track}>
                {ticks.map(({ position }) => (
                  <span key={position} className={styles.tick} style={{ left: `${position}%` }} />
                ))}
                {flares.map((flare) => {
                  const { left, width } = flareBar(flare, span);
                  const label = `${flare.place?.name ?? word} · ${flareDayLabel(flare)}`;
                  return (
                    // biome-ignore lint/a11y/useAnchorContent: a bar has its label and nothing in it.
                    <a
                      key={flare.uuid}
                      href={episodePath(symptom, flare)}
                      onClick={follow}
                      className={styles.bar}
                      style={{
                        left: `${left}%`,
                        width: `${width}%`,
                        backgroundColor: flareColour(flare),
                      }}
                      data-open={!flare.ended_at || undefined}
                      aria-label={label}
                      title={label}
                    />
                  );
                })}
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
