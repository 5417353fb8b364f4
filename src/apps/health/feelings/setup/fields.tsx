import type { ReactNode } from 'react';
import { CommitOnBlurClock } from '#/ui/fields/CommitOnBlurClock.tsx';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { Switch } from '#/ui/kit/Switch.tsx';
import styles from './setup.module.css';

interface FieldProps {
  label: string;
  short?: boolean;
  children: ReactNode;
}

/** A label with its control at the end of the line. */
export function Field({ label, short = false, children }: FieldProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is in `children`.
    <label className={styles.field}>
      {label}
      <span className={classes(styles.control, short && styles.short)}>{children}</span>
    </label>
  );
}

interface TextFieldProps {
  label: string;
  /** The accessible name, where the label alone is unclear. */
  name?: string;
  value: string;
  maxLength?: number;
  onCommit: (text: string) => void;
}

export function TextField({ label, name = label, maxLength = 120, ...box }: TextFieldProps) {
  return (
    <Field label={label}>
      <CommitOnBlurInput
        {...box}
        aria-label={name}
        required
        maxLength={maxLength}
        problemOf={(text) => (text.trim() ? undefined : 'Enter a word.')}
      />
    </Field>
  );
}

type TimeFieldProps = Omit<TextFieldProps, 'label'>;

export function TimeField({ name, ...box }: TimeFieldProps) {
  return (
    <Field label="Time" short>
      <CommitOnBlurClock {...box} aria-label={name} />
    </Field>
  );
}

/** The same with its label above, for a row. */
export function NarrowTimeField({ name, ...box }: TimeFieldProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the input is the control.
    <label className={styles.narrow}>
      Time
      <CommitOnBlurClock {...box} aria-label={name} />
    </label>
  );
}

interface SwitchFieldProps {
  label: string;
  checked: boolean;
  onChange: (checked: boolean) => void;
}

export function SwitchField(props: SwitchFieldProps) {
  return (
    <div className={styles.field}>
      {props.label}
      <Switch {...props} />
    </div>
  );
}
