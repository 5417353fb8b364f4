import { nextFrame } from '#/platform/nextFrame.ts';
import { firstFieldIn, focusFirstText } from './firstText.ts';
import { hasTouchScreen } from './useDeviceClass.ts';

/** A `ref` that scrolls a new element into view. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}

/**
 * Scrolls an element to the middle, however far it is from what was pressed. Also a `ref` for a new notice.
 * What is around it may be drawn only then, and move it.
 */
export function bringOnView(element: Element | null | undefined, tries = 5): void {
  if (!element) return;
  // Safari and Firefox don't know the place of what is not drawn yet, until it is measured.
  const place = () => element.getBoundingClientRect().top;
  place();
  element.scrollIntoView({ block: 'center' });
  const reached = place();
  nextFrame().then(() => tries && place() !== reached && bringOnView(element, tries - 1));
}

/**
 * Whether a screen that has just loaded may focus its own field. Meanwhile the user may have begun to type in
 * a field elsewhere, or opened a dialog.
 */
export const isFocusFree = (): boolean =>
  !document.activeElement?.closest('input, textarea, select, [contenteditable], [role$=dialog]');

/** A `ref` for the field in which one types first on a new page, or for what is around it. */
export function takeFreeFocus(part: HTMLElement | null): void {
  if (part && isFocusFree() && !hasTouchScreen()) focusFirstText([part]);
}

/** The same for something new that already has a name: what is typed next replaces it. */
export function takeNewName(part: HTMLElement | null): void {
  const name = part && firstFieldIn(part);
  name?.setAttribute('data-typed-anew', 'true');
  name?.addEventListener('input', () => name.removeAttribute('data-typed-anew'), { once: true });
  takeFreeFocus(part);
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
