import { type RefObject, useEffect } from 'react';
import { firstFieldIn, isField } from '#/ui/kit/firstText.ts';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';

/**
 * The focused element may disappear or become disabled, for example when a device is signed out or a
 * form is saved. Then the focus moves to where the next thing is typed, or to the place beside, so that it
 * does not jump to the top of the page, unless the screen itself focuses a better place at once.
 */
export function useFocusBesideRemoved(column: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const page = column.current;
    if (!page) return;
    let focused: Element | null = null;
    let before: Element | null = null;
    let path = '';
    const remember = ({ target }: FocusEvent) => {
      before = focused;
      focused = target instanceof Element ? target : null;
      path = window.location.pathname;
    };
    let dialogs: MutationObserver | undefined;
    const observer = new MutationObserver((changes) => {
      if (!focused || (focused.isConnected && !focused.matches(':disabled'))) return;
      const gone = focused;
      const from = before;
      // The browser blurs a disabled button with a short delay.
      const isLost = () => [document.body, gone, null].includes(document.activeElement);
      const place = (isLost() || isInDialog()) && placeOf(gone, changes);
      focused = null;
      if (!place) return;
      const goOn = () => {
        if (isInDialog()) return;
        dialogs?.disconnect();
        requestAnimationFrame(() => {
          // On a new page, the focus starts at the top.
          if (!isLost() || path !== window.location.pathname) return;
          (fieldBefore(gone, from) ?? rowAt(place, page)).focus({ preventScroll: true });
        });
      };
      // The button for a deletion disappears with its record while the confirmation dialog is still open.
      dialogs?.disconnect();
      dialogs = new MutationObserver(goOn);
      dialogs.observe(document.body, { childList: true, subtree: true });
      goOn();
    });
    page.addEventListener('focusin', remember);
    observer.observe(page, { childList: true, subtree: true, attributeFilter: ['disabled'] });
    return () => {
      page.removeEventListener('focusin', remember);
      observer.disconnect();
      dialogs?.disconnect();
    };
  }, [column]);
}

const isInDialog = () => Boolean(document.activeElement?.closest('[role$=dialog]'));

interface Place {
  parent: Node;
  before: Node | null;
}

function placeOf(gone: Element, changes: readonly MutationRecord[]): Place | undefined {
  if (gone.isConnected && gone.parentNode) return { parent: gone.parentNode, before: gone };
  const removal = changes.find(
    ({ target, removedNodes }) =>
      target.isConnected && [...removedNodes].some((node) => node.contains(gone)),
  );
  return removal && { parent: removal.target, before: removal.previousSibling };
}

/** The field for the next entry, after a button that is disabled again because its form was sent. */
function fieldBefore(button: Element, before: Element | null): HTMLElement | null | undefined {
  // It may have closed with its form.
  if (!before?.isConnected) return null;
  // On a touch screen, the keyboard would cover what has just arrived.
  if (!isField(before) || hasTouchScreen()) return null;
  const form = before.closest('form') ?? before.parentElement?.parentElement;
  return form?.contains(button) ? firstFieldIn(form) : null;
}

const stops = 'a[href], button, input, select, textarea, summary';

/**
 * The row beside a removed element, or else the section around it. Never a button or link in it, which the
 * next Enter or Space would press.
 */
function rowAt({ parent, before }: Place, page: HTMLElement): HTMLElement {
  let part = parent instanceof HTMLElement && parent.isConnected ? parent : page;
  const rows = [...part.children].filter((row) => row.querySelector(stops) && isVisible(row));
  const isAfter = (row: Element) =>
    !before || before.compareDocumentPosition(row) === Node.DOCUMENT_POSITION_FOLLOWING;
  const row = rows.find(isAfter) ?? rows.at(-1);
  if (row instanceof HTMLElement) part = row;
  // A section may have been hidden or folded together with its last entry.
  while (!isVisible(part) && part.parentElement) part = part.parentElement;
  part = part.querySelector<HTMLElement>(':scope:is(details) > summary') ?? part;
  part.tabIndex = -1;
  return part;
}

const isVisible = (element: Element) => element.checkVisibility({ visibilityProperty: true });
