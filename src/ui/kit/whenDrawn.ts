/** A `ref` that scrolls a new element into view. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}

/** A `ref` that focuses an element which replaces the focused control. */
export function takeFocus(element: HTMLElement | null): void {
  element?.focus({ preventScroll: true });
}

/**
 * A `ref` for what opens above the page. When it closes around a focused field, the text cursor falls
 * back to the end of the page, and Safari would scroll there.
 */
export function removeLostCursor() {
  return () => {
    const selection = window.getSelection();
    if (selection?.anchorNode === document.body) selection.removeAllRanges();
  };
}
