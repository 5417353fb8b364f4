import { median } from '../../figures.ts';

/** The median of the six days before, if three of them have a count. A missing day is not 0. */
export function usualSteps(counts: readonly (number | null)[]): number | null {
  const known = counts.filter((count) => count !== null);
  return median(known, 3);
}

/** "840", "9k", "12.3k" */
export const shortStepsText = (steps: number): string =>
  steps < 1000 ? String(steps) : `${Math.round(steps / 100) / 10}k`;

/** "strengthTraining" becomes "Strength Training", "outdoor_walk" "Outdoor walk". */
export const humanizeName = (name: string): string =>
  name
    .replace(/([a-z])([A-Z])/g, '$1 $2')
    .replace(/[_-]/g, ' ')
    .replace(/^./, (first) => first.toUpperCase());
