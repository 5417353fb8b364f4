import { CommitOnBlurInput, type CommitOnBlurInputProps } from './CommitOnBlurInput.tsx';
import { type NumberRange, numberProblem, readNumber } from './numberRange.ts';

export interface CommitOnBlurNumberProps
  extends Omit<
      CommitOnBlurInputProps,
      'type' | 'value' | 'onCommit' | 'problemOf' | keyof NumberRange
    >,
    NumberRange {
  value: number | null;
  /** Called with null if the input was emptied, which `required` forbids. */
  onCommit: (value: number | null) => void;
}

/** A number input that saves on blur if the number is valid and in range. */
export function CommitOnBlurNumber({
  value,
  onCommit,
  min,
  max,
  step = 1,
  ...rest
}: CommitOnBlurNumberProps) {
  return (
    <CommitOnBlurInput
      autoComplete="off"
      {...rest}
      inputMode={Number.isInteger(step) ? 'numeric' : 'decimal'}
      value={value === null ? '' : String(value)}
      problemOf={(text) =>
        text.trim() || rest.required ? numberProblem(text, { min, max, step }) : undefined
      }
      onCommit={(text) => onCommit(readNumber(text) ?? null)}
    />
  );
}
