import type { Page } from '@playwright/test';

/** Where each walk starts. It follows every link that stays under these paths, once per kind. */
export const walks = [
  ['/', '/dashboards/planning', '/apps', '/search', '/profile'],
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

/** The screens that only a button or a menu opens, by the screen that has it. */
const unlinked: Record<string, string[]> = {
  '/chat': ['skills'],
  '/grocery/recipes/:id': ['edit'],
  '/health/feelings': ['check-in'],
  '/jobs/roles/:id': ['apply'],
  '/symptoms/:id': ['new'],
  '/symptoms/:id/episodes/:id': ['draw'],
  '/time/settings': ['computer'],
};

/** The server answers "there is none" with a 404, which the browser logs. */
const mayBeAbsent = /\/(reflection|logo|fitness\/goal)(\?|$)/;

/** Watch must show this logo of its metadata's source, from that source. */
export const attribution = 'https://www.themoviedb.org/assets/';

export const computer = { width: 1280, height: 800 };

/** Opens every screen that can be reached by links from there, and returns their addresses. */
export async function walk(
  page: Page,
  roots: string[],
  rest: () => Promise<void>,
  check?: (screen: string) => Promise<void>,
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
    await check?.(screen);
  }
  return [...screens.values()];
}

/** An address without its ids, days and query: the page of one record stands for all. */
const kindOf = (link: string) =>
  pathOf(link)
    .replaceAll(/[^/]*\d[^/]*/g, ':id')
    .replace(/(?<=^\/watch\/)\w+-.*|(?<=^\/chat\/skills\/)[^/]+/, ':id');

const pathOf = (link: string) => link.replace(/[?#].*/, '');

/** Collects a page's logs, failed requests and requests to other hosts; `rest` waits for its rendering. */
export function watch(page: Page, server: string) {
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
    // Anything that is still fading in has too little contrast.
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
