/** Resolves just after the next frame. A hidden page renders none, so it continues after 100 ms. */
export const nextFrame = () =>
  new Promise<void>((resolve) => {
    globalThis.requestAnimationFrame?.(() => setTimeout(resolve));
    setTimeout(resolve, 100);
  });
