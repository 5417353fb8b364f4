/*
 * Draws one row of the trends as an SVG: the shaded ground first, then the layer for the row's
 * kind, then a base line. For a symptom, links are laid over the bars as HTML elements, placed by
 * the same rectangles that the path is drawn from. Pointer positions go out through `onSelect` as
 * the index of a bucket, or `null`.
 */
import { memo, type ReactNode } from 'react';
import { Link } from 'react-router';
import { slotReading } from '#/ui/charts/slots.ts';
import { weekdayOf } from '#/ui/dates/calendar.ts';
import { colorTokens } from '#/ui/theme/tokenReferences.ts';
import { AmountLayer, HeartLayer, LevelLayer, MedicineLayer, SleepLayer } from './layers.tsx';
import { barOutline, type LayerProps, type Plot, slotWidth } from './plot.ts';
import type { TrendRow } from './rows.ts';
import { type SymptomBar, symptomBars } from './symptomBars.ts';
import styles from './TrendRowChart.module.css';

export interface TrendRowChartProps {
  row: TrendRow;
  /**
   * Its `width` must be the chart's real width in px: the SVG would stretch to fit, but the links
   * are placed in px and would no longer lie on their bars.
   */
  plot: Plot;
  wide: boolean;
  now: number;
  /**
   * Must be the same function from one render to the next, or `memo` has no effect.
   */
  onSelect: (index: number | null) => void;
}

/** A row across the period. It doesn't know the selection, so a moving pointer never re-renders it. */
export const TrendRowChart = memo(function TrendRowChart(props: TrendRowChartProps) {
  const { row, plot, wide, now, onSelect } = props;
  // Kinds without an entry, such as symptoms and medicines, are 40 high on every screen. Sleep is
  // 112 on a wide one and 84 on a narrow one.
  const height = heights[row.kind]?.[wide ? 0 : 1] ?? 40;
  const bars = row.kind === 'symptom' ? symptomBars(plot, height, row.id, now) : [];
  return (
    <div className={styles.chart} {...slotReading(plot.buckets.length, onSelect)}>
      <svg
        viewBox={`0 0 ${plot.width} ${height}`}
        height={height}
        preserveAspectRatio="none"
        role="img"
        aria-label={`${row.detail ?? row.name} over the selected range`}
      >
        <Ground plot={plot} height={height} />
        {layerOf(row, { plot, height }, bars)}
        <path d={`M0 ${height + 0.5}H${plot.width}`} stroke={colorTokens.border} />
      </svg>
      {bars.map(
        ({ key, rect, link }) =>
          link && (
            <Link
              key={key}
              to={link.to}
              className={styles.episode}
              aria-label={link.label}
              style={{ left: rect.x, top: rect.y, width: rect.width, height: rect.height }}
              // Otherwise the chart would capture the pointer, and with it the tap.
              onPointerDown={(event) => event.stopPropagation()}
            />
          ),
      )}
    </div>
  );
});

const heights: Partial<Record<TrendRow['kind'], [wide: number, narrow: number]>> = {
  sleep: [112, 84],
  heart: [64, 48],
  steps: [48, 48],
  level: [44, 44],
};

/**
 * Symptoms are one path made of all their bars. Kinds without a case of their own are drawn as
 * amounts, so a new kind ends up there unless it gets a case.
 */
function layerOf(row: TrendRow, layer: LayerProps, bars: SymptomBar[]): ReactNode {
  switch (row.kind) {
    case 'symptom':
      return (
        <path d={bars.map(({ rect }) => barOutline(rect)).join('')} fill={colorTokens.danger} />
      );
    case 'sleep':
      return <SleepLayer {...layer} />;
    case 'heart':
      return <HeartLayer {...layer} />;
    case 'level':
      return <LevelLayer {...layer} row={row} />;
    case 'medicine':
    case 'needed':
      return <MedicineLayer {...layer} row={row} />;
    default:
      return <AmountLayer {...layer} kind={row.kind} />;
  }
}

/** A shaded background for each day with an episode, and a line before each Monday. */
function Ground({ plot, height }: LayerProps) {
  const slot = slotWidth(plot);
  let shades = '';
  let mondays = '';
  for (const [index, { date, days }] of plot.buckets.entries()) {
    // The left edge of a slot, from top to bottom: with slots of 20 and a height of 40, index 3
    // gives "M60 0v40". Adding "h20V0Z" closes it into a rectangle from 60 to 80; for a Monday the
    // bare line is enough.
    const edge = `M${index * slot} 0v${height}`;
    // A week isn't shaded, even if some of its days have an episode.
    if (!plot.weekly && days.some((day) => day.episodes.length > 0)) shades += `${edge}h${slot}V0Z`;
    if (weekdayOf(date) === 0) mondays += edge;
  }
  return (
    <>
      <path d={shades} fill={colorTokens.danger} fillOpacity={0.075} />
      <path d={mondays} stroke={colorTokens.borderSubtle} />
    </>
  );
}
