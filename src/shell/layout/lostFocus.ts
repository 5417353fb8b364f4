import { type RefObject, useEffect } from 'react';

/**
 * What has the focus may go, or be disabled: a device that was signed out, a form that was saved.
 * The keyboard then goes on beside it and not at the page's top, unless the screen names a better
 * place at once.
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
      // The browser takes the focus off a disabled button a little later.
      const isLost = () => [document.body, gone, null].includes(document.activeElement);
      const place = (isLost() || isInDialog()) && placeOf(gone, changes);
      focused = null;
      if (!place) return;
      const goOn = () => {
        if (isInDialog()) return;
        dialogs?.disconnect();
        requestAnimationFrame(() => {
          // Another page is begun from its start.
          if (!isLost() || path !== window.location.pathname) return;
          stopBeside(place, page)?.focus({ preventScroll: true });
        });
      };
      // What asked for a deletion goes with the record, while the question is still open.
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

/** No text box: on a phone its keyboard would open. */
const stops = 'a[href], button:enabled, summary';

/** What can be pressed next to where something was, or else the section that it was in. */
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
    // A section may have folded away with its last entry.
    if ((part.matches('main, section') && isVisible(part)) || !part.parentElement) break;
    part = part.parentElement;
  }
  part.tabIndex = -1;
  return part;
}

const isVisible = (element: Element) => element.checkVisibility({ visibilityProperty: true });
