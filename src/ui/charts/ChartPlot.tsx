/*
 * Turns a chart spec into an SVG plot with an axis and a row of labels. One range is computed over
 * all the series, and every height comes from it through `depthOf`, so bars, lines and the zero
 * line share a scale. Horizontally the width is split into one equal slot per label, which bars,
 * line points, marks and label names all use. Lengths are percentages, so a resize needs no new
 * calculation.
 */
import type { CSSProperties } from 'react';
import { categoryColors } from '#/ui/theme/tokenReferences.ts';
import { type ChartRange, chartNumber, chartRange, depthOf, namedPositions } from './chartScale.ts';
import type { ChartSpec } from './chartSpec.ts';
import styles from './charts.module.css';

/** The plot with its axis numbers and labels. All positions in it are relative to its size. */
export function ChartPlot({ spec, names }: { spec: ChartSpec; names: string[] }) {
  const { type, labels, series, marked = [], unit } = spec;
  const range = chartRange(series);
  // The baseline is seldom at an edge when signs are mixed: for values from -5 to 15 it lies at 15
  // / 20, or 75% from the top.
  const zero = percent(depthOf(0, range));
  // Only the tips of bars carry the unit; those of a line chart show the bare number.
  const unitOfBars = type === 'bar' && unit ? ` ${unit}` : '';

  return (
    <div className={styles.chart} aria-hidden="true">
      <div className={styles.axis}>
        {[range.top, (range.top + range.bottom) / 2, range.bottom].map((value) => (
          <span key={value}>{chartNumber(value)}</span>
        ))}
      </div>
      <svg className={styles.plot} aria-hidden="true">
        {marked.map((position) => (
          <rect
            key={position}
            className={styles.marked}
            x={percent(position / labels.length)}
            width={percent(1 / labels.length)}
            height="100%"
          />
        ))}
        {['0%', '50%', '100%'].map((y) => (
          <line key={y} className={styles.grid} x2="100%" y1={y} y2={y} />
        ))}
        <line className={styles.zero} x2="100%" y1={zero} y2={zero} />
        {series.map(({ values }, index) => {
          // Gaps stay in the list with their null, because the number of points sets the width of
          // a slot. `Bars` and `Line` skip them when drawing.
          const points = values.map((value, position) => ({
            value,
            position,
            tip: `${labels[position]}: ${names[index]} ${value}${unitOfBars}`,
          }));
          return (
            <g key={categoryColors[index]} style={{ color: categoryColors[index] }}>
              {type === 'bar' ? (
                <Bars points={points} range={range} index={index} count={series.length} />
              ) : (
                <Line points={points} range={range} />
              )}
            </g>
          );
        })}
      </svg>
      <LabelNames labels={labels} />
    </div>
  );
}

/**
 * `position` is the index of the label, and so of the slot.
 */
interface Point {
  value: number | null;
  position: number;
  tip: string;
}

interface SeriesProps {
  points: Point[];
  range: ChartRange;
}

/** The bars of one series. All series together take three quarters of each slot. */
function Bars({ points, range, index, count }: SeriesProps & { index: number; count: number }) {
  // The remaining quarter is split into 0.125 of a slot on either side, and a bar fills 90% of its
  // share. With 3 labels and 2 series, the share is 0.375, so the second bar of the first slot
  // starts at (0.125 + 0.375) / 3, about 16.7%, and is 11.25% wide.
  const share = 0.75 / count;
  const zero = depthOf(0, range);
  return points.map(({ value, position, tip }) => {
    if (value === null) return null;
    // A negative value ends below the baseline. An SVG rect can't have a negative height, so the
    // smaller depth becomes `y` and the distance becomes the height.
    const end = depthOf(value, range);
    return (
      <rect
        key={position}
        className={styles.bar}
        x={percent((position + 0.125 + index * share) / points.length)}
        width={percent((share * 0.9) / points.length)}
        y={percent(Math.min(zero, end))}
        height={percent(Math.abs(zero - end))}
      >
        <title>{tip}</title>
      </rect>
    );
  });
}

/** Connects consecutive points without a gap between them, and puts a dot on each. */
function Line({ points, range }: SeriesProps) {
  const slotCentre = (position: number) => percent((position + 0.5) / points.length);
  return points.map(({ value, position, tip }) => {
    if (value === null) return null;
    const x = slotCentre(position);
    const y = percent(depthOf(value, range));
    // Null both after the last point and before a gap, so no line is drawn in either case. A value
    // with gaps on both sides still gets its dot.
    const next = points[position + 1]?.value ?? null;
    return (
      <g key={position}>
        {next !== null && (
          <line
            className={styles.line}
            x1={x}
            y1={y}
            x2={slotCentre(position + 1)}
            y2={percent(depthOf(next, range))}
          />
        )}
        <circle className={styles.dot} cx={x} cy={y}>
          <title>{tip}</title>
        </circle>
      </g>
    );
  });
}

function LabelNames({ labels }: { labels: string[] }) {
  // The last gap may be narrower than the others: 12 labels give the positions 0, 3, 6, 9 and 11,
  // so the smallest gap is 2. If the longest shown label has 3 characters, the room needed is 1.5
  // * 3 * 12 / 2 = 27ch. A single label has no gaps; `Math.min()` is then Infinity and the room
  // 0ch.
  const positions = namedPositions(labels.length);
  const gaps = positions.slice(1).map((position, index) => position - (positions[index] ?? 0));
  const longest = Math.max(...positions.map((position) => labels[position]?.length ?? 0));
  // The first and last label extend towards their neighbour, which takes half of its own width.
  const roomNeeded = (1.5 * longest * labels.length) / Math.min(...gaps);
  return (
    <div
      className={styles.labelNames}
      style={{ '--room-needed': `${roomNeeded}ch` } as CSSProperties}
    >
      {positions.map((position) => (
        <span key={position} style={{ left: percent((position + 0.5) / labels.length) }}>
          {labels[position]}
        </span>
      ))}
    </div>
  );
}

/**
 * Takes a fraction of the whole, not a percentage: 0.25 becomes "25%".
 */
function percent(share: number): string {
  return `${share * 100}%`;
}
