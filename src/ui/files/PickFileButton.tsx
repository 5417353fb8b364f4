import { useRef } from 'react';
import { useIsBusy } from '#/api/waiting.ts';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { FileInput, type FileInputProps } from './FileInput.tsx';

interface PickFileButtonProps
  extends Omit<ButtonProps, 'onClick' | 'asChild'>,
    Pick<FileInputProps, 'accept' | 'capture'> {
  /** The accessible name of the hidden file input: "Receipt photo". */
  inputLabel?: string;
  onPick: (file: File) => void;
}

/** A button to choose a file or take a photo. */
export function PickFileButton({
  accept,
  capture,
  inputLabel,
  onPick,
  ...button
}: PickFileButtonProps) {
  const input = useRef<HTMLInputElement>(null);
  const isBusy = useIsBusy(button.busy, button.loading);
  return (
    <>
      <Button {...button} onClick={() => input.current?.click()} />
      <FileInput
        ref={input}
        aria-label={inputLabel}
        accept={accept}
        capture={capture}
        disabled={button.disabled || isBusy}
        onPick={([file]) => onPick(file)}
      />
    </>
  );
}
