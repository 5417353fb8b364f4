/*
 * Drives the feelings pages in a browser: saving a moment, its check-in, the answers and levels of
 * a day, tags, reminders and the set-up. What the tests look at is text or a choice that is not
 * saved yet: whether it survives a refusal, a lost line, a change of page or a change from another
 * device, and whether it is sent once and in the right order. Requests or their answers are held
 * and failed around a press, while a second client reads or changes the server's state directly.
 * Where a test checks that nothing was sent or shown, it first waits for something that proves the
 * page has got that far.
 */
import type { FeelingDay, FeelingsSetup } from '#/apps/health/feelings/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('one press saves a feeling, and the check-in adds the reasons for it @everywhere', async ({
  signedIn: page,
}) => {
  // Despite its name this doesn't press anything: it finds a button by its whole name inside the
  // main part, for a click or for a check.
  const press = (name: string) => page.getByRole('main').getByRole('button', { name, exact: true });
  const created = sentBodies(page, 'POST /health/feelings/moments');
  const saved = sentBodies(page, 'PUT /health/feelings/moments/*');
  await page.goto('/health/feelings');
  await expect(page.getByRole('heading', { name: 'Yesterday · still open' })).toBeVisible();
  await expectAccessible(page);
  // Two quick clicks may create one moment only. The first one opens the check-in at its second
  // step, because the feeling itself is already chosen.
  await press('Grateful').dblclick();
  await expect(page.getByText('2 of 7')).toBeVisible();
  await expect.poll(() => created).toHaveLength(1);
  await expect(page.getByText(/^As you left it at/)).toBeVisible();
  await expectAccessible(page);

  const mend = await failRequests(page, 'PUT /health/feelings/moments/*');
  await page.getByRole('slider', { name: 'Energy' }).press('End');
  await expect(page.getByText('Not saved yet. Try again.')).toBeVisible();
  // A change that isn't saved holds the check-in in place: the ways out stay disabled until "Try
  // again" has worked.
  for (const name of ['Close', 'Skip', 'Next']) await expect(press(name)).toBeDisabled();
  mend();
  await press('Try again').click();
  await expect(page.getByText(/^Saved for 10:30 · was/)).toBeVisible();
  await press('Next').click();
  await press('Skip').click();

  await press('+ tag').click();
  // Choosing a tag that already exists closes the box for a new one.
  await press('Friends').click();
  await expect(page.getByLabel('New tag')).toBeHidden();
  await press('+ tag').click();
  const mendTags = await failRequests(page, 'POST /health/feelings/tags');
  // The spaces are cut off, since the button is found later as exactly "Music". After the refusal
  // the text has to be still in the box, because Enter alone sends it again.
  await page.getByLabel('New tag').fill(' Music ');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  mendTags();
  await page.getByLabel('New tag').press('Enter');
  await expect(press('Music')).toHaveAttribute('aria-pressed', 'true');
  await press('Next').click();

  // Typed key by key, as a person would. The last body sent has to hold the whole word and still
  // carry the energy of 100 that was set steps before.
  await page.getByLabel('Note on this moment').pressSequentially('okay');
  await press('Next').click();
  await expect(page.getByRole('heading', { name: 'How was your energy today?' })).toBeVisible();
  await expect
    .poll(() => saved.at(-1))
    .toMatchObject({ note: 'okay', level_values: [{ value: 100 }] });
  await press('Skip').click();
  await expect(page.getByText('7 of 7')).toBeVisible();
  await press('Skip').click();
  // The link's name sums up the check-in: feeling, time, both tags and the note.
  await expect(
    page.getByRole('link', { name: 'Grateful 10:30 Friends · Music · okay' }),
  ).toBeVisible();
});

test('opened directly, the check-in offers the last moment, and closes to Feelings', async ({
  signedIn: page,
}) => {
  // No moment has this id, so the page has to say so and not open an empty check-in.
  await page.goto('/health/feelings/check-in?moment=gone');
  await expect(page.getByText('Could not load this feeling. It no longer exists.')).toBeVisible();
  await page.goto('/health/feelings/check-in');
  await expect(page.getByText('1 of 7')).toBeVisible();
  // Opened without a moment, the check-in starts at step 1 and goes on to step 2 with the last
  // one.
  await page.getByRole('button', { name: 'Add what is behind it' }).click();
  await expect(page.getByText('2 of 7')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page).toHaveURL('/health/feelings');
});

test('a moment is changed, and only removed once its note is saved', async ({ signedIn: page }) => {
  await page.goto('/health/feelings');
  await page
    .getByRole('link', { name: /^Tired 08/ })
    .last()
    .click();
  await expect(page.getByText('all optional')).toBeVisible();
  await expectAccessible(page);
  const saved = sentBodies(page, 'PUT /health/feelings/moments/*');
  // A moment is changed under one path and removed under another, hence two lists.
  const removed = sentBodies(page, 'DELETE /health/events/*');
  const go = await holdRequests(page, 'PUT /health/feelings/moments/*');
  await page.getByLabel('Note on this moment').fill('Never mind');
  // Pressing "Remove" takes the focus from the note and so sends it. While that save is held, no
  // DELETE may go out.
  await page.getByRole('button', { name: 'Remove this moment' }).click();
  // A tag pressed after "Remove" no longer counts: the list of saves at the end has the note as
  // its one entry.
  await page.getByRole('button', { name: 'Money', exact: true }).click();
  expect(removed).toHaveLength(0);
  go();
  await expect(page).toHaveURL('/health/feelings?date=2026-03-09');
  await expect(page.getByRole('heading', { name: 'Today so far' })).toBeVisible();
  await expect(page.getByRole('link', { name: /^Tired 08/ })).toBeHidden();
  await expect.poll(() => saved).toMatchObject([{ note: 'Never mind' }]);
});

test('a note that was typed offline is saved before its moment is removed @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: /^Tired/ }).click();
  const sent = sentBodies(page, 'PUT /health/feelings/moments/*');
  await page.getByLabel('Note on this moment').waitFor();
  await page.context().setOffline(true);
  // The tag is changed before the note is typed, so the first save, sent once the line is back,
  // still has a null note. The second adds "Late", and neither may be dropped because the moment
  // is being removed.
  await page.getByRole('button', { name: 'Friends' }).click();
  await page.getByLabel('Note on this moment').fill('Late');
  await page.getByRole('button', { name: 'Remove this moment' }).click();
  await page.context().setOffline(false);
  await expect.poll(() => sent).toMatchObject([{ note: null }, { note: 'Late' }]);
});

test('a note that failed to save can be tried again after its page is left', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  await page
    .getByRole('link', { name: /^Tired 08/ })
    .last()
    .click();
  const mend = await failRequests(page, 'PUT /health/feelings/moments/*');
  await page.getByLabel('Note on this moment').fill('Cold room');
  // Leaving the field is what saves the note, and here that save fails.
  await page.getByLabel('Note on this moment').blur();
  await expect(page.getByRole('alert')).toContainText('Could not save. Try again.');
  mend();
  await page.goBack();
  const notice = page.getByRole('region', { name: 'Not saved' });
  // The field of the moment is gone with its page, so the notice has to carry the text itself.
  await expect(notice.getByLabel('Unsaved text')).toHaveValue('Cold room');
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('link', { name: /Cold room$/ })).toBeVisible();
});

test('after a refused answer, a note on the day can still be typed', async ({ signedIn: page }) => {
  const mend = await failRequests(page, 'PUT /health/feelings/days/*', { status: 500 });
  // This date lies in the future, and the page shows today instead.
  await page.goto('/health/feelings?date=2027-01-01');
  const bar = page.getByRole('slider', { name: 'The day overall' });
  const note = page.getByLabel('Note on the day');
  await bar.press('Home');
  await expect(page.getByRole('main').getByRole('alert')).toBeVisible();
  // Key by key, because the refusal just before could reset the field between two letters.
  await note.pressSequentially('Slow');
  await expect(note).toHaveValue('Slow');
  mend();
  // Started after the refused attempt, so the list has one entry: the new value 100 together with
  // the typed note.
  const answers = sentBodies(page, 'PUT /health/feelings/days/*');
  await bar.press('End');
  await expect.poll(() => answers).toEqual([{ value: 100, note: 'Slow' }]);
});

test('each day has its own answers, and a note is only saved once the bar is moved', async ({
  signedIn: page,
}) => {
  const answers = sentBodies(page, 'PUT /health/feelings/days/*');
  const readings = sentBodies(page, 'POST /health/feelings/readings');
  await page.goto('/health/feelings?date=2027-01-01');
  // There is nothing after today, which is the day shown for a date in the future.
  await expect(page.getByRole('button', { name: 'Next day' })).toBeDisabled();
  await page.getByLabel('Note on the day').fill('Slow');
  await expect(page.getByText('Move the bar to keep your note with the day.')).toBeVisible();
  // "Home" moves the bar to 0, which is an answer like any other. The note that had to wait for it
  // goes out in the same body.
  await page.getByRole('slider', { name: 'The day overall' }).press('Home');
  const appetite = page.getByRole('slider', { name: 'Appetite' });
  await appetite.press('End');
  await expect(page.getByText('moved now · 10:30')).toBeVisible();
  await expect.poll(() => answers).toEqual([{ value: 0, note: 'Slow' }]);

  await page.getByRole('button', { name: 'Previous day' }).click();
  // The other day must not inherit the appetite that was just set for today.
  await expect(appetite).toHaveAttribute('aria-valuetext', 'Not set');
  await expect(page.getByText('Yesterday · still open')).toBeHidden();
  // A plain click on the bar counts as a move. As that day is over, its time is 23:59.
  await appetite.click();
  await expect(page.getByText('moved now · 23:59')).toBeVisible();
  // A reading for today is sent without a time. The one for the past day names it: 23:59 on the
  // page is 22:59 in UTC.
  expect(readings[0]).not.toHaveProperty('at');
  await expect.poll(() => readings[1]).toMatchObject({ at: '2026-03-08T22:59:00.000Z' });

  await page.goto('/health/feelings?date=2025-01-01');
  await expect(page.getByText('Nothing was kept for this day.')).toBeVisible();
});

test('a level that was moved offline keeps the time of the move', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/health/feelings/move');
  const stress = page.getByRole('slider', { name: 'Stress' });
  // The level has to be loaded before the line is cut.
  await expect(stress).not.toHaveAttribute('aria-valuetext', 'Not set');
  await page.context().setOffline(true);
  // The page itself must have noticed that it is offline before the level is moved.
  await page.waitForFunction(() => !navigator.onLine);
  const readings = sentBodies(page, 'POST /health/feelings/readings');
  await stress.press('End');
  await stress.blur();
  await expect(stress).toHaveAttribute('aria-valuetext', 'Tense');
  // One minute passes between the move and its sending. The reading still has to say 09:30 in UTC,
  // not 09:31.
  await moveClocks(60);
  await page.context().setOffline(false);
  await expect.poll(() => readings).toMatchObject([{ value: 100, at: '2026-03-09T09:30:00.000Z' }]);
});

test('a level of the day that was refused, and then set, is no longer said to be unsaved', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  const mend = await failRequests(page, 'POST /health/feelings/readings', { status: 500 });
  const appetite = page.getByRole('slider', { name: 'Appetite' });
  await appetite.press('Home');
  const failure = page.getByText('Could not save. Try again.');
  await expect(failure).toBeVisible();
  mend();
  // Another move takes the place of the refused one, so nothing is left to be retried.
  await appetite.press('End');
  await expect(failure).toBeHidden();
  await page.waitForTimeout(500);
  // `count` looks once, without waiting, so this is the state after the half second and not a
  // notice that comes and goes.
  expect(await page.getByRole('region', { name: 'Not saved' }).count()).toBe(0);
});

test('a new level can be moved once the server has it', async ({ signedIn: page }) => {
  await page.goto('/health/feelings/setup');
  // The level exists on the page but not yet on the server while this is held.
  const create = await holdRequests(page, 'POST /health/feelings/levels');
  await page.getByRole('button', { name: 'Add a level' }).click();
  await page.getByLabel('Word for the low end').waitFor();
  await page.getByRole('link', { name: 'Feelings', exact: true }).click();
  await page.getByRole('link', { name: 'Move a level' }).click();
  // "Energy" shows that the levels are loaded; only then does a missing "New level" mean
  // something.
  await expect(page.getByRole('slider', { name: 'Energy' })).toBeVisible();
  await expect(page.getByRole('slider', { name: 'New level' })).toBeHidden();
  create();
  // Appears once the creation is answered, without the page being opened again.
  await expect(page.getByRole('slider', { name: 'New level' })).toBeVisible();
});

test('a feeling keeps the time of the server, whatever clock this device has', async ({
  signedIn: page,
}) => {
  // Sets the device twelve minutes ahead of the 10:30 that the feeling is expected to get.
  await page.clock.setFixedTime('2026-03-09T10:42:00+01:00');
  await page.goto('/health/feelings');
  const feeling = page.getByRole('main').getByRole('button', { name: 'Grateful', exact: true });
  const mend = await failRequests(page, 'POST /health/feelings/moments', { status: 500 });
  await feeling.click();
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  mend();
  await feeling.click();
  await page.getByRole('button', { name: 'Close' }).click();
  // Back on the page, the button has to be there again before the read is held and the feeling
  // pressed a second time.
  await feeling.waitFor();
  // This time, the check-in opens before the day is read again.
  const read = await holdRequests(page, 'GET /health/feelings/days/*');
  await feeling.click();
  await page.getByRole('slider', { name: 'Energy' }).press('End');
  // With the day not read yet, the page says that it is saving, and gives no time from its own
  // clock. After the release it shows 10:30, not 10:42.
  await expect(page.getByText('Saving…')).toBeVisible();
  read();
  await expect(page.getByText(/^Saved for 10:30/)).toBeVisible();
});

test('a newcomer sets up a level, which is archived after its last save', async ({
  newcomer: page,
}) => {
  await page.goto('/health/feelings');
  await expect(page.getByText('0 feelings, 0 levels, no reminders')).toBeVisible();
  await expect(page.getByText('Yesterday · still open')).toBeHidden();
  await page.getByRole('link', { name: 'Set up your feelings' }).click();
  await page.getByRole('button', { name: 'Add a level' }).click();
  await page.getByRole('switch', { name: 'Remind me' }).click();
  // A reminder that is switched on starts at 18:00 until another time is set.
  await expect(page.getByLabel('Reminder time')).toHaveValue('18:00');
  await expectAccessible(page);
  await page.getByRole('textbox', { name: 'Name' }).fill('Focus');
  // The name was not confirmed with Enter, so going back has to save it. The row shows the new
  // name.
  await page.goBack();
  const row = page.getByRole('link', { name: 'Focus through the day · 18:00' });
  await expect(row).toBeVisible();
  await expectAccessible(page);
  // The time can be changed in the list too, and the level's own page has to know of it: the save
  // at the end still carries 07:45.
  await page.getByLabel('Focus reminder time').fill('07:45');
  await page.keyboard.press('Enter');
  await page.getByRole('link', { name: 'Focus through the day · 07:45' }).click();

  const saved = sentBodies(page, 'PUT /health/feelings/levels/*');
  const archived = sentBodies(page, 'DELETE /health/feelings/levels/*');
  const go = await holdRequests(page, 'PUT /health/feelings/levels/*');
  await page.getByLabel('Word for the low end').fill('Foggy');
  // The word is sent first, as the press takes the focus from its field. Archiving waits for that
  // save, and no DELETE goes out while it is held.
  await page.getByRole('button', { name: 'Archive level' }).click();
  // A change after "Archive" is not sent any more, so the one save has the word but nothing of
  // this switch.
  await page.getByRole('switch', { name: 'High feels good' }).click();
  expect(archived).toHaveLength(0);
  go();
  await expect(page.getByRole('button', { name: 'Add a level' })).toBeVisible();
  await expect(page.getByRole('link', { name: /^Focus/ })).toBeHidden();
  await expect.poll(() => saved).toMatchObject([{ low_word: 'Foggy', reminder_time: '07:45' }]);
});

// Three ways for the creation to be delayed: held, failing without an answer, and refused with a
// 500. The feeling has to be open for editing at once in each of them.
for (const line of ['slow', 'missing', 'refusing'])
  test(`a new feeling is named and changed at once, though the line is ${line}`, async ({
    newcomer: page,
  }) => {
    // Asks the server through the other client, so the page's own idea of the feeling can't make
    // the test pass.
    const saved = async () =>
      (await requestElsewhere<FeelingsSetup>(page, 'GET /health/feelings/setup')).feelings;
    await page.goto('/health/feelings/setup');
    const add = page.getByRole('button', { name: 'Add a feeling' });
    await expect(add).toBeVisible();
    // The slow line holds just the creation, while the other two fail whatever the page asks for.
    // Either way `mend` is a function that gets things going again.
    const mend =
      line === 'slow'
        ? await holdRequests(page, 'POST /health/feelings')
        : await failRequests(page, '/**', line === 'refusing' ? { status: 500 } : undefined);
    await add.click();
    // Typed without a click: the new feeling opens with its name in focus and ready to be
    // replaced.
    await page.keyboard.type('Calm');
    await page.getByRole('switch', { name: 'Pleasant' }).click();
    // The header says what could not be read.
    const main = page.getByRole('main');
    if (line !== 'slow') await expect(main.getByRole('alert')).toBeVisible();
    mend();
    // After a failure someone has to ask for the next attempt, whereas the slow request simply
    // goes on.
    if (line !== 'slow') await main.getByRole('button', { name: 'Try again' }).click();
    // The address holds a provisional id with "new-" until the server has given its own. The order
    // is typed after that change, to show that the page still saves to the right feeling.
    await expect(page).not.toHaveURL(/new-/);
    await page.getByLabel('Order').fill('3');
    await page.keyboard.press('Enter');
    await expect.poll(saved).toMatchObject([{ name: 'Calm', pleasant: true, order: 3 }]);
  });

// Picking the caravan has to store it, while closing the picker without a choice has to leave the
// heart that the feeling was created with.
for (const [way, icon] of [
  ['with', 'icon:caravan'],
  ['without', 'icon:heart'],
])
  test(`a new feeling is created behind its icon picker, which is closed ${way} a choice @phone`, async ({
    newcomer: page,
  }) => {
    await page.goto('/health/feelings/setup');
    const create = await holdRequests(page, 'POST /health/feelings');
    await page.getByRole('button', { name: 'Add a feeling' }).click();
    await page.getByRole('button', { name: 'More…' }).click();
    await page.getByLabel('Search icons').fill('caravan');
    // The set-up is read again after the creation. The picker has to stay open through that, as
    // one of the cases still chooses in it.
    const read = page.waitForResponse('**/feelings/setup');
    create();
    await read;
    await page.waitForLoadState('networkidle');
    if (way === 'with') await page.getByRole('button', { name: 'Caravan' }).click();
    else await page.goBack();
    // The button is enabled for a feeling that the server knows, and it also shows that closing
    // the picker led back to the feeling and not out of its page.
    await expect(page.getByRole('button', { name: 'Archive feeling' })).toBeEnabled();
    await expect
      .poll(() => requestElsewhere<FeelingsSetup>(page, 'GET /health/feelings/setup'))
      .toMatchObject({ feelings: [{ icon }] });
    // Loading the page anew proves that its address now belongs to the stored feeling.
    await page.reload();
    await expect(page.getByLabel('Name', { exact: true })).toHaveValue('New feeling');
  });

test('a new level stays where one has scrolled to when the server has it @phone', async ({
  newcomer: page,
}) => {
  // As above the keyboard.
  await page.setViewportSize({ width: 390, height: 500 });
  await page.goto('/health/feelings/setup');
  const create = await holdRequests(page, 'POST /health/feelings/levels');
  await page.getByRole('button', { name: 'Add a level' }).click();
  // This button sits at the end of the form and stays disabled until the level is created, so it
  // serves as the place scrolled to and as the sign that the server has answered.
  const last = page.getByRole('button', { name: 'Archive level' });
  await last.scrollIntoViewIfNeeded();
  create();
  await expect(last).toBeEnabled();
  // When the provisional level gives way to the stored one, the page must not jump back to the
  // top.
  await expect(last).toBeInViewport();
});

test('a refused change of the set-up can be tried again', async ({ signedIn: page }) => {
  await page.goto('/health/feelings/setup');
  await page.getByRole('link', { name: /^Energy/ }).click();
  const mend = await failRequests(page, 'PUT /health/feelings/levels/*', { status: 500 });
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.fill('Vigour');
  await name.press('Enter');
  await expect(page.getByRole('alert')).toBeVisible();
  // The refused name stays in the field instead of being undone, so "Try again" has something to
  // send.
  await expect(name).toHaveValue('Vigour');
  mend();
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(name).toHaveValue('Vigour');
  // This account has other levels as well, so the list just has to contain the renamed one.
  await expect
    .poll(() => requestElsewhere<FeelingsSetup>(page, 'GET /health/feelings/setup'))
    .toMatchObject({
      levels: expect.arrayContaining([expect.objectContaining({ name: 'Vigour' })]),
    });
});

test('a refused word of the set-up is sent with the next change', async ({ signedIn: page }) => {
  await page.goto('/health/feelings/setup');
  await page.getByRole('link', { name: /^Energy/ }).click();
  const mend = await failRequests(page, 'PUT /health/feelings/levels/*', { status: 500 });
  await page.getByRole('textbox', { name: 'Name' }).fill('Vigour');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toBeVisible();
  mend();
  // There is no "Try again" here: the next change has to take the refused name along. If it sent
  // its own word alone, the server would get "Foggy" but keep the old name.
  await page.getByLabel('Word for the low end').fill('Foggy');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toBeHidden();
  await expect
    .poll(() => requestElsewhere<FeelingsSetup>(page, 'GET /health/feelings/setup'))
    .toMatchObject({
      levels: expect.arrayContaining([
        expect.objectContaining({ name: 'Vigour', low_word: 'Foggy' }),
      ]),
    });
});

test('the name of a new feeling is replaced by what is typed @phone', async ({
  newcomer: page,
}) => {
  await page.goto('/health/feelings/setup');
  await page.getByRole('button', { name: 'Add a feeling' }).tap();
  const name = page.getByLabel('Name', { exact: true });
  // The first tap has to select the whole default name. Otherwise "Calm" would be typed into "New
  // feeling" instead of replacing it.
  await name.tap();
  await page.keyboard.type('Calm');
  await expect(name).toHaveValue('Calm');
});

test('a word about a day that has no answer yet stays until it is saved, also if another device answers', async ({
  signedIn: page,
}) => {
  const day = '/health/feelings/days/2026-03-09';
  const note = page.getByLabel('Note on the day');
  await page.goto('/health/feelings');
  // Without an answer for the day there is nothing to attach the note to, so it stays on the
  // device.
  await note.fill('A walk by the sea');
  await note.blur();
  await requestElsewhere(page, `PUT ${day}`, { value: 90, note: null });
  // The note has to outlast this reload, and the 90 that the other device has set since must not
  // push it out.
  await page.reload();
  await expect(page.getByRole('slider', { name: 'The day overall' })).toHaveValue('90');
  await expect(note).toHaveValue('A walk by the sea');
  await expect(page.getByText('Move the bar to keep your note with the day.')).toBeVisible();
  // Enter now saves the note with the 90 from the other device, which is kept and not replaced.
  await note.press('Enter');
  await expect
    .poll(() => requestElsewhere(page, `GET ${day}`))
    .toMatchObject({ overall: { value: 90, note: 'A walk by the sea' } });
  await expect(page.getByText('Move the bar to keep your note with the day.')).toBeHidden();
});

test('what was saved stays on view, though its day can’t be read since', async ({
  signedIn: page,
}) => {
  const note = page.getByLabel('Note on the day');
  await page.goto('/health/feelings');
  // The answers are held here, not the requests: the changes are out, but the page hasn't heard of
  // them yet.
  const answers = [
    await holdAnswers(page, 'POST /health/feelings/moments'),
    await holdAnswers(page, 'POST /health/feelings/readings'),
    await holdAnswers(page, 'PUT /health/feelings/days/*'),
  ];
  const appetite = page.getByRole('slider', { name: 'Appetite' });
  await appetite.press('End');
  await page.getByRole('button', { name: 'Grateful', exact: true }).click();
  await note.fill('Rain');
  // The reads may start to fail only after the last change was sent, so this request is awaited
  // first.
  const sent = page.waitForRequest((request) => request.method() === 'PUT');
  await page.getByRole('slider', { name: 'The day overall' }).press('End');
  await sent;
  await failRequests(page, 'GET /health/**', { status: 500 });
  // From here on the day can't be read again. What the page shows has to come from these three
  // answers: the moment, the level and the note.
  for (const go of answers) go();
  // More than one part of the page may say this, so the first is enough.
  await expect(page.getByText(/^Could not load/).first()).toBeVisible();
  await expect(page.getByRole('link', { name: /^Grateful/ })).toBeVisible();
  await expect(note).toHaveValue('Rain');
  await expect(appetite).toHaveAttribute('aria-valuetext', 'Hearty');
});

test('a level of a moment stays where it was moved, though its day can’t be read since', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  await page
    .getByRole('link', { name: /^Tired 08/ })
    .last()
    .click();
  const energy = page.getByRole('slider', { name: 'Energy' });
  const answer = await holdAnswers(page, 'PUT /health/feelings/moments/*');
  // Ensures that the level was sent before the reads fail, and that its answer comes after.
  const sent = page.waitForRequest((request) => request.method() === 'PUT');
  await energy.press('End');
  await sent;
  await failRequests(page, 'GET /health/**', { status: 500 });
  answer();
  await page.goBack();
  // The list of the day can't be loaded, yet going forward again has to show the moved 100 and not
  // the level as it was read first.
  await expect(page.getByText('Could not load feelings.')).toBeVisible();
  await page.goForward();
  await expect(energy).toHaveValue('100');
});

test('leaving the field or the page replaces no note on the day from another device', async ({
  signedIn: page,
}) => {
  const day = '/health/feelings/days/2026-03-09';
  const note = page.getByLabel('Note on the day');
  await page.goto('/health/feelings');
  await requestElsewhere(page, `PUT ${day}`, { value: 50, note: null });
  await page.reload();
  // Typed but not saved yet, so the other device's "Sun" comes in between.
  await note.fill('Rain');
  await requestElsewhere(page, `PUT ${day}`, { value: 50, note: 'Sun' });
  await note.press('Enter');
  // The save is turned down, and the message quotes the note that would have been replaced.
  await expect(page.getByRole('alert')).toContainText('It now reads: “Sun”');
  // Begins after the refused attempt, so whatever lands here was sent without being asked for.
  const sent = sentBodies(page, `PUT ${day}`);
  // Passing through the field is no decision to overwrite the other note, and neither is following
  // the link below.
  await note.focus();
  await note.blur();
  await page.getByRole('link', { name: /^Feelings set-up/ }).click();
  await page.getByRole('button', { name: 'Add a tag' }).waitFor();
  // The empty list is compared once, so a late request has to get its chance first.
  await page.waitForLoadState('networkidle');
  expect(sent).toEqual([]);
  await page.goBack();
  // The field shows what is stored, and the unsaved text is kept beside it. Neither of the two
  // notes is lost.
  await expect(note).toHaveValue('Sun');
  await expect(page.getByLabel('Unsaved text')).toHaveValue('Rain');
});

test('what another device has changed in a moment too can be saved after all', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: /^Tired/ }).click();
  const note = page.getByLabel('Note on this moment');
  await note.waitFor();
  const day = 'GET /health/feelings/days/2026-03-09';
  const { moments } = await requestElsewhere<FeelingDay>(page, day);
  // The page's address contains the id of the open moment, which picks it out of the day.
  const moment = moments.find(({ uuid }) => page.url().includes(uuid));
  const level_values = moment?.level_points.map(({ details }) => details);
  // The body has the feeling, the tags and the levels next to the note, so the levels are copied
  // from what was just read.
  const why = { feeling_uuid: moment?.feeling.uuid, tag_uuids: [], level_values, note: 'Sun' };
  await requestElsewhere(page, `PUT /health/feelings/moments/${moment?.uuid}`, why);
  await note.fill('Rain');
  await note.blur();
  await expect(page.getByRole('alert')).toContainText('It now reads: “Sun”');
  const sent = sentBodies(page, 'PUT /health/feelings/moments/*');
  // Unlike leaving the field, this press is a decision made after reading about "Sun", so "Rain"
  // may now replace it.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => sent).toMatchObject([{ note: 'Rain' }]);
});

test('a tag that is added while one goes on with the note is shown as chosen', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: /^Tired/ }).click();
  const answer = await holdRequests(page, 'POST /health/feelings/tags');
  await page.getByRole('button', { name: '+ tag' }).click();
  await page.getByLabel('New tag').fill('Ferry');
  await page.keyboard.press('Enter');
  // Going on to the note closes the tag's box while the tag is still being created. The answer
  // then has to mark the tag as chosen, although its box is gone.
  await page.getByLabel('Note on this moment').fill('wet');
  answer();
  const tag = page.getByRole('button', { name: 'Ferry' });
  await expect(tag).toHaveAttribute('aria-pressed', 'true');
});

test('the next tag can be typed while the last one is being saved', async ({ signedIn: page }) => {
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: /^Tired/ }).click();
  const answer = await holdRequests(page, 'POST /health/feelings/tags');
  await page.getByRole('button', { name: '+ tag' }).click();
  await page.keyboard.type('Ferry');
  await page.keyboard.press('Enter');
  // The box closes at once, without waiting for the held save.
  await expect(page.getByLabel('New tag')).toBeHidden();
  await page.getByRole('button', { name: '+ tag' }).click();
  // The answer for "Ferry" arrives in the middle of the next tag. The box has to keep both its
  // text and the focus, or " rain" would not follow "Heavy".
  await page.keyboard.type('Heavy');
  answer();
  const chosen = (name: string) => page.getByRole('button', { name, pressed: true });
  await expect(chosen('Ferry')).toBeVisible();
  await page.keyboard.type(' rain');
  await page.keyboard.press('Enter');
  await expect(chosen('Heavy rain')).toBeVisible();
});

test('a refused tag is only thrown away in its own box', async ({ signedIn: page }) => {
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: /^Tired/ }).click();
  await failRequests(page, 'POST /health/feelings/tags', { status: 500 });
  // The refusal is held back until the box has been opened a second time.
  const answer = await holdRequests(page, 'POST /health/feelings/tags');
  await page.getByRole('button', { name: '+ tag' }).click();
  await page.keyboard.type('Ferry');
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: '+ tag' }).click();
  answer();
  const refusal = page.getByRole('alert');
  await expect(refusal).toBeVisible();
  // A click elsewhere closes the empty second box. That must not throw away the refused "Ferry",
  // which was typed in the one before.
  await page.getByText('all optional').click();
  await expect(page.getByLabel('New tag')).toBeHidden();
  await expect(refusal).toBeVisible();
});

test('a refused tag that is corrected in its box is no longer said to be unsaved', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  await page.getByRole('link', { name: /^Tired/ }).click();
  const mend = await failRequests(page, 'POST /health/feelings/tags', { status: 500 });
  await page.getByRole('button', { name: '+ tag' }).click();
  await page.keyboard.type('Fery');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toBeVisible();
  mend();
  // The box still belongs to the refused "Fery", so the corrected word takes its place and is no
  // second tag beside it.
  await page.getByLabel('New tag').fill('Ferry');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('button', { name: 'Ferry', pressed: true })).toBeVisible();
  // On another page the "Not saved" notice would speak up for a tag that was still open. The
  // heading shows that the page has changed before the alert is looked for.
  await page.getByRole('link', { name: 'Sleep', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Recent nights' })).toBeVisible();
  await expect(page.getByRole('alert')).toBeHidden();
});

test('a new tag for a moment, and a reminder, are as they were set offline, also after the page was closed', async ({
  signedIn: page,
}) => {
  const day = 'GET /health/feelings/days/2026-03-08' as const;
  const energy = page.getByRole('switch', { name: 'Remind: Energy' });
  await page.goto('/health/feelings/setup');
  await energy.waitFor();
  await page.goto('/health/feelings?date=2026-03-08');
  await page.getByRole('region', { name: 'Moments' }).getByRole('link').last().click();
  await page.getByRole('button', { name: '+ tag' }).waitFor();
  // The moment has to be loaded completely before the line is cut.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await page.getByRole('button', { name: '+ tag' }).click();
  await page.keyboard.type('Ferry');
  await page.keyboard.press('Enter');
  await expect(page.getByLabel('New tag')).toBeHidden();
  // The tag is on view though the server doesn't have it yet.
  await expect(page.getByText('Ferry')).toBeVisible();
  // Leaves the app altogether while offline, so whatever was held just in the page's memory is
  // gone. The tag can reach the server only if it was stored on the device.
  await page.goto('about:blank');
  await page.context().setOffline(false);
  // Another page than the one the tag was added on has to send it.
  await page.goto('/health/feelings/setup');
  // Looks for the tag inside a moment: it must have been created and also put on the moment it was
  // meant for.
  await expect
    .poll(() => requestElsewhere(page, day))
    .toMatchObject({
      moments: expect.arrayContaining([
        expect.objectContaining({
          tags: expect.arrayContaining([expect.objectContaining({ label: 'Ferry' })]),
        }),
      ]),
    });

  await energy.waitFor();
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  // Switched on offline. Going to another page and back must not return it to the state that the
  // server last reported.
  await energy.click();
  await page.getByRole('link', { name: 'Ferry' }).click();
  await page.goBack();
  await expect(energy).toBeChecked();
});

test('an unanswered reminder is paused, and stays on the page until it is set again', async ({
  signedIn: page,
  moveClocks,
}) => {
  const paused = page.getByText('Paused after three days without an answer');
  await page.goto('/health/feelings');
  // The last answer is the one of 9 March, from which the days are counted.
  await requestElsewhere(page, 'PUT /health/feelings/days/2026-03-09', { value: 50, note: null });
  // Three days of 86,400 seconds lead to 12 March, when the reminder is not paused yet. One more
  // day leaves 10, 11 and 12 March behind without an answer, and then it is.
  await moveClocks(3 * 86_400);
  await page.reload();
  // Wait for the reminders to be shown first, since a missing message means nothing on an empty
  // page.
  await expect(page.getByText('8 feelings, 3 levels, 1 reminders')).toBeVisible();
  await expect(paused).toBeHidden();
  await moveClocks(86_400);
  await page.reload();
  await expect(paused).toBeVisible();
  // Setting the time starts the reminder again, and its row leaves this page.
  await page.getByLabel('The day overall reminder time').fill('20:00');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('switch', { name: 'Remind: The day overall' })).toBeHidden();
});

test('a reminder is set in the time zone of its device', async ({ signedIn: page }) => {
  await page.goto('/health/feelings/setup');
  // The zone travels in the address, where its slash is written as %2F.
  const inZone = /reminders\?tz=Europe%2FBerlin$/;
  const isSaved = page.waitForRequest((one) => one.method() === 'PUT' && inZone.test(one.url()));
  await page.getByRole('switch', { name: 'Remind: Energy' }).click();
  await isSaved;
});

test('a reminder that was switched on stays on while the next one is saved', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings/setup');
  const energy = page.getByRole('switch', { name: 'Remind: Energy' });
  const saved = sentBodies(page, 'PUT /health/feelings/reminders');
  // Keeps the first save open while the second switch is pressed.
  const answerFirst = await holdRequests(page, 'PUT /health/feelings/reminders');
  await energy.click();
  await expect.poll(() => saved).toHaveLength(1);
  await page.getByRole('switch', { name: 'Remind: Stress' }).click();
  // Put in place before the first save is let go, so the second one can't slip through in between.
  const answerSecond = await holdRequests(page, 'PUT /health/feelings/reminders');
  answerFirst();
  await expect.poll(() => saved).toHaveLength(2);
  // Checked between the two saves: the first is answered and the second still open. What comes
  // back for the first must not switch "Energy" off.
  await expect(energy).toBeChecked();
  answerSecond();
});
