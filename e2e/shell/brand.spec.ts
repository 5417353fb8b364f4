/*
 * Checks that a chosen theme outlives a reload, and that the brand page's logos load and can be
 * downloaded as SVG files in the right colour.
 */
import { readFile } from 'node:fs/promises';
import { expect, test } from '../test.ts';

test('the theme demo switches the theme at once and permanently', async ({ signedIn: page }) => {
  await page.goto('/theme-demo');
  await expect(page).toHaveTitle('Theme Demo — Ostrel');
  const dark = page.getByRole('button', { name: 'Dark mode' });
  await dark.click();
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(13, 13, 15)');
  await page.reload();
  await expect(dark).toHaveAttribute('aria-pressed', 'true');
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(13, 13, 15)');
});

test('the brand page shows the logo and offers it as files', async ({ signedIn: page }) => {
  await page.goto('/brand');
  for (const name of ['Color 128px', 'Mono 16px', 'Color on dark']) {
    const logo = page.getByRole('img', { name });
    // A broken image can be visible too, but its natural width is 0, as it is before loading ends.
    await expect.poll(() => logo.evaluate((img: HTMLImageElement) => img.naturalWidth)).not.toBe(0);
  }
  for (const [link, name, paint] of [
    ['Color SVG', 'ostrel-logo.svg', '#557a2c'],
    ['Mono SVG', 'ostrel-logo-mono.svg', '#0F172A'],
  ] as const) {
    const [file] = await Promise.all([
      page.waitForEvent('download'),
      page.getByRole('link', { name: link }).click(),
    ]);
    expect(file.suggestedFilename()).toBe(name);
    // The dot doesn't match line breaks, so the file has to be a single line from `<svg` to
    // `</svg>` with the colour in between.
    expect(await readFile(await file.path(), 'utf8')).toMatch(
      new RegExp(`^<svg .*${paint}.*</svg>$`),
    );
  }
});
