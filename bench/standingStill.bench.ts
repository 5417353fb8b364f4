import type { Browser, Page } from '@playwright/test';
import { keepTokens, openSession } from '../e2e/test.ts';
import { walk, walks, watch } from '../e2e/walk.ts';
import { measured } from './measure.ts';
import { test } from './test.ts';

/** The layout shift that users hardly notice: on the first visit, and on every later one. */
const bounds = { first: 0.1, later: 0.05 };

const widths = [390, 1280];
const networks = [
  { name: 'phone network', latency: 150, megabits: 1.6 },
  { name: 'quick line', latency: 60, megabits: 50 },
];

/** How many pages are measured in parallel: they mostly wait for their network. */
const atOnce = 6;

interface Visit {
  when: keyof typeof bounds;
  where: string;
  /** The sum of all layout shifts without user input. */
  moved: number;
  /** A description of the largest one. */
  what: string;
}

for (const roots of walks) {
  test(`Standing still while loading: ${roots.join(', ')}`, async ({ browser, page, server }) => {
    test.setTimeout(1_800_000);
    await keepTokens(page, await openSession(page, server));
    const screens = await walk(page, roots, watch(page, server).rest);
    const results = new Map(screens.map((screen): [string, Visit[]] => [screen, []]));
    const toMeasure = screens.flatMap((screen) =>
      widths.flatMap((width) =>
        networks.map((network) => async () => {
          const visits = await visitTwice(browser, server, { screen, width, network });
          results.get(screen)?.push(...visits);
        }),
      ),
    );
    const takeTurns = async () => {
      for (let next = toMeasure.shift(); next; next = toMeasure.shift()) await next();
    };
    await Promise.all(Array.from({ length: atOnce }, takeTurns));
    for (const [screen, visits] of results) writeRows(screen, visits);
  });
}

/** Adds a row for the worst of the later visits, and one for each that is above its bound. */
function writeRows(screen: string, visits: Visit[]): void {
  const later = visits.filter(({ when }) => when === 'later');
  measured(screen, Math.max(...later.map(({ moved }) => moved)), 'moved', bounds.later);
  for (const { when, where, moved, what } of visits) {
    if (moved > bounds[when]) measured(`  ${where}, ${when}`, moved, 'moved', bounds[when], what);
  }
}

interface Case {
  screen: string;
  width: number;
  network: (typeof networks)[number];
}

/** Opens a screen twice, on a device that has never opened it before. */
async function visitTwice(
  browser: Browser,
  server: string,
  { screen, width, network }: Case,
): Promise<Visit[]> {
  const context = await browser.newContext({
    baseURL: server,
    viewport: { width, height: width < 768 ? 844 : 800 },
    isMobile: width < 768,
    hasTouch: width < 768,
  });
  const page = await context.newPage();
  await keepTokens(page, await openSession(page, server));
  await page.addInitScript(noteShifts);
  // Prefetching the other screens would make each of these visits seconds longer.
  await page.addInitScript(() => {
    window.requestIdleCallback = () => 0;
  });
  const { name, latency, megabits } = network;
  const line = await context.newCDPSession(page);
  await line.send('Network.enable');
  await line.send('Network.emulateNetworkConditions', {
    offline: false,
    latency,
    downloadThroughput: (megabits * 1_000_000) / 8,
    uploadThroughput: (megabits * 500_000) / 8,
  });

  const { rest } = watch(page, server);
  const quiet = watchRequests(page);
  const visits: Visit[] = [];
  for (const when of ['first', 'later'] as const) {
    await page.goto(screen, { waitUntil: 'commit' });
    await rest();
    await quiet();
    const shifts = await page.evaluate(() => (window as Watched).shifts);
    visits.push({
      when,
      where: `${width} px, ${name}`,
      moved: shifts.reduce((sum, { value }) => sum + value, 0),
      what: shifts
        .sort((one, other) => other.value - one.value)
        .slice(0, 3)
        .map(({ value, what }) => `${value.toFixed(2)} ${what}`)
        .join('; '),
    });
    await page.goto('/privacypolicy.html');
  }
  await context.close();
  return visits;
}

/** Returns a function that waits until no request has been pending for a second. */
function watchRequests(page: Page): () => Promise<void> {
  const underWay = new Set<unknown>();
  let quietSince = Date.now();
  const end = (request: unknown) => {
    underWay.delete(request);
    quietSince = Date.now();
  };
  page.on('request', (request) => underWay.add(request));
  page.on('requestfinished', end);
  page.on('requestfailed', end);
  // A stream of events never ends.
  page.on('response', (response) => {
    if (response.headers()['content-type']?.startsWith('text/event-stream'))
      end(response.request());
  });
  return async () => {
    quietSince = Date.now();
    const latest = Date.now() + 30_000;
    while (Date.now() < latest && (underWay.size > 0 || Date.now() - quietSince < 1000)) {
      await page.waitForTimeout(50);
    }
  };
}

type Watched = typeof window & { shifts: { value: number; what: string }[] };

interface LayoutShift extends PerformanceEntry {
  value: number;
  hadRecentInput: boolean;
  sources: { node: Node | null; previousRect: DOMRect; currentRect: DOMRect }[];
}

/** Runs in the page, before its own scripts: records each shift and what moved the most. */
function noteShifts(): void {
  const shifts: Watched['shifts'] = [];
  (window as Watched).shifts = shifts;
  const nameOf = (node: Node | null) => {
    const element = node instanceof Element ? node : node?.parentElement;
    if (!element) return 'what is gone';
    const text = element.getAttribute('aria-label') ?? element.textContent ?? '';
    return `<${element.localName}> "${text.trim().slice(0, 30)}"`;
  };
  new PerformanceObserver((list) => {
    for (const {
      value,
      hadRecentInput,
      sources,
      startTime,
    } of list.getEntries() as LayoutShift[]) {
      const [first] = sources;
      if (hadRecentInput || !first) continue;
      const { previousRect: from, currentRect: to } = first;
      const by = [to.x - from.x, to.y - from.y].map(Math.round).join(', ');
      const at = (startTime / 1000).toFixed(1);
      shifts.push({ value, what: `${nameOf(first.node)} by ${by} px at ${at} s` });
    }
  }).observe({ type: 'layout-shift', buffered: true });
}
