/*
 * Times the frames of a long journal feed: loading more of it, coming back to an entry far down,
 * and writing a new one. The steps depend on each other, as the 500th entry can only be opened
 * once the feed has been loaded that far, and what is saved is the text typed just before. Figures
 * are reported at the end, so a step that fails leaves none.
 */
import { noteItems } from '#/apps/journal/records.ts';
import type { Sample } from '#server/family.ts';
import { Entries } from '#server/journal/entries.ts';
import { journalsOf } from '#server/journal/journals.ts';
import { written } from '#server/journal/sampleTexts.ts';
import { sampleDays } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const writeYears: Sample = (services, userId) => {
  const journal = journalsOf(services, userId).list()[0]?.id ?? '';
  const entries = new Entries(services, userId);
  const { at } = sampleDays(services);
  // 0.73 days apart, so some days have two entries: indexes 0 and 1 both fall on yesterday, index
  // 2 on the day before. 5,000 entries reach back 3,650 days, about ten years. The sample texts
  // are used in turn.
  for (let index = 0; index < 5000; index += 1) {
    const [, time = '12:00', text = ''] = written[index % written.length] ?? [];
    entries.add(journal, at(1 + Math.floor(index * 0.73), time), noteItems(text));
  }
};

test('Journal with 5,000 entries, 600 of them in the feed', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeYears);
  await signIn(page, server);
  await page.waitForLoadState('networkidle');
  await page.getByRole('link', { name: 'Journal', exact: true }).first().click();

  // By selector: a search by role would go through the whole page, and count in the frames.
  const links = page.locator('a[data-group="feed"]');
  // Scrolls to the end until enough links are there. Each round allows 200 ms for more to load,
  // and the count may end above the one asked for.
  const loadUpTo = async (count: number) => {
    await links.first().waitFor({ state: 'attached' });
    while ((await links.count()) < count) {
      await page.evaluate(() => scrollTo(0, document.documentElement.scrollHeight));
      await page.waitForTimeout(200);
    }
  };
  await loadUpTo(540);
  const paging = await framesWhile(page, () => loadUpTo(600));

  await links.nth(499).focus();
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Edit', exact: true }).waitFor();
  await page.waitForTimeout(300);
  // Enter is pressed without focusing anything first, so this relies on the entry's page having
  // put the focus on the way back.
  const returning = await framesWhile(page, async () => {
    await page.keyboard.press('Enter');
    await page.waitForTimeout(1500);
  });
  // Coming back has to put the focus on a link of the feed, not just show the feed.
  await page.locator('a[data-group="feed"]:focus').waitFor();

  await page.locator('main textarea').focus();
  await page.waitForTimeout(300);
  const typing = await framesWhile(page, () =>
    page.keyboard.type('A line is enough', { delay: 100 }),
  );
  const saving = await framesWhile(page, async () => {
    await page.keyboard.press('Control+Enter');
    await page.waitForTimeout(2000);
  });

  measuredFrames('a further page', paging);
  measuredFrames('back to the 500th', returning);
  measuredFrames('typing', typing);
  measuredFrames('saving', saving);
});
