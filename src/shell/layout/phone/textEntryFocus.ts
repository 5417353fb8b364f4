import { useEffect, useState } from 'react';
import { useLocation } from 'react-router';

/** Whether what is typed now goes into the page, so that a phone's keyboard is open. */
export function useTextEntryFocus(onPhone: boolean): boolean {
  const { pathname } = useLocation();
  const [typing, setTyping] = useState(() => isTextEntry(document.activeElement));

  // biome-ignore lint/correctness/useExhaustiveDependencies: begins anew on every other path.
  useEffect(() => {
    if (!onPhone) return;
    // A field that went away with its page took the focus along without an event.
    setTyping(isTextEntry(document.activeElement));
    let pending: ReturnType<typeof setTimeout>;
    // Between two fields nothing has the focus for a moment.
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
