/*
 * Follows episodes of a symptom from their start to their history, and checks that edits survive
 * being quick, late, refused, repeated or made on two devices at once. Edits carry the revision
 * they expect, so the tests hold, fail or lose requests to bring about a certain order, then
 * compare the page with the server. Functions returned by those helpers end the condition, and
 * when they are called is part of each scenario. The clock stands at 10:30 in Berlin on Mon 9 Mar
 * 2026, one hour ahead of the UTC times that the server gives.
 */
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import {
  button,
  eczema,
  handFlare,
  headache,
  mainOf,
  region,
  todaysHeadache,
} from './symptomsSample.ts';

/**
 * Changes to an episode's note, times, causes and severity go out as this request, so a single
 * pattern holds, fails or records them all.
 */
const edits = 'PATCH /health/events/*';

test('a first symptom is added, started with one press, ended and deleted @everywhere', async ({
  newcomer: page,
}) => {
  // The list keeps filling as requests go out, so it has to be set up before the first press.
  const starts = sentBodies(page, 'POST /health/events');
  await page.goto('/symptoms');
  const box = page.getByLabel('New symptom');
  // The spaces around the name must not become part of it: the button below reads "New back pain".
  await box.fill(' Back pain ');
  await box.press('Enter');
  await expect(box).toBeEmpty();
  await expect(button(page, 'New back pain')).toBeVisible();
  await expect(box).toBeFocused();
  // The name differs from the first just in its capital letter and still counts as the same
  // symptom.
  await box.fill('back pain');
  await box.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('You already have a symptom with that name.');
  await box.clear();

  const go = await holdRequests(page, 'POST /health/events');
  // While the request is held, both clicks come before any answer. Just one episode may be
  // started, which the length of 1 confirms.
  await button(page, 'New back pain').dblclick();
  go();
  await expect(mainOf(page)).toContainText('Going for 0m');
  await expect.poll(() => starts).toHaveLength(1);

  await page.getByLabel('Note').fill('Lifted a box');
  // The note has not been confirmed when the episode is ended. After the reload it must be there
  // all the same.
  await button(page, "It's over").click();
  await expect(page.getByRole('heading', { name: 'How bad it got not set' })).toBeVisible();
  await page.reload();
  await expect(page.getByLabel('Note')).toHaveValue('Lifted a box');

  await button(page, 'Delete episode').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(mainOf(page)).toContainText('Nothing going');
  await expect(mainOf(page)).toContainText('History · No episodes in 6 months');
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('symptoms typed one after the other are all there, though each takes a while', async ({
  newcomer: page,
}) => {
  await page.goto('/profile/health');
  const box = page.getByLabel('New symptom');
  const go = await holdRequests(page, 'POST /health/symptoms');
  for (const name of ['Cough', 'Rash', 'Fever']) {
    await box.fill(name);
    await box.press('Enter');
    // The box empties while the request is still held, so that the next name can be typed without
    // waiting for an answer.
    await expect(box).toBeEmpty();
  }
  go();
  for (const name of ['Cough', 'Rash', 'Fever'])
    await expect(page.getByRole('link', { name, exact: true })).toBeVisible();
  const order = async () =>
    (await requestElsewhere<{ name: string }[]>(page, 'GET /health/symptoms')).map(
      ({ name }) => name,
    );
  // The order on the server must be that of typing, even though all three were waiting at the same
  // time.
  await expect.poll(order).toEqual(['Cough', 'Rash', 'Fever']);
});

test("a start that came second to another device opens that device's episode", async ({
  newcomer: page,
}) => {
  await page.goto('/symptoms');
  await page.getByLabel('New symptom').fill('Cough');
  await button(page, 'Add').click();
  await expect(button(page, 'New cough')).toBeVisible();
  const symptoms = () => requestElsewhere<{ uuid: string }[]>(page, '/health/symptoms');
  // It is drawn before the server has it.
  await expect.poll(symptoms).toHaveLength(1);
  const [cough] = await symptoms();
  const body = { type: 'episode', symptom_uuid: cough?.uuid };
  // The other device starts the episode directly on the server, and the page does not know of it
  // when its own button is pressed.
  const { uuid } = await requestElsewhere<{ uuid: string }>(page, 'POST /health/events', body);
  await button(page, 'New cough').click();
  // The page has to end up at the uuid that the other device was given, without an alert about the
  // clash.
  await expect(page).toHaveURL(`/symptoms/${cough?.uuid}/episodes/${uuid}`);
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a started episode opens only for who has waited for it', async ({ newcomer: page }) => {
  await page.goto('/symptoms');
  const box = page.getByLabel('New symptom');
  await box.fill('Cough');
  await box.press('Enter');
  await expect(button(page, 'New cough')).toBeEnabled();
  const go = await holdRequests(page, 'POST /health/events');
  await button(page, 'New cough').click();
  // Typing in another field while the start is held shows that the user has gone on to something
  // else.
  await box.fill('Fever');
  go();
  await expect(page.getByRole('link', { name: 'Open cough episode' }).first()).toBeEnabled();
  // The episode is there to be opened, but the page stays where it is. Opening it by itself would
  // have thrown away the typed name.
  await expect(box).toHaveValue('Fever');
});

test('an episode that runs overnight asks for its severity each day', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/symptoms');
  const card = region(page, 'Headache');
  await expect(card.getByRole('img')).toHaveAccessibleName(
    /^Recent episodes\. Mon 9 Mar: 07:40–ongoing; /,
  );
  await expect(card.getByRole('link', { name: 'Answer whether Ibuprofen helped' })).toBeVisible();
  await expect(mainOf(page)).not.toContainText('Sore knee');
  await expectAccessible(page);

  // A whole day in seconds takes the clock to Tue 10 Mar, the second day of an episode that began
  // at 07:40 on Monday.
  await moveClocks(86_400);
  await page.reload();
  await expect(card).toContainText(/Since Mon 9 Mar.*Day 2/);
  await expect(card.getByRole('img', { name: /^Recent/ })).toHaveCount(0);
  const slider = card.getByLabel('How bad is Headache today');
  // Yesterday's severity must not be carried over as today's answer.
  await expect(slider).toHaveAttribute('aria-valuetext', 'not set');
  await slider.press('End');
  // End moves the slider to its highest value, 10, and leaving the slider completes the answer.
  await slider.blur();
  await expect(card.getByTitle('Tue 10 Mar: 10')).toBeVisible();
  await card.getByRole('button', { name: "It's over" }).click();
  await expect(card.getByRole('button', { name: 'New headache' })).toBeVisible();
});

test('quick edits are shown at once and never conflict with each other', async ({
  signedIn: page,
}) => {
  await page.goto(headache);
  const sent = sentBodies(page, edits);
  const go = await holdRequests(page, edits);
  const causes = region(page, 'Might be from');
  await button(page, 'Stress').click();
  // This cause was chosen already, so the press takes it away, which is why it is missing from the
  // list below.
  await button(page, 'Short night').click();
  // The empty entry between the commas is dropped, and the rest become two causes.
  await causes.getByRole('textbox').fill('Wine, ,Noise');
  await causes.getByRole('textbox').press('Enter');
  const chosen = causes.getByRole('button', { pressed: true });
  await expect(chosen).toHaveText(['Stress', 'Wine', 'Noise']);
  // The third edit is known by the revision it expects. The wait has to exist before the edits are
  // let go, and the question mark covers requests without a body.
  const lastSaved = page.waitForResponse(
    (answer) => answer.request().postDataJSON()?.expected_revision === 3,
  );
  go();
  await lastSaved;
  // Each edit must wait for the one before it and expect the revision which that one produced: 1,
  // 2, 3. Sent together, all three would expect 1, and two of them would be out of date.
  await expect
    .poll(() => sent)
    .toMatchObject([1, 2, 3].map((expected_revision) => ({ expected_revision })));
  await expect(chosen).toHaveText(['Stress', 'Wine', 'Noise']);
  await expectAccessible(page);

  const event = todaysHeadache.split('/').at(-1);
  // Three edits have taken the episode from revision 1 to 4. This change from another device makes
  // it 5, while the page still expects 4.
  const elsewhere = { expected_revision: 4, intensity_update: { intensity: 9 } };
  await requestElsewhere(page, `PATCH /health/events/${event}`, elsewhere);
  await button(page, 'Weather').click();
  await expect(page.getByRole('alert')).toContainText('This changed somewhere else');
  // Being refused has brought in the other device's severity of 9, shown as "Severe". The same
  // press then works, as the page has caught up.
  await expect(mainOf(page)).toContainText('How bad now Severe');
  await button(page, 'Weather').click();
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(chosen).toHaveCount(4);
});

test('who comes back to a note goes on from what was saved meanwhile', async ({
  signedIn: page,
}) => {
  await page.goto(todaysHeadache);
  const note = page.getByLabel('Note');
  // The server saves the note, but the page does not learn of it until answer() is called, after
  // the note has left the screen.
  const answer = await holdAnswers(page, edits);
  await note.fill('Bright light ');
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await expect(note).toHaveCount(0);
  // With fresh reads held back, the note on return can come from nothing but the answer to the
  // save.
  await holdRequests(page, 'GET /health/events/*');
  const saved = page.waitForResponse('**/health/events/*');
  answer();
  await saved;
  await page.goBack();
  await expect(note).toHaveValue('Bright light ');
});

test('who types on in a note while its first words are refused is not asked about them', async ({
  signedIn: page,
}) => {
  await page.goto(todaysHeadache);
  const note = page.getByLabel('Note');
  // The edits are both held and set to fail: they wait until refuse() is called and are then
  // answered with an error.
  const mend = await failRequests(page, edits, { status: 500 });
  const refuse = await holdRequests(page, edits);
  await note.fill('Bright light');
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await expect(note).toHaveCount(0);
  await page.goBack();
  // The longer text is typed before the first words are refused, so the late refusal must not put
  // the old text back.
  await note.fill('Bright light, no sleep');
  refuse();
  await expect(page.getByText('Could not save the note.')).toBeVisible();
  mend();
  // Recording starts after the refused edit, so the list has to hold a single request with the
  // whole text.
  const sent = sentBodies(page, edits);
  await note.blur();
  await expect.poll(() => sent).toMatchObject([{ details: { note: 'Bright light, no sleep' } }]);
});

test('times are saved as they are in the box when it closes @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto(handFlare);
  const sent = sentBodies(page, edits);
  const ended = button(page, 'Change ended');
  const box = page.getByPlaceholder('HH:MM');
  await ended.click();
  // Closing the box without a change must send nothing, which the count at the end depends on.
  await box.press('Enter');
  await ended.click();
  // Four digits without a colon are taken as hours and minutes: 2215 becomes 22:15.
  await box.fill('2215');
  await box.press('Enter');
  await expect(ended).toHaveText('22:15 Sun 8 Mar');

  await ended.click();
  await box.fill('1');
  // Escape gives up what was typed, so the unfinished "1" must leave 22:15 in place.
  await page.keyboard.press('Escape');
  await expect(box).toBeHidden();
  await expect(ended).toHaveText('22:15 Sun 8 Mar');
  await ended.click();
  await box.clear();
  // The keys are pressed one at a time, as a box that reshapes its text while typing may treat
  // them differently from a whole text put in at once.
  await box.pressSequentially('7:05');
  await button(page, 'Close').click();
  await expect(ended).toHaveText(/^07:05/);

  await button(page, 'Change date').click();
  await expect(button(page, 'Tue 10 Mar')).toBeDisabled();
  await button(page, 'Mon 9 Mar').click();
  // The end moves with the day, and on 9 March it would lie after the present.
  await expect(page.getByRole('alert')).toHaveText('The end time is in the future.');

  await ended.click();
  await button(page, 'Still going').click();
  await expect(ended).toHaveText('going');
  // The four are 22:15, 07:05, the change of day and "Still going". The unchanged time and the one
  // left with Escape are not among them.
  await expect.poll(() => sent).toHaveLength(4);
});

test('an end that was refused and is tried again is on the day to which its episode has moved', async ({
  signedIn: page,
}) => {
  await page.goto(todaysHeadache);
  await button(page, 'Change ended').click();
  // At 10:30 on 9 March, 23:55 is still to come, so this end is refused.
  await page.getByPlaceholder('HH:MM').fill('2355');
  await page.keyboard.press('Enter');
  await expect(page.getByText('The end time is in the future.')).toBeVisible();
  await button(page, 'Change date').click();
  await button(page, 'Sun 1 Mar').click();
  await expect(button(page, 'Change date')).toHaveText('Sun 1 Mar');
  // The retry is pressed from another screen, so the refused change has to outlive the page it was
  // made on.
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await button(page, 'Retry').click();
  const event = todaysHeadache.split('/').at(-1);
  const saved = () => requestElsewhere(page, `GET /health/events/${event}`);
  // 22:55 UTC is 23:55 in Berlin on 1 March. The retry keeps the time that was typed but takes the
  // day the episode has now.
  await expect.poll(saved).toMatchObject({ ended_at: '2026-03-01T22:55:00.000Z' });
});

test('a start that was refused and is tried again does not move an end that was set since', async ({
  signedIn: page,
}) => {
  await page.goto(todaysHeadache);
  // The new day for the start is refused here, but the end set afterwards is saved normally.
  const mend = await failRequests(page, edits, { status: 500 });
  await button(page, 'Change date').click();
  await button(page, 'Sun 1 Mar').click();
  await expect(page.getByText('Could not save.')).toBeVisible();
  mend();
  await button(page, "It's over").click();
  await expect(button(page, 'Change ended')).toHaveText(/^10:30/);
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await button(page, 'Retry').click();
  const event = todaysHeadache.split('/').at(-1);
  const saved = () => requestElsewhere(page, `GET /health/events/${event}`);
  // The start lands on 1 March at 07:40 in Berlin, while the end stays at 10:30 on 9 March. It was
  // set after the refused change, so the retry has no say over it.
  const times = { started_at: '2026-03-01T06:40:00.000Z', ended_at: '2026-03-09T09:30:00.000Z' };
  await expect.poll(saved).toMatchObject(times);
});

test('an episode whose day is corrected without a network keeps the end that was set elsewhere', async ({
  signedIn: page,
}) => {
  const event = `/health/events/${todaysHeadache.split('/').at(-1)}` as const;
  const saved = () => requestElsewhere<{ revision: number }>(page, `GET ${event}`);
  await page.goto(todaysHeadache);
  await button(page, 'Change date').waitFor();
  await page.context().setOffline(true);
  await button(page, 'Change date').click();
  await button(page, 'Sun 8 Mar').click();
  await expect(button(page, 'Change date')).toHaveText('Sun 8 Mar');
  // The revision is read from the server, which has not heard of the offline change, so the other
  // device's edit is accepted.
  const { revision: expected_revision } = await saved();
  const ended_at = '2026-03-09T09:00:00.000Z';
  await requestElsewhere(page, `PATCH ${event}`, { expected_revision, ended_at });
  await page.context().setOffline(false);
  // The page never knew of this end. Its late correction may move the start to 8 March but must
  // leave the end at 10:00 on the 9th.
  await expect.poll(saved).toMatchObject({ started_at: '2026-03-08T06:40:00.000Z', ended_at });
});

test('an end that is still being saved moves with the day that is corrected next', async ({
  signedIn: page,
}) => {
  await page.goto(todaysHeadache);
  // Holding the edits makes the day change while the end is still on its way to the server.
  const go = await holdRequests(page, edits);
  await button(page, "It's over").click();
  await button(page, 'Change date').click();
  await button(page, 'Sun 8 Mar').click();
  // The time stands without a date beside it because the end is on the same day as the start.
  await expect(button(page, 'Change ended')).toHaveText('10:30');
  go();
  const event = todaysHeadache.split('/').at(-1);
  const saved = () => requestElsewhere(page, `GET /health/events/${event}`);
  // Unlike an end set elsewhere, this one was set on the same page before the day was corrected,
  // so both times move from 9 to 8 March.
  const times = { started_at: '2026-03-08T06:40:00.000Z', ended_at: '2026-03-08T09:30:00.000Z' };
  await expect.poll(saved).toMatchObject(times);
});

test('what is typed after tapping a time replaces it @phone', async ({ signedIn: page }) => {
  await page.goto(handFlare);
  await button(page, 'Change started').tap();
  const box = page.getByPlaceholder('HH:MM');
  // The keys go to the focused element, so they must not be typed before the box has the focus.
  await expect(box).toBeFocused();
  await page.keyboard.type('0712');
  // Had the old time not been replaced, the new digits would be mixed with it. The colon comes
  // from the box, not from the keys.
  await expect(box).toHaveValue('07:12');
});

test('a remedy is recorded, rated after an hour and kept as a medicine', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto(todaysHeadache);
  const taken = region(page, 'What you’ve taken');
  await expect(taken.getByRole('listitem').first()).toContainText('Ibuprofen 400 mgWorks for you');
  const box = taken.getByLabel('Something else', { exact: true });
  await box.fill('Mint oil');
  await box.press('Enter');
  await expect(box).toBeEmpty();
  const oil = taken.getByRole('listitem').filter({ hasText: 'Mint oil' });
  await expect(oil.getByRole('button', { name: 'Correct use at 10:30' })).toBeVisible();
  // It is too early to ask whether something helped that was taken just now.
  await expect(oil.getByRole('slider')).toHaveCount(0);

  const uses = sentBodies(page, 'POST /health/symptoms/*/uses');
  const go = await holdRequests(page, 'POST /health/symptoms/*/uses');
  // Both clicks fall while the request is held, and still one use is sent. The two buttons below
  // are the mint oil and this walk.
  await button(page, 'Add Walk by the water').dblclick();
  go();
  await expect(button(page, 'Correct use at 10:30')).toHaveCount(2);
  await expect.poll(() => uses).toHaveLength(1);

  // One second more than an hour, so that the question about the mint oil is due.
  await moveClocks(3601);
  await page.reload();
  await oil.getByLabel('Did Mint oil help').press('End');
  await expect(oil).toContainText('Helped last time');

  await button(page, 'Keep Mint oil as a medicine').click();
  // The form does not accept 0.3 of a unit, but it takes a half, also when written with a decimal
  // comma.
  await page.getByLabel('Units per recorded use').fill('0.3');
  await expect(button(page, 'Add medicine')).toBeDisabled();
  await page.getByLabel('Units per recorded use').fill('0,5');
  await page.getByLabel('Tablet strength').fill('5 ml');
  await button(page, 'Add medicine').click();
  await expect(oil).toContainText('Mint oil 5 ml');

  await button(page, "It's over").click();
  const took = region(page, 'What you took');
  // The ended episode lists what was taken under another heading and keeps the answer given
  // before. Ibuprofen still has its question.
  await expect(took.getByRole('listitem').filter({ hasText: 'Mint oil' })).toContainText('Helped');
  await expect(took.getByLabel('Did Ibuprofen help')).toBeVisible();
});

test('an answer about a use that was deleted elsewhere has no "Retry"', async ({
  signedIn: page,
}) => {
  await page.goto(headache);
  const slider = page.getByRole('slider', { name: 'Did Ibuprofen help' });
  await slider.waitFor();
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  // The answer waits on the page while the use it belongs to is deleted on the server.
  await slider.press('End');
  await expect(page.getByText(/^You are offline/)).toBeVisible();
  const usesPath = `/health${headache}/uses` as const;
  type Use = { uuid: string; helped: string | null };
  const uses = await requestElsewhere<Use[]>(page, `GET ${usesPath}?tz=Europe/Berlin`);
  // The use without an answer is the one that the slider asks about.
  const use = uses.find(({ helped }) => helped === null);
  await requestElsewhere(page, `DELETE ${usesPath}/${use?.uuid}`);
  await page.context().setOffline(false);
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('This was deleted somewhere else.');
  // Trying again could not succeed, because the use no longer exists.
  await expect(notice.getByRole('button', { name: 'Retry' })).toBeHidden();
});

test('what is pressed again after a lost answer was taken once', async ({
  signedIn: page,
  moveClocks,
}) => {
  const uses = `/health${headache}/uses` as const;
  const add = button(page, 'Add Walk by the water');
  await page.goto(todaysHeadache);
  await add.waitFor();
  // The server records the use but the page never hears of it. With the reads failing as well, it
  // can't find out in any other way.
  const answer = await loseAnswers(page, `POST ${uses}`);
  const read = await failRequests(page, `GET ${uses}`);
  await add.click();
  await page.getByText('Could not save. Try again.').waitFor();
  answer();
  read();
  await moveClocks(60);
  // A minute later this press repeats the one whose answer was lost. It must be recognised as the
  // same use and keep the time 10:30.
  await add.click();
  await button(page, 'Correct use at 10:30').waitFor();
  // This is another one.
  await moveClocks(60);
  await add.click();
  const times = page.getByRole('button', { name: /^Correct use at/ });
  // 08:12 was there before. There is no 10:31, as that press was the repeat, while the one at
  // 10:32 counts as new because the use before it had been confirmed.
  await expect(times).toHaveText(['08:12', '10:30', '10:32']);
});

test('for a past day, the statistics, the calendar and the older episodes end on that day', async ({
  signedIn: page,
}) => {
  await page.goto(`${headache}?date=2026-02-18`);
  // The name has to end with 18 February, so the days of the month after the chosen one are left
  // out.
  await expect(region(page, 'Episode month').getByRole('img')).toHaveAccessibleName(
    /^February 2026\. Sun 1 Feb: none; .*Tue 17 Feb: episode; Wed 18 Feb: none$/,
  );
  await expect(button(page, 'Next month')).toBeDisabled();
  // Four episodes on four different days leave 26 of the 30 days clear.
  await expect(region(page, 'Last 30 days')).toContainText(/Episodes4.*Days clear26/);
  await expect(region(page, 'Recent episodes').getByRole('link').first()).toHaveAccessibleName(
    /^Tue 17 Feb, \d\d:\d\d–\d\d:\d\d, \w+$/,
  );
  // The first episodes are already on view, so just the reading of older ones fails.
  await failRequests(page, 'GET /health/symptoms/*/episodes');
  await button(page, 'Earlier episodes').click();
  // The 30 days up to 18 February begin on 20 January, and the 30 before them run from 21 December
  // to 19 January. Their heading stands even though reading them fails.
  await expect(page.getByRole('heading', { name: 'Sun 21 Dec – Mon 19 Jan' })).toBeVisible();
  await expect(page.getByRole('alert')).toHaveText('Could not load older episodes.');
});

test('a treatment is ticked off, and the history counts it, by date range and by place', async ({
  signedIn: page,
}) => {
  await page.goto(eczema);
  const evening = page.getByRole('switch', { name: 'Hydrocortisone cream 1% 21:00' });
  await evening.click();
  await expect(evening).toBeEnabled();
  await expect(evening).toBeChecked();

  await page.getByRole('link', { name: 'History · 6 flares in 6 months' }).click();
  await expect(region(page, 'Treatments')).toContainText(/Hydrocortisone cream 1%\d+ of 36/);
  await button(page, 'All').click();
  // The range starts at six months with 6 flares, and "All" brings in the 3 older ones.
  await expect(region(page, 'Over time').getByRole('link')).toHaveCount(9);
  await expectAccessible(page);

  await region(page, 'Where')
    .getByRole('link', { name: /^Right back of hand/ })
    .click();
  await expect(
    page.getByRole('img', { name: 'Right back of hand drawings from every flare' }),
  ).toBeVisible();
  // Four photos for nine flares: a flare without a photo gets no place here.
  await expect(region(page, 'First photo of each flare').locator('img')).toHaveCount(4);
  await region(page, 'Over time').getByRole('link').last().click();
  await expect(page).toHaveTitle('Flare · day 7 — Ostrel');

  await page.goto(eczema);
  // The link now speaks of 9 flares in all, so the range chosen in the history is kept after
  // leaving it.
  await page.getByRole('link', { name: 'History · 9 flares in all' }).click();
  await page.getByRole('link', { name: 'Ask about these flares' }).click();
  // The question is filled in for the user with the symptom's name and the dates from the first
  // flare to the current day.
  await expect(mainOf(page).getByRole('textbox')).toHaveValue(
    /^Help me understand these flares: Eczema \(.+\), from 2025-04-05 to 2026-03-09\. Read/,
  );
});

test('the widget shows the current and the last episode, and starts a new one', async ({
  home: page,
}) => {
  const widget = page.getByRole('article', { name: /^Symptoms/ });
  // Its placeholder may be replaced while it is being scrolled to.
  await expect(() => widget.scrollIntoViewIfNeeded()).toPass();
  await expect(widget.getByRole('link', { name: 'Open headache episode' })).toBeVisible();
  await expect(widget.getByRole('link', { name: /^Headache Wed 4 Mar/ })).toBeVisible();
  // A flare is not started by the press alone, as a headache is: the button leads to a page of its
  // own for the new flare.
  await widget.getByRole('button', { name: 'New flare' }).last().click();
  await expect(page).toHaveURL(`${eczema}/new`);
});
