import { useId } from 'react';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';

/** A button whose title is both a tooltip and its description for assistive technology. */
export function TitledButton({ title, ...button }: ButtonProps) {
  const id = useId();
  return (
    <>
      <Button {...button} title={title} aria-describedby={title ? id : undefined} />
      {title && (
        <span id={id} className="visuallyHidden">
          {title}
        </span>
      )}
    </>
  );
}
