import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';

/** Whether a text field has the focus, which means that a phone's keyboard is open. */
export function useTextEntryFocus(onPhone: boolean): boolean {
  const { pathname } = useLocation();
  const [typing, setTyping] = useState(() => isTextEntry(document.activeElement));

  // biome-ignore lint/correctness/useExhaustiveDependencies: restarts when the path changes.
  useEffect(() => {
    if (!onPhone) return;
    // When a focused field disappears with its page, there is no event.
    setTyping(isTextEntry(document.activeElement));
    let pending: ReturnType<typeof setTimeout>;
    // While the focus moves from one field to another, nothing has it for a moment.
    const checkSoon = () => {
      clearTimeout(pending);
      pending = setTimeout(() => setTyping(isTextEntry(document.activeElement)));
    };
    const onFocusIn = ({ target }: FocusEvent) => {
      if (!isTextEntry(target)) return checkSoon();
      clearTimeout(pending);
      setTyping(true);
    };
    document.addEventListener('focusin', onFocusIn);
    document.addEventListener('focusout', checkSoon);
    return () => {
      clearTimeout(pending);
      document.removeEventListener('focusin', onFocusIn);
      document.removeEventListener('focusout', checkSoon);
    };
  }, [onPhone, pathname]);
  return onPhone && typing;
}

const wordlessInputs = ['button', 'checkbox', 'color', 'file', 'radio', 'range', 'reset', 'submit'];

function isTextEntry(element: EventTarget | null): boolean {
  if (element instanceof HTMLInputElement) return !wordlessInputs.includes(element.type);
  return (
    element instanceof HTMLTextAreaElement ||
    (element instanceof HTMLElement && element.isContentEditable)
  );
}
