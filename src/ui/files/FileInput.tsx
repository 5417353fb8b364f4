import type { ChangeEvent, ComponentPropsWithRef } from 'react';

export type SomeFiles = [File, ...File[]];

export interface FileInputProps extends Omit<ComponentPropsWithRef<'input'>, 'onChange' | 'type'> {
  onPick: (files: SomeFiles) => void;
}

/** The device's file chooser, unseen: something else opens it with `click()`. */
export function FileInput({ onPick, ...rest }: FileInputProps) {
  const pick = (event: ChangeEvent<HTMLInputElement>) => {
    const [first, ...others] = event.target.files ?? [];
    // The same file can be chosen once more.
    event.target.value = '';
    if (first) onPick([first, ...others]);
  };
  return <input {...rest} type="file" hidden onChange={pick} />;
}
