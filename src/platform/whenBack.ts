const signsOfUser = ['pointermove', 'pointerdown', 'keydown'];
/** Long enough to have changed something on another device. */
const absence = 30_000;

/**
 * Calls `act` when the user comes back: from another tab, window or app, or from another device beside this
 * one. Returns a function that ends this.
 */
export function whenBack(act: () => void): () => void {
  const over = new AbortController();
  const { signal } = over;
  let seenAt = Date.now();
  const comeBack = () => {
    seenAt = Date.now();
    act();
  };
  const see = () => {
    if (Date.now() - seenAt > absence) comeBack();
    else seenAt = Date.now();
  };
  const first = { signal, capture: true, passive: true };
  for (const sign of signsOfUser) window.addEventListener(sign, see, first);
  window.addEventListener('visibilitychange', comeBack, first);
  window.addEventListener('focus', comeBack, { signal });
  return () => over.abort();
}
