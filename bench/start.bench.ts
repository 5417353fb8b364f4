/*
 * Measures how soon the app can be used: on a reload, on a first visit over a slow network, on the
 * first Home, and on a press in the sidebar. For the starts, `watchStart` runs in the page before
 * its own scripts and leaves a promise on `window`, which `startOf` awaits from the test. It must
 * therefore be added before the navigation that is measured. The presses are timed by
 * `openByPress`, also inside the page, so that the test's own delays don't count.
 */
import type { Page } from '@playwright/test';
import { frameBound, measured, median } from './measure.ts';
import { signIn, test } from './test.ts';

/**
 * An odd number, so that the median is the one in the middle, the fourth of seven.
 */
const runs = 7;

// biome-ignore format: the sidebar's entries, in few lines.
const apps = [
  'Grocery', 'Meals', 'Shopping', 'Notes', 'Journal', 'Watch', 'Jobs', 'Exercise', 'Health',
  'Symptoms', 'Medicine', 'Sleep', 'Water', 'Time', 'Wallet', 'Issues', 'Home', 'New chat',
];

test('Start to the first signed-in screen', async ({ page, server }) => {
  await page.addInitScript(watchStart);
  await signIn(page, server);
  // This start is awaited but not counted: the runs below are all reloads.
  await startOf(page);
  const starts: Start[] = [];
  for (let run = 0; run < runs; run += 1) {
    // Returns as soon as the new document has replaced the old one, so `startOf` can't read the
    // promise of the previous run.
    await page.reload({ waitUntil: 'commit' });
    starts.push(await startOf(page));
  }

  measured('time to the shell', median(starts.map((start) => start.shell)), 'ms');
  measured("time to Home's widgets", median(starts.map((start) => start.widgets)), 'ms');
  measured('longest task', median(starts.map((start) => start.longestTask)), 'ms');
});

test('First visit on a phone network (1.6 Mbit/s, 150 ms, slow processor)', async ({
  page,
  server,
}) => {
  await page.addInitScript(watchStart);
  await signIn(page, server);
  await startOf(page);
  // Leaves the app, so that it can't load anything between the clearing of the cache and the
  // measured visit.
  await page.goto('/privacypolicy.html');
  const browser = await page.context().newCDPSession(page);
  await browser.send('Network.enable');
  await browser.send('Network.clearBrowserCache');
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  // Throughput is in bytes per second: 1,600,000 bits / 8 = 200,000.
  await browser.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: 150,
    downloadThroughput: 1_600_000 / 8,
    uploadThroughput: 750_000 / 8,
  });
  await page.goto('/', { waitUntil: 'commit' });
  const { shell, widgets } = await startOf(page);

  // The entry for the navigation is a PerformanceResourceTiming too, so the document itself is
  // included.
  const travelled = await page.evaluate(() =>
    performance
      .getEntries()
      .filter((entry) => entry instanceof PerformanceResourceTiming)
      .map(({ name, responseEnd, transferSize }) => ({ name, responseEnd, transferSize })),
  );
  // Adds up the responses that had ended by `until`; one still under way counts as nothing. Both
  // times start at the navigation, so they can be compared.
  const kilobytes = (until: number, kind = /./) =>
    travelled
      .filter(({ name, responseEnd }) => responseEnd <= until && kind.test(name))
      .reduce((sum, { transferSize }) => sum + transferSize / 1000, 0);
  measured('script up to the shell', kilobytes(shell, /\.js$/), 'KB', 160);
  measured("script up to Home's widgets", kilobytes(widgets, /\.js$/), 'KB', 300);
  measured('the same with styles, fonts and records', kilobytes(widgets), 'KB');
  measured('time to the shell', shell, 'ms');
  measured("time to Home's widgets", widgets, 'ms');
});

test('The first Home, until it is complete', async ({ page, server }) => {
  await page.addInitScript(watchStart);
  await signIn(page, server);
  await page.goto('/privacypolicy.html');
  const reads: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/api/')) reads.push(request.url());
  });
  await page.goto('/');
  await startOf(page);
  await page.waitForLoadState('networkidle');

  measured('reads', reads.length, 'requests');
  // Keeps every repeat but not the first request: a, b, a, a gives two.
  const again = reads.filter((url, index) => reads.indexOf(url) < index);
  // The sidebar polls the list of chats and the sample's running reply.
  const polls = again.filter((url) => /\/chat\/sessions(\/.*\/activity)?$/.test(url));
  measured("of these, Chat's polls", polls.length, 'requests');
  // With a bound of 0, a single repeated read is already too many.
  measured('of the others, made twice', again.length - polls.length, 'requests', 0);
});

test('Opening each app after prefetching: from the press to its screen', async ({
  page,
  server,
}) => {
  test.setTimeout(120_000);
  await signIn(page, server);
  let fetched = true;
  page.on('request', (request) => {
    fetched ||= request.url().endsWith('.js');
  });
  // Ends after a full two seconds without a request for a script. The listener sets `fetched`
  // again whenever one is made.
  while (fetched) {
    fetched = false;
    await page.waitForTimeout(2000);
  }

  for (const name of apps) {
    const link = page.getByRole('link', { name, exact: true }).first();
    measured(name, await link.evaluate(openByPress), 'ms', frameBound);
    await page.waitForTimeout(700);
  }
});

/** Runs in the page: until the screen is first painted. Its records may still be loading. */
async function openByPress(link: HTMLElement): Promise<number> {
  const text = () => document.querySelector('main')?.textContent;
  const before = text();
  const start = performance.now();
  link.click();
  // Waits at least one frame, then until the text is new and neither empty nor the loading notice.
  // The link must lead to a screen with another text, or this never ends.
  do await new Promise(requestAnimationFrame);
  while ([before, '', 'Loading…'].includes(text()));
  // A task that is queued in the frame's callbacks runs once that frame is painted.
  await new Promise((drawn) => setTimeout(drawn));
  return performance.now() - start;
}

/** In milliseconds since the navigation started. */
interface Start {
  shell: number;
  /** When every visible widget shows its records. */
  widgets: number;
  /**
   * Stays 0 if no task exceeds 50 ms, as browsers report only longer ones.
   */
  longestTask: number;
}

type Watched = typeof window & { start: Promise<Start> };

const startOf = (page: Page) =>
  page.waitForFunction(() => (window as Watched).start).then((start) => start.jsonValue());

/** Runs in the page, before its own scripts. */
function watchStart(): void {
  // Browsers keep 250 entries by default and drop later ones, which would make the sums of
  // kilobytes too small.
  performance.setResourceTimingBufferSize(2000);
  let longestTask = 0;
  new PerformanceObserver((list) => {
    for (const task of list.getEntries()) longestTask = Math.max(longestTask, task.duration);
  }).observe({ type: 'longtask', buffered: true });

  // Checks once per frame, so a time can be late by about one frame.
  const when = async (holds: () => boolean) => {
    while (!holds()) await new Promise(requestAnimationFrame);
    return performance.now();
  };
  // Leaves out what begins below the window's lower edge, so widgets further down don't delay the
  // result.
  const isOnView = (selector: string) =>
    [...document.querySelectorAll(selector)].some(
      (element) => element.getBoundingClientRect().top < innerHeight,
    );
  const watch = async () => {
    // Before the document is parsed, the element looked up next may not exist yet, and its absence
    // would pass for a finished shell.
    await when(() => document.readyState !== 'loading');
    const shell = await when(() => !document.getElementById('ostrel-starting'));
    // Needs an article as well, because an empty `main` shows no loading notice either.
    const widgets = await when(
      () => isOnView('main article') && !isOnView('main [role=status][aria-label^=Loading]'),
    );
    // Gives the observer time to report the last long tasks before `longestTask` is read.
    await new Promise((goOn) => setTimeout(goOn, 300));
    return { shell, widgets, longestTask };
  };
  (window as Watched).start = watch();
}
