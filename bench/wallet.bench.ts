import type { WalletTransaction } from '#/apps/wallet/records.ts';
import { signIn, test } from '../e2e/test.ts';
import { framesWhile, measured } from './measure.ts';

const words = ['Market hall', 'Bakery', 'Train ticket', 'Dinner', 'Cinema', 'Electricity', 'Books'];

test('Searching 5,000 transactions', async ({ context, server }) => {
  // A page of its own: the tests' fixed clock would stand still here too.
  const page = await context.newPage();
  await page.route('**/api/v1/wallet/transactions', async (route) => {
    const { data }: { data: WalletTransaction[] } = await (await route.fetch()).json();
    const many = Array.from({ length: 5000 }, (_, index) => ({
      ...data[0],
      id: index,
      ledger_id: index,
      description: `${words[index % words.length]} ${index}`,
      timestamp: new Date(Date.now() - index * 6 * 3_600_000).toISOString(),
    }));
    await route.fulfill({ json: { data: many } });
  });
  await signIn(page, server);
  await page.goto('/wallet');
  const search = page.getByLabel('Search transactions');
  await search.click();
  await page.waitForLoadState('networkidle');

  const times = await framesWhile(page, async () => {
    await search.pressSequentially('dinner 12', { delay: 150 });
    for (let index = 0; index < 9; index += 1) await search.press('Backspace', { delay: 150 });
  });
  measured('longest frame', Math.max(...times), 'ms');
  measured(`over 16 ms among ${times.length}`, times.filter((time) => time > 16).length, 'frames');
});
