import type { Page } from '@playwright/test';
import { accessibilityFindings, expect, test } from './test.ts';

/** Where each walk begins. It follows every link that stays under these paths, once for each kind. */
const walks = [
  ['/', '/apps', '/search', '/profile'],
  ['/chat'],
  ['/grocery'],
  ['/meals'],
  ['/shopping', '/wallet'],
  ['/notes', '/journal'],
  ['/watch'],
  ['/jobs'],
  ['/exercise'],
  ['/health'],
  ['/symptoms'],
  ['/medicine'],
  ['/sleep', '/water'],
  ['/time'],
  ['/issues'],
];

/** The screens that only a button or a menu opens, under the screen that has it. */
const unlinked: Record<string, string[]> = {
  '/chat': ['skills'],
  '/grocery/recipes/:id': ['edit'],
  '/health/feelings': ['check-in'],
  '/jobs/roles/:id': ['apply'],
  '/symptoms/:id': ['new'],
  '/symptoms/:id/episodes/:id': ['draw'],
  '/time/settings': ['computer'],
};

/** Forms and menus that can be used while nothing can be read. */
const needNoReads = /^\/(search|grocery\/(recipes\/new|inventory\/scan)|watch\/find)$/;

/** The server says "there is none" with a 404, which the browser logs. */
const mayBeAbsent = /\/(reflection|logo|fitness\/goal)(\?|$)/;

/** Watch must show this logo of its metadata's source, from that source. */
const attribution = 'https://www.themoviedb.org/assets/';

const computer = { width: 1280, height: 800 };
const narrowPhone = { width: 360, height: 740 };

test.describe.configure({ timeout: 600_000 });

test.beforeEach(({ page }) => page.route(`${attribution}**`, (route) => route.abort()));

for (const roots of walks) {
  test(`every screen under ${roots.join(', ')} is sound, and says when its reads fail`, async ({
    signedIn: page,
    server,
  }) => {
    const { faults, rest } = watch(page, server);
    const screens = await walk(page, roots, rest, async (screen) => {
      for (const size of [computer, narrowPhone]) {
        await page.setViewportSize(size);
        await rest();
        faults.push(...(await layoutFaults(page)), ...(await accessibilityFindings(page)));
        expect.soft(faults.splice(0), `${screen} at ${size.width} px`).toEqual([]);
      }
    });

    await page.route('**/api/v1/**', (route, request) =>
      /\/iam\/(health|auth\/.*|user\/me)$/.test(request.url()) ? route.fallback() : route.abort(),
    );
    for (const screen of screens.filter((screen) => !needNoReads.test(screen))) {
      await page.goto(screen);
      await expect.soft(page.getByRole('main'), screen).toContainText(/could( not|n.t)/i);
      expect.soft(await layoutFaults(page), `${screen}, failing`).toEqual([]);
    }
  });

  test(`every screen under ${roots.join(', ')} is sound for who has no records`, async ({
    newcomer: page,
    server,
  }) => {
    const { faults, rest } = watch(page, server);
    await walk(page, roots, rest, async (screen) => {
      await page.setViewportSize(narrowPhone);
      await rest();
      faults.push(...(await layoutFaults(page)), ...(await accessibilityFindings(page)));
      expect.soft(faults.splice(0), screen).toEqual([]);
    });
  });
}

async function walk(
  page: Page,
  roots: string[],
  rest: () => Promise<void>,
  check: (screen: string) => Promise<void>,
): Promise<string[]> {
  const screens = new Map(roots.map((root) => [kindOf(root), root]));
  const isInside = (link: string) => roots.includes(/^\/[^/?#]*/.exec(link)?.[0] ?? '');
  for (const screen of screens.values()) {
    await page.setViewportSize(computer);
    await page.goto(screen);
    await rest();
    const links = await page
      .locator('a[href^="/"]')
      .evaluateAll((all) => all.map((link) => link.getAttribute('href') ?? ''));
    const below = (unlinked[kindOf(screen)] ?? []).map((name) => `${pathOf(screen)}/${name}`);
    for (const link of [...links.filter(isInside), ...below]) {
      if (!screens.has(kindOf(link))) screens.set(kindOf(link), link);
    }
    await check(screen);
  }
  return [...screens.values()];
}

/** An address without its ids, days and query: one record's page stands for all. */
const kindOf = (link: string) =>
  pathOf(link)
    .replaceAll(/[^/]*\d[^/]*/g, ':id')
    .replace(/(?<=^\/watch\/)\w+-.*|(?<=^\/chat\/skills\/)[^/]+/, ':id');

const pathOf = (link: string) => link.replace(/[?#].*/, '');

/** Gathers what a page logs, is refused and asks of other hosts; `rest` waits until it is drawn. */
function watch(page: Page, server: string) {
  const faults: string[] = [];
  const unanswered = new Set<unknown>();
  page.on('pageerror', (error) => faults.push(error.message));
  page.on('console', (line) => {
    const { url } = line.location();
    const isExpected =
      url.startsWith(attribution) || (mayBeAbsent.test(url) && /404/.test(line.text()));
    if (line.type() === 'error' && !isExpected) faults.push(`${line.text()} ${url}`);
  });
  page.on('request', (request) => {
    if (request.isNavigationRequest()) unanswered.clear();
    unanswered.add(request);
    const url = request.url();
    if (url.startsWith('http') && ![server, attribution].some((own) => url.startsWith(own)))
      faults.push(`asks ${url}`);
  });
  page.on('response', (response) => unanswered.delete(response.request()));
  page.on('requestfailed', (request) => unanswered.delete(request));

  const isDrawn = () =>
    !document.getElementById('ostrel-starting') &&
    // What still fades in has too little contrast.
    document
      .getAnimations()
      .every(
        ({ playState, effect }) =>
          playState !== 'running' || effect?.getTiming().iterations === Number.POSITIVE_INFINITY,
      ) &&
    !/Loading[^.\n]*(…|\.\.\.)/.test(document.querySelector('main')?.textContent ?? '');
  const rest = async () => {
    for (let calm = 0; calm < 3; ) {
      await page.waitForTimeout(50);
      calm = (await page.evaluate(isDrawn)) && unanswered.size === 0 ? calm + 1 : 0;
    }
  };
  return { faults, rest };
}

function layoutFaults(page: Page): Promise<string[]> {
  return page.evaluate(() => {
    const width = document.documentElement.scrollWidth;
    const broken = document.querySelector('main')?.textContent?.includes('could not be shown');
    return [width > innerWidth && `${width} px wide`, broken && 'could not be shown'].filter(
      (fault) => typeof fault === 'string',
    );
  });
}
