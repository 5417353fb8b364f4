/*
 * Checks that content stays where it was on the last visit while parts of a screen load or fail to
 * load. A test lets the screen come to rest, which also stores its sizes in localStorage, measures
 * some elements, reloads under other conditions and measures again. The first visit has to be
 * complete before the reload, or there would be no stored sizes to build on. Shifts under 8 pixels
 * are accepted.
 */
import type { Locator, Page } from '@playwright/test';
import { headache } from '../health/symptomsSample.ts';
import { failRequests } from '../requests.ts';
import { expect, test } from '../test.ts';

/**
 * Hidden marks count too: getByRole would skip them by default, and a screen that is still loading
 * would pass for complete.
 */
const waits = (page: Page) =>
  page.getByRole('main').getByRole('status', { name: /^Loading/, includeHidden: true });

/** Waits until a screen is complete, and its sizes are stored for the next visit. */
async function rest(page: Page, room: string) {
  await expect(page.getByRole('main')).toContainText(/\w/);
  await expect(waits(page).or(page.getByText(/^Loading/))).toHaveCount(0);
  await expect
    .poll(() => page.evaluate(() => localStorage.getItem('ostrel:rooms')))
    .toContain(room);
}

/** Opens the screen again, with no answer to its requests. */
async function openUnanswered(page: Page) {
  // A handler that returns without answering leaves the request pending, which keeps the screen
  // loading. Requests to /iam/ go on as usual, so the user stays signed in.
  await page.route('**/api/v1/**', (route, request) =>
    request.url().includes('/iam/') ? route.fallback() : undefined,
  );
  await page.reload();
}

/**
 * Gives four numbers per element in page order, so that two measurements can be compared index by
 * index: [0, 100, 50, 20] and [0, 103, 50, 20] are 3 apart.
 */
const places = (all: Locator) =>
  all.evaluateAll((elements) =>
    elements.flatMap((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      return [x, y, width, height];
    }),
  );

/** The distance that the farthest one has moved; half a pixel of each adds up. */
const farthest = (from: number[], to: number[]) =>
  Math.max(...to.map((place, index) => Math.abs(place - (from[index] ?? 0))));

test('loading widgets keep their places from the last visit @everywhere', async ({ home }) => {
  const widgets = home.locator('[data-widget]');
  await rest(home, 'issues');
  const before = await places(widgets);
  await openUnanswered(home);
  await expect(waits(home).first()).toBeVisible();
  // Measured once and not polled, because the places must be right during loading, not just in the
  // end.
  expect(farthest(before, await places(widgets))).toBeLessThan(8);
});

test('widgets stand as usual in a window that is made wide', async ({ home }) => {
  const widgets = home.locator('[data-widget]');
  await rest(home, 'issues');
  const before = await places(widgets);
  await home.setViewportSize({ width: 700, height: 800 });
  await home.reload();
  // Makes sure that the narrow layout has stored its sizes as well, so that they could disturb the
  // wide one if the two were mixed up.
  await rest(home, 'mobile');
  await home.setViewportSize({ width: 1280, height: 800 });
  await expect.poll(async () => farthest(before, await places(widgets))).toBeLessThan(8);
});

test('content below a loading part is where it was on the last visit @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/meals');
  const below = page.getByRole('heading', { name: 'Quick meals' });
  await rest(page, 'Could not load meals for this day.');
  const before = await places(below);
  await openUnanswered(page);
  await expect(page.getByText(/^Loading/).first()).toBeVisible();
  expect(farthest(before, await places(below))).toBeLessThan(8);
});

for (const [screen, room, read, role, name] of [
  [headache, 'treatments.', '/health/symptoms/*/plan/days/*', 'button', 'Add Ibuprofen'],
  ['/shopping', 'month', '/wallet/shopping/month', 'link', 'Floor lamp'],
  ['/jobs/looking-for', 'flags', '/jobs/flags', 'button', 'Add a rule'],
  ['/health/feelings', 'open yesterday', '/health/feelings/reminders', 'button', 'Grateful'],
] as const) {
  test(`so is content below what could not be read: ${read} @everywhere`, async ({
    signedIn: page,
  }) => {
    await page.goto(screen);
    const below = page.getByRole('main').getByRole(role, { name }).first();
    await rest(page, room);
    const before = await places(below);
    // Set after the first measurement, so `before` describes the screen with this part read
    // successfully.
    await failRequests(page, read, { status: 500 });
    await page.reload();
    await expect(page.getByText(/^Could not load/)).toBeVisible();
    await expect.poll(async () => farthest(before, await places(below))).toBeLessThan(8);
  });
}
