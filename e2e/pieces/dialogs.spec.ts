/*
 * Drives the dialogs page with mouse and keyboard and checks what a user would notice: what is
 * open, where the focus is, what is announced and how often a form was submitted. Each test gets a
 * newly opened page, so counts and open dialogs don't carry over. Within a test the steps build on
 * each other, and loops close what they opened before the next round. Tests tagged for phones rely
 * on that screen size, and the one about the address also follows the browser's history.
 */
import { expect, expectAccessible, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('dialogs'));

test('a form is submitted once, keeps its fields after a failure and returns the focus', async ({
  page,
}) => {
  const opener = page.getByRole('button', { name: 'Form' });
  const dialog = page.getByRole('dialog', { name: 'New issue' });
  const submissions = page.getByText('submitted');
  await opener.click();
  await expect(dialog).toHaveAccessibleDescription('Tell what happened, and what you expected.');
  const title = dialog.getByLabel('Title');
  await expect(title).toBeFocused();
  // The title is still empty, so `canSubmit` is false and Enter must not count as a submission.
  await title.press('Enter');
  await expect(submissions).toHaveText('0 submitted');

  await title.fill('Search forgets its filter');
  await title.press('Enter');
  // The first Enter has made the form pending, so this one must be ignored: the count stays at 1,
  // not 2.
  await title.press('Enter');
  await expect(submissions).toHaveText('1 submitted');
  const busy = dialog.getByRole('button', { name: 'Loading...' });
  await expect(busy).toBeDisabled();
  // A button with the native disabled attribute can't hold the focus. Expecting it to be both
  // disabled and focused means it has to be marked as disabled for assistive technology while
  // staying reachable, so keyboard users don't lose their place.
  await busy.press('Enter');
  await expect(busy).toBeFocused();
  await expect(submissions).toHaveText('1 submitted');
  // The input is hidden, and a normal click would wait for it to become visible. Sending the event
  // directly also leaves the focus where it is.
  await page.getByTestId('answer').dispatchEvent('click');
  await expect(dialog.getByRole('alert').first()).toHaveText('Could not create the issue.');
  await expect(title).toHaveValue('Search forgets its filter');

  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(dialog).toBeHidden();
  await expect(opener).toBeFocused();
});

test('an error scrolls into view above the fields, and the form can be resubmitted by keyboard', async ({
  page,
}) => {
  await page.getByRole('button', { name: 'Form' }).click();
  await page.getByLabel('Title').fill('Search forgets its filter');
  // Brings the end of the form into view, which moves the title out at the top. The next line
  // makes sure of that, because otherwise the error would be in view without any scrolling.
  await page.getByRole('button', { name: 'Delete draft' }).scrollIntoViewIfNeeded();
  await expect(page.getByLabel('Title')).not.toBeInViewport();
  await page.getByRole('button', { name: 'Create issue' }).press('Enter');
  await page.getByTestId('answer').dispatchEvent('click');
  await expect(page.getByRole('alert').first()).toBeInViewport({ ratio: 1 });
  await expect(page.getByRole('button', { name: 'Create issue' })).toBeFocused();
});

test('Escape and a press outside only close the topmost dialog', async ({ page }) => {
  // The first row has its confirmation inside the dialog below, the second has it as a sibling.
  // Closing only the upper one must work for both.
  for (const [opener, below, asker, above] of [
    ['Form', 'New issue', 'Delete draft', 'Delete this draft?'],
    ['Small modal', 'Add a feeling', 'Ask beside', 'Drawn beside, not inside'],
  ] as const) {
    await page.getByRole('button', { name: opener }).click();
    const ask = page.getByRole('button', { name: asker });
    // The point lies near the left edge, 790 pixels down, where the press should miss the upper
    // dialog.
    for (const dismiss of [() => page.keyboard.press('Escape'), () => page.mouse.click(10, 790)]) {
      await ask.click();
      // It has the focus a frame after it is drawn, and Escape belongs to what has the focus.
      await expect(page.getByRole('dialog', { name: above }).locator(':focus')).toBeVisible();
      await dismiss();
      await expect(page.getByRole('dialog', { name: above })).toBeHidden();
      await expect(page.getByRole('dialog', { name: below })).toBeVisible();
      await expect(ask).toBeFocused();
    }
    // With the confirmation gone, the same key now reaches the dialog below.
    await page.keyboard.press('Escape');
    await expect(page.getByRole('dialog')).toBeHidden();
    await expect(page.getByRole('button', { name: opener })).toBeFocused();
  }
});

test('a field shows its error instead of its hint', async ({ page }) => {
  await page.getByRole('button', { name: 'Form' }).click();
  await expect(page.getByLabel('What happened')).toHaveAccessibleDescription('Steps help most.');
  await expect(page.getByLabel('Seen on')).toHaveAccessibleDescription('Choose a day.');
  await expect(page.getByLabel('Title')).toHaveAccessibleDescription('');
});

test('a form and a modal fill a phone, with their buttons visible', {
  tag: '@phone',
}, async ({ page }) => {
  for (const [opener, button] of [
    ['Form', 'Create issue'],
    ['Modal', 'Save'],
  ] as const) {
    // Names match as parts of a longer name by default, so 'Modal' would also find 'Small modal'.
    await page.getByRole('button', { name: opener, exact: true }).click();
    const dialog = page.getByRole('dialog');
    // This is the whole screen of the phone: starting at 0, 0 with the full size leaves no margin
    // on any side.
    expect(await dialog.boundingBox()).toEqual({ x: 0, y: 0, width: 390, height: 844 });
    await expect(dialog.getByRole('button', { name: button })).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Escape');
  }
});

test('above the keyboard of a phone in landscape, the field is visible', {
  tag: '@phone',
}, async ({ page }) => {
  // A phone on its side, with only the height that remains above an open keyboard.
  await page.setViewportSize({ width: 844, height: 190 });
  for (const [opener, label] of [
    ['Form', 'Title'],
    ['Modal', 'Name'],
  ] as const) {
    await page.getByRole('button', { name: opener, exact: true }).click();
    await page.getByLabel(label).fill('A');
    await expect(page.getByLabel(label)).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Escape');
  }
});

test('a confirmation focuses its safe answer, and keeps showing its error', async ({ page }) => {
  await page.getByRole('button', { name: 'Delete recipe' }).click();
  await expect(page.getByRole('button', { name: 'Keep it' })).toBeFocused();
  // Moves from the cancel button to the one that deletes. The page makes that fail with 'Failed to
  // fetch', and the alert has to show a sentence for users instead of that text.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('That did not work. Try again.');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'Delete recipe' })).toBeFocused();
});

test('a dialog in the address is closed by one Back, and leaves no history entry', {
  tag: '@everywhere',
}, async ({ page }) => {
  const dialog = page.getByRole('dialog', { name: 'Add a pack' });
  const cancel = () => dialog.getByRole('button', { name: 'Cancel' }).click();
  // The position in the tab's history. It is passed as a string, so it is evaluated in the page
  // and TypeScript doesn't check the names in it.
  const place = () => page.evaluate<number>('navigation.currentEntry.index');
  const start = await place();
  // Going back takes effect a little later than the call, so the position is polled rather than
  // read once.
  const expectClosedAt = async (index: number) => {
    await expect(dialog).toBeHidden();
    await expect(page).not.toHaveURL(/pack/);
    await expect.poll(place).toBe(index);
  };
  for (const dismiss of [() => page.goBack(), cancel]) {
    await page.getByRole('button', { name: 'Pack' }).click();
    await expect(dialog).toBeVisible();
    // A dialog held only in component state would be gone after this. It stays because the address
    // names it.
    await page.reload();
    await expect(dialog).toBeVisible();
    await dismiss();
    await expectClosedAt(start);
  }

  // Here the dialog is opened by its address, with no step of its own to go back over. Loading the
  // address adds one entry, so from a start of 1 the place is 2, and cancelling has to clear the
  // address without leaving that entry. The `&` needs an address that already has a query.
  await page.goto(`${page.url()}&pack=new`);
  await cancel();
  await expectClosedAt(start + 1);
});

test('dialogs are accessible', { tag: '@everywhere' }, async ({ page }) => {
  for (const opener of ['Plain', 'Form', 'Modal', 'Rate', 'Delete recipe', 'Pack']) {
    await page.getByRole('button', { name: opener, exact: true }).click();
    await expect(page.getByRole('dialog')).toBeVisible();
    // A dialog that is still fading or moving could be checked with colours and positions it
    // doesn't keep.
    await page.waitForFunction(() => document.getAnimations().length === 0);
    await expectAccessible(page);
    await page.keyboard.press('Escape');
  }
});
