import { useMemo } from 'react';
import { ChartFigure } from './ChartFigure.tsx';
import { parseChartSpec } from './chartSpec.ts';
import styles from './charts.module.css';

export interface ChartBlockProps {
  /** The JSON of the chart. */
  source: string;
  /** Whether the rest of the source may still arrive. */
  incomplete?: boolean;
}

/** The chart described by a text, or the text with an error message. */
export function ChartBlock({ source, incomplete = false }: ChartBlockProps) {
  const parsed = useMemo(() => parseChartSpec(source), [source]);
  if ('spec' in parsed) return <ChartFigure spec={parsed.spec} />;
  return (
    <div className={styles.frame}>
      {!incomplete && <p className={styles.problem}>Cannot draw chart: {parsed.error}</p>}
      <pre className={styles.source}>{source}</pre>
    </div>
  );
}
