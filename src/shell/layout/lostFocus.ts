import { type RefObject, useEffect } from 'react';

/**
 * What has the focus may go: a device that was signed out, a form that was sent. The keyboard then
 * goes on beside it and not at the page's top, unless the screen names a better place at once.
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
    const observer = new MutationObserver((changes) => {
      if (!focused || focused.isConnected || document.activeElement !== document.body) return;
      const gone = focused;
      focused = null;
      const place = changes.find(
        ({ target, removedNodes }) =>
          target.isConnected && [...removedNodes].some((node) => node.contains(gone)),
      );
      // Another page is begun from its start.
      if (!place || path !== window.location.pathname) return;
      requestAnimationFrame(() => {
        if (document.activeElement !== document.body) return;
        stopBeside(place, page)?.focus({ preventScroll: true });
      });
    });
    page.addEventListener('focusin', remember);
    observer.observe(page, { childList: true, subtree: true });
    return () => {
      page.removeEventListener('focusin', remember);
      observer.disconnect();
    };
  }, [main]);
}

/** No text box: on a phone its keyboard would open. */
const stops = 'a[href], button:enabled, summary';

/** What can be pressed next to where something was: the next in the smallest part that has any. */
function stopBeside({ target, previousSibling }: MutationRecord, page: Element) {
  const before = previousSibling?.isConnected ? previousSibling : null;
  const isAfter = (stop: Element) => {
    const position = (before ?? target).compareDocumentPosition(stop);
    const isInside = position & Node.DOCUMENT_POSITION_CONTAINED_BY;
    return Boolean(position & Node.DOCUMENT_POSITION_FOLLOWING) && !(before && isInside);
  };
  let part = target instanceof Element && target.isConnected ? target : page;
  while (true) {
    const found = [...part.querySelectorAll<HTMLElement>(stops)].filter((stop) =>
      stop.checkVisibility({ visibilityProperty: true }),
    );
    if (found.length) return found.find(isAfter) ?? found.at(-1);
    if (part === page || !part.parentElement) return undefined;
    part = part.parentElement;
  }
}
