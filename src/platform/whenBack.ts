/**
 * Calls `act` when the user comes back from another tab, window or app. Returns a function that ends this.
 */
export function whenBack(act: () => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  window.addEventListener('visibilitychange', act, { signal, capture: true });
  window.addEventListener('focus', act, { signal });
  return () => over.abort();
}
