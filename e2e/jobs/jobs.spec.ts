import type { Page } from '@playwright/test';
import { openNewChat, send } from '../chat/composing.ts';
import { failRequests, holdRequests, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a role is chosen and taken through its stages; a refusal is said in the dialog', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/new');
  await button(page, 'Read verdict for Gridlark').click();
  await page.getByRole('link', { name: 'Open the role →' }).click();
  await button(page, 'Change stage').click();
  for (const step of ['Go for it', 'I sent it', 'Close application']) {
    await page.getByRole('dialog').getByRole('button', { name: step }).click();
  }
  const mend = await failRequests(page, 'POST /jobs/jobs/*/close');
  await page.getByRole('form').getByRole('button', { name: 'Close' }).click();
  await expect(page.getByRole('dialog')).toContainText('Could not save the action.');
  mend();
  await button(page, 'Retry').click();
  await expect(button(page, 'Reopen')).toBeVisible();
  await expectAccessible(page);
});

test('the CV is looked through, and saved before the mail opens', async ({ signedIn: page }) => {
  await page.goto('/jobs');
  await page.getByRole('link', { name: 'Open Quayline page' }).click();
  await page.getByRole('link', { name: 'Apply →' }).click();
  await button(page, 'Open Tailored for this role').click();
  await button(page, 'Next page').click();
  await expect(page.getByRole('img', { name: 'Page 2' })).toBeVisible();
  await button(page, 'Back').click();
  const file = { name: 'Mine.doc', mimeType: 'application/msword', buffer: Buffer.from('CV') };
  await page.getByLabel('Upload your CV').setInputFiles(file);
  await expect(button(page, 'Open Mine.doc')).toContainText('Sending · Your upload · Word');
  const download = page.waitForEvent('download');
  await button(page, 'Write the email').click();
  expect((await download).suggestedFilename()).toBe('Mine.doc');
});

test('rule matches move rule by rule, and the filters live in the address', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/companies');
  const moves = sentBodies(page, 'PUT /jobs/companies/shelf');
  await page.getByRole('button', { name: /^3 match a rule/ }).click();
  await page.getByRole('button', { name: '12 Not for me' }).click();
  expect(moves).toMatchObject([{ why: 'Crypto' }, { why: 'Gambling' }]);
  await page.getByText('Place · mode ⌄').click();
  await page.getByLabel('Valletta · 2').click();
  await expect(page).toHaveURL(/shelf=not_for_me&place=Valletta/);
  await expect(page.getByRole('heading', { name: 'Gambling · Never · 2' })).toBeVisible();
  await expect(page.getByLabel('Valletta · 2')).toBeFocused();
  await expectAccessible(page);
});

test('quick edits of the places hit the place meant; "Cancel" adds no flag', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/profile');
  const saved = sentBodies(page, 'PUT /jobs/profile');
  const go = await holdRequests(page, 'PUT /jobs/profile');
  await button(page, 'Move Hamburg down').click();
  await button(page, 'Remove Hamburg').click();
  go();
  await expect
    .poll(() => saved[1])
    .toMatchObject({ places: [{ name: 'Remote' }, { name: 'Lisbon' }] });

  const added = sentBodies(page, 'POST /jobs/flags');
  for (const name of ['Dogs', 'Garden']) {
    await button(page, 'Add a good sign').click();
    await page.getByLabel('Name', { exact: true }).fill(name);
    await page.getByLabel('What Ostrel looks for').fill(name);
    if (name === 'Dogs') await button(page, 'Cancel').click();
    else await page.keyboard.press('Enter');
  }
  await expect(button(page, 'Close editor')).toBeVisible();
  expect(added).toMatchObject([{ name: 'Garden' }]);
  await expectAccessible(page);
});

test('a card under a reply saves, answers, and is still done later', async ({
  signedIn: page,
  moveClocks,
}) => {
  await openNewChat(page);
  await moveClocks(120);
  await send(page, 'Which companies match my rules?');
  await page.getByRole('checkbox', { name: /Chainmoth/ }).click();
  await button(page, 'Not for me · 1').first().click();
  await expect(page.getByRole('main').getByText('They are on their shelves').first()).toBeVisible();
  await page.reload();
  await expect(page.getByText('✓ Not for me: 1 · kept Chainmoth')).toBeVisible();
});
