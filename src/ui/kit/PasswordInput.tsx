/*
 * Renders a password field with a button that shows or hides its text. One state flag sets both
 * the input's type and the button's wording, and the id, given or generated, links the two.
 */
import { type ComponentPropsWithRef, type MouseEvent, useId, useState } from 'react';
import styles from './PasswordInput.module.css';

export function PasswordInput({
  id: givenId,
  ...rest
}: Omit<ComponentPropsWithRef<'input'>, 'type'>) {
  const [shown, setShown] = useState(false);
  const ownId = useId();
  const id = givenId ?? ownId;

  const flip = (event: MouseEvent<HTMLButtonElement>) => {
    // The button finds the input as the element just before it, so nothing may be rendered between
    // them.
    const box = event.currentTarget.previousElementSibling;
    setShown(!shown);
    if (!(box instanceof HTMLInputElement)) return;
    // Read now, while the old type is still in place, and restored a frame later.
    const { selectionStart, selectionEnd, selectionDirection } = box;
    // Changing the box's type drops its selection.
    requestAnimationFrame(() =>
      box.setSelectionRange(selectionStart, selectionEnd, selectionDirection ?? 'none'),
    );
  };

  return (
    <span className={styles.row}>
      <input
        autoCapitalize="off"
        spellCheck={false}
        {...rest}
        id={id}
        type={shown ? 'text' : 'password'}
      />
      <button
        type="button"
        className={styles.reveal}
        aria-label={shown ? 'Hide password' : 'Show password'}
        aria-controls={id}
        disabled={rest.disabled}
        onPointerDown={keepFocus}
        onMouseDown={keepFocus}
        onClick={flip}
      >
        {shown ? 'Hide' : 'Show'}
      </button>
    </span>
  );
}

/**
 * Cancelling the press's default keeps the focus, and so the caret, in the input.
 */
function keepFocus(event: { preventDefault(): void }) {
  event.preventDefault();
}
