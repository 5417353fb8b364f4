import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { euroText, parseTwoDecimals } from '../amounts.ts';
import styles from './EuroCostInput.module.css';

export interface EuroCostInputProps {
  label: string;
  /** The price on the server. The field follows only this, so it keeps a price that was refused. */
  stored: string | null;
  /** The same, or the price that is being saved. */
  latest: string | null;
  placeholder?: string | null;
  onCommit: (price: string) => void;
}

/** A price field that is saved on blur. */
export function EuroCostInput({
  label,
  stored,
  latest,
  placeholder,
  onCommit,
}: EuroCostInputProps) {
  const commit = (typed: string) => {
    const euros = parseTwoDecimals(typed);
    if (euros !== null && (latest === null || euroText(latest) !== euroText(euros))) {
      onCommit(euroText(euros));
    }
  };
  return (
    <span className={styles.price}>
      <span aria-hidden="true">€</span>
      <CommitOnBlurInput
        className={classes(forms.textControl, styles.box)}
        aria-label={label}
        inputMode="decimal"
        autoComplete="off"
        placeholder={placeholder ?? undefined}
        value={stored ?? ''}
        problemOf={(typed) =>
          typed.trim() === (stored ?? '') || parseTwoDecimals(typed) !== null
            ? undefined
            : 'Enter an amount such as 12.50.'
        }
        onCommit={commit}
      />
    </span>
  );
}
