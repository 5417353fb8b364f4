import type { Page } from '@playwright/test';

/**
 * Gives the page a microphone that hums, from its next load on. The returned function counts how many
 * are still open.
 */
export async function plugInMicrophone(page: Page): Promise<() => Promise<number>> {
  await page.addInitScript(() => {
    const tracks: MediaStreamTrack[] = [];
    Reflect.set(
      window,
      'openMicrophones',
      () => tracks.filter((t) => t.readyState === 'live').length,
    );
    navigator.mediaDevices.getUserMedia = async () => {
      const context = new AudioContext();
      const output = context.createMediaStreamDestination();
      const hum = new OscillatorNode(context, { type: 'sawtooth' });
      hum.connect(output);
      hum.start();
      tracks.push(...output.stream.getTracks());
      return output.stream;
    };
  });
  return () => page.evaluate(() => Reflect.get(window, 'openMicrophones')());
}
