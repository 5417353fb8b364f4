import { type RefObject, useEffect } from 'react';

/**
 * The focused element may disappear or become disabled, for example when a device is signed out or a
 * form is saved. This moves the focus to a neighbour, so that it does not jump to the top of the page,
 * unless the screen itself focuses a better place at once.
 */
export function useFocusBesideRemoved(main: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const page = main.current;
    if (!page) return;
    let focused: Element | null = null;
    let path = '';
    const remember = ({ target }: FocusEvent) => {
      focused = target instanceof Element ? target : null;
      path = window.location.pathname;
    };
    let dialogs: MutationObserver | undefined;
    const observer = new MutationObserver((changes) => {
      if (!focused || (focused.isConnected && !focused.matches(':disabled'))) return;
      const gone = focused;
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
          stopBeside(place, page)?.focus({ preventScroll: true });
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
  }, [main]);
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

/** Without text fields, which would open the keyboard on a phone. */
const stops = 'a[href], button:enabled, summary';

/** The nearest link or button beside the place of a removed element, or else the section around it. */
function stopBeside({ parent, before }: Place, page: HTMLElement): HTMLElement | undefined {
  const start = before?.isConnected ? before : parent;
  const isAfter = (stop: Element) => {
    const position = start.compareDocumentPosition(stop);
    const isInside = position & Node.DOCUMENT_POSITION_CONTAINED_BY;
    return Boolean(position & Node.DOCUMENT_POSITION_FOLLOWING) && !(start === before && isInside);
  };
  let part = parent instanceof HTMLElement && parent.isConnected ? parent : page;
  while (true) {
    const found = [...part.querySelectorAll<HTMLElement>(stops)].filter(isVisible);
    if (found.length) return found.find(isAfter) ?? found.at(-1);
    // A section may have been hidden together with its last entry.
    if ((part.matches('main, section') && isVisible(part)) || !part.parentElement) break;
    part = part.parentElement;
  }
  part.tabIndex = -1;
  return part;
}

const isVisible = (element: Element) => element.checkVisibility({ visibilityProperty: true });
