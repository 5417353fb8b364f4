/**
 * Calls `act` when the user comes back from another tab, window or app, or the network does. Returns a
 * function that ends this.
 */
export function whenBack(act: () => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  const check = () => document.visibilityState === 'visible' && act();
  // Workers and tests have no window.
  const page = globalThis.window;
  page?.addEventListener('visibilitychange', check, { signal, capture: true });
  for (const event of ['focus', 'online']) page?.addEventListener(event, check, { signal });
  return () => over.abort();
}
