/*
 * Makes changes to weights, goals, workouts and plans with the network cut, and checks what the
 * page shows before and after they are saved. The tests load what they need first, go offline
 * through a shared helper, press, and then come back. Those that end with a reload check what
 * outlives the page. Others restore the network themselves, to look at a conflict or at the moment
 * of saving, often after another device has written in between.
 */
import type { Page } from '@playwright/test';
import type { Routine } from '#/apps/exercise/records.ts';
import { holdRequests, requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Waits until the page has finished loading, since a read that is cut off halfway would leave it
 * without the data the test works on.
 */
const goOffline = async (page: Page) => {
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
};
/**
 * The reload comes once the offline notice has gone, and drops what the page held only in memory,
 * so the checks after it don't rest on that.
 */
const goOnline = async (page: Page) => {
  await page.context().setOffline(false);
  await expect(page.getByText(/^You are offline/)).toBeHidden();
  await page.reload();
};

test('a weight and a goal are seen as soon as they are saved, also offline', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body');
  // Shows that the goal has been read, which can't happen any more once the network is cut.
  await expect(button(page, 'Abandon goal')).toBeVisible();
  const rows = page.getByRole('region', { name: 'Measurements' }).getByRole('listitem');
  const newest = rows.first();
  // Looked up anew at each use: once the new weight is on top, this is the row that was second
  // before.
  const third = rows.nth(2);
  await goOffline(page);
  await button(page, 'Log measurement').click();
  // Goes to whatever has the focus, so the form has to open with its weight field focused and
  // ready to be overwritten.
  await page.keyboard.type('75.4');
  await page.keyboard.press('Enter');
  await expect(newest).toContainText('75.4 kg');
  await third.getByRole('button', { name: 'Edit' }).click();
  await page.getByLabel('Weight (kg)').fill('71.3');
  await page.keyboard.press('Enter');
  await expect(third).toContainText('71.3 kg');
  // Kept to compare with below: replacing the goal offline changes the target on view, but leaves
  // this text as it was.
  const progress = await page.getByText(/% complete/).innerText();
  await button(page, 'Abandon goal').click();
  await expect(button(page, 'Abandon goal')).toBeDisabled();
  await button(page, 'Replace goal').click();
  await page.getByLabel('Target weight (kg)').fill('70');
  await page.keyboard.press('Enter');
  await expect(page.getByText('toward 70 kg')).toBeVisible();
  await expect(page.getByText(/% complete/)).toHaveText(progress);
  // One for a day before is not the latest.
  await button(page, 'Log measurement').click();
  await page.keyboard.type('99');
  await page.getByLabel('Measured at').fill('2026-02-01T08:00');
  await page.keyboard.press('Enter');
  // Until it is saved, a new entry stands on top whatever its date. After the reload the order is
  // by date, and 75.4 kg is first again.
  await expect(newest).toContainText('99 kg');
  await button(page, 'Log measurement').click();
  // The suggestion follows the date of measurement, not the order of entry, so 99 kg from February
  // is passed over.
  await expect(page.getByLabel('Weight (kg)')).toHaveValue('75.4');
  await page.keyboard.press('Escape');
  await goOnline(page);
  await expect(page.getByText('toward 70 kg')).toBeVisible();
  await expect(newest).toContainText('75.4 kg');
  await expect(third).toContainText('71.3 kg');
});

test('a goal that was set on another device meanwhile is given up only by who is asked, once', async ({
  signedIn: page,
}) => {
  // Sets another goal while the page is still offline and only then restores the network, so that
  // the waiting change meets a goal its user has not seen. It must then ask, with the other goal
  // on view, instead of overwriting it. There is no reload here, unlike in goOnline.
  const backWithAnother = async (target_weight_kg: number) => {
    await requestElsewhere(page, 'PUT /fitness/goal', {
      start_weight_kg: 80,
      target_weight_kg,
      start_date: '2026-03-08',
      target_date: '2026-08-01',
      tz: 'Europe/Berlin',
    });
    await page.context().setOffline(false);
    await expect(page.getByText(`toward ${target_weight_kg} kg`)).toBeVisible();
    await expect(page.getByText(/changed somewhere else/)).toBeVisible();
  };
  await page.goto('/health/body');
  await expect(button(page, 'Abandon goal')).toBeVisible();
  await goOffline(page);
  await button(page, 'Abandon goal').click();
  await expect(button(page, 'Abandon goal')).toBeDisabled();
  await backWithAnother(60);
  // The first press was meant for the old goal. This one is made with the 60 kg goal in view, and
  // is carried out without another question.
  await button(page, 'Abandon goal').click();
  await expect(button(page, 'Set a goal')).toBeVisible();

  await goOffline(page);
  await button(page, 'Set a goal').click();
  await page.getByLabel('Target weight (kg)').fill('70');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toBeHidden();
  // A goal set offline shows its target at once.
  await expect(page.getByText('Toward 70 kg · Target')).toBeVisible();
  await backWithAnother(62);
  // Here the waiting change sets a goal, so the retry puts 70 kg in the place of the other
  // device's 62.
  await button(page, 'Retry').click();
  await expect(page.getByText('toward 70 kg')).toBeVisible();
});

test('a goal that was replaced offline can be abandoned there, and is once there is a network', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body');
  await expect(button(page, 'Abandon goal')).toBeVisible();
  await goOffline(page);
  await button(page, 'Replace goal').click();
  await page.getByLabel('Target weight (kg)').fill('65');
  await page.keyboard.press('Enter');
  await button(page, 'Abandon goal').click();
  await expect(button(page, 'Abandon goal')).toBeDisabled();
  // The replaced goal stays on view, with its button disabled, until both changes are saved.
  await expect(page.getByText('toward 65 kg')).toBeVisible();
  await goOnline(page);
  // The two have to arrive in the order of the presses. If the goal were abandoned first and
  // replaced second, the one for 65 kg would be left.
  await expect(button(page, 'Set a goal')).toBeVisible();
});

test('a workout that is finished offline can be neither finished nor started again before it is saved', async ({
  signedIn: page,
}) => {
  await page.goto('/exercise');
  const [routine] = await requestElsewhere<Routine[]>(page, 'GET /fitness/routines');
  // Weekday 0 is Monday, which 9 March 2026, the day of these tests, is. As the plan's only
  // session it leaves a single "Start" to press.
  const session = { weekday: 0, routine_id: routine?.uuid, time_of_day: null, label: null };
  await requestElsewhere(page, 'PUT /fitness/plan', { sessions: [session] });
  await page.reload();
  await button(page, 'Start').click();
  await expect(button(page, 'Finish')).toBeVisible();
  await goOffline(page);
  await button(page, 'Finish').click();
  await page.getByLabel('Perceived effort (1–10)').fill('7');
  await button(page, 'Finish workout').click();
  await page.getByRole('link', { name: 'Resume workout' }).click();
  // The workout can still be opened, but a second finish must not join the one that waits.
  await expect(button(page, 'Finish')).toBeDisabled();
  await page.getByRole('link', { name: 'All workouts' }).click();
  // Stands where "Start a workout" is otherwise, since the finished workout still counts as
  // running until it is saved.
  await expect(button(page, 'Workout in progress')).toBeDisabled();
  await goOnline(page);
  await expect(button(page, 'Start a workout')).toBeEnabled();
  await page.getByRole('link', { name: 'Today', exact: true }).first().click();
  const done = page.getByRole('region', { name: 'Training today' });
  await expect(done.getByRole('link', { name: 'Review' })).toBeVisible();
  // The day's only session is done, so there is nothing left to start.
  await expect(button(page, 'Start')).toBeHidden();
});

test('a workout that is finished offline has ended at that press, however late it is saved', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/exercise');
  await button(page, 'Start').click();
  await expect(button(page, 'Finish')).toBeVisible();
  // The workout's id is the last part of the page's address. The constant type keeps the path's
  // shape for the request helper.
  const path = `/fitness/workouts/${page.url().split('/').at(-1)}` as const;
  // Puts time between the start and the press, and the move further down puts as much between the
  // press and the saving. The end must include the first and not the second.
  await moveClocks(60);
  await goOffline(page);
  await button(page, 'Finish').click();
  await button(page, 'Finish workout').click();
  await expect(page).toHaveURL('/exercise');
  await moveClocks(60);
  await page.context().setOffline(false);
  await expect
    .poll(() => requestElsewhere(page, path))
    .toMatchObject({ status: 'completed', ended_at: '2026-03-09T09:31:00.000Z' });
});

test('a workout that is deleted offline can no longer be resumed', async ({ signedIn: page }) => {
  await page.goto('/exercise');
  await button(page, 'Start a workout').click();
  // Offline follows only when the workout's page is there, as it could not be loaded afterwards.
  await button(page, 'Delete workout').waitFor();
  await goOffline(page);
  await button(page, 'Delete workout').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete workout' }).click();
  await expect(page).toHaveURL('/exercise');
  // The deletion is not saved yet, so no new workout can be started either.
  await expect(button(page, 'Workout in progress').first()).toBeDisabled();
  await expect(page.getByRole('link', { name: /^Resume/ })).toHaveCount(0);
});

test('a workout that was begun elsewhere stays on view when one finished offline is saved', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/exercise');
  await button(page, 'Start').click();
  await expect(button(page, 'Finish')).toBeVisible();
  const path = `/fitness/workouts/${page.url().split('/').at(-1)}` as const;
  await goOffline(page);
  await button(page, 'Finish').click();
  await button(page, 'Finish workout').click();
  await expect(page).toHaveURL('/exercise');
  // The workout that is finished offline here is ended elsewhere first, and then a new one is
  // begun, so the two devices disagree about which one is running.
  await requestElsewhere(page, `POST ${path}/finish`, {});
  await requestElsewhere(page, 'POST /fitness/workouts', {});
  await moveClocks(60);
  // Keeps the late finish from being saved until the new workout is on view.
  const save = await holdRequests(page, `${path}**`);
  await page.context().setOffline(false);
  const running = page.getByRole('region', { name: 'Workout in progress' });
  // The new workout was begun empty, which tells it from the one finished here.
  await expect(running).toContainText('0 exercises');
  // Set once the day has been read with the new workout in it. The next read stays unanswered, so
  // the checks below see what the save alone has done to the page.
  await holdRequests(page, 'GET /fitness/today');
  // Listened for before the save is let go, or the request could pass unnoticed.
  const isReadAgain = page.waitForRequest('**/fitness/today*');
  save();
  await isReadAgain;
  // The finish concerns the old workout, and must not clear the running one while the new read is
  // still open.
  await expect(button(page, 'Start a workout')).toBeHidden();
  await expect(running).toBeVisible();
});

test('a workout that is started offline is not started again elsewhere', async ({
  signedIn: page,
}) => {
  // Limited to the main part, so that the count below takes in only what the page itself offers.
  const waiting = page.getByRole('main').getByRole('button', { name: 'Workout in progress' });
  await page.goto('/exercise');
  await button(page, 'Start a workout').waitFor();
  await goOffline(page);
  await button(page, 'Start a workout').click();
  await expect(waiting.first()).toBeDisabled();
  await page.getByRole('link', { name: 'Train', exact: true }).first().click();
  await expect(waiting).toHaveCount(1);
  await expect(waiting).toBeDisabled();
  await goOnline(page);
  // One link means one workout: the start that waited was sent once.
  await expect(page.getByRole('link', { name: 'Resume' })).toHaveCount(1);
});

test('an exercise that was corrected offline is as corrected in the workout that it is then added to', async ({
  signedIn: page,
}) => {
  await page.goto('/exercise/exercises');
  await page.getByRole('link', { name: 'Harbour steps' }).click();
  // From here on each page and list that is needed offline is opened once with a network: the
  // exercise, the workout and the list to add from.
  await button(page, 'Edit').waitFor();
  await page.getByRole('link', { name: 'Train', exact: true }).first().click();
  await button(page, 'Start a workout').click();
  await button(page, 'Add exercise').click();
  await button(page, 'Harbour steps cardio').waitFor();
  await page.keyboard.press('Escape');
  // Two steps back lead from the workout over the training page to the exercise. Going through the
  // history keeps the page loaded, and the two steps forward later return to the same workout.
  await page.goBack();
  await page.goBack();
  await goOffline(page);
  await button(page, 'Edit').click();
  await page.getByLabel('Name').fill('Pier steps');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.goForward();
  await page.goForward();
  await button(page, 'Add exercise').click();
  await button(page, 'Pier steps cardio').click();
  // The correction and the addition both wait, and the addition relies on an exercise whose new
  // name is not saved yet.
  await expect(page.getByText('(2 changes)')).toBeVisible();
  await page.context().setOffline(false);
  const added = page.getByRole('region', { name: 'Pier steps' });
  await expect(added.getByRole('button', { name: 'Add set' })).toBeEnabled();
});

test('the plan shows sessions and reminders as they were pressed offline', async ({
  signedIn: page,
}) => {
  await page.goto('/exercise/plan');
  await button(page, 'Add session on Monday').waitFor();
  await goOffline(page);
  for (const label of ['Early', 'Late']) {
    await button(page, 'Add session on Monday').click();
    await page.getByLabel('Label (optional)').fill(label);
    await button(page, 'Add session').click();
    // The dialog has to be gone before the next round, which presses a button on the page behind
    // it.
    await expect(page.getByRole('dialog')).toBeHidden();
  }
  // Removes a session that has itself not been saved yet.
  await button(page, 'Remove Early from Monday').click();
  await button(page, 'Add reminder').click();
  await page.getByLabel('Label').fill('Stretch');
  await page.keyboard.press('Enter');
  // Checked offline and again after the reload. The exact counts would also show a session that
  // was saved twice, or a removed one that came back.
  const isAsPressed = async () => {
    await expect(page.getByText('Late', { exact: true })).toHaveCount(1);
    await expect(page.getByText('Early', { exact: true })).toHaveCount(0);
    await expect(page.getByText('Stretch')).toBeVisible();
  };
  await isAsPressed();
  await goOnline(page);
  await isAsPressed();
});
