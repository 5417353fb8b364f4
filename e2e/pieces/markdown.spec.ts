/*
 * Checks the Markdown view in a browser, on the page that shows it. The first two tests read the
 * fixed letter, the other two fill the text box and look at the region named Result. Expected
 * texts and counts follow from the letter's source, so a change to the letter can need a change
 * here.
 */
import { expect, expectAccessible, test } from './test.ts';

test.beforeEach(({ openPieces }) => openPieces('markdown'));

test('a text is rendered with its links, tasks, code and charts @everywhere', async ({ page }) => {
  const letter = page.getByRole('region', { name: 'Letter' });
  // One "#" becomes level 3 and two become level 4, below the h1 and h2 of the page itself. The
  // closing "##" is dropped, while the "#" of "C#" stays.
  await expect(letter.getByRole('heading', { level: 3 })).toHaveText('Your week in short');
  await expect(letter.getByRole('heading', { level: 4 })).toHaveText('Working with C#');
  await expect(letter.getByRole('checkbox', { name: 'Book the dentist' })).toBeChecked();
  await expect(letter.getByRole('checkbox', { name: /^Renew the passport/ })).toBeDisabled();
  await expect(letter.getByText('<b>not markup</b> &amp; not a reference')).toBeVisible();

  const article = letter.getByRole('link', { name: 'this article' });
  await expect(article).toHaveAttribute('href', 'https://example.org/sleep');
  await expect(article).toHaveAttribute('target', '_blank');
  await expect(article).toHaveAttribute('rel', 'noopener noreferrer');

  const water = letter.getByRole('figure', {
    name: 'Water this week. line chart of Water, Coffee across 7 labels, in ml.',
  });
  const values = water.getByRole('list', { name: 'Chart values' }).getByRole('listitem');
  // Tuesday has null for Water, which is read out as missing and not as 0. Thursday is index 3,
  // the one listed in marked, so it ends with the marked label.
  await expect(values.nth(1)).toHaveText('Tue: Water: no data; Coffee: 450 ml');
  await expect(values.nth(3)).toHaveText('Thu: Water: 2100 ml; Coffee: 600 ml; Headache');
  await expect(letter.getByText('Cannot draw chart: type: ')).toHaveCount(1);

  // The difference is 0 when nothing is wider than the window, so the table and the long line of
  // code must not widen the page.
  const sideways = await page.evaluate(() => document.documentElement.scrollWidth - innerWidth);
  expect(sideways).toBe(0);
  await expectAccessible(page);
});

test('a link to a page of Notes stays in the app', async ({ page }) => {
  // A property on window outlives a change of address within the app, but is gone once the browser
  // loads a new document.
  await page.evaluate(() => Object.assign(window, { sameDocument: true }));
  // The link is in the letter's second block, so the preview of four blocks has it too.
  await page.getByRole('link', { name: 'Sleep in March' }).first().click();
  await expect(page).toHaveURL(/\/notes\/documents\/5f0c1c9e-/);
  expect(await page.evaluate(() => 'sameDocument' in window)).toBe(true);
});

test('an app can replace text and links with its own content', async ({ page }) => {
  const result = page.getByRole('region', { name: 'Result' });
  await page
    .getByRole('textbox', { name: 'Your own text' })
    .fill(
      '**#OST-12** `#OST-12` [bike](/issues/OST-12) [relative](./x) [https://a.bc](https://d.ef)',
    );
  // Code keeps its text, and the relative link loses its address but not its words. The last label
  // looks like an address itself, yet must not become a second link inside the first.
  await expect(result).toHaveText('Mend the bike #OST-12 Mend the bike relative https://a.bc');
  await expect(result.getByRole('link')).toHaveCount(1);
  await expect(result.getByRole('link')).toHaveAttribute('href', 'https://d.ef');
});

test('thousands of nested quotes and lists are rendered', async ({ page }) => {
  // Item 0 has no indent and item 499 has 499 spaces, one more on each line.
  const list = Array.from({ length: 500 }, (_, indent) => `${' '.repeat(indent)}- item ${indent}`);
  await page
    .getByRole('textbox', { name: 'Your own text' })
    .fill(`${'>'.repeat(20_000)} bottom\n\n${list.join('\n')}`);
  const result = page.getByRole('region', { name: 'Result' });
  await expect(result.getByText('bottom')).toBeVisible();
  await expect(result.getByText('item 499')).toBeVisible();
});
