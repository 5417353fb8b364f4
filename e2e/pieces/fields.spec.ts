/*
 * Types, drags and presses keys in the fields, then compares the log on the page with the exact
 * list of reports expected. A missing, doubled or early save therefore fails a test just as a
 * wrong value does. Every test starts on a newly opened page with an empty log, and within a test
 * the log only grows, so later expectations repeat the earlier lines.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('fields'));

const log = (page: Page) => page.getByLabel('Log');

test.describe('a text box that saves on blur', () => {
  test("saves the trimmed text, and nothing if it hasn't changed", async ({ page }) => {
    const name = page.getByLabel('Name');
    await name.fill('Migraine');
    // Back to the text the page started with. Leaving the field now must save nothing, although it
    // was edited twice.
    await name.fill('Headache');
    await name.blur();
    await expect(log(page)).toBeEmpty();
    // The space at the end is there to be trimmed, and Enter has to save by leaving the field.
    await name.fill('Migraine ');
    await name.press('Enter');
    await expect(name).not.toBeFocused();
    await expect(log(page)).toHaveText('name: "Migraine"');
    // The first save has no answer yet, so the old text counts as a change again.
    await name.fill('Headache');
    await name.blur();
    await expect(log(page)).toHaveText('name: "Migraine"\nname: "Headache"');
  });

  test('saves nothing when it was only focused', async ({ page }) => {
    // The address has a line break, which a single-line box drops. Its text thus differs from the
    // value without anyone typing, and that must not count as a change.
    await page.getByLabel('Address').focus();
    await page.getByLabel('Amount').focus();
    await expect(log(page)).toBeEmpty();
  });

  test('keeps letters typed while an earlier save is pending', async ({ page }) => {
    const name = page.getByLabel('Name');
    await name.fill('Migraine');
    await name.blur();
    await name.fill('Migraine, left');
    // Answers without taking the focus.
    await page.getByRole('button', { name: 'Answer' }).dispatchEvent('click');
    // The answer has just set the value to 'Migraine', which must not replace the longer text in
    // the box.
    await expect(name).toHaveValue('Migraine, left');
    await name.blur();
    await expect(log(page)).toContainText('name: "Migraine, left"');
  });

  test('keeps an invalid text, shows why, and lets the focus move on', async ({ page }) => {
    const limit = page.getByLabel('Tablets in 7 days');
    // The comma is read as a decimal sign, but 2.6 lies between the steps 2.5 and 2.75.
    await limit.fill('2,6');
    await limit.press('Tab');
    // The first Tab is held back so that the message can be read. The second one has to get away,
    // or keyboard users would be stuck in the field.
    await expect(limit).toBeFocused();
    const message = await limit.evaluate((box: HTMLInputElement) => box.validationMessage);
    expect(message).toBe('Enter a number from 0.25 to 100, in steps of 0.25.');
    await limit.press('Tab');
    await expect(limit).not.toBeFocused();
    await expect(limit).toHaveValue('2,6');
    await expect(log(page)).toBeEmpty();
    await limit.fill('2,75');
    await limit.blur();
    await expect(log(page)).toHaveText('limit: 2.75');
  });

  test('saves when its screen is left and when the page is hidden', async ({ page }) => {
    const name = page.getByLabel('Name');
    await name.fill('Migraine');
    await page.evaluate(() => {
      // The property is defined on the document itself and so covers the browser's own, which
      // can't be assigned to. The event has to be sent by hand, since the page isn't really
      // hidden.
      Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    });
    await expect(log(page)).toHaveText('name: "Migraine"');
    await name.fill('Migraine, right');
    // A real click would first take the focus from the field and save through blur. This way only
    // the removal of the field is left to cause the save.
    await page.getByRole('button', { name: 'Leave' }).dispatchEvent('click');
    await expect(name).toBeHidden();
    await expect(log(page)).toHaveText('name: "Migraine"\nname: "Migraine, right"');
  });
});

test.describe('a date', () => {
  test('is reported on blur when it is typed over another one', async ({ page }) => {
    const day = page.getByLabel('Day', { exact: true });
    await day.focus();
    // Day and month are both 12, so the result is the same whichever the browser's language puts
    // first. Nothing is logged yet, though a year typed digit by digit can already form a date.
    await page.keyboard.type('12122027');
    await expect(log(page)).toBeEmpty();
    await page.keyboard.press('Tab');
    // Tab may only reach another part of the date field, so focusing a different field makes sure
    // it is left.
    await page.getByLabel('Amount').focus();
    await expect(log(page)).toHaveText('day: "2027-12-12"');
  });

  test('enables the submit button of its form as it is typed, and is submitted', async ({
    page,
  }) => {
    await page.getByRole('button', { name: 'Plan' }).click();
    const save = page.getByRole('button', { name: 'Save' });
    await expect(page.getByLabel('Due')).toBeFocused();
    await expect(save).toBeDisabled();
    await page.keyboard.type('12122027');
    await expect(save).toBeEnabled();
    // After typing, the year is the active part, so the arrow turns 2027 into 2028. Enter then has
    // to submit that latest value.
    await page.keyboard.press('ArrowUp');
    await page.keyboard.press('Enter');
    await expect(log(page)).toHaveText('due: "2028-12-12"');
  });
});

test('a slider commits once per drag, and once for a series of keys', async ({ page, timers }) => {
  const slider = page.getByRole('slider', { name: 'How bad' });
  await expect(slider).toHaveAttribute('data-unset');
  await slider.scrollIntoViewIfNeeded();
  const box = await slider.boundingBox();
  if (!box) throw new Error('The slider is not drawn.');
  // Turns a share of the width into a point at half the height: 0.5 is the middle, which the
  // slider reads as 50.
  const at = (share: number) => [box.x + box.width * share, box.y + box.height / 2] as const;
  await page.mouse.move(...at(0.2));
  await page.mouse.down();
  await page.mouse.move(...at(0.5), { steps: 5 });
  // Moves that end on the same spot change nothing, and must not be taken for the end of the drag.
  await page.mouse.move(...at(0.5), { steps: 5 });
  await expect(page.getByText('How bad: 50')).toBeVisible();
  await expect(log(page)).toBeEmpty();
  await page.mouse.up();
  await expect(log(page)).toHaveText('level: 50');

  // With the timers held, the five presses can't be split by a slow machine. They go from 50 to 55
  // and are saved together once the time has passed.
  await timers.hold();
  for (let press = 0; press < 5; press++) await slider.press('ArrowRight');
  await timers.pass(600);
  await expect(log(page)).toHaveText('level: 50\nlevel: 55');
  await slider.press('ArrowRight');
  // No time passes here, so the save of 56 has to come from leaving the slider.
  await slider.blur();
  await expect(log(page)).toHaveText('level: 50\nlevel: 55\nlevel: 56');

  // The other button is still down when the first one goes up.
  await page.mouse.move(...at(0.5));
  await page.mouse.down();
  await page.mouse.down({ button: 'right' });
  await page.mouse.up();
  await page.mouse.up({ button: 'right' });
  await expect(log(page)).toHaveText('level: 50\nlevel: 55\nlevel: 56\nlevel: 50');

  // A disabled slider would keep a normal click waiting, so the checks are skipped.
  await page.getByLabel('Locked').click({ force: true });
  await expect(log(page)).toHaveText('level: 50\nlevel: 55\nlevel: 56\nlevel: 50');
});

test('"/" focuses the search, except in a text field', async ({ page }) => {
  const search = page.getByRole('searchbox', { name: 'Search' });
  // With Control held the key belongs to the browser or system, and must not move the focus.
  await page.keyboard.press('Control+/');
  await expect(search).not.toBeFocused();
  await page.keyboard.press('/');
  await expect(search).toBeFocused();
  await expect(search).toBeEmpty();
  const note = page.getByLabel('Note (optional)');
  // Sends a key event for each character, which `fill` would not, so the shortcut gets its chance
  // to swallow the slash.
  await note.pressSequentially('1/2');
  await expect(note).toHaveValue('1/2');
});

test('fields are accessible', async ({ page }) => {
  await expectAccessible(page);
});
