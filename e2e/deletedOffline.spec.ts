/*
 * Deletes things in the browser while the network is off and follows what becomes of them once it
 * is back. Each row of a table drives the same steps: open the first link of a list, delete it
 * offline, see it gone, then have the server refuse and see it return. The other tests cover a
 * return to the deleted page, and a company that was written to around its deletion, where the
 * outcome depends on who wrote.
 */
import { failRequests, requestElsewhere } from './requests.ts';
import { expect, test } from './test.ts';

const headaches = '/symptoms/5a3b1e00-0000-4000-8000-000000000510';

/** The list of what has a page of its own, the start of that page's path, and what to press there. */
const deletions: [list: string, page: string, ...presses: string[]][] = [
  ['/grocery/recipes', '/grocery/recipes/', 'More recipe actions', 'Delete', 'Delete recipe'],
  ['/journal', '/journal/entries/', 'Entry actions', 'Delete', 'Delete entry'],
  ['/medicine', '/medicine/5a3b', 'Delete', 'Delete'],
  ['/notes', '/notes/documents/', 'Actions for The move', 'Move to trash'],
  [headaches, `${headaches}/episodes/`, 'Delete episode', 'Delete'],
  ['/watch', '/watch/orbit', 'Title actions', 'Delete title', 'Delete title'],
];

for (const [list, path, ...presses] of deletions)
  test(`what is deleted without a network is left and gone, and back if that is refused: ${list}`, async ({
    signedIn: page,
  }) => {
    await page.goto(list);
    // The form for a new entry can share the path's start, as /grocery/recipes/new does, and there
    // is nothing to delete on it.
    const links = page.getByRole('main').locator(`a[href^="${path}"]:not([href$="/new"])`);
    // Read before the click, since the link leaves the view with the list and is looked for again
    // below.
    const address = String(await links.first().getAttribute('href'));
    await links.first().click();
    for (const [index, name] of presses.entries()) {
      const button = page.getByRole('button', { name, exact: true });
      // The page and its dialog can both have a button of the same name, as with the two presses
      // of "Delete" for a medicine. The last one in document order is then the dialog's.
      const control = button.or(page.getByRole('menuitem', { name, exact: true })).last();
      await expect(control).toBeVisible();
      // Everything up to the confirmation still has a network, so only the deletion itself has to
      // wait.
      if (index === presses.length - 1) await page.context().setOffline(true);
      await control.click();
    }
    await expect(page).toHaveURL(list);
    const listed = page.getByRole('main').locator(`a[href="${address}"]`);
    await expect(listed).toHaveCount(0);

    // Must stand before the network returns, or the waiting deletion could reach the server and
    // succeed.
    await failRequests(page, 'DELETE /**', { status: 500 });
    await page.context().setOffline(false);
    await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
    await expect(listed.first()).toBeVisible();
    await expect(page.getByText('once you are back online')).toBeHidden();
  });

test('who has gone back to the page of what was deleted without a network is told that it is gone', async ({
  signedIn: page,
}) => {
  await page.goto('/medicine');
  await page.getByRole('main').locator('a[href^="/medicine/5a3b"]').first().click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page).toHaveURL('/medicine');
  // Leads back to the medicine only if the deletion stepped back in the history rather than adding
  // the list as a new entry.
  await page.goForward();
  await page.context().setOffline(false);
  await expect(page.getByText('This medicine could not be found.')).toBeVisible();
});

for (const writer of ['another device', 'the same user'] as const)
  test(`what ${writer} wrote in a company before its deletion reached the server`, async ({
    signedIn: page,
  }) => {
    await page.goto('/jobs/companies');
    await page.getByRole('main').locator('a[href^="/jobs/companies/"]').first().click();
    const notes = page.getByLabel('Notes');
    await notes.waitFor();
    const company = new URL(page.url()).pathname;
    await page.context().setOffline(true);
    // The user's own note waits together with the deletion, and must not count as a change from
    // somewhere else.
    if (writer === 'the same user') await notes.fill('They answered');
    await page.getByRole('button', { name: 'Remove company' }).click();
    await page.getByRole('button', { name: 'Delete company' }).click();
    await expect(page).toHaveURL('/jobs/companies');
    if (writer === 'another device') {
      // Written after the deletion was pressed but before it can be sent, so the deletion meets a
      // version that the page has never seen.
      await requestElsewhere(page, `PATCH ${company}` as '/', { notes: 'They answered' });
    }
    await page.context().setOffline(false);
    const question = page.getByText('This was changed somewhere else since.');
    if (writer === 'another device') {
      await expect(question).toBeVisible();
      await page.getByRole('button', { name: 'Retry' }).click();
    }
    // A refused read counts as gone, so the poll ends when the company can't be fetched any more.
    const isThere = () =>
      requestElsewhere(page, `GET ${company}` as '/').then(Boolean, () => false);
    await expect.poll(isThere).toBe(false);
    await expect(question).toBeHidden();
  });
