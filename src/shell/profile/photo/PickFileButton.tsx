/*
 * Shows a button that opens the browser's file chooser through a hidden file input. The button's
 * click is forwarded to the input by its ref, and the input's change event brings the chosen file
 * back to `onPick`.
 */
import { type ChangeEvent, type ComponentProps, useRef } from 'react';
import { profilePhotoTypes } from '#/api/iamRecords.ts';
import { Button } from '#/ui/kit/Button.tsx';

interface PickFileButtonProps
  extends Pick<ComponentProps<typeof Button>, 'variant' | 'className' | 'children'> {
  /** Takes a photo with the camera that looks at the user. */
  camera?: boolean;
  onPick: (file: File) => void;
}

export function PickFileButton({ camera = false, onPick, ...rest }: PickFileButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  const pick = (event: ChangeEvent<HTMLInputElement>) => {
    // Taken out before the value is cleared, because clearing it also empties the input's file
    // list. Without a choice, `file` is undefined and `onPick` isn't called.
    const [file] = event.target.files ?? [];
    // The same file can be chosen once more.
    event.target.value = '';
    if (file) onPick(file);
  };
  return (
    <>
      <Button {...rest} onClick={() => input.current?.click()} />
      <input
        ref={input}
        type="file"
        hidden
        accept={camera ? 'image/*' : profilePhotoTypes.join()}
        {...(camera && { capture: 'user' })}
        onChange={pick}
      />
    </>
  );
}
