import type { Page } from '@playwright/test';
import { expect, test } from '../test.ts';

const places = (page: Page) =>
  page.locator('[data-widget]').evaluateAll((widgets) =>
    widgets.flatMap((widget) => {
      const { x, y, width, height } = widget.getBoundingClientRect();
      return [x, y, width, height];
    }),
  );

test('widgets wait in the places that they had last time @everywhere', async ({ home }) => {
  const waiting = home.getByRole('status', { name: /^Loading/, includeHidden: true });
  await expect(home.locator('[data-widget]').first()).toBeVisible();
  await expect(waiting).toHaveCount(0);
  await expect
    .poll(() => home.evaluate(() => localStorage.getItem('ostrel:rooms')))
    .toContain('issues');
  // Only now does the grid know how high each is.
  await home.reload();
  await expect(home.locator('[data-widget]').first()).toBeVisible();
  await expect(waiting).toHaveCount(0);
  const before = await places(home);

  await home.route('**/api/v1/**', (route, request) =>
    request.url().includes('/iam/') ? route.fallback() : undefined,
  );
  await home.reload();
  await expect(waiting.first()).toBeVisible();
  const moved = (await places(home)).map((place, index) => Math.abs(place - (before[index] ?? 0)));
  // Half a pixel of each adds up.
  expect(Math.max(...moved)).toBeLessThan(8);
});
