/**
 * The `ref` of an element with `touch-action: none`, in which a finger draws or drags. Otherwise Chromium
 * takes a quick stroke for the start of a scroll, and ignores the next tap, wherever it is.
 */
export function fingerSurface(element: Element | null): void {
  element?.addEventListener('touchmove', (event) => event.preventDefault(), { passive: false });
}
