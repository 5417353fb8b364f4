/*
 * Checks that keys pressed right after a button, link or menu item reach the right field, even
 * while requests are slow. Two loops turn lists into tests: they delay each request, open a path,
 * press their way to a field and type at once, without waiting for focus. Two further tests do
 * wait for focus, because they check that typing replaces a value or a selection. The last two
 * follow typed text through leaving, reloading and switching chats. The delay comes from Node's
 * timer, so it runs in the test process and not in the page.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { eczema } from './health/symptomsSample.ts';
import { holdRequests } from './requests.ts';
import { expect, test } from './test.ts';

/** Every request takes a while, as far from the server, and nothing was fetched before. */
const slowDown = (page: Page) =>
  page.route('**/*', async (route) => {
    // `fallback` hands the request on to handlers registered earlier, where `continue` would send
    // it straight to the network and skip them.
    await wait(150);
    await route.fallback();
  });

interface Place {
  path: string;
  /** What leads to the field: buttons, links, menu items. */
  presses: string[];
  /**
   * The exact label of the field; if several match, the first one in the document counts.
   */
  field: string;
}

/**
 * Path and presses together make the test's title, and Playwright rejects duplicate titles in a
 * file, so no two entries may share both.
 */
const places: Place[] = [
  { path: '/', presses: ['New page'], field: 'Note title' },
  { path: '/notes', presses: ['New page'], field: 'Note title' },
  { path: '/', presses: ['New chat'], field: 'Message Ostrel' },
  { path: '/chat', presses: ['New chat'], field: 'Message Ostrel' },
  { path: '/chat', presses: ['New project'], field: 'Name' },
  { path: '/', presses: ['New dashboard'], field: 'Name' },
  { path: '/', presses: ['More for Planning', 'Rename'], field: 'Name' },
  { path: '/', presses: ['Edit', 'Add widget'], field: 'Search widgets' },
  { path: '/', presses: ['New project', 'More…'], field: 'Search icons' },
  { path: '/grocery/inventory', presses: ['Add cooked food'], field: 'Dish' },
  { path: '/grocery/recipes/new', presses: ['Paste notes'], field: 'Paste recipe notes' },
  {
    path: '/watch/the-last-ferry-to-alcantara',
    presses: ['Review', 'Edit review'],
    field: 'Your review',
  },
  { path: '/health/feelings/setup', presses: ['Add a feeling'], field: 'Name' },
  { path: '/exercise/plan', presses: ['Add reminder'], field: 'Label' },
  { path: '/health/feelings/setup', presses: ['Add a tag'], field: 'Tag' },
  { path: '/journal?mode=reflect', presses: ['Start check-in'], field: 'Your reply…' },
  {
    path: '/watch/the-last-ferry-to-alcantara',
    presses: ['History 2', 'Log a viewing'],
    field: 'Viewing note (optional)',
  },
  { path: '/watch', presses: ['+ Add a title'], field: 'Title' },
  { path: '/', presses: ['Add expense'], field: 'Amount' },
  { path: '/', presses: ['Add a title'], field: 'Title' },
  { path: '/', presses: ['Log measurement'], field: 'Weight (kg)' },
  { path: '/', presses: ['Write'], field: "What's on your mind?" },
  { path: '/meals', presses: ['New quick meal'], field: 'Name' },
  { path: '/exercise/routines', presses: ['New routine'], field: 'Name' },
  { path: `${eczema}/new`, presses: ['Somewhere else'], field: 'Name' },
  { path: '/wallet', presses: ['+ Add money'], field: 'Savings amount' },
  { path: '/wallet', presses: ['+ Category'], field: 'New category name' },
  { path: '/profile', presses: ['Add to Sizes'], field: 'Name' },
  { path: '/jobs/looking-for', presses: ['Edit rule Gambling'], field: 'Rule name' },
];

for (const { path, presses, field } of places) {
  // The presses 'Edit' and 'Add widget' read as "Edit", "Add widget" in the title.
  test(`what is typed right after "${presses.join('", "')}" on ${path} stands at the end of its field`, async ({
    signedIn: page,
  }) => {
    // Comes before `goto`, since a route affects only requests made after it is set.
    await slowDown(page);
    await page.goto(path);
    for (const name of presses) {
      const named = (role: 'button' | 'menuitem' | 'tab' | 'link') =>
        page.getByRole(role, { name, exact: true });
      // A `summary` is matched by part of its text, ignoring case, while the roles above need the
      // exact name.
      const folded = page.locator('summary', { hasText: name });
      const control = named('button').or(named('menuitem')).or(named('tab')).or(named('link'));
      // Several elements can match the combined locator, and a click on more than one throws,
      // hence `first`. The click itself waits until the control is there.
      await control.or(folded).first().click();
    }
    // Goes to whatever has the focus at this moment. `fill` would wait for the field and focus it,
    // which would hide lost letters.
    await page.keyboard.type('Holiday plans');
    // Only the end is fixed, so a field may keep text it opened with. Had the first two letters
    // been lost, "liday plans" would not match.
    await expect(page.getByLabel(field, { exact: true }).first()).toHaveValue(/Holiday plans$/);
  });
}

for (const link of ['Add medicine', 'Add an account']) {
  test(`what a new user types right after "${link}" on Home is the name of the first one`, async ({
    newcomer: page,
  }) => {
    await slowDown(page);
    await page.goto('/');
    await page.getByRole('link', { name: link }).click();
    await page.keyboard.type('Holiday plans');
    // The whole value is compared here, so nothing may stand before the typed text.
    await expect(page.getByLabel('Name', { exact: true })).toHaveValue('Holiday plans');
  });
}

test('a number that a dialog opens with is replaced by what is typed', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body');
  await page.getByRole('button', { name: 'Log measurement' }).click();
  const weight = page.getByLabel('Weight (kg)');
  await expect(weight).toBeFocused();
  await page.keyboard.type('75.4');
  // A field that opened with 80 and kept it would hold 8075.4 and fail.
  await expect(weight).toHaveValue('75.4');
});

test('what is selected is replaced by what is typed also after a press in it', async ({
  signedIn: page,
}) => {
  for (const [path, press, label] of [
    ['/health/body', 'Log measurement', 'Weight (kg)'],
    ['/health/feelings/setup', 'Add a feeling', 'Name'],
    ['/notes', 'New page', 'Note title'],
  ] as const) {
    await page.goto(path);
    await page.getByRole('main').getByRole('button', { name: press }).click();
    const field = page.getByLabel(label, { exact: true });
    await expect(field).toBeFocused();
    // A click in a text field normally drops the selection and places the caret, after which 75
    // would be added to the old value.
    await field.click();
    await page.keyboard.type('75');
    await expect(field).toHaveValue('75');
  }
});

test('what is typed into a new page before the server has it is saved, also if one has left or reloaded', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const title = page.getByLabel('Note title');
  const begin = async (text: string) => {
    await page.goto('/notes');
    // The second press of the double click must not lead to a second page with this title, which
    // the count of 1 below checks.
    await main.getByRole('button', { name: 'New page' }).dblclick();
    await page.keyboard.type(text);
  };
  // Set before `begin`, so that the request to create the page is still pending when the test goes
  // to the journal; `create` then lets it through.
  const create = await holdRequests(page, 'POST /kb/spaces/*/notes');
  await begin('Holiday plans');
  await page.getByRole('link', { name: 'Journal', exact: true }).click();
  await expect(page).toHaveURL('/journal');
  create();
  await page.getByRole('link', { name: 'Notes', exact: true }).first().click();
  await expect(main.getByRole('link', { name: /^Holiday plans/ })).toHaveCount(1);

  const createNext = await holdRequests(page, 'POST /kb/spaces/*/notes');
  await begin('Packing list');
  // Reloading discards the page's memory while the request is still held, so the title has to come
  // back from something that outlasts it.
  await page.reload();
  createNext();
  await expect(main).toContainText('25 pages');
  await main.getByRole('link', { name: /^Packing list/ }).click();
  await expect(title).toHaveValue('Packing list');
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
});

test("before Chat's code is here, Enter sends a message, and what is left there stays with its chat", async ({
  signedIn: page,
}) => {
  const box = page.getByLabel('Message Ostrel');
  await slowDown(page);
  await page.goto('/chat');
  await box.waitFor();
  // Each line break is typed as Enter: the first two lines are sent and the third stays in the
  // box. The 41 keys, 5 ms apart, take about 200 ms.
  await page.keyboard.type('Take your time\nAnd the second one\nA third', { delay: 5 });
  await expect(box).toHaveValue('A third');
  await expect(page.getByText('Take your time').first()).toBeVisible();
  await expect(page.getByText('And the second one').first()).toBeVisible();

  await page.goto('/chat');
  await box.waitFor();
  await page.keyboard.type('Left behind');
  // Leaves by a link rather than `goto`, so the app can change screens without loading the
  // document anew.
  await page.getByRole('link', { name: 'Home', exact: true }).first().click();
  await page
    .getByRole('link', { name: /Which bicycle for the quay/ })
    .first()
    .click();
  // Waits for the other chat to show; otherwise the check for an empty box could look at the wrong
  // screen.
  await expect(page.getByText('Which bicycle for the quay').first()).toBeVisible();
  await expect(box).toHaveValue('');
  await page.goto('/chat');
  await expect(box).toHaveValue(/Left behind/);
});
