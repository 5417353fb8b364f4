import type { ComponentProps } from 'react';
import { formatDayLabel, splitMinutes } from '#/ui/dates/dates.ts';
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import styles from './DayValueBars.module.css';

export interface DayValueBarsProps {
  /** Oldest first; null where nothing was recorded. */
  days: readonly { date: string; value: number | null }[];
  label: string;
  /** Read out after each value. */
  unit: string;
  format?: (value: number) => string;
  /** Formats the value above its bar, where that differs from `format`. */
  valueLabel?: (value: number) => string;
  /** The value of a dashed line, and the word for it: "goal", "usual". */
  reference?: number | null | undefined;
  referenceLabel?: string;
  colour?: string;
  /** If given, each day can be selected. */
  onSelect?: ((day: string) => void) | undefined;
  selected?: string | undefined;
  compact?: boolean;
  /** The values are minutes, shown above their bars as durations. */
  durationValues?: boolean;
}

const fullSize = { height: 150, baseline: 120, reach: 94 };
const compactSize = { height: 96, baseline: 76, reach: 60 };
const margin = 6;

/** One bar per day, for a week or two. */
export function DayValueBars(props: DayValueBarsProps) {
  const {
    days,
    format = String,
    valueLabel = format,
    reference = null,
    onSelect,
    selected,
  } = props;
  const isPhone = useDeviceClass() === 'mobile';
  // The text keeps its size, as far as the width of a day allows.
  const [ref, drawnWidth] = useElementWidth();
  const isLong = days.length > 7;
  const width = isLong && !isPhone ? 640 : 320;
  const { height, baseline, reach } = props.compact ? compactSize : fullSize;
  const top = Math.max(1, reference ?? 0, ...days.map(({ value }) => value ?? 0)) * 1.2;
  const yOf = (value: number) => baseline - (value / top) * reach;
  const slot = (width - 2 * margin) / days.length;

  return (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: both roles support a label.
    <div className={styles.chart} role={onSelect ? 'group' : 'img'} aria-label={spokenLabel(props)}>
      <svg
        ref={ref}
        viewBox={`0 0 ${width} ${height}`}
        fontSize={Math.min(16, (11 * width) / drawnWidth)}
        aria-hidden="true"
      >
        {reference !== null && (
          <path className={styles.reference} d={`M4 ${yOf(reference)}H${width - 4}`} />
        )}
        {days.map(({ date, value }, index) => {
          const middle = margin + (index + 0.5) * slot;
          const isLast = index === days.length - 1;
          const barTop = Math.min(yOf(value ?? 0), baseline - 2);
          return (
            <g key={date} className={isLast || date === selected ? styles.marked : styles.day}>
              {value === null ? (
                <text className={styles.missing} x={middle} y={baseline - 2}>
                  —
                </text>
              ) : (
                <rect
                  x={middle - 0.3 * slot}
                  y={barTop}
                  width={0.6 * slot}
                  height={baseline - barTop}
                  rx={3}
                  fill={props.colour ?? colorTokens.primary}
                />
              )}
              {value !== null &&
                value > 0 &&
                (isLast || !(isLong && isPhone)) &&
                (props.durationValues ? (
                  <StackedDuration x={middle} y={barTop - 5} minutes={value} />
                ) : (
                  <OutlinedText x={middle} y={barTop - 5}>
                    {valueLabel(value)}
                  </OutlinedText>
                ))}
              <text x={middle} y={height - 6}>
                {formatDayLabel(date)[0]}
              </text>
            </g>
          );
        })}
      </svg>
      {onSelect && (
        <div className={styles.slots} style={{ insetInline: `${(margin / width) * 100}%` }}>
          {days.map(({ date }) => (
            <button
              key={date}
              type="button"
              aria-label={`Select ${formatDayLabel(date)}`}
              aria-pressed={date === selected}
              onClick={() => onSelect(date)}
            />
          ))}
        </div>
      )}
    </div>
  );
}

/** The hours above the minutes: side by side they would overlap the next day's. */
function StackedDuration({ x, y, minutes }: { x: number; y: number; minutes: number }) {
  const parts = splitMinutes(minutes);
  return parts.map(({ value, unit }, index) => (
    <OutlinedText key={unit} x={x} y={y} dy={`${(index + 1 - parts.length) * 1.1}em`}>
      {value}
      {unit}
    </OutlinedText>
  ));
}

/** Rendered twice: in a single text, the outline of each span would cut into the span before it. */
function OutlinedText(text: ComponentProps<'text'>) {
  return (
    <>
      <text {...text} className={styles.outline} />
      <text {...text} />
    </>
  );
}

function spokenLabel(props: DayValueBarsProps): string {
  const { days, label, unit, format = String, reference = null, referenceLabel } = props;
  const spoken = (value: number) => `${format(value)} ${unit}`.trim();
  const line =
    reference === null
      ? ''
      : `; dashed line: ${[referenceLabel, spoken(reference)].filter(Boolean).join(' ')}`;
  const values = days.map(
    ({ date, value }) =>
      `${formatDayLabel(date)}: ${value === null ? 'not recorded' : spoken(value)}`,
  );
  return `${label}${line}. ${values.join('; ')}`;
}
