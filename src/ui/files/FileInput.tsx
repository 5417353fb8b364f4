import type { ChangeEvent, ComponentPropsWithRef } from 'react';

export type SomeFiles = [File, ...File[]];

export interface FileInputProps extends Omit<ComponentPropsWithRef<'input'>, 'onChange' | 'type'> {
  onPick: (files: SomeFiles) => void;
}

/** A hidden file input; another control opens it with `click()`. */
export function FileInput({ onPick, ...rest }: FileInputProps) {
  const pick = (event: ChangeEvent<HTMLInputElement>) => {
    const [first, ...others] = event.target.files ?? [];
    // So that the same file can be selected again.
    event.target.value = '';
    if (first) onPick([first, ...others]);
  };
  return <input {...rest} type="file" hidden onChange={pick} />;
}
