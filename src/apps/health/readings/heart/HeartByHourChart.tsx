/*
 * Draws a day's heart rate as one bar per hour, from lowest to highest, with a dot at the average
 * and the usual range behind it. The chart first settles its size from the device, the measured
 * width or a given height, and then derives the scales that place everything else. With a start
 * hour it shows a rolling 24 hours instead of a calendar day, which changes the labels and where
 * in its slot an hour is drawn. The same figures are also put into a spoken label.
 */
import { useDeviceClass } from '#/ui/kit/useDeviceClass.ts';
import { useElementWidth } from '#/ui/kit/useWidth.ts';
import drawing from '../../Drawing.module.css';
import { Drawing } from '../../Drawing.tsx';
import type { DayMeasures } from '../../records.ts';
import { hourLabel, hourMarks, rollingHourToClock } from '../last24Hours.ts';
import styles from './heart.module.css';
import { heartScale } from './heartDay.ts';

export interface HeartByHourChartProps {
  measures: DayMeasures;
  startHour: number | undefined;
  expanded?: boolean;
  /** In px: the chart then fills its container instead of keeping its proportions. */
  height?: number | undefined;
}

/** Around the plot, in the chart's units. */
export const heartMargins = { left: 30, right: 6, top: 10, bottom: 30 };

/**
 * These are drawing units, not pixels. The narrow size has half the width, so its text shrinks
 * less when the chart is fitted to a small place.
 */
export function useHeartChartSize(expanded: boolean, isNarrow = false) {
  return useDeviceClass() === 'mobile' || isNarrow
    ? { width: 340, height: expanded ? 200 : 140 }
    : { width: 680, height: expanded ? 240 : 200 };
}

/** Each hour from its lowest to its highest rate, in front of its usual range. */
export function HeartByHourChart({ expanded = false, ...props }: HeartByHourChartProps) {
  const { measures, startHour } = props;
  const [ref, placeWidth] = useElementWidth();
  // In a small card beside another, the text of the large chart would be too small to read.
  const size = useHeartChartSize(expanded, !expanded && placeWidth < 400);
  // With a given height the width is the measured one, so one unit is one pixel. Without it the
  // fixed size keeps its proportions.
  const { width, height } = props.height ? { width: placeWidth, height: props.height } : size;
  const { bottom, top, lines } = heartScale(measures);
  const { left, right } = heartMargins;
  const baseline = height - heartMargins.bottom;
  const slot = (width - left - right) / 24;
  // SVG counts downwards, so the share of the scale is subtracted from the baseline. On a scale
  // from 40 to 120 in a chart 200 high, the baseline is 170 and 80 bpm lies at 90.
  const yOf = (bpm: number) =>
    baseline - ((bpm - bottom) / (top - bottom)) * (baseline - heartMargins.top);
  // The higher rate gives the upper edge. The height is at least 2, so an hour with a single rate
  // can still be seen.
  const band = (low: number, high: number) => ({
    y: yOf(high),
    height: Math.max(2, yOf(low) - yOf(high)),
  });

  return (
    <div ref={ref}>
      <Drawing width={width} height={height} label={spokenLabel(measures, startHour)}>
        {lines.map((bpm) => (
          <g key={bpm}>
            <path className={drawing.grid} d={`M${left} ${yOf(bpm)}H${width - right}`} />
            <text x={24} y={yOf(bpm)} textAnchor="end" dominantBaseline="central">
              {bpm}
            </text>
          </g>
        ))}
        <g className={styles.usual}>
          {measures.heart_rate_hours.map(
            ({ hour, usual_range: usual }) =>
              usual && (
                <rect
                  key={hour}
                  x={left + hour * slot}
                  width={slot}
                  {...band(usual.low, usual.high)}
                />
              ),
          )}
        </g>
        {measures.heart_rate_hours.map(({ hour, min, avg, max }) => {
          // In a calendar day the bar stands in the middle of its hour. In the rolling view it
          // stands at the end of its slot, so hour 23 lies on the right edge of the plot.
          const x = left + (hour + (startHour === undefined ? 0.5 : 1)) * slot;
          const bar = band(min, max);
          // A bar at the minimum height is moved up by 1 to centre it on its rate: for 80 bpm at
          // 90 it runs from 89 to 91.
          const y = bar.height === 2 ? bar.y - 1 : bar.y;
          return (
            <g key={hour} className={styles.hour}>
              <rect x={x - 3} y={y} width={6} height={bar.height} rx={3} opacity={0.45} />
              <circle cx={x} cy={yOf(avg)} r={2.6} />
            </g>
          );
        })}
        {hourMarks(startHour).map(({ position, text }) => (
          <text
            key={position}
            x={left + position * slot}
            y={height - 8}
            textAnchor={position === 24 ? 'end' : 'middle'}
          >
            {text}
          </text>
        ))}
      </Drawing>
    </div>
  );
}

function spokenLabel(measures: DayMeasures, startHour: number | undefined): string {
  // In the rolling view the hours count from the start of the span, so they are turned into clock
  // hours before being named.
  const hours = measures.heart_rate_hours.map(({ hour, min, max, usual_range: usual }) => {
    const own = `${hourLabel(rollingHourToClock(hour, startHour))}: ${min}–${max} bpm`;
    return usual ? `${own}; usual ${usual.low}–${usual.high}` : own;
  });
  const span = startHour === undefined ? '' : ', last 24 hours';
  // A day without a lowest or highest rate gets a dash, and the label remains a full sentence.
  const figures = `low ${measures.heart_rate_min ?? '—'}, high ${measures.heart_rate_max ?? '—'}`;
  return `Heart rate by hour${span}, ${figures} bpm. ${hours.join('; ')}`;
}
