/*
 * Measures three uses of the wallet with a long history: opening it, switching between accounts,
 * and searching. The steps build on each other in one page, so their order matters, and the
 * figures are handed over only once all three are done. Seeded choices keep the transactions alike
 * from run to run.
 */
import type { Sample } from '#server/family.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';
import { Wallet } from '#server/wallet/wallet.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const words = ['Market hall', 'Bakery', 'Train ticket', 'Dinner', 'Cinema', 'Electricity', 'Books'];

const writeYears: Sample = (services, userId) => {
  const wallet = new Wallet(services.store, userId);
  const accounts = wallet.accounts();
  const { at } = sampleDays(services);
  const random = seededRandom('wallet');
  // Four transactions a day: indexes 0 to 3 fall on today, and 4,999 falls 1,249 days back.
  for (let index = 0; index < 5000; index += 1) {
    wallet.addTransaction({
      account_id: random.pick(accounts).id,
      kind: random.chance(0.1) ? 'income' : 'expense',
      amount: `${random.between(1, 80)}.50`,
      description: `${random.pick(words)} ${index}`,
      timestamp: at(Math.floor(index / 4), '12:00'),
    });
  }
};

test('Wallet with 5,000 transactions', async ({ page, server, fill }) => {
  fill(writeYears);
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
    // Index 0 comes last, so the search below starts from the first choice in the list.
    for (const account of [1, 2, 3, 0]) {
      await accounts.nth(account).click();
      await page.waitForTimeout(150);
    }
  });

  await search.click();
  const searching = await framesWhile(page, async () => {
    // Not with the locator, which would search the whole page at each key.
    await page.keyboard.type('dinner 12', { delay: 150 });
    // Nine presses for the nine characters typed, which empties the field again.
    for (let index = 0; index < 9; index += 1)
      await page.keyboard.press('Backspace', { delay: 150 });
  });

  measuredFrames('opening', opening);
  measuredFrames('choosing', choosing);
  measuredFrames('searching', searching);
});
