/*
 * Times the frames of the Jobs lists: opening roles and companies, switching the shelf and
 * searching. The sample multiplies what is already there, copying existing companies and roles
 * with a few fields changed, so it needs at least one of each to start from. Measuring begins only
 * after the page has been idle for a while.
 */
import { companyShelves } from '#/ui/app/reply.ts';
import type { Sample } from '#server/family.ts';
import { Roles } from '#server/jobs/roles.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const writeYears: Sample = (services, userId) => {
  const roles = new Roles(services.store, userId);
  const { day, at } = sampleDays(services);
  const random = seededRandom('jobs');
  const known = roles.companies.list();
  const companies = Array.from({ length: 1500 }, (_, index) => {
    const like = random.pick(known);
    return roles.companies.add({
      ...like,
      name: `${like.name} ${index}`,
      shelf: random.pick(companyShelves),
    });
  });
  // Read before the loop adds more, to have the existing roles as models.
  const judged = roles.list();
  // Shifting right by one halves the index, so two roles share a day: 6 and 7 are both three days
  // old, and 2,000 roles reach back 999 days.
  for (let index = 0; index < 2000; index += 1) {
    roles.add({
      ...random.pick(judged),
      company_uuid: random.pick(companies).uuid,
      first_seen_on: day(index >> 1),
      judged_at: at(index >> 1, '08:00'),
    });
  }
};

test('Jobs with 1,500 companies and 2,000 roles', async ({ page, server, fill }) => {
  test.setTimeout(120_000);
  fill(writeYears);
  await signIn(page, server);
  await page.getByRole('link', { name: 'Jobs', exact: true }).first().click();
  // Two seconds are counted with each click, so the drawing that follows it is included.
  const press = (selector: string) =>
    framesWhile(page, async () => {
      await page.locator(selector).first().click();
      await page.waitForTimeout(2000);
    });
  await page.locator('main a[href="/jobs/roles"]').waitFor();
  // The other apps' screens are fetched in the first idle moments.
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(4000);

  measuredFrames('opening Roles', await press('main a[href="/jobs/roles"]'));
  measuredFrames('opening Companies', await press('a[href="/jobs/companies"]'));
  measuredFrames('changing the shelf', await press('main [aria-pressed=false]'));
  await page.locator('main [type=search]').click();
  const typing = await framesWhile(page, () => page.keyboard.type('tidewright 1', { delay: 150 }));
  // Shows that the whole text became the search; a figure for keys that went elsewhere would mean
  // nothing.
  await page.waitForURL(/q=tidewright\+1/);
  measuredFrames('searching', typing);
});
