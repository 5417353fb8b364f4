export interface NumberRange {
  min: number;
  max: number;
  /** Counted from 0. */
  step?: number;
}

/** Reads a number as a person types it, with a point or a comma; anything else gives none. */
export function readNumber(text: string): number | undefined {
  const digits = text.trim().replace(',', '.');
  return /^-?(\d+(\.\d*)?|\.\d+)$/.test(digits) ? Number(digits) : undefined;
}

/** What keeps a text from being a number of the range, said to the user. */
export function numberProblem(text: string, { min, max, step = 1 }: NumberRange) {
  const number = readNumber(text);
  const steps = (number ?? Number.NaN) / step;
  const fits = number !== undefined && number >= min && number <= max;
  if (fits && Math.abs(steps - Math.round(steps)) < 1e-6) return undefined;
  const kind = step === 1 ? 'a whole number' : 'a number';
  const steppedBy = step === 1 ? '' : `, in steps of ${step}`;
  return `Enter ${kind} from ${min} to ${max}${steppedBy}.`;
}
