/*
 * Tests the controls on the kit page where typing, focus, touch and size are easily lost: a search
 * tied to the address, a menu that opens a dialog, a growing box in a hidden tab, time fields that
 * share a value, and a text that saves itself. Each test opens the page anew and so starts from
 * the state declared there, such as the time 08:00 and one chosen weekday.
 */
import { expect, expectAccessible, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('kit'));

test('a search in the address keeps its text and cursor, and follows a link and Back', async ({
  page,
}) => {
  const box = page.getByRole('searchbox', { name: 'Search titles' });
  await box.pressSequentially('night ferry');
  await box.press('Home');
  // Typing at the start shows whether the cursor keeps its place while the address is updated. If
  // it jumped to the end after a letter, the words would come out mixed up.
  await page.keyboard.type('the last ');
  await expect(page).toHaveURL(/q=the\+last\+night\+ferry$/);
  await page.getByRole('link', { name: 'Harbour' }).click();
  await expect(box).toHaveValue('harbour');
  await page.goBack();
  await expect(box).toHaveValue('the last night ferry');
  await page.getByRole('button', { name: 'Clear search' }).click();
  await expect(box).toBeFocused();
  await expect(page).not.toHaveURL(/q=/);
});

test("a row's menu stays open for a tick, and returns the focus, even after a dialog", async ({
  page,
}) => {
  const row = page.getByRole('button', { name: 'Flowers' });
  const menu = page.getByRole('menu', { name: 'Actions for Flowers' });
  // Matches the menu itself, and only while the focus is somewhere inside it.
  const focusInMenu = menu.locator(':scope:focus-within');
  await row.press('Enter');
  await expect(focusInMenu).toBeVisible();
  await page.keyboard.press('End');
  await expect(page.getByRole('menuitemcheckbox')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.getByRole('menuitemcheckbox')).toBeChecked();
  // The number of chosen days is the item's hint and part of its name, so the name ending in 0
  // proves both that the action ran and that the menu stayed open.
  await page.getByRole('menuitem', { name: 'Clear days' }).click();
  await expect(page.getByRole('menuitem', { name: 'Clear days 0' })).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(row).toBeFocused();

  await row.click();
  await page.getByRole('menuitem', { name: 'Rename' }).click();
  // The name is exact because "Search titles" and "Title details" also contain the word.
  await expect(page.getByLabel('Title', { exact: true })).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(row).toBeFocused();
});

test("lifting the finger after a long press doesn't close the menu that it opened @phone", async ({
  page,
}) => {
  const box = await page.getByRole('button', { name: 'Flowers' }).boundingBox();
  // A tap would press and lift in one go. Sending the two touch events separately keeps the finger
  // down until the menu appears, and then lifts it.
  const touch = await page.context().newCDPSession(page);
  const touchPoints = [{ x: (box?.x ?? 0) + 20, y: (box?.y ?? 0) + 20 }];
  await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
  await expect(page.getByRole('menu')).toBeVisible();
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await page.getByRole('menuitemcheckbox').tap();
  await expect(page.getByRole('menuitemcheckbox')).toBeChecked();
  // A touch in the corner, outside the menu, still closes it, so only the lifting of the first
  // finger is ignored.
  await page.touchscreen.tap(10, 10);
  await expect(page.getByRole('menu')).toBeHidden();
});

test('a box grows up to its limit, and keeps its size in a hidden tab', async ({ page }) => {
  const box = page.getByLabel('Your review');
  const height = async () => (await box.boundingBox())?.height;
  const empty = await height();
  // Twenty lines need more room than the limit of 140, so the box must stop there. The tab is
  // changed at once, and the height is checked after coming back.
  await box.fill('line\n'.repeat(20));
  await page.getByRole('tab', { name: 'Review' }).press('ArrowRight');
  await expect(page.getByRole('tabpanel')).toHaveText('1h 5m');
  await expect(box).toBeHidden();
  await page.keyboard.press('ArrowLeft');
  await expect.poll(height).toBe(140);
  await box.fill('');
  await expect.poll(height).toBe(empty);
  await expectAccessible(page);
});

test('only complete times are reported, and selected chips in their own order', async ({
  page,
}) => {
  const values = page.getByLabel('Values');
  // The four digits fill the hours and minutes, but the page still has 08:00 until the focus
  // leaves the field. Focusing the other field then brings 09:30 into both.
  await page.getByLabel('Time', { exact: true }).pressSequentially('0930');
  await expect(values).toContainText('"08:00"');
  const text = page.getByLabel('At (24-hour)');
  await text.focus();
  await expect(text).toHaveValue('09:30');
  await text.fill('24:00');
  await text.blur();
  await expect(text).toHaveAttribute('aria-invalid', 'true');
  await expect(values).toContainText('"24:00"');
  // A lone hour is completed on Enter, so 8 becomes 08:00. Below, 2315 gets its colon when the
  // focus moves on to the next field.
  await text.fill('8');
  await text.press('Enter');
  await expect(values).toContainText('"08:00"');
  await text.selectText();
  await page.keyboard.type('2315');
  await page.getByLabel('Start').fill('2027-01-02T03:04');
  // Monday is pressed after the other day was already chosen, yet comes first: the values follow
  // the order of the options, not of the presses.
  await page.getByRole('button', { name: 'Mon' }).click();
  await expect(values).toHaveText('{"days":[0,4],"time":"23:15","start":"2027-01-02T03:04"}');
});

test('a text is saved to the record it was typed for, and a late failure is reported by the shell', async ({
  page,
}) => {
  const box = page.getByLabel('Notes');
  await box.fill('Call Ines');
  // Page Down replaces the box while "Call Ines" is still unsaved. The new box has to show the
  // text of record 2, and the failure has to name record 1.
  await box.press('PageDown');
  await expect(box).toHaveValue('Notes of 2');
  await expect(page.getByLabel('Failed saves')).toHaveText(
    'Could not save the notes. Error: 1: Call Ines',
  );
});
