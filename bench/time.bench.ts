/*
 * Measures the frames of the time screens with two crowded days and a long list of rules. The
 * writer adds the rules before it saves the windows. The test then walks through both days to the
 * rules, each press starting where the last one ended.
 */
import type { Locator } from '@playwright/test';
import type { Sample } from '#server/family.ts';
import { sampleDays } from '#server/sampling.ts';
import { Tracker } from '#server/time/tracker.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

/** Today and tomorrow: 2,000 segments of three windows each, in 100 sessions. */
const writeBusyDays: Sample = (services, userId) => {
  const tracker = new Tracker(services, userId);
  const { at, day } = sampleDays(services);
  const category_id = tracker.resolve('Work').id;
  for (let app = 0; app < 200; app += 1)
    tracker.addRule({
      app_id: `org.bench.App${app}`,
      title_contains: null,
      action: 'category',
      category_id,
    });
  for (const ago of [0, -1]) {
    const start = Date.parse(at(ago, '01:00'));
    const spans = Array.from({ length: 6000 }, (_, index) => {
      // Sixty windows of six seconds fill six minutes and a pause of six minutes follows, so 100
      // sessions run from 01:00 to 20:54. Three windows in a row share an app, and apps 200 to 299
      // match none of the rules added above.
      const from = start + index * 6000 + Math.floor(index / 60) * 360_000;
      return {
        app: `org.bench.App${Math.floor(index / 3) % 300}`,
        title: `Window ${index % 7}`,
        from,
        to: from + 6000,
      };
    });
    tracker.spans.save(day(ago), { spans });
  }
};

test('Time with 6,000 windows a day, 300 apps and 200 rules', async ({ page, server, fill }) => {
  fill(writeBusyDays);
  await signIn(page, server);
  await page.waitForLoadState('networkidle');
  const link = (name: string) => page.getByRole('link', { name, exact: true }).first();
  await link('Time').click();
  const press = async (name: string, target: Locator) => {
    // Done before recording, so that finding the target and its hover effects stay out of the
    // frames.
    await target.hover();
    measuredFrames(
      name,
      await framesWhile(page, async () => {
        await page.mouse.down();
        await page.mouse.up();
        await page.waitForTimeout(1500);
      }),
    );
  };
  await press('showing all', page.getByRole('button', { name: /^Show all/ }));
  await press('opening the day', link('Day'));
  await press('the next day', link('Next day'));
  await press('opening the rules', link('Rules'));
  await press('moving a rule', page.getByRole('button', { name: /^Move down/ }).first());
  const rules = page.getByRole('list', { name: 'Rules' }).getByRole('listitem');
  // The list grows as it is scrolled, so each pass scrolls to what is last by then.
  while ((await rules.count()) < 200) await rules.last().scrollIntoViewIfNeeded();
  await press('moving a rule at the end', rules.last().getByRole('button', { name: /^Move up/ }));
});
