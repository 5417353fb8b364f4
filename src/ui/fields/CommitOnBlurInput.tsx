import type { ComponentProps, KeyboardEvent } from 'react';
import forms from '#/ui/kit/forms.module.css';
import { type CommitOnBlurOptions, useCommitOnBlur } from './useCommitOnBlur.ts';

type BoxProps = Omit<
  ComponentProps<'input'>,
  'ref' | 'value' | 'onChange' | 'onFocus' | 'onBlur' | 'onKeyDown'
>;

export interface CommitOnBlurInputProps extends CommitOnBlurOptions, BoxProps {
  /** Escape discards what was typed and calls this: for an input that was opened by a press. */
  onCancel?: () => void;
}

/** A text input that saves on blur; Enter also leaves it. */
export function CommitOnBlurInput({
  value,
  onCommit,
  problemOf,
  complete,
  onCancel,
  className = forms.textControl,
  ...rest
}: CommitOnBlurInputProps) {
  const { box, reset } = useCommitOnBlur<HTMLInputElement>({
    value,
    onCommit,
    problemOf,
    complete,
  });

  const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.nativeEvent.isComposing) return;
    if (event.key === 'Enter') {
      event.preventDefault();
      event.currentTarget.blur();
    } else if (event.key === 'Escape' && onCancel) {
      event.stopPropagation();
      reset();
      onCancel();
    }
  };

  return <input {...rest} {...box} className={className} onKeyDown={onKeyDown} />;
}
