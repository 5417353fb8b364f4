/** The middle value, or the mean of the two in the middle; null if there are too few numbers. */
export function median(numbers: readonly number[], minimumCount = 1): number | null {
  if (numbers.length < minimumCount) return null;
  const sorted = numbers.toSorted((one, other) => one - other);
  const below = sorted[Math.ceil(sorted.length / 2) - 1];
  const above = sorted[Math.floor(sorted.length / 2)];
  return below === undefined || above === undefined ? null : (below + above) / 2;
}

/** 1500 ml is "1.5". */
export function litresText(millilitres: number): string {
  return String(Math.round(millilitres) / 1000);
}

/** The nearest whole number, grouped as usual in the device's language: "12,345". */
export const countText = (count: number): string => wholeNumber.format(count);

const wholeNumber = new Intl.NumberFormat(undefined, { maximumFractionDigits: 0 });

/** An hour of the clock under a chart: "06". */
export const hourText = (hour: number): string => String(hour).padStart(2, '0');

/** Every multiple of `step` from one number to another, inclusive. */
export function multiplesOf(step: number, from: number, to: number): number[] {
  const first = Math.ceil(from / step);
  const length = Math.floor(to / step) - first + 1;
  return Array.from({ length }, (_, index) => (first + index) * step);
}
