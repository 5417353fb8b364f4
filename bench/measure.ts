import { test } from '../e2e/test.ts';

/** Writes one row of the printed table. */
export function measured(what: string, value: number, unit: 'ms' | 'KB' | 'frames'): void {
  const digits = unit === 'KB' ? 1 : 0;
  test.info().annotations.push({ type: what, description: `${value.toFixed(digits)} ${unit}` });
}

export function median(values: number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN;
}
