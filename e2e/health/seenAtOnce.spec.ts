import type { Page } from '@playwright/test';
import { expect, test } from '../test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

const goOffline = async (page: Page) => {
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
};
const goOnline = async (page: Page) => {
  await page.context().setOffline(false);
  await expect(page.getByText(/^You are offline/)).toBeHidden();
  await page.reload();
};

test('a headache, what was taken for it and its end are seen at their press, also offline', async ({
  signedIn: page,
}) => {
  const going = page.getByRole('region', { name: 'Open episodes' });
  await page.goto('/symptoms');
  await page.getByRole('link', { name: 'Open Headache page' }).click();
  await page.getByLabel('Something else', { exact: true }).waitFor();
  await goOffline(page);
  await page.getByLabel('Something else', { exact: true }).fill('Mint oil');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('listitem').filter({ hasText: 'Mint oil' })).toHaveCount(1);
  await button(page, "It's over").click();
  await page.getByRole('link', { name: 'Symptoms', exact: true }).first().click();
  await expect(going.getByRole('heading', { name: 'Headache' })).toBeHidden();
  await button(page, 'New headache').click();
  await expect(going.getByRole('heading', { name: 'Headache' })).toBeVisible();
  await goOnline(page);
  await expect(going.getByRole('heading', { name: 'Headache' })).toBeVisible();
  await going.getByRole('link', { name: 'Open headache episode' }).click();
  await expect(page.getByRole('listitem').filter({ hasText: 'Mint oil' })).toHaveCount(1);
});

test('a feeling, a new tag and a new symptom are there at their press, also offline', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  const moments = page.getByRole('region', { name: 'Moments' }).getByRole('link');
  const grateful = page.getByRole('main').getByRole('button', { name: 'Grateful' });
  await page.getByRole('link', { name: /^Feelings set-up/ }).click();
  await button(page, 'Add a tag').waitFor();
  await goOffline(page);
  await button(page, 'Add a tag').click();
  await page.keyboard.type('Ferry');
  await page.goBack();
  await expect(page.getByRole('link', { name: 'Ferry' })).toBeVisible();
  await page.goBack();
  await expect(grateful).toBeVisible();
  const before = await moments.count();
  await grateful.click();
  await expect(moments).toHaveCount(before + 1);
  await goOnline(page);
  await expect(moments).toHaveCount(before + 1);

  await page.goto('/symptoms');
  await page.getByLabel('New symptom').waitFor();
  await goOffline(page);
  await page.getByLabel('New symptom').fill('Hiccups');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Hiccups').first()).toBeVisible();
  await goOnline(page);
  await expect(page.getByText('Hiccups').first()).toBeVisible();
});
