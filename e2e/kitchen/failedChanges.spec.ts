/*
 * Runs one story for three kinds of change: the change fails, Today lists it under "Not saved",
 * and the notice goes once a later change of the same thing is saved. The table gives the request
 * to fail, the section to open and the steps to take, and the loop at the end makes a test of each
 * row. The steps run twice, with '1' while requests fail and with '2' after that, and start from
 * the section's page both times.
 */
import type { Page } from '@playwright/test';
import { failRequests, type Requests } from '../requests.ts';
import { expect, test } from '../test.ts';

/**
 * Takes the first match, since a plain string also matches longer names that contain it.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name }).first().click();

const changes: {
  of: string;
  refused: Requests;
  section: string;
  change: (page: Page, value: string) => Promise<void>;
}[] = [
  {
    of: 'the amount of a food',
    refused: 'POST /grocery/inventory/batch/*/adjust',
    section: 'Stock',
    change: async (page, value) => {
      await press(page, 'More actions for Butter');
      await page.getByRole('menuitem', { name: 'Correct amount' }).click();
      await page.getByLabel('Amount left').fill(value);
      await press(page, 'Save amount');
    },
  },
  {
    of: 'nutrition, first by a reference, then typed',
    refused: 'POST /grocery/ingredient/*/nutrition/reference',
    section: 'Catalog',
    change: async (page, value) => {
      await press(page, 'Edit nutrition for Chicken thighs');
      // The first round sends a reference, the second a typed value by another request. The notice
      // about the reference has to go although that request itself is not repeated.
      if (value === '1') {
        await page.getByText('Look up European nutrition').click();
        await page.getByLabel('Find nutrition in Ciqual').fill('egg');
        await press(page, /^Use Egg/);
      } else await page.getByLabel('Protein (g)').fill(value);
      await press(page, 'Save nutrition');
    },
  },
  {
    of: 'a recipe',
    refused: 'PATCH /grocery/recipe/*',
    section: 'Recipes',
    change: async (page, value) => {
      await expect(page.getByText('recipes in your cookbook')).toBeVisible();
      await page.getByRole('link', { name: 'Lentil soup' }).click();
      await press(page, 'More recipe actions');
      await page.getByRole('menuitem', { name: 'Edit' }).click();
      await page.getByLabel('Servings').fill(value);
      await press(page, 'Save changes');
    },
  },
];

for (const { of, refused, section, change } of changes) {
  test(`a change that failed is not offered again once a later one is saved: ${of}`, async ({
    signedIn: page,
  }) => {
    const open = (name: string) => page.getByRole('link', { name, exact: true }).first().click();
    const notice = page.getByRole('region', { name: 'Not saved' });
    await page.goto('/grocery');
    const mend = await failRequests(page, refused, { status: 500 });
    await open(section);
    await change(page, '1');
    await expect(page.getByRole('alert')).toBeVisible();
    await page.keyboard.press('Escape');
    await open('Today');
    await expect(notice).toBeVisible();
    // Lifted between the two rounds, so the failure of '1' is already on show when '2' is saved.
    mend();
    await open(section);
    await change(page, '2');
    await expect(notice).toBeHidden();
  });
}
