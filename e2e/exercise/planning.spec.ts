/*
 * Covers routines, exercises, the weekly plan and reminders while there is a network. Requests are
 * recorded to see what is sent, and held to show that a press takes effect before the server
 * answers. Other tests write from another device between reading and saving, and check that both
 * changes survive. The plan is saved as a whole list of sessions, so a change made from an
 * outdated list could undo someone else's.
 */
import type { Page } from '@playwright/test';
import type { Routine } from '#/apps/exercise/records.ts';
import { holdRequests, loseAnswers, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a routine is duplicated, changed and archived', async ({ signedIn: page }) => {
  await page.goto('/exercise/routines');
  await page.getByRole('region', { name: 'Along the quay' }).getByText('Duplicate').click();
  // The copy is opened in the form as soon as it exists, so what follows changes the copy and not
  // the original.
  await expect(page.getByLabel('Name', { exact: true })).toHaveValue('Along the quay copy');
  const distance = page.getByLabel('Distance (km)');
  await distance.fill('-1');
  await expect(button(page, 'Save routine')).toBeDisabled();
  await distance.fill('');
  // Typed key by key, so the field passes through "0," and "0,5" and must not rewrite either of
  // them, nor drop the last zero.
  await distance.pressSequentially('0,50');
  await expect(distance).toHaveValue('0,50');
  await button(page, 'Move Harbour steps up').click();
  await expectAccessible(page);
  // Has to listen before the press, or the request would be missed.
  const sent = sentBodies(page, 'PUT /fitness/routines/*');
  await button(page, 'Save routine').click();
  const copy = page.getByRole('region', { name: 'Along the quay copy' });
  await copy.getByText('Archive').click();
  await expect(copy).toBeHidden();
  // One save is expected, with the new order: Harbour steps now comes first, and the distance
  // second. The 0,50 km typed are sent as 500 m.
  await expect
    .poll(() => sent)
    .toMatchObject([{ exercises: [{ target_sets: 2 }, { target_distance_m: 500 }] }]);
});

test('while a routine is duplicated, no card moves and no other one is copied', async ({
  signedIn: page,
}) => {
  await page.goto('/exercise/routines');
  const copies = sentBodies(page, 'POST /fitness/routines');
  // Keeps the copying under way for as long as the test needs to look at the cards and press the
  // other buttons.
  const copyOn = await holdRequests(page, 'POST /fitness/routines');
  const card = page.getByRole('region', { name: 'Legs and core', exact: true });
  const place = await card.boundingBox();
  await button(page, 'Duplicate').first().click();
  // The new card goes to the end, which is why the others can stay where they are.
  await expect(page.getByRole('region').last()).toContainText('copy');
  expect(await card.boundingBox()).toEqual(place);
  for (const one of await page.getByText('Duplicate', { exact: true }).all()) {
    // Forced, because an ordinary click waits for a disabled button to become enabled, which
    // doesn't happen while the request is held.
    await one.click({ force: true });
  }
  copyOn();
  await expect(page.getByLabel('Name', { exact: true })).toHaveValue(/ copy$/);
  expect(copies).toHaveLength(1);
});

test("only the user's own exercises can be changed; each shows its best", async ({
  signedIn: page,
}) => {
  await page.goto('/exercise/exercises');
  await button(page, 'New exercise').click();
  await expect(page.getByLabel('Name', { exact: true })).toBeFocused();
  await page.keyboard.type('Sofa lift');
  // Blank parts are dropped: of the four between the commas, "chest" and "triceps" are left.
  await page.getByLabel('Muscle groups').fill('chest, , triceps,');
  await button(page, 'Save exercise').click();
  await expect(page.getByText('strength · reps weight · Custom · chest, triceps')).toBeVisible();
  await page.getByRole('link', { name: 'Sofa lift' }).click();
  await expect(page.getByText('Log a value to start your chart.')).toBeVisible();
  await button(page, 'Archive').click();
  await page.getByRole('link', { name: 'Bench press' }).click();
  await expect(page.getByText('Estimated 1RM: 76 kg (Epley)')).toBeVisible();
  // Bench press is not the user's own, unlike the Sofa lift that was archived above.
  await expect(button(page, 'Archive')).toBeHidden();
  await expectAccessible(page);
});

test('a change to the plan keeps what was added on another device', async ({ signedIn: page }) => {
  await page.goto('/exercise/plan');
  // The page has read the plan by now, so what the other device adds next is unknown to it.
  await expect(page.getByText('0 / 3 sessions completed')).toBeVisible();
  const { sessions } = await requestElsewhere<{ sessions: { time_of_day: string }[] }>(
    page,
    'GET /fitness/plan',
  );
  // Times are sent back with hours and minutes only, as in 18:00.
  const written = sessions.map((one) => ({ ...one, time_of_day: one.time_of_day.slice(0, 5) }));
  // Replaces the whole list, so the sessions read before go along with the new one. Weekday 4 is
  // Friday, as the days count from Monday as 0.
  await requestElsewhere(page, 'PUT /fitness/plan', {
    sessions: [...written, { ...written[0], weekday: 4, label: 'From the phone' }],
  });
  // Saved from a page that doesn't know of Friday's session, which has to be there afterwards all
  // the same.
  await button(page, 'Remove Upper body from Monday').click();
  await expect(page.getByRole('region', { name: 'Monday' })).toContainText('Rest day');
  await expect(page.getByRole('region', { name: 'Friday' })).toContainText('18:00 From the phone');
  await button(page, 'Add session on Tuesday').click();
  // Nothing is chosen in the dialog, so the session gets the routine it suggests.
  await button(page, 'Add session').click();
  await expect(page.getByRole('region', { name: 'Tuesday' })).toContainText('Along the quay');
  await expectAccessible(page);

  // Another week is read when it is opened, and the plan is older.
  await requestElsewhere(page, 'PUT /fitness/plan', {
    sessions: ['Newer', 'Newest'].map((label) => ({ ...written[0], weekday: 6, label })),
  });
  await button(page, 'Next week').click();
  // While saving is held, the session can only vanish because of the press, and its neighbour on
  // the same day must stay.
  const release = await holdRequests(page, 'PUT /fitness/plan');
  await button(page, 'Remove Newer from Sunday').click();
  await expect(button(page, 'Remove Newer from Sunday')).toBeHidden();
  await expect(button(page, 'Remove Newest from Sunday')).toBeVisible();
  release();
  // The list has to match in length too, so this also fails if the removed session is still saved.
  await expect
    .poll(() => requestElsewhere(page, 'GET /fitness/plan'))
    .toMatchObject({ sessions: [{ label: 'Newest' }] });
});

test('a session, a reminder or a routine is gone at the press that removes it', async ({
  signedIn: page,
}) => {
  const plan = await requestElsewhere<{ sessions: object[] }>(page, 'GET /fitness/plan');
  // All say the same.
  const same = { ...plan.sessions[0], time_of_day: null };
  // With three equal sessions, a removal that goes by content would take all of them, or the wrong
  // number. Each press must take one.
  await requestElsewhere(page, 'PUT /fitness/plan', { sessions: [same, same, same] });
  const save = await holdRequests(page, 'PUT /fitness/plan');
  await page.goto('/exercise/plan');
  const sessions = page.getByRole('button', { name: /^Remove .* from/ });
  await expect(sessions).toHaveCount(3);
  // The second press comes while the first is still being saved, and has to build on its result:
  // three, then two, then one.
  for (const left of [2, 1]) {
    await sessions.first().click();
    await expect(sessions).toHaveCount(left);
  }
  // Never let go, so the reminder has to vanish without an answer from the server.
  await holdRequests(page, 'DELETE /fitness/**');
  const reminder = page.getByRole('listitem').filter({ hasText: 'Pack the gym bag' });
  await reminder.getByRole('button', { name: 'Delete' }).click();
  await expect(reminder).toBeHidden();
  save();
  const planned = async () => {
    const { sessions } = await requestElsewhere<{ sessions: [] }>(page, 'GET /fitness/plan');
    return sessions.length;
  };
  // Both removals have reached the server. The page is counted again after that, since an answer
  // to the first save must not bring a session back.
  await expect.poll(planned).toBe(1);
  await expect(sessions).toHaveCount(1);
  await page.goto('/exercise/routines');
  const routine = page.getByRole('region', { name: 'Along the quay' });
  await routine.getByText('Archive').click();
  await expect(routine).toBeHidden();
});

test('a phone shows one day, and sets a reminder @phone', async ({ signedIn: page }) => {
  await page.goto('/exercise/plan');
  await expect(page.getByRole('region', { name: 'Monday' })).toBeVisible();
  await expect(page.getByRole('region', { name: 'Tuesday' })).toBeHidden();
  await button(page, 'Add reminder').click();
  await page.getByLabel('Kind').selectOption('Weigh in');
  await page.getByLabel('Label', { exact: true }).fill('Scales');
  // All days are ticked at first. Without these two the reminder is summed up as "Weekdays".
  for (const day of ['Sat', 'Sun']) await page.getByLabel(day, { exact: true }).uncheck();
  await page.getByLabel('Timezone', { exact: true }).fill('Atlantis');
  await button(page, 'Save reminder').click();
  await expect(page.getByRole('alert')).toContainText('This time zone is not known');
  // The refused form keeps its other entries, so correcting the zone is enough.
  await page.getByLabel('Timezone', { exact: true }).fill('Europe/Lisbon');
  await button(page, 'Save reminder').click();
  await expect(page.getByText('weigh in · 08:00 · Weekdays · Europe/Lisbon')).toBeVisible();
});

test('a description written for a routine stays, and is applied to the version from another device', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/exercise/routines');
  const edit = page.getByRole('region', { name: 'Upper body' }).getByText('Edit');
  const name = page.getByLabel('Name', { exact: true });
  const description = page.getByLabel('Description', { exact: true });
  await edit.click();
  await description.fill('For rainy days');
  await page.getByRole('link', { name: 'Cancel' }).click();
  await edit.click();
  // Cancelling has discarded the first text, so the routine's own description is back.
  await expect(description).toHaveValue(/^Press/);
  await description.fill('Slowly');
  await name.fill('Push and pull');
  // Lets what was read grow old, so that the page reads the routine again when it is told that it
  // has come back into view.
  await moveClocks(600);
  // The pattern asks for something after the slash, so the list of routines doesn't count. The
  // wait starts before the event that sets off the read.
  const reread = page.waitForResponse((answer) => /routines\/./.test(answer.url()) && answer.ok());
  await page.evaluate(() => window.dispatchEvent(new Event('visibilitychange')));
  await reread;
  await page.getByRole('link', { name: 'Plan', exact: true }).first().click();
  await expect(name).toBeHidden();
  await page.goBack();
  await expect(description).toHaveValue('Slowly');
  await expect(page.getByText('What you wrote here is not saved yet.')).toBeVisible();
  // Leaving the form kept the description but not the name, which is typed again.
  await expect(name).toHaveValue('Upper body');
  await name.fill('Push and pull');
  // The id is the last but one part of the form's address.
  const path = `/fitness/routines/${page.url().split('/').at(-2)}` as const;
  const routine = await requestElsewhere<Routine>(page, `GET ${path}`);
  await page.getByLabel('Target sets').first().fill('7');
  const exercisesElsewhere = routine.exercises.map((one) => ({ ...one, rest_seconds: 33 }));
  // Changes the rest of the same exercises whose form is open here, after the form has read them.
  await requestElsewhere(page, `PUT ${path}`, { ...routine, exercises: exercisesElsewhere });
  await loseAnswers(page, 'PUT /fitness/routines/*');
  await button(page, 'Save routine').click();
  await expect(page.getByRole('region', { name: 'Push and pull' })).toContainText('Slowly');
  const { exercises } = await requestElsewhere<Routine>(page, `GET ${path}`);
  const { exercises: before } = routine;
  // The exercises must be the same ones in the same order, with none doubled or lost when the two
  // versions are joined.
  expect(exercises.map(({ exercise_id }) => exercise_id)).toEqual(
    before.map(({ exercise_id }) => exercise_id),
  );
  // One exercise carries both changes: 7 sets from this form and 33 seconds of rest from the other
  // device.
  expect(exercises[0]).toMatchObject({ target_sets: 7, rest_seconds: 33 });
});
