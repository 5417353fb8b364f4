import type { Locator, Page } from '@playwright/test';
import { signIn, test as withSampleApps } from '../e2e/shell/test.ts';
import { framesWhile, measuredFrames } from './measure.ts';

/** A dashboard as full as it can be, with widgets of every width. */
const home = Array.from({ length: 64 }, (_, index) => ({
  widget: 'chat/project-chats',
  option: `p${index + 1}`,
  w: [4, 8, 6, 6, 12, 4, 4, 4][index % 8],
}));

/** Without the fixed clock of the other tests. */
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
  await surface.waitFor();
  // Until everything that is fetched while the page is idle has loaded.
  await page.waitForLoadState('networkidle');

  measuredFrames('moving', await framesOfDrag(page, surface, { x: -300, y: 500 }));
  measuredFrames('resizing', await framesOfDrag(page, edge, { x: 400, y: 0 }));
});

/** The frames while an element is dragged there and back, about as fast as by hand. */
async function framesOfDrag(
  page: Page,
  element: Locator,
  by: { x: number; y: number },
): Promise<number[]> {
  await element.hover();
  const box = await element.boundingBox();
  if (!box) throw new Error('Not on the page');
  const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
  return framesWhile(page, async () => {
    await page.mouse.down();
    for (let step = 1; step <= 120; step += 1) {
      const part = Math.sin((step / 120) * Math.PI);
      await page.mouse.move(x + part * by.x, y + part * by.y);
      await page.waitForTimeout(8);
    }
    await page.mouse.up();
  });
}
