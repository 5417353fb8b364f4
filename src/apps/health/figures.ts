/** The middle value, or the mean of the two in the middle; null with too few numbers. */
export function median(numbers: readonly number[], minimumCount = 1): number | null {
  if (numbers.length < minimumCount) return null;
  const sorted = numbers.toSorted((one, other) => one - other);
  const below = sorted[Math.ceil(sorted.length / 2) - 1];
  const above = sorted[Math.floor(sorted.length / 2)];
  return below === undefined || above === undefined ? null : (below + above) / 2;
}

/** 1500 ml read "1.5". */
export function litresText(millilitres: number): string {
  return String(Math.round(millilitres) / 1000);
}
