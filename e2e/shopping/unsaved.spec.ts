import type { ShoppingThing } from '#/apps/shopping/records.ts';
import { failRequests, holdRequests, requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';

test('without a network, a new thing and what was bought show so at the press', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const looking = main.getByRole('region', { name: 'Looking' });
  await page.goto('/shopping');
  const title = 'Floor lamp for the reading corner';
  await expect(looking.getByText(title)).toBeVisible();
  await page.context().setOffline(true);
  const box = main.getByLabel('Paste a link, or say what you need');
  await box.fill('Door mat');
  await box.press('Enter');
  await expect(looking.getByText('Door mat')).toHaveCount(1);
  await expect(page.getByText('You are offline')).toBeVisible();
  await page.context().setOffline(false);
  await expect(page.locator('main [inert]')).toHaveCount(0);
  await expect(looking.getByText('Door mat')).toHaveCount(1);

  await looking.getByRole('link').filter({ hasText: title }).click();
  await main.getByRole('button', { name: 'Bought it' }).click();
  await page.context().setOffline(true);
  await page.getByRole('dialog').getByRole('button', { name: 'Bought', exact: true }).click();
  await expect(main.getByRole('list', { name: 'Purchases' }).getByRole('listitem')).toHaveCount(1);
  await page.context().setOffline(false);
  const bought = async () => {
    const all = await requestElsewhere<ShoppingThing[]>(page, '/wallet/shopping');
    return all.find((thing) => thing.title === title)?.purchases.length;
  };
  await expect.poll(bought).toBe(1);
  await expect(page.locator('main [inert]')).toHaveCount(0);
  await expect(main.getByRole('list', { name: 'Purchases' }).getByRole('listitem')).toHaveCount(1);
});

test('a list that was not on view has what was bought, also while it is read again', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const lamp = (stage: string) =>
    main.getByRole('region', { name: stage }).getByText('Floor lamp for the reading corner');
  await page.goto('/shopping');
  await lamp('Looking').click();
  await main.getByRole('button', { name: 'Bought it' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Bought', exact: true }).click();
  await expect(main.getByRole('list', { name: 'Purchases' }).getByRole('listitem')).toHaveCount(1);
  const read = await holdRequests(page, 'GET /wallet/shopping');
  await page.goBack();
  await expect(main.getByLabel('Paste a link, or say what you need')).toBeVisible();
  await expect(lamp('Looking')).toHaveCount(0);
  read();
});

test('a thing that was moved to another stage is asked about no more, also while the list is read again', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const questions = main.getByRole('list', { name: 'Questions' }).getByRole('listitem');
  await page.goto('/shopping');
  await expect(questions).toHaveCount(2);
  await main.getByRole('link', { name: /^Balcony chair/ }).click();
  await main.getByRole('button', { name: 'More' }).click();
  const read = await holdRequests(page, 'GET /wallet/shopping');
  await page.getByRole('menuitem', { name: 'Later' }).click();
  await expect(main.getByText('Later', { exact: true })).toBeVisible();
  await page.goBack();
  await expect(questions).toHaveCount(1);
  read();
});

test('a move that failed is needless once the thing is bought, also if it was asked about', async ({
  signedIn: page,
}) => {
  const main = page.getByRole('main');
  const failure = page.getByText(/^Could not save/);
  await page.goto('/shopping');
  await main.getByRole('link', { name: /^Balcony chair/ }).click();
  const mend = await failRequests(page, 'PUT /wallet/shopping/*/stage', { status: 500 });
  await main.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Later' }).click();
  await expect(failure).toBeVisible();
  mend();
  await main.getByRole('button', { name: 'Bought it' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Bought', exact: true }).click();
  await expect(main.getByRole('list', { name: 'Purchases' }).getByRole('listitem')).toHaveCount(1);
  await expect(failure).toBeHidden();
});
