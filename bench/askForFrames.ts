import type { Page } from '@playwright/test';

/**
 * Changes one pixel in every frame, until called with false. Otherwise, dozens of answers that change
 * nothing on screen would be added up as one frame; this way they show how long a frame has to wait.
 */
export const askForFrames = (page: Page, goesOn = true) =>
  page.evaluate((goesOn) => {
    document.getElementById('changing-pixel')?.remove();
    if (!goesOn) return;
    const pixel = document.body.appendChild(document.createElement('div'));
    pixel.id = 'changing-pixel';
    pixel.style.cssText = 'position: fixed; top: 0; width: 1px; height: 1px';
    const change = () => {
      pixel.style.background = pixel.style.background === 'black' ? 'white' : 'black';
      if (pixel.isConnected) requestAnimationFrame(change);
    };
    change();
  }, goesOn);
