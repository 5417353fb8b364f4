/*
 * Times the frames of the issue screens with 5,000 issues: opening, searching, moving and typing.
 * Reads of the issues are held back early on and let go later, so that the work after a change is
 * measured on its own and not within the moves that cause it. The steps share one page and build
 * on each other: the searches clear what they typed, and the last step changes an issue opened
 * just before it.
 */
import type { Sample } from '#server/family.ts';
import { createIssue } from '#server/issues/issues.ts';
import { statusIds } from '#server/issues/setup.ts';
import { openTracker } from '#server/issues/stored.ts';
import { sampleDays, seededRandom } from '#server/sampling.ts';
import { holdRequests } from '../e2e/requests.ts';
import { askForFrames } from './askForFrames.ts';
import { framesWhile, measuredFrames } from './measure.ts';
import { signIn, test } from './test.ts';

const words = ['Paint', 'Order', 'Repair', 'Call about', 'Sort', 'Measure', 'Return', 'Plan'];

/** 4,000 closed, 850 in the backlog and 150 on the board; every tenth is an epic over the next six. */
const writeYears: Sample = (services, userId) => {
  // Four issues share a day, from 1,250 days ago up to yesterday, and each is created with a clock
  // set to its own day.
  const tracker = openTracker(services, userId);
  const { at } = sampleDays(services);
  const random = seededRandom('issues');
  let epicId = 0;
  // Tens belong together. Index 20 is an epic, 21 to 26 are its children and 27 to 29 have no
  // parent; all ten share project 3, as 1 + 2 % 3 = 3.
  for (let index = 0; index < 5000; index += 1) {
    const staged = index >= 4850;
    const open = staged ? random.between(statusIds.toDo, statusIds.done) : statusIds.toDo;
    const { id } = createIssue(
      { ...tracker, now: () => at(Math.ceil((5000 - index) / 4), '12:00') },
      {
        name: `${random.pick(words)} thing ${index}`,
        description: 'A line or two about what has to happen, and why.',
        priority: random.pick(['high', 'medium', 'low'] as const),
        project_id: 1 + (Math.floor(index / 10) % 3),
        status_id: index < 4000 ? statusIds.done : open,
        parent_id: index % 10 > 0 && index % 10 < 7 ? epicId : null,
        issue_type_id: index % 10 === 0 ? 2 : 1,
        staged,
      },
    );
    // Set after the epic is created, so the six that follow can name it as parent. Index 0 is an
    // epic, which means no child comes before the first one.
    if (index % 10 === 0) epicId = id;
  }
};

test('Issues with 5,000 issues', async ({ page, server, fill }) => {
  test.setTimeout(180_000);
  fill(writeYears);
  await signIn(page, server);
  await page.waitForLoadState('networkidle');
  // The 1.5 s belong to the measured time, so frames that come late after an action are still
  // counted.
  const measure = async (what: string, act: () => Promise<void>) => {
    const frames = await framesWhile(page, async () => {
      await act();
      await page.waitForTimeout(1500);
    });
    measuredFrames(what, frames);
  };
  // By address: a search by role would go through the whole page, and count as the page's work.
  const open = (name: string, path: string) =>
    measure(`opening the ${name}`, () => page.locator(`a[href="${path}"]`).first().click());
  // The 13 presses match the 13 characters of the text, and the list ends up unfiltered for the
  // next step. Waiting for the address makes sure the full text was searched before it is deleted.
  const search = async (where: string) => {
    await page.locator('main [type=search]').click();
    await measure(`searching the ${where}`, async () => {
      await page.keyboard.type('paint thing 4', { delay: 100 });
      await page.waitForURL(/search=paint\+thing\+4$/);
      for (let index = 0; index < 13; index += 1)
        await page.keyboard.press('Backspace', { delay: 100 });
    });
  };

  const cards = page.locator('main article');
  await measure('opening the board with its first read', async () => {
    await askForFrames(page);
    await page.locator('a[href="/issues"]').first().click();
    await cards.first().waitFor();
    await askForFrames(page, false);
  });
  await open('overview', '/issues/overview');
  await open('board', '/issues');
  // Held until readAgain is called below, so hovering, moving and searching are not mixed with
  // reading all issues again.
  const readAgain = await holdRequests(page, 'GET /issues/api/issues/');
  await measure('hovering over cards', async () => {
    for (let index = 0; index < 6; index += 1) await cards.nth(index).hover();
  });
  await measure('moving a card', () =>
    cards.first().dragTo(page.locator('fieldset[aria-label$=" Done"]').first()),
  );
  await search('board');

  await open('backlog', '/issues/backlog');
  await page.locator('[aria-label^="Reorder FLAT-21."]').focus();
  await measure('moving a row', async () => {
    // Waiting starts before the key is pressed, as an answer that came sooner would be missed.
    const sent = page.waitForResponse(/\/move$/);
    await page.keyboard.press('Alt+ArrowUp');
    await sent;
  });
  await search('backlog');

  await open('history', '/issues/history');
  await search('history');
  await open('graph', '/issues/graph');
  // Page 50 is the last when 5,000 issues come 100 at a time. With another number of issues or
  // another page size this has to change, or the waits end too early or not at all.
  const lastPage = () => page.waitForResponse(/issues\/\?.*page=50/);
  await measure('reading all again after a change', async () => {
    const read = lastPage();
    await askForFrames(page);
    readAgain();
    await read;
    await askForFrames(page, false);
  });

  // What this reload costs a user who carries on at once: the frames after each key.
  await open('backlog again', '/issues/backlog');
  await measure('opening an issue', () => page.locator('main li a').first().click());
  await page.locator('main textarea').click();
  await measure('typing on while all is read again', async () => {
    let isRead = false;
    // Not awaited, so that typing goes on while the pages arrive; the flag ends the loop below.
    // The loop looks at it once per ten characters, so typing goes on for up to about 600 ms after
    // the last page.
    void lastPage().then(() => {
      isRead = true;
    });
    await askForFrames(page);
    await page.locator('main li [type=checkbox]').first().click();
    // The click on the checkbox took the focus, so it has to come back before typing.
    await page.locator('main textarea').focus();
    while (!isRead) await page.keyboard.type('and so on ', { delay: 60 });
    await askForFrames(page, false);
  });
});
