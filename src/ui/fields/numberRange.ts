export interface NumberRange {
  min: number;
  max: number;
  /** Steps count from 0. */
  step?: number;
}

/** Parses a number as typed, with a point or a comma; undefined for anything else. */
export function readNumber(text: string): number | undefined {
  const digits = text.trim().replace(',', '.');
  return /^-?(\d+(\.\d*)?|\.\d+)$/.test(digits) ? Number(digits) : undefined;
}

/** The message for a text that isn't a number in the range; undefined if it is. */
export function numberProblem(text: string, { min, max, step = 1 }: NumberRange) {
  // "1,000" is not 1.
  const isWhole = !Number.isInteger(step) || !/[.,]/.test(text);
  const number = isWhole ? readNumber(text) : undefined;
  const steps = (number ?? Number.NaN) / step;
  const fits = number !== undefined && number >= min && number <= max;
  if (fits && Math.abs(steps - Math.round(steps)) < 1e-6) return undefined;
  const kind = step === 1 ? 'a whole number' : 'a number';
  const steppedBy = step === 1 ? '' : `, in steps of ${step}`;
  return `Enter ${kind} from ${min} to ${max}${steppedBy}.`;
}
