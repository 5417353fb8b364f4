/**
 * Calls `act` when the user comes back from another tab, window or app, or the network does, with how long they
 * were away, in milliseconds. Returns a function that ends this.
 */
export function whenBack(act: (away: number) => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  let wasHere = true;
  let lastHere = Date.now();
  const check = ({ type }: Event) => {
    const isHere = document.visibilityState === 'visible' && !/blur|offline/.test(type);
    const away = Date.now() - lastHere;
    if (wasHere || isHere) lastHere = Date.now();
    wasHere = isHere;
    if (isHere) act(away);
  };
  // Workers and tests have no window.
  const page = globalThis.window;
  page?.addEventListener('visibilitychange', check, { signal, capture: true });
  for (const event of ['focus', 'online', 'blur', 'offline'])
    page?.addEventListener(event, check, { signal });
  return () => over.abort();
}
