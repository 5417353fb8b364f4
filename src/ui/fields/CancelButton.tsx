import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { endingField } from '#/ui/kit/endingField.ts';
import { firstFieldIn } from '#/ui/kit/firstText.ts';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';

interface CancelButtonProps
  extends Pick<ButtonProps, 'ref' | 'size' | 'variant' | 'className' | 'disabled'> {
  /** A `useForm`. */
  form: { isBegun: boolean; discard: () => void };
  /** Closes the form. One that stays open has the button only while there is something to throw away. */
  onClose?: () => void;
}

/** Throws away what was typed into a form. `FormDialog` has its own. */
export function CancelButton({ form, onClose, ...look }: CancelButtonProps) {
  if (!onClose && !form.isBegun) return null;
  const cancel = (button: HTMLButtonElement) => {
    form.discard();
    if (onClose) onClose();
    else if (button.form && !hasTouchScreen()) firstFieldIn(button.form)?.focus();
  };
  return (
    <Button variant="ghost" {...look} {...endingField(cancel)}>
      Cancel
    </Button>
  );
}
