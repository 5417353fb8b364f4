/*
 * Tests search from opening to landing on the chosen page, first in the app itself, then with the
 * small apps of the search page. In the second group every source finds nothing by default, and a
 * test that needs results adds its own answers on top. Several tests hold an answer back with a
 * promise they resolve themselves, so the order of typing, answering and pressing Enter is fixed
 * and doesn't hang on the speed of the machine.
 */
import type { Page } from '@playwright/test';
import { addNewcomer } from '../newcomer.js';
import { keepTokens, openSession } from '../test.ts';
import { expect, expectAccessible, test } from './test.ts';

const field = (page: Page) => page.getByRole('combobox', { name: 'Search Ostrel' });
const options = (page: Page) => page.getByRole('listbox', { name: 'Results' }).getByRole('option');
/**
 * The option Enter would open. It is marked as selected while the focus stays in the text field.
 */
const active = (page: Page) => page.getByRole('option', { selected: true });

test('opens above any page and goes anywhere by keyboard', async ({ home }) => {
  await home.goto('/apps');
  const opener = home.getByRole('button', { name: 'Search or jump to…' });
  await opener.press('Control+k');
  await expect(field(home)).toBeFocused();
  await field(home).fill('hom');
  await expect(active(home)).toHaveText('Home');
  await expectAccessible(home);

  await home.keyboard.press('Escape');
  await expect(home.getByRole('dialog')).toHaveCount(0);
  await expect(opener).toBeFocused();
  await opener.click();
  // Nothing of the "hom" typed before Escape may be left.
  await expect(field(home)).toBeEmpty();
  await field(home).fill('hom');
  await home.keyboard.press('Enter');
  await expect(home).toHaveURL('/');
  await expect(home.getByRole('dialog')).toHaveCount(0);
});

test('text typed while the box is still loading appears in it', async ({ home }) => {
  const box = '**/SearchDialogFrame-*.js';
  const opener = home.getByRole('button', { name: 'Search or jump to…' });
  // First the script of the box fails to load: the dialog must still open, say so and let itself
  // be closed.
  await home.route(box, (route) => route.abort());
  await home.reload();
  await opener.press('Control+k');
  await home.getByText('This part could not be shown.').waitFor();
  await home.getByRole('button', { name: 'Close' }).click();

  // The function given to a promise runs at once, so answer already holds the real resolve before
  // any request can wait for it.
  let answer = () => {};
  const typed = new Promise<void>((resolve) => {
    answer = resolve;
  });
  await home.unroute(box);
  await home.route(box, async (route) => {
    await typed;
    await route.continue();
  });
  await home.reload();
  await opener.press('Control+k');
  // The script is still held back, so these keys are pressed before the field exists.
  await home.keyboard.type('hom');
  answer();
  await expect(field(home)).toHaveValue('hom');
  await expect(field(home)).toBeFocused();
});

test('is a separate page on a phone @phone', async ({ home }) => {
  await home.getByRole('link', { name: 'Search' }).tap();
  await expect(home).toHaveTitle('Search — Ostrel');
  await expect(field(home)).not.toBeFocused();
  await field(home).fill('hom');
  await expectAccessible(home);
  await options(home).first().tap();
  await expect(home).toHaveURL('/');
});

test.describe('with apps to search', () => {
  test.beforeEach(async ({ home, openPieces }) => {
    // Playwright asks the route added last first, so a test can answer for some addresses and
    // leave the others to this one.
    await home.route('**/find/*', (route) => route.fulfill({ json: [] }));
    await openPieces('search');
    await home.getByRole('button', { name: 'Search' }).click();
    // Each app loads its search part by itself. Waiting for the actions of all three apps that
    // have some keeps a test from typing too early.
    await expect(options(home)).toHaveText([/New chat/, /New recipe/, /Scan a bar/, /Add a role/]);
  });

  test("answers the first key at once, and doesn't wait for a slow app", async ({
    home,
    timers,
  }) => {
    const asked: string[] = [];
    let answerSlowly = () => {};
    const slow = new Promise<void>((resolve) => {
      answerSlowly = resolve;
    });
    // Notes each request, and holds back only the answers for jobs.
    await home.route('**/find/*', async (route) => {
      const { pathname, search } = new URL(route.request().url());
      asked.push(pathname + search);
      if (pathname === '/find/jobs') await slow;
      await route.fulfill({ json: [pathname === '/find/jobs' ? 'Redaction' : 'Red soup'] });
    });

    // Must come before the first key, so that no time passes between the keys unless the test says
    // so.
    await timers.hold();
    await home.keyboard.press('r');
    // Places and actions with an "r" in them are known without a request, so they appear before
    // any source has answered.
    const atOnce = [
      /^Grocery/,
      /^Recipes/,
      /^Prices/,
      /^Administration/,
      /New recipe/,
      /Scan a barcode/,
      /Add a role/,
    ];
    await expect(options(home)).toHaveText([...atOnce, /Ask Ostrel “r”/]);
    await home.keyboard.press('e');
    await home.keyboard.press('d');
    await expect(options(home).last()).toContainText('Ask Ostrel “red”');
    // Recipes have answered by now and are shown, while jobs are still waiting.
    await timers.pass(200);
    await expect(options(home)).toHaveText([/^Red soup/, /Ask Ostrel “red”/]);
    await expect(active(home)).toContainText('Red soup');

    // The question is selected, and stays selected when results arrive above it.
    await home.keyboard.press('ArrowUp');
    // Arrow up went from the first option round to the last.
    answerSlowly();
    await expect(options(home)).toHaveText([/^Red soup/, /^Redaction/, /Ask Ostrel “red”/]);
    // The question moved from second to third place, so the selection has to follow the option and
    // not its position.
    await expect(active(home)).toContainText('Ask Ostrel “red”');
    // Nothing was asked for "r" or "re". The requests may arrive in either order, hence the
    // sorting.
    expect(asked.sort()).toEqual(['/find/jobs?q=red', '/find/recipes?q=red']);

    await home.keyboard.press('Enter');
    await expect(home.getByRole('status')).toHaveText('/chat {"kind":"draft","text":"red"}');
  });

  test('Enter waits for what is found for the whole word, and leaves that of its beginning', async ({
    home,
  }) => {
    let answer = () => {};
    const asked = new Promise<void>((resolve) => {
      answer = resolve;
    });
    await home.route('**/find/recipes*', async (route) => {
      const word = new URL(route.request().url()).searchParams.get('q');
      // "sou" is answered at once with Sourdough, "soup" only after Enter has been pressed.
      if (word === 'soup') await asked;
      await route.fulfill({ json: [word === 'soup' ? 'Red soup' : 'Sourdough'] });
    });
    await field(home).fill('sou');
    await expect(active(home)).toContainText('Sourdough');
    await home.keyboard.type('p');
    // The only recipe found so far belongs to "sou". Opening it now would lead to the wrong page,
    // so Enter has to wait for the answer to "soup".
    await home.keyboard.press('Enter');
    answer();
    await expect(home.getByRole('status')).toContainText('/recipes/Red%20soup');
    // Places are found at once.
    await home.getByRole('button', { name: 'Search' }).click();
    await home.keyboard.type('stock');
    await home.keyboard.press('Enter');
    await expect(home.getByRole('status')).toContainText('/grocery/inventory');
  });

  test("reports when nothing matches, and when an app couldn't be searched", async ({ home }) => {
    await field(home).fill('zzz');
    const notes = home.getByRole('dialog').getByRole('status');
    await expect(notes).toHaveText('Nothing in your apps matches “zzz”.');
    // One source throws at this word. The dialog must stay usable and say that something is
    // missing.
    await field(home).fill('break');
    await expect(notes).toContainText('Some results could not be loaded.');
    await expectAccessible(home);
    // The note belongs to the query that failed and must go with it.
    await field(home).fill('gro');
    await expect(notes).toBeEmpty();
    await expect(active(home)).toHaveText('Grocery');
  });

  test('Enter right after opening runs the last used action', async ({ home }) => {
    const opener = home.getByRole('button', { name: 'Search' });
    await field(home).fill('stock');
    await options(home).first().click();
    await opener.click();
    await options(home).filter({ hasText: 'Add a role' }).click();
    // Leaves the page of the action again, so that its address at the end can only come from
    // pressing Enter.
    await home.goBack();

    // Checked in the very task that renders the box: nothing may be added after it.
    const firstOffer = await opener.evaluate(async (button: HTMLElement) => {
      const offer = () => document.querySelector('[role=option][aria-selected=true]');
      await new Promise((drawn) => {
        // The observer is called right after the script that changed the page, before the browser
        // takes up its next task. It resolves with the first selected option and stops watching.
        const watch = new MutationObserver(() => offer() && drawn(watch.disconnect()));
        watch.observe(document.body, { childList: true, subtree: true });
        // Pressed from within the page, once the observer is watching, since a press sent by the
        // test could be followed by more rendering before the test looks.
        button.click();
      });
      return offer()?.textContent;
    });
    expect(firstOffer).toContain('Add a role');
    await field(home).press('Enter');
    await expect(home.getByRole('status')).toContainText('/jobs');
  });

  test('offers the last opened results, only to the same user', async ({
    home,
    server,
    openPieces,
  }) => {
    const reopen = () => home.getByRole('button', { name: 'Search' }).click();
    const recent = home.getByRole('group', { name: 'Recent' }).getByRole('option');
    await field(home).fill('stock');
    await options(home).first().click();
    await reopen();
    await options(home).filter({ hasText: 'New recipe' }).click();
    await reopen();
    // The last one opened comes first. Label and hint are separate on screen but run together in
    // the text, as in "Stock" and "Grocery".
    await expect(recent).toHaveText(['New recipeGrocery', 'StockGrocery']);

    // Puts another user's session into the same browser, where anything the first user left behind
    // is still stored.
    await keepTokens(home, await openSession(home, server, await addNewcomer(server)));
    await openPieces('search');
    await reopen();
    // Waits for the four actions first, as the count of recent results would also be 0 before the
    // dialog is drawn.
    await expect(options(home)).toHaveCount(4);
    await expect(recent).toHaveCount(0);
  });
});
