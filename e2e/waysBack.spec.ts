/*
 * Checks what the browser's Back button and a reload do to pages, dialogs, menus, messages and
 * scroll positions. Several tests compare the index of the current history entry before and after
 * a task, which shows whether a finished form or dialog left an extra step behind. Others go back
 * once and check the address or what is in view. The tests wait for the new page to appear before
 * they read the index or go back, since navigation within the app may finish after the click.
 */
import type { Page } from '@playwright/test';
import { bodyOf, openNote, titleOf, treeOf } from './notes/pages.ts';
import { expect, test } from './test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const heading = (page: Page, name: string) =>
  page.getByRole('main').getByRole('heading', { name, exact: true });

/** The index of the current history entry. */
const step = (page: Page) => page.evaluate<number>('navigation.currentEntry.index');

/** Opens a recipe from the cookbook, and returns the history index of the cookbook. */
async function openRecipe(page: Page, name: string): Promise<number> {
  await page.goto('/grocery/recipes');
  await page.getByRole('link', { name, exact: true }).click();
  await expect(heading(page, name)).toBeVisible();
  // Opening the recipe added one entry, so the cookbook is the one before it: with the recipe at
  // index 3, this returns 2.
  return (await step(page)) - 1;
}

async function chooseMore(page: Page, action: string) {
  await button(page, 'More recipe actions').click();
  await page.getByRole('menuitem', { name: action }).click();
}

test('Back skips a page that was left for good @everywhere', async ({ signedIn: page }) => {
  const cookbook = await openRecipe(page, 'Lentil soup');
  await chooseMore(page, 'Edit');
  await button(page, 'Save changes').click();
  await expect(heading(page, 'Lentil soup')).toBeVisible();
  // Still just one step after the cookbook: the edit page did not stay in the history between
  // them.
  expect(await step(page)).toBe(cookbook + 1);

  await chooseMore(page, 'Delete');
  await button(page, 'Delete recipe').click();
  await expect(page.getByText('9 recipes in your cookbook')).toBeVisible();
  // Back at the cookbook's own entry, not at a new one after it, so Back can't lead to the deleted
  // recipe.
  expect(await step(page)).toBe(cookbook);
});

test('from a new shopping list, one Back leads to the lists @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/shopping');
  const lists = await step(page);
  await page.getByRole('button', { name: 'New list' }).first().click();
  await page.getByRole('dialog').getByLabel('Name').fill('For the salad');
  await page.getByRole('dialog').getByRole('button', { name: 'Create list' }).click();
  await expect(heading(page, 'For the salad')).toBeVisible();
  // One step in all: neither the dialog nor the creation of the list added another.
  expect(await step(page)).toBe(lists + 1);
});

test('a menu closes with its page, and its first opening by a key chooses as the next one @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/grocery/recipes');
  const [menu, user] = [page.getByRole('menu'), button(page, 'User menu')];
  // The first round is the menu's first opening on this page, the second a later one. Both must
  // focus the first item.
  for (const key of ['Enter', 'Space']) {
    await user.press(key);
    await expect(menu.getByRole('menuitem').first()).toBeFocused();
    await page.keyboard.press('Escape');
    await expect(menu).toBeHidden();
  }
  await page.getByRole('link', { name: 'Lentil soup', exact: true }).click();
  await expect(heading(page, 'Lentil soup')).toBeVisible();
  await user.click();
  await expect(menu).toBeVisible();
  // A single Back has to leave the recipe and close the menu that was open on it.
  await page.goBack();
  await expect(heading(page, 'Recipes')).toBeVisible();
  await expect(menu).toBeHidden();
});

test('a message from the previous page is only shown once', async ({ signedIn: page }) => {
  await openRecipe(page, 'Spinach and feta omelette');
  await page.getByRole('link', { name: 'Cook', exact: true }).click();
  await button(page, 'Finish and update stock').click();
  const told = page.getByText(/^Cooked\. Stock is updated/);
  await expect(told).toBeVisible();
  // The message belongs to the arrival from the cooking page, so loading the same entry again must
  // not repeat it.
  await page.reload();
  await expect(heading(page, 'Spinach and feta omelette')).toBeVisible();
  await expect(told).toBeHidden();
  // One step leads straight to the cookbook, so the cooking page is not in between.
  await page.goBack();
  await expect(page).toHaveURL('/grocery/recipes');
});

test('a double click on a link with a slow connection adds one step to the history', async ({
  signedIn: page,
}) => {
  await page.goto('/apps');
  // Delays each script by half a second, so that the second click lands while the first is still
  // waiting for the new page's code.
  await page.route('**/*.js', async (route) => {
    await new Promise((goOn) => setTimeout(goOn, 500));
    await route.continue();
  });
  await page.getByRole('main').getByRole('link', { name: 'Wallet' }).dblclick();
  await expect(heading(page, 'Wallet')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/apps');
});

test("after a reload, Back doesn't stop at a dialog that was open @phone", async ({
  signedIn: page,
}) => {
  await openRecipe(page, 'Lentil soup');
  await chooseMore(page, 'Delete');
  await expect(button(page, 'Delete recipe')).toBeVisible();
  await page.reload();
  await expect(heading(page, 'Lentil soup')).toBeVisible();
  await page.goBack();
  await expect(page).toHaveURL('/grocery/recipes');
});

test('on a busy phone, a reload with an open dialog still keeps its page @phone', async ({
  signedIn: page,
}) => {
  // Runs before the page's own scripts on every load, so the delay also applies after the reload.
  // The original function is bound to history because it fails when called without it.
  await page.addInitScript(() => {
    const go = history.go.bind(history);
    // Longer than the page waits for the browser's answer.
    history.go = (steps) => void setTimeout(go, 3300, steps);
  });
  await page.goto('/');
  await page.getByRole('link', { name: 'Apps', exact: true }).tap();
  await button(page, 'New dashboard').tap();
  await expect(page.getByRole('dialog')).toBeVisible();
  const there = await step(page);
  await page.reload();
  // The open dialog had a history entry of its own. After the reload the page steps back over it,
  // which takes at least 3.3 seconds here.
  await expect.poll(() => step(page)).toBe(there - 1);
  // Longer than the delay of 3.3 seconds, so a second step back that was already asked for would
  // have happened by now and left /apps.
  await page.waitForTimeout(3500);
  await expect(page).toHaveURL('/apps');
});

const longPages: [path: string, last: string][] = [
  ['/jobs/companies', 'Mendwell'],
  ['/notes', 'Days in town'],
];

for (const [path, last] of longPages) {
  test(`after Back, ${path} is scrolled as it was left`, async ({ signedIn: page }) => {
    await page.goto(path);
    const link = page.getByRole('main').getByRole('link', { name: last });
    await link.evaluate((row) => row.scrollIntoView({ block: 'center' }));
    // The link's distance from the top of the window, so it changes with scrolling. It is rounded
    // so that fractions of a pixel don't count.
    const place = async () => Math.round((await link.boundingBox())?.y ?? 0);
    const before = await place();
    await link.click();
    // Makes sure the page has really been left, as going back too early would leave from the wrong
    // entry.
    await expect(page).not.toHaveURL(path);
    await page.goBack();
    await expect.poll(place).toBe(before);
  });
}

test('after Back, a long note is not at its top again, though it is loaded anew', async ({
  signedIn: page,
}) => {
  const lines = Array.from({ length: 150 }, (_, number) => `Line ${number}`);
  await openNote(page, 'Bicycle', lines.join('\n\n'));
  const line = bodyOf(page).getByText('Line 100', { exact: true });
  await line.evaluate((paragraph) => paragraph.scrollIntoView({ block: 'center' }));
  await expect(titleOf(page)).not.toBeInViewport();
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  await expect(titleOf(page)).toHaveValue('Books');
  await page.goBack();
  await expect(line).toBeVisible();
  // A visible line may still lie outside the window, so the title's absence from view is what
  // shows that the note is not at its top.
  await expect(titleOf(page)).not.toBeInViewport();
});
