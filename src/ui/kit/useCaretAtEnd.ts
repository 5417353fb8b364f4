import { type RefObject, useLayoutEffect } from 'react';

/** A text that opens in a box with the focus is written on: browsers put the caret before it. */
export function useCaretAtEnd(box: RefObject<HTMLTextAreaElement | null>): void {
  useLayoutEffect(() => {
    const text = box.current;
    // Something else may be selected by now.
    if (!text || text !== document.activeElement || text.selectionEnd > 0) return;
    text.setSelectionRange(text.value.length, text.value.length);
    text.scrollTop = text.scrollHeight;
  }, [box]);
}
