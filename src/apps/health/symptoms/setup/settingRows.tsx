/*
 * Small labelled rows for settings pages: a switch, a name and a clock time. They hold no state;
 * the two text fields report through `onCommit`, and their inputs take care of the typing in
 * between.
 */
import { CommitOnBlurClock } from '#/ui/fields/CommitOnBlurClock.tsx';
import { CommitOnBlurInput } from '#/ui/fields/CommitOnBlurInput.tsx';
import { FormField } from '#/ui/fields/FormField.tsx';
import { classes } from '#/ui/kit/classes.ts';
import forms from '#/ui/kit/forms.module.css';
import { Switch, type SwitchProps } from '#/ui/kit/Switch.tsx';
import look from '../symptoms.module.css';
import styles from './setup.module.css';

/** `text` is shown beside the switch, if it differs from its label. */
export function SwitchRow({ text, ...control }: SwitchProps & { text?: string }) {
  return (
    <div className={look.row}>
      <span className={look.words}>{text ?? control.label}</span>
      <Switch {...control} />
    </div>
  );
}

interface BoxProps {
  label: string;
  value: string;
  onCommit: (text: string) => void;
}

/** A name that must not be blank, saved on blur. */
export function NameField({
  text,
  label,
  ...box
}: BoxProps & { text?: string; maxLength: number }) {
  // `required` alone would accept a name of spaces; the pattern asks for at least one other
  // character. The visible text may be shorter than `label`, which stays the accessible name.
  return (
    <FormField label={text ?? label}>
      <CommitOnBlurInput {...box} aria-label={label} required pattern=".*\S.*" />
    </FormField>
  );
}

/**
 * Without a visible label, so the `label` is given to assistive technology alone.
 */
export function ClockBox({ label, ...box }: BoxProps & { placeholder?: string }) {
  return (
    <CommitOnBlurClock
      {...box}
      aria-label={label}
      className={classes(forms.textControl, styles.clock)}
    />
  );
}
