import { type Ref, type RefObject, useImperativeHandle, useLayoutEffect } from 'react';

/**
 * For a text area, whose parent may have a `ref` to it as well. A text that opens there with the focus is written on:
 * browsers put the caret before it.
 */
export function useTextBox(
  box: RefObject<HTMLTextAreaElement | null>,
  ref: Ref<HTMLTextAreaElement> | undefined,
): void {
  useImperativeHandle<HTMLTextAreaElement | null, HTMLTextAreaElement | null>(
    ref,
    () => box.current,
    [box],
  );
  useLayoutEffect(() => {
    const text = box.current;
    // Something else may be selected by now.
    if (!text || text !== document.activeElement || text.selectionEnd > 0) return;
    text.setSelectionRange(text.value.length, text.value.length);
    text.scrollTop = text.scrollHeight;
  }, [box]);
}
