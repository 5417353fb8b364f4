import { gzipSync } from 'node:zlib';
import type { Page, Response } from '@playwright/test';
import { signIn, test } from '../e2e/test.ts';
import { measured, median } from './measure.ts';

const runs = 7;

test('Start to the first signed-in screen', async ({ context, server }) => {
  // A page of its own: the tests' fixed clock would stand still here too.
  const page = await context.newPage();
  await signIn(page, server);
  const scripts = await scriptBytes(page);
  const starts: { screen: number; longestTask: number }[] = [];
  for (let run = 0; run < runs; run += 1) starts.push(await measureStart(page));

  measured('script before the screen, compressed', scripts / 1000, 'KB');
  measured('time to the screen', median(starts.map((start) => start.screen)), 'ms');
  measured('longest task', median(starts.map((start) => start.longestTask)), 'ms');
});

async function scriptBytes(page: Page): Promise<number> {
  const sizes: Promise<number>[] = [];
  const count = (response: Response) => {
    if (response.request().resourceType() !== 'script') return;
    sizes.push(response.body().then((body) => gzipSync(body).length));
  };
  page.on('response', count);
  await page.reload({ waitUntil: 'commit' });
  await page.locator('#ostrel-starting').waitFor({ state: 'detached' });
  page.off('response', count);
  return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
}

async function measureStart(page: Page): Promise<{ screen: number; longestTask: number }> {
  await page.reload({ waitUntil: 'commit' });
  return page.evaluate(
    () =>
      new Promise((resolve) => {
        let longestTask = 0;
        new PerformanceObserver((list) => {
          for (const task of list.getEntries()) longestTask = Math.max(longestTask, task.duration);
        }).observe({ type: 'longtask', buffered: true });
        const finishWhenShown = () => {
          if (document.getElementById('ostrel-starting'))
            return requestAnimationFrame(finishWhenShown);
          const screen = performance.now();
          setTimeout(() => resolve({ screen, longestTask }), 300);
        };
        requestAnimationFrame(finishWhenShown);
      }),
  );
}
