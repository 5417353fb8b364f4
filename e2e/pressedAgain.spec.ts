/*
 * Checks that quick presses hit what the user meant, even while rows vanish, move or wait for the
 * server. The tests measure places on the screen first and then press those coordinates, without
 * looking for the buttons again. That is how a finger behaves, and it shows when a layout shifts
 * under it. Several tests hold the page's timers or its requests, so that the presses fall before
 * a save or a rearrangement, and then let them go to check the final state.
 */
import type { Locator, Page } from '@playwright/test';
import type { Issue, IssueComment } from '#/apps/issues/records.ts';
import { appointmentWhen } from '#/apps/issues/when/reminders.ts';
import type { ShelfMoveRequest } from '#/apps/jobs/records.ts';
import { sampleId } from '#server/health/symptoms/sampleHeadaches.ts';
import { handFlare, headache, todaysHeadache } from './health/symptomsSample.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  type Requests,
  requestElsewhere,
  sentBodies,
} from './requests.ts';
import { expect, test } from './test.ts';

type Spot = readonly [x: number, y: number];

/**
 * The trial click runs Playwright's checks and scrolls the target into view, but doesn't press it.
 * The box has to be read after that, as its coordinates are relative to the viewport and are
 * outdated once the page scrolls.
 */
async function middle(target: Locator): Promise<Spot> {
  // Waits until it stands still.
  await target.click({ trial: true });
  const box = await target.boundingBox();
  if (!box) throw new Error('There is nothing to press.');
  return [box.x + box.width / 2, box.y + box.height / 2];
}

/** One after the other, since looking for each may scroll the page. */
async function firstThree(rows: Locator): Promise<Spot[]> {
  const spots: Spot[] = [];
  for (const row of [0, 1, 2]) spots.push(await middle(rows.nth(row)));
  return spots;
}

/** Presses these places in turn, whatever is there by then. */
async function press(page: Page, spots: Spot[]) {
  // Touch and mouse take different paths in a browser, so a device with a touchscreen is tapped.
  const isTouched = await page.evaluate(() => navigator.maxTouchPoints > 0);
  for (const [x, y] of spots) {
    if (isTouched) await page.touchscreen.tap(x, y);
    else await page.mouse.click(x, y);
    // Runs on the test's own time, also while the page's timers are held. Three presses therefore
    // take at least 2.4 seconds.
    await page.waitForTimeout(800);
  }
}

/**
 * Takes the first match, since a name matches as a part of a longer one and several matches would
 * make Playwright refuse to act.
 */
const named = (page: Page, name: string) =>
  page.getByRole('button', { name }).or(page.getByRole('link', { name })).first();

interface Place {
  path: string;
  again: string;
  /** What three presses lead to. */
  shows: string;
}

/**
 * Each expected text is three steps away from the start. Friday 6 March is reached from Monday 9
 * March, the week of 16 Feb from that of 9 March, and December 2025 from March 2026. One lost or
 * doubled press gives another text.
 */
const places: Place[] = [
  // A day without drinks: the first one adds to what is above the button.
  { path: '/water?date=2025-01-01', again: 'Add Glass, 250 ml', shows: '0.75 L' },
  { path: '/watch/harbour-lights', again: 'Mark watched', shows: '13 of 18 watched' },
  { path: '/time/day', again: 'Previous day', shows: 'Friday 6 March' },
  { path: '/time', again: 'Previous week', shows: '16 Feb – 22 Feb' },
  { path: '/meals', again: 'Previous day', shows: 'Friday 6 March' },
  { path: '/issues/calendar', again: 'Previous', shows: 'December 2025' },
];

for (const { path, again, shows } of places) {
  test(`three presses of "${again}" in one place on ${path} all count @everywhere`, async ({
    signedIn: page,
  }) => {
    await page.goto(path);
    // Measured once: if the button moves after a press, the next one misses it and the final text
    // is wrong.
    const spot = await middle(named(page, again));
    await press(page, [spot, spot, spot]);
    await expect(page.locator('body')).toContainText(shows);
  });
}

/**
 * The pattern down finds the button to press, and rows finds one button per row, whose labels give
 * the order of the list. Where open is given, that button is pressed first.
 */
const moves: [path: string, down: RegExp, rows: RegExp, open?: RegExp][] = [
  ['/time/rules', /^Move down: /, /^Move down: /],
  // Only the open row has the button.
  ['/jobs/looking-for', /^Move Useful work down$/, /^Edit /, /^Edit Useful/],
  ['/exercise', /^Move .* down$/, /^Move .* down$/, /^Start$/],
  // Two rows: the first press moves one to the end.
  [`${headache}/setup`, /^Move .* down$/, /^Move .* down$/],
];

for (const [path, down, rows, open] of moves) {
  test(`on ${path}, three presses of a "Move down" in one place move one row @everywhere`, async ({
    signedIn: page,
  }) => {
    await page.goto(path);
    if (open) await page.getByRole('main').getByRole('button', { name: open }).first().click();
    const spot = await middle(page.getByRole('button', { name: down }).first());
    const labels = page.getByRole('button', { name: rows });
    const names = () => labels.evaluateAll((all) => all.map((one) => one.ariaLabel));
    const [first, ...others] = await names();
    await press(page, [spot, spot, spot]);
    // Moving A down three times turns A B C D E into B C D A E. In a shorter list toSpliced puts
    // the first row at the end, so two rows give B A.
    await expect.poll(names).toEqual(others.toSpliced(3, 0, first ?? ''));
  });
}

test('a quick meal is eaten as often as its button is pressed in one place', async ({
  signedIn: page,
}) => {
  // Has to listen before the first press, as requests that were sent earlier wouldn't be in the
  // list.
  const sent = sentBodies(page, 'POST /grocery/inventory/quick-consume');
  await page.goto('/meals');
  const spot = await middle(named(page, 'Eat Yogurt and honey'));
  await press(page, [spot, spot, spot]);
  await expect.poll(() => sent).toHaveLength(3);
});

test('doses that are ticked before the first is saved all count, and are sorted two seconds later @everywhere', async ({
  home,
  timers,
}) => {
  const doses = home.getByRole('article', { name: /Scheduled doses/ }).getByRole('switch');
  // Compares only the part before the first comma, so the rest of a label may change when its dose
  // is ticked.
  const names = () => doses.evaluateAll((all) => all.map((one) => one.ariaLabel?.split(',')[0]));
  await expect(doses).toHaveCount(3);
  const [due, second, third] = await names();
  // Keeps the sorting back: the three presses alone last longer than its two seconds.
  await timers.hold();
  const answer = await holdAnswers(home, '/health/medicines/doses**');
  await press(home, await firstThree(doses));
  answer();
  // Read once, without polling: the order must still be the old one right after the answers have
  // arrived.
  expect(await names()).toEqual([due, second, third]);
  expect(await doses.evaluateAll((all) => all.map((one) => one.ariaChecked))).toEqual([
    'true',
    'false',
    'false',
  ]);
  // Only now may the rows move: the open doses come first, and the one that was ticked goes to the
  // end.
  await timers.pass(2000);
  await expect.poll(names).toEqual([second, third, due]);
});

test('three sub-issues that are ticked from top to bottom are done, also while done ones are hidden', async ({
  newcomer: page,
}) => {
  const project = { name: 'Move', key: 'MOVE', icon: null, color: null };
  await requestElsewhere(page, 'POST /issues/api/projects/', project);
  // The ids count on a newcomer having no issues: "Flat" is added first and becomes issue 1, which
  // the other three name as their parent.
  const issue = { description: '', priority: 'medium', project_id: 1, status_id: 1 };
  const add = (name: string, parent_id: number | null) =>
    requestElsewhere(page, 'POST /issues/api/issues/', {
      ...issue,
      issue_type_id: 1,
      name,
      parent_id,
    });
  await add('Flat', null);
  for (const name of ['Keys', 'Lamps', 'Shelf']) await add(name, 1);
  await page.goto('/issues/MOVE-1');
  // Every tick now hides its row, so without a held place the next row would slide under the
  // following press.
  await page.getByLabel('Hide done').check();
  const ticks = page.getByLabel(/^Done: /);
  await expect(ticks).toHaveCount(3);
  await press(page, await firstThree(ticks));
  await expect(page.getByText('All sub-issues are closed.')).toBeVisible();
});

test('three presses down the comments of an issue delete those that were meant', async ({
  signedIn: page,
}) => {
  // The literal type lets the path be joined with POST below and still fit the typed requests.
  const comments = '/issues/api/issues/7/comments' as const;
  for (const body of ['Fourth', 'Third\n\nTwo lines', 'Second', 'First']) {
    await requestElsewhere(page, `POST ${comments}`, { body, reply_to_id: null });
  }
  await page.goto('/issues/FLAT-7');
  const buttons = page.getByRole('main').getByRole('button', { name: 'Delete comment' });
  await expect(buttons.nth(3)).toBeVisible();
  // Brings the first rows well into view, so that measuring them one by one needn't scroll and
  // spoil the places already measured.
  await buttons.nth(1).evaluate((button) => button.scrollIntoView({ block: 'center' }));
  await press(page, await firstThree(buttons));
  const left = async () =>
    (await requestElsewhere<IssueComment[]>(page, comments)).map(({ body }) => body).slice(2);
  await expect.poll(left).toEqual(['Fourth']);
});

/**
 * Each entry has a page, a pattern for its remove buttons and, where needed, a button that opens
 * the list. The first pattern excludes names that go on with "group", as that button would remove
 * the whole group.
 */
const removals: [path: string, remove: RegExp, open?: string][] = [
  [`${headache}/setup/groups/${sampleId(511)}`, /^Remove (?!group)/],
  ['/medicine/reminders', /^Remove step/, 'Persistent'],
  // The first one takes the row of its parent with it.
  ['/issues/backlog', /^Stage /],
  // On a phone, what is above the list is a line higher without the newest measurement.
  ['/health/body', /^Delete$/],
];

for (const [path, remove, open] of removals) {
  test(`three presses down the list on ${path} remove the rows that were meant @everywhere`, async ({
    signedIn: page,
    timers,
  }) => {
    await page.goto(path);
    if (open) await named(page, open).click();
    const buttons = page.getByRole('main').getByRole('button', { name: remove });
    // Four rows are needed at least: three to remove, and one to show that the right ones went.
    await expect(buttons.nth(3)).toBeVisible();
    await buttons.nth(1).evaluate((button) => button.scrollIntoView({ block: 'center' }));
    // Numbers the rows by their first order, on the elements themselves. Rows that stay keep their
    // number, so the first one left must bear 3 once 0, 1 and 2 are gone.
    await buttons.evaluateAll((all) => {
      for (const [place, button] of all.entries()) {
        button.parentElement?.setAttribute('data-place', String(place));
      }
    });
    const left = page.locator('[data-place]').first();
    // Keeps the rows where they are after a removal, so the three places stay valid until the
    // timers go on.
    await timers.hold();
    await press(page, await firstThree(buttons));
    await expect(left).toHaveAttribute('data-place', '3');
    const resting = await left.boundingBox();
    await timers.pass(2000);
    // The list closes its gaps only after the pause, so the row that is left must have moved from
    // its resting place.
    expect(await left.boundingBox()).not.toEqual(resting);
  });
}

test('three presses down a list hit three rows, also if the server refuses to remove them @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body');
  await failRequests(page, 'DELETE /fitness/**', { status: 500 });
  // A set of addresses, so a repeated request for one row counts once. Three presses that hit the
  // same row would give 1, not 3.
  const asked = new Set<string>();
  page.on('request', (request) => request.method() === 'DELETE' && asked.add(request.url()));
  await press(page, await firstThree(page.getByRole('button', { name: 'Delete', exact: true })));
  expect(asked.size).toBe(3);
});

test('three presses in one place of a dialog remove three lines, though it is lower without them @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/shopping');
  await page.getByRole('link', { name: /^Floor lamp/ }).click();
  await page.getByRole('main').getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Edit' }).click();
  const buttons = page.getByRole('dialog').getByRole('button', { name: /^Remove line/ });
  await expect(buttons).toHaveCount(3);
  const spot = await middle(buttons.first());
  // Pauses after two of the three lines, so that a failure shows whether the early presses or the
  // last one missed.
  await press(page, [spot, spot]);
  await expect(buttons).toHaveCount(1);
  await press(page, [spot]);
  await expect(buttons).toHaveCount(0);
});

test('in a scrolled dialog, three reminders are removed in one place @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/issues/CARE-7');
  const visit = await requestElsewhere<Issue>(page, 'GET /issues/api/issues/by-identifier/CARE-7');
  const reminders = [1, 2, 3, 4, 5, 6, 7, 8].map((hours) => ({ kind: 'hours_before', hours }));
  // Keeps the rest of the appointment as it is and replaces its reminders only, by eight, so that
  // the dialog is long enough to scroll.
  const when = { ...appointmentWhen(visit), reminders };
  await requestElsewhere(page, `PUT /issues/api/issues/${visit.id}/when`, when);
  // The reminders were written past the open page, which has to load them before it can show them.
  await page.reload();
  await page.getByRole('button', { name: /^1 hours before/ }).click();
  const buttons = page.getByRole('dialog').getByRole('button', { name: 'Remove reminder' });
  // Scrolls to the second button, so that the removals happen in a dialog that doesn't stand at
  // its top. Eight reminders less three leave five.
  await buttons.nth(1).evaluate((button) => button.scrollIntoView());
  const spot = await middle(buttons.nth(1));
  await press(page, [spot, spot, spot]);
  await expect(buttons).toHaveCount(5);
});

test('three transactions are removed in one place, each by its menu @everywhere', async ({
  signedIn: page,
}) => {
  const asked = new Set<string>();
  page.on('request', (request) => request.method() === 'DELETE' && asked.add(request.url()));
  await page.goto('/wallet');
  const spot = await middle(page.getByRole('button', { name: /^Actions for/ }).first());
  for (const count of [1, 2, 3]) {
    // Opens the menu by place, while the item in it is found by name. The count then grows only if
    // this menu belonged to a transaction that wasn't removed before.
    await press(page, [spot]);
    await page.getByRole('menuitem', { name: 'Remove transaction' }).click();
    await page.waitForTimeout(800);
    expect(asked.size).toBe(count);
  }
});

test('after a press in a notice that stays on view, the page scrolls as far as its user does', async ({
  signedIn: page,
}) => {
  await failRequests(page, 'PUT /watch/entries/*', { status: 500 });
  // Two failed changes make two alerts. The first must outlast the loading of the second page,
  // since both are expected below.
  for (const title of ['harbour-lights', 'portuguese-at-the-market']) {
    await page.goto(`/watch/${title}`);
    await page.getByRole('button', { name: /^Status:/ }).click();
    await page.getByRole('menuitemradio', { name: 'Dropped' }).click();
    await expect(page.getByRole('alert').last()).toBeVisible();
  }
  await page.getByRole('link', { name: 'Your library' }).click();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice.getByRole('alert')).toHaveCount(2);
  // Dismisses one of the two, so the notice stays on view and its height may change.
  await press(page, [await middle(notice.getByRole('button', { name: 'Dismiss' }).first())]);
  await page.mouse.move(640, 600);
  await page.mouse.wheel(0, 100);
  const scrolled = () => page.evaluate(() => scrollY);
  // Exactly 100, the distance of the wheel: a correction of the scroll position after the press
  // would add to it or take from it.
  await expect.poll(scrolled).toBe(100);
  // Whatever changes on the page by then.
  await page.evaluate(() => document.body.append(document.createElement('i')));
  expect(await scrolled()).toBe(100);
});

test('companies that are moved from top to bottom, each by its menu, are the ones that were pressed', async ({
  signedIn: page,
  timers,
}) => {
  await page.goto('/jobs/companies');
  const menus = page.getByRole('listitem').getByRole('button', { name: 'Move' });
  await expect(menus.nth(2)).toBeVisible();
  await timers.hold();
  // Notes the links of the first three companies before any press, as the list may change with
  // every move.
  const pages = await menus.evaluateAll((all) =>
    all.slice(0, 3).map((menu) => menu.closest('li')?.querySelector('a')?.pathname),
  );
  const sent = sentBodies(page, 'PUT /jobs/companies/shelf');
  // All three places are measured before the first menu opens, and they are used unchanged after
  // each move.
  for (const spot of await firstThree(menus)) {
    await press(page, [spot]);
    await page.getByRole('menuitem', { name: /^Not for me/ }).click();
    await page.waitForTimeout(800);
  }
  const moved = sent.map((body) => `/jobs/companies/${(body as ShelfMoveRequest).company_uuids}`);
  // Compares the order as well, so a press that hit a neighbour's menu fails the test even if
  // three companies were moved.
  expect(moved).toEqual(pages);
});

test('what a filter hides leaves no gaps, also right after a press among it', async ({
  signedIn: page,
  timers,
}) => {
  const days = page.getByRole('region', { name: 'Transactions' });
  const height = async () => (await days.boundingBox())?.height;
  await page.goto('/wallet');
  await expect(days).toBeVisible();
  await timers.hold();
  // This press comes just before the filter, when the page may still be keeping places for the
  // rows around it.
  await days.getByText('Coffee and cake').click();
  await named(page, 'Two weeks in Lisbon').click();
  await expect(days).not.toContainText('Coffee and cake');
  const filtered = await height();
  await timers.pass(2000);
  // An equal height after the pause shows that no space was being kept for hidden rows: it would
  // have closed by now.
  expect(await height()).toBe(filtered);
});

/**
 * Describes two presses on one page, the requests that save them, and the bodies these must have
 * in turn.
 */
interface Series extends Pick<Place, 'path'> {
  /** What to press there first. */
  open?: string[];
  saves: Requests;
  presses: [string, string];
  sends: unknown[];
}

/**
 * The second body tells whether the first press was counted. Pressing one mark twice sends "done"
 * and then null, and moving a row down twice sends positions 1 and 2, not 1 twice. An empty object
 * matches any body, so for the headache only the number of requests matters.
 */
const series: Series[] = [
  {
    path: handFlare,
    saves: 'PUT /health/symptoms/*/remedies/*/marks/**',
    presses: ['Hydrocortisone cream 1% 21:00', 'Hydrocortisone cream 1% 21:00'],
    sends: [{ status: 'done' }, { status: null }],
  },
  {
    path: todaysHeadache,
    saves: 'POST /health/symptoms/*/uses',
    presses: ['Add Ibuprofen', 'Add Walk by the water'],
    sends: [{}, {}],
  },
  {
    path: '/exercise',
    open: ['Start'],
    saves: 'PATCH /fitness/workouts/**',
    presses: ['Move Bench press down', 'Move Bench press down'],
    sends: [{ position: 1 }, { position: 2 }],
  },
];

for (const { path, open = [], saves, presses, sends } of series) {
  test(`"${presses.join('" and "')}" both count, though the first is not saved yet @everywhere`, async ({
    signedIn: page,
  }) => {
    await page.goto(path);
    for (const name of open) await page.getByRole('button', { name, exact: true }).click();
    const sent = sentBodies(page, saves);
    // Holds the saves before the first press, so the second one has to build on what the page
    // shows, not on an answer.
    const go = await holdRequests(page, saves);
    for (const name of presses) {
      const control = page.getByRole('button', { name }).or(page.getByRole('switch', { name }));
      // Measured anew for each press, unlike in the tests above, since the control may have moved
      // or be a different one.
      await press(page, [await middle(control)]);
    }
    go();
    await expect.poll(() => sent).toMatchObject(sends);
  });
}

// The second click lands on whatever has taken the place of "Edit" by then. If that ended the
// editing, "Done" would be gone again.
test('a double click on "Edit" does not end it at once', async ({ home }) => {
  await home.getByRole('button', { name: 'Edit', exact: true }).dblclick();
  await expect(home.getByRole('button', { name: 'Done' })).toBeVisible();
});
