/*
 * Measures the watch screens in two extremes: one series with a very long list of episodes, and a
 * library of thousands of titles. Both tests block outside requests and wait until script requests
 * have stopped before they record anything. Positions are read before the recording starts, and
 * the clicks go to those coordinates, so that no search of the page adds to the frames.
 */
import type { Page } from '@playwright/test';
import { utcToday } from '#/apps/watch/records.ts';
import type { Sample } from '#server/family.ts';
import { describeWork, sourceOf, workAt } from '#server/watch/catalogue.ts';
import { Library } from '#server/watch/library.ts';
import { works } from '#server/watch/works.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/** Waits for the other apps' screens, which are fetched in the first idle seconds. */
async function appsAreFetched(page: Page): Promise<void> {
  for (let isFetching = true; isFetching; ) {
    isFetching = await page.waitForRequest('**/*.js', { timeout: 3000 }).then(Boolean, () => false);
  }
}

const writeLongSeries: Sample = (services, userId) => {
  const work = { ...workAt({ external_id: 'lantern-courier' }), opens: -8500, seasons: [1200] };
  // Leaves 100 of the 1,200 episodes unwatched, and rates every fifth watched one, from the first
  // on: 220 in all.
  const episodes = Array.from({ length: 1100 }, (_, place) => ({
    season: 1,
    episode: place + 1,
    watched_on: utcToday(),
    rating: place % 5 ? null : 8,
  }));
  const title = describeWork(work, sourceOf(work), services.now());
  new Library(services, userId).add(title, { id: 'long', status: 'watching', episodes });
};

const writeManyTitles: Sample = (services, userId) => {
  const library = new Library(services, userId);
  const titles = works.map((work) => describeWork(work, sourceOf(work), services.now()));
  for (let place = 0; place < 3000; place += 1) {
    // Goes round the catalogue as often as needed; the number added to the name tells the copies
    // apart.
    const title = titles[place % titles.length];
    if (title) library.add({ ...title, name: `${title.name} ${place}` }, { labels: ['comfort'] });
  }
};

test('Watch with 1,200 episodes and slow answers', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeLongSeries);
  await signIn(page, server);
  await page.route('https://**', (route) => route.abort());
  await page.route('**/episodes', async (route) => {
    // Five times the pause between two clicks, so several ticks are made before the first is
    // answered.
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await route.continue();
  });
  await page.goto(new URL('/watch/long', page.url()).href);
  const checks = page.locator('[role=checkbox]');
  await checks.nth(5).evaluate((check) => check.scrollIntoView({ block: 'center' }));
  await appsAreFetched(page);
  const boxes = await Promise.all(
    Array.from({ length: 10 }, (_, place) => checks.nth(place).boundingBox()),
  );

  const ticking = await framesWhile(page, async () => {
    for (const box of boxes) {
      // A row without a box is skipped, and the count awaited below would then fall short of
      // 1,110.
      if (box) await page.mouse.click(box.x + 14, box.y + 14);
      await page.waitForTimeout(200);
    }
  });
  await page.getByRole('tab', { name: 'Episodes 1110/1200' }).waitFor();
  // The last answers may still be held back; their handlers are dropped without waiting, and their
  // errors are ignored.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
  measuredFrames('ticking', ticking);
});

test('Watch with 3,000 titles, 500 of them loaded', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeManyTitles);
  await signIn(page, server);
  await page.route('https://**', (route) => route.abort());
  await page.goto(new URL('/watch/search', page.url()).href);
  await appsAreFetched(page);
  const titles = page.locator('main li');
  // Nineteen clicks take the list from 25 to 500. Since `nth` counts from zero, `nth(25)` is the
  // first title of the second batch.
  for (let loaded = 25; loaded < 500; loaded += 25) {
    await page.getByText('Load more').click();
    await titles.nth(loaded).waitFor({ state: 'attached' });
  }
  const label = page.getByLabel('Personal label');

  // Each starts with all 500 rendered, as for a user who has scrolled through them.
  const scrollThrough = async () => {
    while ((await titles.count()) < 500) await titles.last().scrollIntoViewIfNeeded();
    // Also gives the field the focus, which the typing at the end relies on.
    await label.click();
    await page.waitForTimeout(500);
  };
  for (const view of ['List', 'Posters']) {
    await scrollThrough();
    const box = await page.getByText(view, { exact: true }).boundingBox();
    const switching = await framesWhile(page, async () => {
      if (box) await page.mouse.click(box.x + 10, box.y + 10);
      await page.waitForTimeout(500);
    });
    measuredFrames(`switching to “${view}”`, switching);
  }
  await scrollThrough();
  const typing = await framesWhile(page, () => page.keyboard.type('comfort', { delay: 150 }));
  measuredFrames('typing a label', typing);
});
