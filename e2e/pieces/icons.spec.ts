/*
 * Drives the icons page through loading, choosing, searching, uploading and deleting icons, by
 * mouse, keyboard and touch. Most tests act on the field or the popover and then read the JSON
 * that the page prints, which shows what was really stored. Others check where the focus, the
 * scroll position or the Back button leads, since the picker can lie over a form as well as over
 * the page.
 */
import { expect, expectAccessible, test } from './test.ts';

/**
 * The same bytes serve for the refused and the accepted upload, so only the file's name and
 * declared type differ between them.
 */
const leaf = Buffer.from(
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 10 10"><circle cx="5" cy="5" r="4"/></svg>',
);

test("an icon that isn't bundled replaces its fallback once it has loaded; an unknown one doesn't", async ({
  page,
  openPieces,
}) => {
  // A promise runs its function at once, so `deliver` is already the real resolver before the
  // route below can wait on it. The empty function only gives the variable a value until then.
  let deliver = () => {};
  const delivered = new Promise<void>((resolve) => {
    deliver = resolve;
  });
  // The sheets of drawings; the page's own style sheet can be named "icons-6AbR.css".
  await page.route(/\/icons-\d+-[^/]+\.js$/, async (route) => {
    // Holding the sheets back keeps the page in the state before loading for as long as the test
    // needs; otherwise a fast load could replace the fallback before it is compared.
    await delivered;
    await route.fallback();
  });
  await openPieces('icons');
  const drawing = (name: string) => page.getByRole('img', { name, exact: true }).locator('svg');
  const fallback = await drawing('no icon md').innerHTML();
  // Rainbow looks the same as a reference without a drawing while its sheet is held.
  expect(await drawing('rainbow md').innerHTML()).toBe(fallback);
  deliver();
  await expect.poll(() => drawing('rainbow md').innerHTML()).not.toBe(fallback);
  // This means something only after the poll above: by then drawings have arrived, and the unknown
  // name still has the fallback.
  expect(await drawing('icon:no-such-icon md').innerHTML()).toBe(fallback);
  await expect(drawing('emoji:1f525 md').locator('path')).not.toHaveCount(0);
});

test('an icon is selected in the field or by search', async ({ page, openPieces }) => {
  await openPieces('icons');
  const field = page.getByRole('group', { name: 'Icon', exact: true });
  const quickIcons = field.getByRole('group', { name: 'Quick icons' }).getByRole('button');
  const chosen = page.locator('output');
  const picker = page.getByRole('dialog', { name: 'Choose icon' });

  // The labels count from one and the stored colours from zero, so "Color 3" is printed as 2. The
  // colour is picked before any icon and has to remain when Savings is chosen.
  await field.getByRole('button', { name: 'Color 3' }).click();
  await field.getByRole('button', { name: 'Savings' }).click();
  await expect(chosen).toHaveText('{"icon":"icon:piggy-bank","color":2}');
  // The chosen icon moves to the front without making the row longer.
  await expect(quickIcons).toHaveCount(6);
  await expect(quickIcons.first()).toHaveAccessibleName('Savings');

  await field.getByRole('button', { name: 'More…' }).click();
  const search = picker.getByRole('textbox', { name: 'Search icons' });
  await expect(search).toBeFocused();
  await expectAccessible(page);
  // The space at the end isn't part of the search: the message quotes "qqq" without it.
  await search.fill('qqq ');
  await expect(picker.getByText('No icons match “qqq”.')).toBeVisible();
  await search.fill('caravan');
  await picker.getByRole('button', { name: 'Caravan' }).click();
  await expect(picker).toBeHidden();
  await expect(chosen).toHaveText('{"icon":"icon:caravan","color":2}');
});

test('an icon is selected by section, and recent ones are offered first', async ({
  page,
  openPieces,
}) => {
  await openPieces('icons');
  const field = page.getByRole('group', { name: 'Icon', exact: true });
  const quickIcons = field.getByRole('group', { name: 'Quick icons' }).getByRole('button');
  const openPicker = field.getByRole('button', { name: 'Open full icon picker' });
  const picker = page.getByRole('dialog', { name: 'Choose icon' });

  // Savings is chosen, then Rainbow, then Savings again from the recent ones. The newest comes
  // first and a repeated choice moves up rather than appearing twice, so the order is Savings,
  // Rainbow. It has to outlast the reload.
  await field.getByRole('button', { name: 'Savings' }).click();
  await openPicker.click();
  const sections = picker.getByRole('navigation', { name: 'Icon sections' });
  await sections.getByRole('button', { name: 'Life & Travel' }).click();
  await picker.getByRole('button', { name: 'Rainbow (emoji)' }).click();
  await openPicker.click();
  await picker.getByRole('region', { name: 'Recent icons' }).getByLabel('Savings').click();
  await page.reload();
  await expect(quickIcons.first()).toHaveAccessibleName('Savings');
  await expect(quickIcons.nth(1)).toHaveAccessibleName('Rainbow (emoji)');
});

test('a press before the picker has rendered all sections still scrolls to the right one', async ({
  page,
  openPieces,
}) => {
  await openPieces('icons');
  await page.evaluate(() => {
    // An observer's callback runs right after the change to the document, before the browser
    // paints. A click sent by Playwright would arrive later, when the remaining sections might
    // already be there.
    const pressAtOnce = new MutationObserver(() => {
      const buttons = [...document.querySelectorAll('nav button')];
      const life = buttons.find(({ textContent }) => textContent === 'Life & Travel');
      if (!(life instanceof HTMLElement)) return;
      // It has to stop before the click, whose own changes to the document could otherwise set off
      // a second press.
      pressAtOnce.disconnect();
      life.click();
    });
    // The observer must be in place before "More…" is pressed, and watches the whole body because
    // the picker can be added anywhere in it.
    pressAtOnce.observe(document.body, { childList: true, subtree: true });
  });
  await page.getByRole('button', { name: 'More…' }).click();
  await expect(page.getByRole('button', { name: 'Rainbow (emoji)' })).toBeInViewport();
});

test('by keyboard, the focus moves to a section and to the form behind the picker', async ({
  page,
  openPieces,
}) => {
  await openPieces('icons');
  const picker = page.getByRole('dialog', { name: 'Choose icon' });
  const sections = picker.getByRole('navigation', { name: 'Icon sections' });
  await page.getByRole('button', { name: 'More…' }).press('Enter');
  await expect(picker.getByRole('textbox', { name: 'Search icons' })).toBeFocused();
  await sections.getByRole('button', { name: 'Life & Travel' }).press('Enter');
  // The press moves the focus into the section, to one of its icons, and not merely the scroll
  // position. The name is exact because other names may contain "home".
  await expect(picker.getByRole('button', { name: 'Home', exact: true })).toBeFocused();
  await picker.getByRole('textbox', { name: 'Search icons' }).fill('home');
  await picker.getByRole('button', { name: 'Clear search' }).press('Enter');
  // Clearing the search doesn't bring back the section jumped to earlier; "Feelings" is marked as
  // current.
  await expect(sections.locator('[aria-current]')).toHaveText('Feelings');
  await page.keyboard.press('Escape');
  await expect(page.getByRole('button', { name: 'More…' })).toBeFocused();

  await page.getByRole('button', { name: 'Form' }).press('Enter');
  const form = page.getByRole('dialog', { name: 'New account' });
  // The page behind has a "More…" of its own, so this one is looked up inside the form.
  const more = form.getByText('More…');
  // It takes the focus a frame later.
  await expect(form.getByRole('button').first()).toBeFocused();
  await more.press('Enter');
  await expect(picker.getByRole('textbox', { name: 'Search icons' })).toBeFocused();
  // Escape closes only the picker on top. The form has to remain, or its button couldn't take the
  // focus back.
  await page.keyboard.press('Escape');
  await expect(more).toBeFocused();
});

test('a picture is uploaded, selected, tinted and deleted', async ({
  signedIn: page,
  openPieces,
}) => {
  await openPieces('icons');
  await page.getByRole('button', { name: 'Page icon' }).click();
  const picker = page.getByRole('dialog', { name: 'Page icon' });
  await picker.getByRole('button', { name: 'Upload custom icon' }).click();
  const form = picker.getByRole('region', { name: 'Upload custom icon' });
  const file = form.getByLabel('Choose icon file');
  const save = form.getByRole('button', { name: 'Save icon' });

  // A GIF is refused on saving, not on being chosen, and it gets no checkbox for tinting.
  await file.setInputFiles({ name: 'photo.gif', mimeType: 'image/gif', buffer: leaf });
  await expect(form.getByRole('checkbox')).toBeHidden();
  await save.click();
  await expect(form.getByRole('alert')).toHaveText('Choose a PNG, WebP, JPEG or SVG picture');

  // Under another name it is another icon, and the shell has no "Retry" for the refused one.
  await form.getByLabel('Custom icon name').fill(' ');
  await expect(form.getByRole('alert')).toBeHidden();
  await expect(save).toBeDisabled();
  // The name is derived from the file: the ending goes, and the underscore and hyphen become
  // spaces, so `My_leaf-1.svg` gives "My leaf 1". It also replaces the blank name that had
  // disabled the button.
  await file.setInputFiles({ name: 'My_leaf-1.svg', mimeType: 'image/svg+xml', buffer: leaf });
  await expect(form.getByLabel('Custom icon name')).toHaveValue('My leaf 1');
  await form.getByLabel('Tint with color (monochrome SVG)').check();
  await save.click();
  await expect(picker).toBeHidden();
  // The rest of the reference is made during the upload and can't be known here, so only its
  // prefix is checked.
  await expect(page.locator('output')).toHaveText(/custom:/);

  await page.getByRole('button', { name: 'Page icon' }).click();
  await picker.getByRole('button', { name: 'Color 3' }).click();
  // The page closes the popover on each choice, so the colour had to be picked in a newly opened
  // one, and the deletion below opens it once more. The tile is read from the button behind it.
  const tile = page.getByRole('button', { name: 'Page icon' }).locator('span > span');
  await expect(tile).toHaveCSS('background-color', 'rgb(27, 175, 122)');
  await page.getByRole('button', { name: 'Page icon' }).click();
  const own = picker.getByRole('region', { name: 'Custom icons' });
  // The name must be exact, because "Delete My leaf 1" contains it. The pointer is moved onto the
  // icon before its delete button is pressed.
  await own.getByRole('button', { name: 'My leaf 1', exact: true }).hover();
  await own.getByRole('button', { name: 'Delete My leaf 1' }).click();
  await expect(own.getByText('Upload PNG, WebP, JPEG, or SVG icons once')).toBeVisible();
  // Deleting the picture also takes its tile off the button that was using it.
  await expect(tile).toBeHidden();
});

test("on a phone the picker is a sheet that doesn't open the keyboard", {
  tag: '@phone',
}, async ({ page, openPieces }) => {
  await openPieces('icons');
  await page.getByRole('button', { name: 'More…' }).tap();
  const picker = page.getByRole('dialog', { name: 'Choose icon' });
  const jumps = picker.getByRole('navigation', { name: 'Jump to section' });
  // A focused text box would bring up the keyboard of a phone and cover part of the sheet; with a
  // mouse or a keyboard the search does take the focus.
  await expect(picker.getByRole('textbox')).not.toBeFocused();
  await jumps.getByRole('button', { name: 'Health' }).tap();
  await picker.getByRole('button', { name: 'Cycling', exact: true }).tap();
  await expect(page.locator('output')).toHaveText('{"icon":"icon:bike","color":null}');

  await page.getByRole('button', { name: 'Form' }).tap();
  const form = page.getByRole('dialog', { name: 'New account' });
  await form.getByText('More…').tap();
  await expect(picker).toBeVisible();
  // One step back takes away only the uppermost layer, so the form under the picker stays open.
  await page.goBack();
  await expect(picker).toBeHidden();
  await expect(form).toBeVisible();
});

test('Back closes the sheet opened by a button, not the page', { tag: '@phone' }, async ({
  page,
  openPieces,
}) => {
  await openPieces('icons');
  await page.getByRole('button', { name: 'Page icon' }).tap();
  await expect(page.getByRole('dialog', { name: 'Page icon' })).toBeVisible();
  await page.goBack();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(page.getByRole('button', { name: 'Page icon' })).toBeFocused();
});

test('every section button fits, and the current one is marked when scrolling after a jump', async ({
  page,
  openPieces,
}) => {
  await page.setViewportSize({ width: 640, height: 800 });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openPieces('icons');
  // With a recent icon there is one more section.
  await page.getByRole('group', { name: 'Quick icons' }).getByRole('button').first().click();
  await page.getByRole('button', { name: 'More…' }).click();
  const jumps = page.getByRole('navigation', { name: 'Icon sections' }).getByRole('button');
  // A ratio of 1 requires the whole button to be visible, not just an edge of it.
  await expect(jumps.last()).toBeInViewport({ ratio: 1 });

  await jumps.last().click();
  await expect(jumps.last()).toHaveAttribute('aria-current', 'true');
  // Scrolling without a press has to move the mark again, so a jump must not pin it to the button
  // that was pressed.
  await page.locator('[data-section]').first().scrollIntoViewIfNeeded();
  await expect(jumps.first()).toHaveAttribute('aria-current', 'true');
});
