/** Just after the next frame is drawn. A hidden page draws none, and goes on without. */
export const nextFrame = () =>
  new Promise<void>((resolve) => {
    globalThis.requestAnimationFrame?.(() => setTimeout(resolve));
    setTimeout(resolve, 100);
  });
