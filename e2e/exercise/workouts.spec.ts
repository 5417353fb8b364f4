/*
 * Drives the workout pages in a browser: starting a session, ticking, adding and removing sets,
 * finishing and deleting a workout. Requests are held, failed or robbed of their answers on the
 * way, and a second client changes the same data behind the page's back, so that the tests can
 * look at the moments between a press and its save. The function that a hold or a failure returns
 * ends it when called, which makes its place between the steps part of the test. Watchers for
 * requests are set up before the press that causes them, or a quick request could slip past.
 */
import type { Page } from '@playwright/test';
import type { Workout } from '#/apps/exercise/records.ts';
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * The whole name has to match. By default a part of it is enough, so "Finish" would also find
 * "Finish workout", and a click fails when two buttons fit.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/**
 * Waits for the workout's heading before it returns, so callers can read the workout's id from the
 * URL. The returned `set` looks its group up again at each use: once set 1 is removed, `set(1)`
 * means the one that has moved up to number 1. The name matches as a part, so numbers from 10 on
 * would clash with set 1.
 */
async function startMondaysSession(page: Page) {
  await page.goto('/exercise');
  await button(page, 'Start').click();
  await expect(page.getByRole('main').getByRole('heading', { level: 1 })).toHaveText('Upper body');
  const bench = page.getByRole('region', { name: 'Bench press' });
  return { bench, set: (number: number) => bench.getByRole('group', { name: `Set ${number}` }) };
}

test('a planned session is logged and finished @everywhere', async ({ signedIn: page }) => {
  const { bench, set } = await startMondaysSession(page);
  await expect(bench).toContainText('Last time: 8 reps × 60 kg');
  // Four lines mean that the histories of the four exercises have arrived. The watcher below
  // starts after that, so the first reads don't count against its empty list.
  await expect(page.getByText('Last time:')).toHaveCount(4);
  const historyReads = sentBodies(page, 'GET /fitness/exercises/*/history');
  // Reps are whole numbers: the fraction of 8.5 is dropped, which leaves 8 and not 9.
  await set(1).getByLabel('Reps').fill('8.5');
  await set(1).getByLabel('Complete set 1').click();
  await expect(set(1).getByLabel('Reps')).toHaveValue('8');
  await expect(set(1)).toContainText('Done ✓');
  await set(2).getByLabel('Options for set 2').click();
  await page.getByRole('menuitemcheckbox', { name: 'Warm-up' }).click();
  await expect(set(2).getByTitle('Warm-up')).toBeVisible();
  await expect(button(page, 'Finish')).toBeEnabled();

  // The press takes the focus from the field, and the new set copies the value typed there.
  await set(3).getByLabel('Weight (kg)').fill('62,5');
  // The new set has to show without an alert although no answer to its POST comes back. The weight
  // it copies was typed with a decimal comma, so 62,5 in set 3 appears as 62.5 in set 4.
  const mendLine = await loseAnswers(page, 'POST /fitness/**/sets');
  await bench.getByRole('button', { name: 'Add set' }).click();
  await expect(set(4).getByLabel('Weight (kg)')).toHaveValue('62.5');
  await expect(page.getByRole('alert')).toBeHidden();
  mendLine();
  await button(page, 'Move Bench press down').click();
  await expect(page.getByRole('main').getByRole('heading', { level: 2 }).first()).toHaveText(
    'Barbell row',
  );
  await expect(button(page, 'Finish')).toBeEnabled();
  await expectAccessible(page);
  // Ticking, adding and moving sent no read of a history. The list is compared once, without
  // waiting, so it stands after the steps that could have caused one.
  expect(historyReads).toEqual([]);

  // A click into the field has to select what is there: the typed 5 replaces the copied reps
  // instead of being added to their digits.
  await set(4).getByLabel('Reps').click();
  await page.keyboard.type('5');
  await expect(set(4).getByLabel('Reps')).toHaveValue('5');
  await button(page, 'Finish').click();
  // Effort goes from 1 to 10, so 11 blocks the button and 7 frees it again.
  await page.getByLabel('Perceived effort (1–10)').fill('11');
  await expect(button(page, 'Finish workout')).toBeDisabled();
  await page.getByLabel('Perceived effort (1–10)').fill('7');
  // With today's read held, the start page has to appear without waiting for it. The summary is
  // checked after the release: of the bench press sets only the first was ticked, hence one
  // completed set.
  const go = await holdRequests(page, 'GET /fitness/today');
  await button(page, 'Finish workout').click();
  await expect(button(page, 'Start a workout')).toBeVisible();
  go();
  await expect(page.getByRole('region', { name: 'Training today' })).toContainText(
    '4 exercises · 1 completed set',
  );
  await expect(page.getByRole('link', { name: 'Done', exact: true })).toBeVisible();
  await expectAccessible(page);
});

test('only the failed change is undone, and its error stays even if the next one succeeds', async ({
  signedIn: page,
}) => {
  const { set } = await startMondaysSession(page);
  // Refuses a change by its value, so one edit of a set can fail while the next succeeds. A
  // request without a body, such as a removal, gives null here, and the `?.` lets it through.
  // `fallback` passes the request on to routes that were registered earlier.
  await page.route('**/sets/*', (route) =>
    route.request().postDataJSON()?.reps > 10 ? route.abort() : route.fallback(),
  );
  const release = await holdRequests(page, 'PATCH /fitness/**');
  await set(1).getByLabel('Reps').fill('12');
  // Two changes of set 1 now wait behind the hold: the reps of 12, which will be refused, and the
  // tick, which won't. Afterwards the reps are back at 8 while the tick stays.
  await set(1).getByLabel('Complete set 1').click();
  await expect(set(1)).toContainText('Done ✓');
  await expect(set(1).getByLabel('Reps')).toHaveValue('12');
  await set(3).getByLabel('Options for set 3').click();
  await page.getByRole('menuitem', { name: 'Remove set' }).click();
  release();
  await expect(set(3)).toBeHidden();
  // The removal of set 3 has gone through by now, and that success must not wipe the error about
  // set 1.
  await expect(page.getByRole('alert')).toHaveText('Could not save the change. Please try again.');
  await expect(set(1).getByLabel('Reps')).toHaveValue('8');
  await expect(set(1)).toContainText('Done ✓');

  // The workout doesn't end if "Finish" couldn't save the value typed last.
  const failed = page.waitForEvent('requestfailed', (request) => request.method() === 'PATCH');
  // 11 is above the limit of 10 in the route. Nothing confirms the value here: pressing "Finish"
  // takes the focus from the field, and that sends it.
  await set(2).getByLabel('Reps').fill('11');
  await button(page, 'Finish').click();
  // A dialog that hasn't opened yet counts as hidden, so the failure and the return to 8 are
  // awaited before the dialog is looked for.
  await failed;
  await expect(set(2).getByLabel('Reps')).toHaveValue('8');
  await expect(page.getByRole('dialog')).toBeHidden();

  // Nothing is lost once the value typed after it is saved.
  const releaseBoth = await holdRequests(page, 'PATCH /fitness/**');
  // Both values are sent after the release: 12 is refused and 9 accepted. Undoing the 12 must not
  // put the field back to 8, since 9 was typed later.
  for (const reps of ['12', '9']) {
    await set(2).getByLabel('Reps').fill(reps);
    await set(2).getByLabel('Reps').press('Enter');
  }
  releaseBoth();
  await expect(set(2).getByLabel('Reps')).toHaveValue('9');
  await expect(page.getByRole('alert')).toBeVisible();
  // The alert that is left goes once set 1, whose 12 was refused at the beginning, has a saved
  // value again.
  await set(1).getByLabel('Reps').fill('9');
  await set(1).getByLabel('Reps').press('Enter');
  await expect(page.getByRole('alert')).toBeHidden();
});

test('a removed set is gone at its press, and how it went can be typed right after "Finish"', async ({
  signedIn: page,
}) => {
  const { bench, set } = await startMondaysSession(page);
  // `as const` keeps the "GET /fitness/workouts/…" pattern in the type, where a plain string would
  // lose it.
  const path = `GET /fitness/workouts/${page.url().split('/').at(-1)}` as const;
  // This pattern names no method, because the removal, the edit and the finish are to wait
  // together.
  const save = await holdRequests(page, '/fitness/workouts/**');
  await set(1).getByLabel('Options for set 1').click();
  await page.getByRole('menuitem', { name: 'Remove set' }).click();
  await expect(bench.getByRole('group')).toHaveCount(2);
  // With the removal still on hold, the former second set already answers to number 1 and gets the
  // 9.
  await set(1).getByLabel('Reps').fill('9');
  await button(page, 'Finish').click();
  // No field is clicked first: the dialog has to open with the focus in the effort field, and
  // Enter has to submit it.
  await page.keyboard.type('7');
  await page.keyboard.press('Enter');
  save();
  await expect(button(page, 'Start a workout')).toBeVisible();
  const { exercises, ...workout } = await requestElsewhere<Workout>(page, path);
  expect(workout).toMatchObject({ status: 'completed', perceived_effort: 7 });
  // Three sets of 8 were planned. The first was removed, the second became 9 and the third was
  // left alone, which gives 9 and 8.
  expect(exercises[0]?.sets.map(({ reps }) => reps)).toEqual([9, 8]);
});

test('sets that are refused for one reason are one notice, here and elsewhere @phone', async ({
  signedIn: page,
}) => {
  const { set } = await startMondaysSession(page);
  const mend = await failRequests(page, 'PATCH /fitness/**', { status: 500 });
  for (const number of [1, 2, 3]) {
    // Waiting for the refusal before the next tick makes three separate failures, which then have
    // to share one alert.
    const refused = page.waitForResponse((response) => response.status() === 500);
    await set(number).getByLabel(`Complete set ${number}`).click();
    await refused;
  }
  await expect(page.getByRole('alert')).toHaveCount(1);
  // Away from the workout, the same failures are gathered in the "Not saved" region, where one
  // "Retry" sends the three changes again.
  await page.getByRole('link', { name: 'Back to Today' }).click();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice.getByRole('alert')).toHaveCount(1);
  await expect(notice).toContainText('(3 changes)');
  mend();
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(notice).toBeHidden();
  await page.goBack();
  for (const number of [1, 2, 3]) await expect(set(number)).toContainText('Done ✓');
});

test('what was done last time is read again, though sets are ticked in a row meanwhile', async ({
  signedIn: page,
}) => {
  const { bench, set } = await startMondaysSession(page);
  await expect(bench).toContainText('Last time: 8 reps');
  // Passes the real answer on with 7 in place of 8 reps, so that a fresh read can be told from the
  // one the page already has.
  await page.route('**/history', async (route) => {
    const response = await route.fetch();
    const body = (await response.text()).replaceAll('"reps":8', '"reps":7');
    await route.fulfill({ response, body });
  });
  const answer = await holdRequests(page, 'GET /fitness/exercises/*/history');
  const saved = page.waitForResponse((response) => response.request().method() === 'PATCH');
  await set(1).getByLabel('Complete set 1').click();
  await saved;
  await page.getByRole('link', { name: 'Back to Today' }).click();
  // Makes sure that the session was really left before going back to it.
  await expect(bench).toBeHidden();
  await page.goBack();
  // Started after the first tick was saved, so the two that are counted below are sets 2 and 3.
  // The history is answered once both are sent, and still has to be taken over.
  const sent = sentBodies(page, 'PATCH /fitness/**');
  const save = await holdRequests(page, 'PATCH /fitness/**');
  for (const number of [2, 3]) await set(number).getByLabel(`Complete set ${number}`).click();
  save();
  await expect.poll(() => sent).toHaveLength(2);
  answer();
  await expect(bench).toContainText('Last time: 7 reps');
});

test('exercises are listed to pick from once the recent ones are known, which come first', async ({
  signedIn: page,
}) => {
  // Opening this list first gets the exercises loaded. The way on is by links, without a new page
  // load, so the held list of workouts is what the dialog still waits for.
  await page.goto('/exercise/exercises');
  await page.getByRole('link', { name: 'Bench press' }).waitFor();
  const answer = await holdRequests(page, 'GET /fitness/workouts');
  await page.getByRole('link', { name: 'Today', exact: true }).click();
  await button(page, 'Start').click();
  await button(page, 'Add exercise').click();
  await expect(page.getByText('Loading exercises…')).toBeVisible();
  answer();
  const exercises = page.getByRole('dialog').getByRole('button', { name: /strength|cardio/ });
  // `nth` counts from zero: the fourth entry is the first to be checked, behind the recent ones.
  await expect(exercises.nth(3)).toContainText('Box carry');
});

test('a set that was removed on another device disappears, together with its error', async ({
  signedIn: page,
}) => {
  const { bench, set } = await startMondaysSession(page);
  const path = `/fitness/workouts/${page.url().split('/').at(-1)}` as const;
  // Names just the fields that are needed to build the paths below.
  type Entries = { exercises: { uuid: string; sets: { uuid: string }[] }[] };
  const [first, second] = (await requestElsewhere<Entries>(page, `GET ${path}`)).exercises;
  const removed = `${path}/exercises/${first?.uuid}/sets/${first?.sets[0]?.uuid}` as const;
  await requestElsewhere(page, `DELETE ${removed}`);
  // Counted while the page still shows the set that the other device has deleted.
  const count = await bench.getByRole('group').count();
  await loseAnswers(page, 'PATCH /fitness/**');
  await set(1).getByLabel('Complete set 1').click();
  await expect(bench.getByRole('group')).toHaveCount(count - 1);
  await expect(page.getByRole('alert')).toBeHidden();
  // The same for a whole exercise: the page asks to remove what is already gone, and that must not
  // end in an error.
  await requestElsewhere(page, `DELETE ${path}/exercises/${second?.uuid}`);
  await button(page, 'Remove Barbell row').click();
  await expect(button(page, 'Remove Barbell row')).toBeHidden();
  await expect(page.getByRole('alert')).toBeHidden();
});

test('an added set stays, though its workout can not be read again', async ({ signedIn: page }) => {
  const { bench, set } = await startMondaysSession(page);
  // The first reads have to be over, so that the failure hits the one that follows the new set.
  await page.waitForLoadState('networkidle');
  await failRequests(page, 'GET /fitness/workouts/*', { status: 500 });
  await bench.getByRole('button', { name: 'Add set' }).click();
  await expect(page.getByText('Could not load this workout.')).toBeVisible();
  await set(4).getByLabel('Complete set 4').click();
  await expect(set(4)).toContainText('Done ✓');
  await expect(bench.getByRole('group')).toHaveCount(4);
});

test('a finished workout is not offered to be finished again, though it can not be read since', async ({
  signedIn: page,
}) => {
  await page.goto('/exercise/workouts');
  await button(page, 'Start a workout').click();
  await button(page, 'Finish').waitFor();
  await page.goBack();
  await page.getByRole('link', { name: 'Resume' }).click();
  await button(page, 'Finish').click();
  const save = await holdRequests(page, 'POST /fitness/**');
  // The reads may only start to fail once the finish is on its way. It is then let through, and
  // the page has to know from that answer alone that the workout is over.
  const sent = page.waitForRequest(/finish$/);
  await button(page, 'Finish workout').click();
  await sent;
  await failRequests(page, 'GET /fitness/**', { status: 500 });
  save();
  await expect(page).toHaveURL('/exercise');
  await page.goBack();
  // The list couldn't be read again and still offers "Resume". The workout behind it has to show
  // as finished all the same.
  await page.getByRole('link', { name: 'Resume' }).click();
  await expect(button(page, 'Save as routine')).toBeVisible();
});

test('a start that was refused is over with the next one', async ({ signedIn: page }) => {
  await page.goto('/exercise/routines');
  // Started by the other client after the page was opened, so the page offers "Start" and has it
  // refused.
  const running = await requestElsewhere<Workout>(page, 'POST /fitness/workouts', {});
  await button(page, 'Start').first().click();
  await expect(page.getByRole('link', { name: 'Resume workout' })).toBeVisible();
  await requestElsewhere(page, `DELETE /fitness/workouts/${running.uuid}`);
  await button(page, 'Start').nth(1).click();
  await expect(button(page, 'Finish')).toBeVisible();
  // A notice that is yet to come would pass as hidden, so the requests are waited out first.
  await page.waitForLoadState('networkidle');
  await expect(page.getByRole('region', { name: 'Not saved' })).toBeHidden();
});

test('a second start opens the workout in progress, which can be filled in, edited and deleted', async ({
  newcomer: page,
}) => {
  await page.goto('/exercise/workouts');
  await expect(page.getByText('No workouts yet')).toBeVisible();
  await requestElsewhere(page, 'POST /fitness/workouts', {});
  await button(page, 'Start a workout').click();
  await page.getByRole('link', { name: 'Resume workout' }).click();
  await button(page, 'Add exercise').click();
  await expect(page.getByText('Could not start workout')).toBeHidden();
  await expect(page.getByLabel('Search exercises')).toBeFocused();
  await page.getByLabel('Search exercises').fill('runn');
  await button(page, 'Running cardio').click();
  await button(page, 'Add set').click();
  const sent = sentBodies(page, 'PATCH /fitness/**');
  // The comma is a decimal one: 1.005 km are 1005 m. Multiplied in floating point this gives
  // slightly less than 1005, so cutting off the fraction would send 1004.
  await page.getByLabel('Distance (km)').fill('1,005');
  await page.keyboard.press('Enter');
  await expect.poll(() => sent).toEqual([{ distance_m: 1005 }]);

  await page.getByText('Workout details').click();
  await button(page, 'Edit details').click();
  // The workout is still running and has no end to edit.
  await expect(page.getByLabel('Ended at')).toBeHidden();
  await page.getByLabel('Title').fill('Morning run');
  await button(page, 'Save').click();
  await expect(page.getByRole('main').getByRole('heading', { level: 1 })).toHaveText('Morning run');

  await button(page, 'Delete workout').click();
  const mend = await failRequests(page, 'DELETE /fitness/**');
  // The page has a button of the same name, so this one is looked up inside the dialog. After the
  // failure the dialog has to stay open, since it is pressed again without being reopened.
  const confirm = page.getByRole('dialog').getByRole('button', { name: 'Delete workout' });
  await confirm.click();
  await expect(page.getByRole('dialog').getByRole('alert')).toBeVisible();
  await mend();
  await confirm.click();
  await expect(page.getByText('Nothing scheduled today.')).toBeVisible();
});
