import type { ChartSpec } from './chartSpec.ts';

export interface ChartRange {
  top: number;
  bottom: number;
}

/** The values at the top and bottom of the plot; 0 is always between them. */
export function chartRange(series: ChartSpec['series']): ChartRange {
  const values = series.flatMap(({ values }) => values.map((value) => value ?? 0));
  const top = Math.max(0, ...values);
  const bottom = Math.min(0, ...values);
  return top === bottom ? { top: 1, bottom: 0 } : { top, bottom };
}

/** How far below the top of the plot a value lies, as a fraction of the height. */
export function depthOf(value: number, { top, bottom }: ChartRange): number {
  return (top - value) / (top - bottom);
}

/** An axis value in the device's locale, short enough for the margin. */
export function chartNumber(value: number): string {
  const size = Math.abs(value);
  const extreme = size >= 100_000 || (size > 0 && size < 0.001);
  return new Intl.NumberFormat(undefined, {
    maximumSignificantDigits: 3,
    notation: extreme ? 'scientific' : 'standard',
    // JSON has a -0, which programs write for a rounded value.
    signDisplay: 'negative',
  }).format(value);
}

/** The positions with a label below the plot: about every quarter, and always the first and last. */
export function namedPositions(count: number): number[] {
  const step = Math.ceil(count / 4);
  return [...Array(count).keys()].filter((index) => index % step === 0 || index === count - 1);
}
