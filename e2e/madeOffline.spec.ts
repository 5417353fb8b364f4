/*
 * Checks that things made without a network are listed at the press of the button and become
 * usable once it is back. The tests open a form while online, cut the network in `saveOffline`
 * right before the last click, look for the new entry, and then call `goOnline` to see it open or
 * be enabled. Opening a form after the cut could fail for lack of its code.
 */
import type { Page } from '@playwright/test';
import { expect, test } from './test.ts';

test.use({ idleFetching: true });

/** Once its form is open: the code of that is here. */
async function saveOffline(page: Page, button: string) {
  await page.context().setOffline(true);
  await page.getByRole('button', { name: button, exact: true }).click();
}

const goOnline = (page: Page) => page.context().setOffline(false);

test('a new project of Chat is listed at the press, and opened once the server has it', async ({
  signedIn: page,
}) => {
  await page.goto('/chat');
  const project = page.getByRole('navigation', { name: 'Chat history' }).getByText('Boat');
  await page.getByRole('button', { name: 'New project' }).click();
  await page.getByLabel('Name').fill('Boat');
  await saveOffline(page, 'Save');
  await expect(project).toBeVisible();
  await goOnline(page);
  await project.click();
  await expect(page.getByRole('heading', { name: 'Boat', level: 1 })).toBeVisible();
});

test('new projects and types of issues are listed at the press', async ({ signedIn: page }) => {
  await page.goto('/issues/settings');
  // Ends online again, so the next call can open its own dialog. The label pattern takes any field
  // ending in ` name`, which lets one helper serve both dialogs.
  const add = async (button: string, name: string, save: string) => {
    await page.getByRole('main').getByRole('button', { name: button }).click();
    await page
      .getByRole('dialog')
      .getByLabel(/ name$/)
      .fill(name);
    await saveOffline(page, save);
    const row = page.getByRole('listitem').filter({ hasText: name });
    await expect(row).toBeVisible();
    // While the server doesn't have the entry, its row is seen but can't be used; `inert` tells
    // the two phases apart.
    await expect(row).toHaveJSProperty('inert', true);
    await goOnline(page);
    await expect(row).toHaveJSProperty('inert', false);
  };
  await add('New project', 'Boat', 'Create project');
  await add('Add issue type', 'Errand', 'Create type');
});

test('an uploaded icon is among the others at the press', async ({ signedIn: page }) => {
  await page.goto('/issues/settings');
  await page.getByRole('main').getByRole('button', { name: 'New project' }).click();
  await page.getByRole('button', { name: 'Open full icon picker' }).click();
  await page.getByRole('button', { name: 'Upload custom icon' }).click();
  const buffer = Buffer.from(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><circle r="9"/></svg>',
  );
  const file = { name: 'keel.svg', mimeType: 'image/svg+xml', buffer };
  await page.getByLabel('Choose icon file').setInputFiles(file);
  await saveOffline(page, 'Save icon');
  const icon = page.getByRole('button', { name: 'keel', exact: true });
  // Without `first()` this also demands that there is just one such button so far, as Playwright
  // refuses to assert on several.
  await expect(icon).toBeDisabled();
  await goOnline(page);
  // It is chosen, too, while the picker closes.
  await expect(icon.first()).toBeEnabled();
});
