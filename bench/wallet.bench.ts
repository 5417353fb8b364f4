import type { WalletTransaction } from '#/apps/wallet/records.ts';
import { signIn, test } from '../e2e/test.ts';
import { framesWhile, measuredFrames } from './measure.ts';

const words = ['Market hall', 'Bakery', 'Train ticket', 'Dinner', 'Cinema', 'Electricity', 'Books'];

test('Wallet with 5,000 transactions', async ({ context, server }) => {
  // A page of its own: the tests' fixed clock would stand still here too.
  const page = await context.newPage();
  await page.route('**/api/v1/wallet/transactions', async (route) => {
    const { data }: { data: WalletTransaction[] } = await (await route.fetch()).json();
    const many = Array.from({ length: 5000 }, (_, index) => ({
      ...data[index % data.length],
      id: index,
      ledger_id: index,
      description: `${words[index % words.length]} ${index}`,
      timestamp: new Date(Date.now() - index * 6 * 3_600_000).toISOString(),
    }));
    await route.fulfill({ json: { data: many } });
  });
  await signIn(page, server);
  await page.waitForLoadState('networkidle');

  const search = page.getByLabel('Search transactions');
  const opening = await framesWhile(page, async () => {
    await page.getByRole('link', { name: 'Wallet', exact: true }).click();
    await search.waitFor();
    await page.waitForTimeout(500);
  });

  const accounts = page.getByLabel('Accounts and goals').locator('[aria-pressed]');
  const choosing = await framesWhile(page, async () => {
    for (const account of [1, 2, 3, 0]) {
      await accounts.nth(account).click();
      await page.waitForTimeout(150);
    }
  });

  await search.click();
  const searching = await framesWhile(page, async () => {
    // Not by the locator, which would look through the whole page at each key.
    await page.keyboard.type('dinner 12', { delay: 150 });
    for (let index = 0; index < 9; index += 1)
      await page.keyboard.press('Backspace', { delay: 150 });
  });

  measuredFrames('opening', opening);
  measuredFrames('choosing', choosing);
  measuredFrames('searching', searching);
});
