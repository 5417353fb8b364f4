/*
 * Draws a checked chart spec as a captioned figure and gives the same data twice: as a plot for
 * the eye and as a hidden list for screen readers. Names and fallback texts are worked out once
 * here, so that the legend, the plot's tips and the list agree. The spec must already have passed
 * the schema, as neither lengths nor positions are checked again.
 */
import { categoryColors, colorTokens } from '#/ui/theme/tokenReferences.ts';
import { ChartPlot } from './ChartPlot.tsx';
import type { ChartSpec } from './chartSpec.ts';
import styles from './charts.module.css';

/** A small bar or line chart. The graphic is hidden from screen readers, which get the values as a list. */
export function ChartFigure({ spec }: { spec: ChartSpec }) {
  // An empty title counts as missing, which `??` would not do; the same holds for the names and
  // units below.
  const title = spec.title || (spec.type === 'bar' ? 'Bar chart' : 'Line chart');
  const names = spec.series.map(({ name }, index) => name || `Series ${index + 1}`);
  const marked = spec.marked ?? [];
  const markedName = spec.marked_label || 'Marked positions';
  const inUnit = spec.unit ? `, in ${spec.unit}` : '';
  const afterValue = spec.unit ? ` ${spec.unit}` : '';

  const valuesAt = (position: number) => [
    ...spec.series.map(({ values }, index) => {
      // Only null or a missing entry is a gap; a 0 is read out as a value.
      const value = values[position] ?? null;
      return `${names[index]}: ${value === null ? 'no data' : `${value}${afterValue}`}`;
    }),
    ...(marked.includes(position) ? [markedName] : []),
  ];

  return (
    <figure
      className={styles.frame}
      aria-label={`${title}. ${spec.type} chart of ${names.join(', ')} across ${spec.labels.length} labels${inUnit}.`}
    >
      <figcaption className={styles.caption}>
        {title}
        {spec.unit && ` (${spec.unit})`}
      </figcaption>
      <div className={styles.legend} aria-hidden="true">
        {names.map((name, index) => (
          <LegendEntry key={categoryColors[index]} name={name} color={categoryColors[index]} />
        ))}
        {marked.length > 0 && <LegendEntry name={markedName} color={colorTokens.danger} />}
      </div>
      <ChartPlot spec={spec} names={names} />
      <ul className="visuallyHidden" aria-label="Chart values">
        {spec.labels.map((label, position) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a label may appear twice
          <li key={position}>{`${label}: ${valuesAt(position).join('; ')}`}</li>
        ))}
      </ul>
    </figure>
  );
}

/**
 * The colour is undefined if the palette has no entry for the series, and the swatch then has no
 * background.
 */
function LegendEntry({ name, color }: { name: string; color: string | undefined }) {
  return (
    <span className={styles.legendEntry}>
      <span className={styles.swatch} style={{ background: color }} />
      {name}
    </span>
  );
}
