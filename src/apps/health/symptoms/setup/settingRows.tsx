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
  return (
    <FormField label={text ?? label}>
      <CommitOnBlurInput {...box} aria-label={label} required pattern=".*\S.*" />
    </FormField>
  );
}

/** A time on the 24-hour clock. The colon is optional, since a phone's numeric keyboard has none. */
export function ClockBox({ label, onCommit, ...box }: BoxProps & { placeholder?: string }) {
  return (
    <CommitOnBlurInput
      {...box}
      aria-label={label}
      className={classes(forms.textControl, styles.clock)}
      required
      inputMode="numeric"
      maxLength={5}
      pattern="([01]\d|2[0-3]):?[0-5]\d"
      title="HH:MM"
      onCommit={(time) => onCommit(`${time.slice(0, 2)}:${time.slice(-2)}`)}
    />
  );
}
