/*
 * Tests the page blocks for access, width, copying and disclosure, and the way a screen treats
 * failed loads. All but the last test open the page of blocks; the last opens the files page as a
 * signed-in user and makes its requests fail. What has to be in place from the start, such as a
 * replaced clipboard or a failing request, is set up before the page is opened.
 */
import { failRequests } from '../requests.ts';
import { expect, expectAccessible, test } from './test.ts';

test('the components of a page are accessible, and show the way up on a phone @everywhere', async ({
  page,
  openPieces,
  isMobile,
}) => {
  await openPieces('page');
  // One line covers both cases: the link must be visible on a phone and hidden elsewhere.
  await expect(page.getByRole('link', { name: 'Kitchen' })).toBeVisible({ visible: isMobile });
  await expect(page.getByRole('region', { name: 'Steps' })).toHaveText(
    /0This part could not be shown\.$/,
  );
  await expect(page.getByText('Not a link')).not.toHaveRole('link');
  await expectAccessible(page);

  // A name may contain a word that is wider than a phone.
  const tooWide = await page.evaluate(() => {
    // Takes only elements without child elements, so the long word lands directly beside the text
    // it tests.
    for (const text of document.querySelectorAll('main :is(h1, h2, p, span, dd):not(:has(*))')) {
      // Adds a word of 80 letters. Text that may not wrap is left as it is.
      if (getComputedStyle(text).whiteSpace !== 'nowrap') text.append(' ', 'word'.repeat(20));
    }
    return document.documentElement.scrollWidth - window.innerWidth;
  });
  expect(tooWide).toBe(0);
});

test('copies, and lets the user copy by hand if the clipboard is blocked', async ({
  page,
  openPieces,
  timers,
}) => {
  // An init script runs in documents loaded after this call, ahead of their own scripts, so it
  // must come before the page is opened.
  await page.addInitScript(() => {
    const refusing = () => Promise.reject(new Error('Refused'));
    const accepting = async () => {};
    let presses = 0;
    // The first two writes succeed and each later one is refused: the third press makes presses 3,
    // which is no longer below 3.
    Object.defineProperty(navigator, 'clipboard', {
      value: { writeText: () => (++presses < 3 ? accepting() : refusing()) },
    });
  });
  await timers.hold();
  await openPieces('page');
  const button = page.getByRole('button', { name: 'Copy address' });
  const copied = page.getByRole('button', { name: 'Copied' });
  await expect(button).toHaveText('Copy');
  await button.click();
  await expect(copied).toHaveText('Copied');
  await timers.pass(1000);
  await copied.click();
  // This is 1600 ms after the first press but 600 ms after the second. The label had lasted at
  // least 1000 ms before, so the second press must not start the wait anew.
  await timers.pass(600);
  await expect(button).toHaveText('Copy');

  await button.click();
  const box = page.getByRole('dialog', { name: 'Copy address' }).getByLabel('Text to copy');
  // Focus alone must select the whole text, ready to be copied by hand.
  await box.focus();
  expect(await page.evaluate(() => getSelection()?.toString())).toBe('Quay Street 12');
  await page.keyboard.press('Escape');
  await expect(button).toBeFocused();
});

test('a disclosure tells once that it was opened or closed, also by the browser', async ({
  page,
  openPieces,
}) => {
  await openPieces('page');
  const summary = page.locator('summary');
  await summary.click();
  await expect(page.getByText('Ring twice.')).toBeVisible();
  await summary.click();
  // As when the browser finds a word in it.
  await page.locator('details').evaluate((details: HTMLDetailsElement) => {
    // Opens it without a press, so a report tied to clicks alone would miss it.
    details.open = true;
  });
  await expect(summary).toHaveText('Notes true, false, true');
});

test('only an error on the first load replaces a screen', async ({
  signedIn: page,
  openPieces,
}) => {
  const fail = () => failRequests(page, 'GET /ai/chat/files', { status: 500 });
  const failure = page.getByRole('alert').filter({ hasText: 'Could not load files.' });
  const file = page.getByRole('button', { name: 'Moving list.md' });

  const mend = await fail();
  await openPieces('files');
  await expect(failure).toBeVisible();
  // Lifts the failure, so that the next try gets through.
  mend();
  await failure.getByRole('button', { name: 'Try again' }).click();
  await expect(file).toBeVisible();
  await expect(failure).toHaveCount(0);

  // Now the files are already shown: the alert must appear beside them and not in their place.
  await fail();
  await page.getByRole('button', { name: 'Read again' }).click();
  await expect(failure).toBeVisible();
  await expect(file).toBeVisible();
});
