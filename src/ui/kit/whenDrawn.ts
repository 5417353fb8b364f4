/** A `ref` that scrolls a new element into view. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}

/** A `ref` that focuses an element which replaces the focused control. */
export function takeFocus(element: HTMLElement | null): void {
  element?.focus({ preventScroll: true });
}
