/*
 * Measures the notes screens with a deep tree of pages: the list, its filter, the editor and a
 * very long log. The steps of the test build on each other. The filter has to be empty again
 * before the long page can be clicked in the full list, and the log is opened after going back
 * from that page. The frames are kept in variables, and the rows are written at the end.
 */
import { noteAddress } from '#/apps/notes/records.ts';
import type { Sample } from '#server/family.ts';
import { Notes } from '#server/notes/notes.ts';
import { seededRandom } from '#server/sampling.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const words = 'garden harbour ledger window recipe journey letter bicycle winter market'.split(' ');

/** Six levels of pages, and one page of 50 KB with 100 links. */
const writeYears: Sample = (services, userId) => {
  const notes = new Notes(services, userId);
  const random = seededRandom('notes');
  const text = (count: number) => Array.from({ length: count }, () => random.pick(words)).join(' ');
  // The ids of the level written last, from which the next level picks its parents. It starts with
  // null, so the first 40 pages have no parent.
  let above: (string | null)[] = [null];
  for (const count of [40, 160, 500, 1000, 1500, 1800]) {
    above = Array.from({ length: count }, (_, index) => {
      const title = `${text(2)} ${count + index}`;
      return notes.addPage({ parent_id: random.pick(above), title, body: text(60) }).id;
    });
  }
  // `above` now holds the 1,800 pages of the lowest level, and the first 100 of them become link
  // targets.
  const parts = above.slice(0, 100).map((id, index) => {
    const link = `[${text(2)}](${noteAddress(id ?? '')})`;
    return `## Part ${index}\n\n${text(25)} **${text(2)}** ${link} ${text(20)}\n\n- [ ] ${text(5)}\n- [x] ${text(5)}\n`;
  });
  notes.addPage({ title: 'A long page', body: parts.join('\n') });
  const log = Array.from({ length: 3000 }, (_, index) => `- Day ${index}: ${text(5)}`);
  notes.addPage({ title: 'A very long log', body: log.join('\n') });
};

test('Notes with 5,000 pages', async ({ page, server, fill }) => {
  fill(writeYears);
  await signIn(page, server);
  await page.waitForLoadState('networkidle');
  // Not by role: that search would itself block the page.
  const showAll = page.locator('main button', { hasText: 'Show all' });
  const longPage = page.locator('main a', { hasText: 'A long page' });

  const opening = await framesWhile(page, async () => {
    await page.locator('nav a[href="/notes"]').first().click();
    await showAll.waitFor();
    await page.waitForTimeout(500);
  });
  const showingAll = await framesWhile(page, async () => {
    await showAll.click();
    await page.waitForTimeout(500);
  });

  // Focuses the field before the tracing starts, so that only the keys are measured.
  await page.getByLabel('Filter pages').click();
  const filtering = await framesWhile(page, async () => {
    await page.keyboard.type('garden har', { delay: 150 });
    // Ten presses delete the ten characters of "garden har", which brings back the unfiltered
    // list.
    for (let index = 0; index < 10; index += 1)
      await page.keyboard.press('Backspace', { delay: 150 });
  });

  const openingPage = await framesWhile(page, async () => {
    await longPage.click();
    await page.locator('[contenteditable=true]').waitFor();
    await page.waitForTimeout(1000);
  });
  // The 51st paragraph, clicked near its top left corner, so that the typing happens in the middle
  // of a long text and not at its end.
  await page
    .locator('[contenteditable=true] > p')
    .nth(50)
    .click({ position: { x: 4, y: 8 } });
  const typing = await framesWhile(page, async () => {
    // With pauses, so that saves and the refetches after them happen between the keys.
    for (const piece of ['A sentence ', 'that links [[gar', '\n and goes on.\n']) {
      await page.keyboard.type(piece, { delay: 100 });
      await page.waitForTimeout(1100);
    }
  });

  await page.goBack();
  // The list is refetched, and the browser's inspector takes long over its two megabytes.
  await page.waitForLoadState('networkidle');
  await page.waitForTimeout(2000);
  // The colon in "Day 3:" keeps days 30 and 300 from matching, as `waitFor` accepts only one
  // element.
  const openingLog = await framesWhile(page, async () => {
    await page.locator('main a', { hasText: 'A very long log' }).click();
    await page.getByText('- Day 3:').waitFor();
    await page.waitForTimeout(1000);
  });

  measuredFrames('opening', opening);
  measuredFrames('showing all', showingAll);
  measuredFrames('filtering', filtering);
  measuredFrames('opening a page of 50 KB', openingPage);
  measuredFrames('typing in it', typing);
  measuredFrames('opening a log of 3,000 lines', openingLog);
});
