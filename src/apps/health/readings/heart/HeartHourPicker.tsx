/*
 * Puts a picker with 24 slots over the large chart and a row of buttons for typed entries under
 * it. Slots are numbered by position along the chart, not by clock hour, and rollingHourToClock
 * turns a position into the hour to name. A slot and an entry button both report a position
 * through `onSelect`; the parent holds the selection and passes it back.
 */
import { SlotPicker } from '#/ui/charts/SlotPicker.tsx';
import { formatClockTime } from '#/ui/dates/dates.ts';
import { HealthTypeIcon } from '../../HealthTypeIcon.tsx';
import type { DayMeasures, HeartHour } from '../../records.ts';
import { hourLabel, rollingHourToClock } from '../last24Hours.ts';
import { HeartByHourChart, heartMargins, useHeartChartSize } from './HeartByHourChart.tsx';
import styles from './heart.module.css';
import { healthEventTitle, type TypedEntry } from './heartDay.ts';

export interface HeartHourPickerProps {
  measures: DayMeasures;
  /**
   * Undefined when the chart runs from midnight; a number when the measures cover the last 24
   * hours.
   */
  startHour: number | undefined;
  entries: TypedEntry[];
  zone: string;
  /**
   * A position from 0 to 23, or null for no hour.
   */
  selected: number | null;
  onSelect: (position: number) => void;
}

/** The large chart with a button over each hour and, below it, the user's own entries of that day. */
export function HeartHourPicker(props: HeartHourPickerProps) {
  const { measures, startHour, entries, zone, selected, onSelect } = props;
  // This has to be the size of the chart below, or the slots would drift away from its hours.
  const { width, height } = useHeartChartSize(true);
  const { left, right, top, bottom } = heartMargins;
  // The margins become percentages, so the overlay still fits when the chart is scaled. A left
  // margin of 30 on a width of 600 would give 5%.
  const across = `${(left / width) * 100}% ${(right / width) * 100}%`;
  const down = `${(top / height) * 100}% ${(bottom / height) * 100}%`;
  const slots = Array.from({ length: 24 }, (_, position) => {
    // `hour` holds a position in rolled measures too, so one comparison serves both kinds of day.
    // An hour without a record keeps its slot, so that slot index and position stay equal.
    const hour = measures.heart_rate_hours.find((one) => one.hour === position);
    const reading = hour
      ? [`low ${hour.min}, average ${hour.avg}, high ${hour.max} bpm`, ...hourNotes(hour)].join(
          '; ',
        )
      : 'no reading';
    return { label: `${hourLabel(rollingHourToClock(position, startHour))}: ${reading}` };
  });
  return (
    <div>
      <div className={styles.picked}>
        <HeartByHourChart measures={measures} startHour={startHour} expanded />
        <SlotPicker
          label="Heart rate chart"
          className={styles.hours}
          style={{ insetInline: across, insetBlock: down }}
          slots={slots}
          selected={selected}
          onSelect={onSelect}
        />
      </div>
      {entries.length > 0 && (
        <fieldset
          className={styles.entries}
          style={{ marginInline: across }}
          aria-label="Typed entries on the chart"
        >
          {entries.map(({ event, minute, stacked }) => {
            const name = `${healthEventTitle(event)} at ${formatClockTime(event.started_at, zone)}`;
            // Minute 720 lands at 50%. The ends are held at 2% and 98% so that a button doesn't
            // hang over the edge; the click uses the real minute, so 1435 is drawn at 98% and
            // still selects position 23.
            const place = Math.min(98, Math.max(2, (minute / 1440) * 100));
            return (
              <button
                key={event.uuid}
                type="button"
                title={name}
                aria-label={name}
                style={{ left: `${place}%`, bottom: stacked ? 8 : 0 }}
                onClick={() => onSelect(Math.floor(minute / 60))}
              >
                <HealthTypeIcon type={event.type} size="sm" />
              </button>
            );
          })}
        </fieldset>
      )}
    </div>
  );
}

/** Read out for an hour after its figures. */
export const hourNotes = ({ usual_range: usual, raised }: HeartHour): string[] => [
  ...(usual ? [`usual ${usual.low}–${usual.high}`] : []),
  ...(raised ? ['raised'] : []),
];
