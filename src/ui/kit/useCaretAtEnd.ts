import { type Ref, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from 'react';

/**
 * A `ref` for a text area, beside that of its parent. A text that opens there with the focus is written on: browsers
 * put the caret before it.
 */
export function useCaretAtEnd(
  parent: Ref<HTMLTextAreaElement> | undefined,
): RefObject<HTMLTextAreaElement | null> {
  const box = useRef<HTMLTextAreaElement>(null);
  useImperativeHandle<HTMLTextAreaElement | null, HTMLTextAreaElement | null>(
    parent,
    () => box.current,
    [],
  );
  useLayoutEffect(() => {
    const text = box.current;
    // Something else may be selected by now.
    if (!text || text !== document.activeElement || text.selectionEnd > 0) return;
    text.setSelectionRange(text.value.length, text.value.length);
    text.scrollTop = text.scrollHeight;
  }, []);
  return box;
}
