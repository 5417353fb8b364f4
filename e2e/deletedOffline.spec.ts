import { expect, test } from './test.ts';

/** The list of what has a page of its own, the start of that page's path, and what to press there. */
const deletions: [list: string, page: string, ...presses: string[]][] = [
  ['/grocery/recipes', '/grocery/recipes/', 'More recipe actions', 'Delete', 'Delete recipe'],
  ['/grocery/shopping', '/grocery/shopping/', 'More list actions', 'Delete list', 'Delete list'],
  ['/grocery/inventory', '/grocery/prepared', 'Delete record', 'Delete'],
  ['/journal', '/journal/entries/', 'Entry actions', 'Delete', 'Delete entry'],
  ['/watch', '/watch/orbit', 'Title actions', 'Delete title', 'Delete title'],
  ['/medicine', '/medicine/5a3b', 'Delete', 'Delete'],
  ['/exercise/workouts', '/exercise/workouts/', 'Delete workout', 'Delete workout'],
  ['/issues/backlog', '/issues/FLAT-', 'Delete issue', 'Delete issue'],
];

for (const [list, path, ...presses] of deletions)
  test(`without a network, the page of what is deleted is left: ${list}`, async ({
    signedIn: page,
  }) => {
    page.setDefaultTimeout(8000);
    await page.goto(list);
    const links = page.getByRole('main').locator(`a[href^="${path}"]:not([href$="/new"])`);
    const address = String(await links.first().getAttribute('href'));
    await links.first().click();
    await expect(page).toHaveURL(address);
    for (const [index, name] of presses.entries()) {
      const button = page.getByRole('button', { name, exact: true });
      const control = button.or(page.getByRole('menuitem', { name, exact: true })).last();
      await expect(control).toBeVisible();
      if (index === presses.length - 1) await page.context().setOffline(true);
      await control.click();
    }
    await expect(page).not.toHaveURL(address);
    await expect(page.locator(`main a[href="${address}"]`)).toHaveCount(0);
  });
