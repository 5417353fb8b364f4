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
  if (!scrollsWithPage(element)) return;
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

/** Not so in a dialog, the sidebar or a notice that stays on view. */
function scrollsWithPage(element: Element): boolean {
  const { position, overflowY } = getComputedStyle(element);
  if (/fixed|sticky/.test(position) || /auto|scroll/.test(overflowY)) return false;
  return !element.parentElement || scrollsWithPage(element.parentElement);
}
