import type { Locator, Page } from '@playwright/test';
import { signIn, test as withSampleApps } from '../e2e/shell/test.ts';
import { measured } from './measure.ts';

/** A dashboard as full as it can be, with widgets of every width. */
const home = Array.from({ length: 64 }, (_, index) => ({
  widget: 'chat/project-chats',
  option: `p${index + 1}`,
  w: [4, 8, 6, 6, 12, 4, 4, 4][index % 8],
}));

/** Without the clock of the other tests, which stands still. */
const test = withSampleApps.extend({
  page: async ({ context }, use) => use(await context.newPage()),
});

test('Moving and resizing among 64 widgets', async ({ page, server }) => {
  await page.route('**/me/dashboards', (route) =>
    route.fulfill({ json: { data: { version: 2, home, dashboards: [] } } }),
  );
  await signIn(page, server);
  await page.getByRole('button', { name: 'Edit', exact: true }).click();

  const surface = page.getByRole('button', { name: 'Move Chats in Project 3', exact: true });
  const edge = page.getByRole('slider', {
    name: 'Width (right edge) of Chats in Project 3',
    exact: true,
  });
  // Until everything that is fetched while the page is idle is here.
  await surface.hover();
  await page.waitForLoadState('networkidle');

  const frames = {
    moving: await framesWhile(page, () => drag(page, surface, { x: -300, y: 500 })),
    resizing: await framesWhile(page, () => drag(page, edge, { x: 400, y: 0 })),
  };
  for (const [what, times] of Object.entries(frames)) {
    const late = times.filter((time) => time > 16).length;
    measured(`${what}, longest frame`, Math.max(...times), 'ms');
    measured(`${what}, over 16 ms among ${times.length}`, late, 'frames');
  }
});

/** Takes hold of an element and moves it there and back, about as fast as a hand. */
async function drag(page: Page, element: Locator, by: { x: number; y: number }): Promise<void> {
  await element.hover();
  const box = await element.boundingBox();
  if (!box) return;
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  await page.mouse.down();
  for (let step = 1; step <= 120; step += 1) {
    const part = Math.sin((step / 120) * Math.PI);
    await page.mouse.move(x + part * by.x, y + part * by.y);
    await page.waitForTimeout(8);
  }
  await page.mouse.up();
}

interface TraceEvent {
  name: string;
  tid: number;
  /** In microseconds. */
  ts: number;
  /** The work itself, without waiting for other programs. */
  tdur?: number;
}

/** How long the page's main thread works for each frame while `act` runs, in milliseconds. */
async function framesWhile(page: Page, act: () => Promise<void>): Promise<number[]> {
  const browser = page.context().browser();
  await browser?.startTracing(page, {
    categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline'],
  });
  await act();
  const trace: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser?.stopTracing()));
  const events = trace.traceEvents.sort((one, other) => one.ts - other.ts);
  const mainThread = events.find(({ name }) => name === 'BeginCommitCompositorFrame')?.tid;
  const frames = [0];
  for (const { name, tid, tdur = 0 } of events) {
    if (tid !== mainThread) continue;
    if (name === 'RunTask') frames.push((frames.pop() ?? 0) + tdur / 1000);
    if (name === 'BeginCommitCompositorFrame') frames.push(0);
  }
  return frames;
}
