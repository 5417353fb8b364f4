let kept: { element: Element; place: number } | undefined;

const resizes = new ResizeObserver(() => {
  if (!kept?.element.isConnected) return;
  const { element, place } = kept;
  const moved = placeOnPage(element) - place;
  kept.place += moved;
  if (moved) scrollBy({ top: moved, behavior: 'instant' });
});

/** In px from the top of the page. */
export const placeOnPage = (element: Element): number =>
  element.getBoundingClientRect().top + scrollY;

/**
 * Whatever changes above an element, such as a sum or a notice, the page is scrolled by as much, so that the
 * element stays under the finger. `place` is where it belongs.
 */
export function holdPageAt(element: Element, place: number): void {
  const scroller = scrollerOf(element);
  if (scroller !== document.documentElement) {
    // There, the browser has chosen something to keep in place: it may have scrolled along with a row that moved.
    scroller?.scrollBy({ top: placeOnPage(element) - place, behavior: 'instant' });
    return;
  }
  kept = { element, place };
  // This also reports the present size.
  resizes.observe(document.body);
  // The browser would keep something else in place, if it is further up.
  document.documentElement.style.overflowAnchor = 'none';
}

export function letPageGo(): void {
  kept = undefined;
  resizes.disconnect();
  document.documentElement.style.overflowAnchor = '';
}

/** The page itself or, in a dialog or a sidebar, that; nothing for a notice that stays on view. */
function scrollerOf(element: Element): Element | undefined {
  const { position, overflowY } = getComputedStyle(element);
  if (/auto|scroll/.test(overflowY) || !element.parentElement) return element;
  return /fixed|sticky/.test(position) ? undefined : scrollerOf(element.parentElement);
}
