/*
 * Drives the setup pages of a symptom, the symptom list in the settings and the flare reminders in
 * a browser, often while saves are held, refused, left without an answer or cut off from the
 * network. A test makes its changes through the interface, then checks what the page shows, what
 * it sent, or what requestElsewhere reads from the server past the page. failRequests,
 * holdRequests and loseAnswers have to be in place before the press whose request they are to
 * catch. The functions they return end the disturbance, so the point where one is called is part
 * of the scenario.
 */
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { askedOf, expect, letFail, test } from '../standIns.ts';
import { expectAccessible } from '../test.ts';
import { button, eczema, headache, region } from './symptomsSample.ts';

/**
 * Method and address in one string, as the request helpers take them; the star stands for the
 * identifier of whichever symptom is saved.
 */
const saves = 'PUT /health/symptoms/*';

// Name, map and reminder switch are all changed while the first save is held, the last of them on
// another page. A save that was dropped or overwritten by an older copy of the symptom would show
// after the reload.
test('every setup change is saved, even if the next page is already open', async ({
  signedIn: page,
}) => {
  await page.goto(`${headache}/setup`);
  await page.getByLabel('Symptom name').fill('Eczema');
  await page.getByLabel('Symptom name').press('Enter');
  await expect(page.getByRole('alert')).toHaveText('You already have a symptom with that name.');
  await expectAccessible(page);

  // Held only after the duplicate name has been refused, since that refusal is expected to show
  // first.
  const go = await holdRequests(page, saves);
  await page.getByLabel('Symptom name').fill('Migraine');
  await page.getByLabel('Map where it is').selectOption('Scalp');
  await page.getByRole('link', { name: 'Reminders · Off', exact: true }).click();
  await page.getByRole('switch', { name: 'Check on me after two hours' }).click();
  // The saves are let go while the reminders page is still open, so they end on a page other than
  // the one where they began.
  go();
  await page.goBack();

  await button(page, 'Add a group').click();
  await expect(page).toHaveTitle('New group — Ostrel');
  // The second "Aura" is dropped as a repeat, while "aura" counts as a tag of its own because the
  // case differs. That leaves Aura, aura, and moving the last one up gives aura, Aura.
  for (const label of ['Aura', 'Aura', 'aura']) {
    await page.getByLabel('New tag').fill(label);
    await page.getByLabel('New tag').press('Enter');
  }
  await button(page, 'Move aura up').click();
  await expect(region(page, 'Tags').getByRole('listitem')).toHaveText(['aura', 'Aura']);
  // The tag is added by this press, above the button.
  await page.getByLabel('New tag').fill('Nausea');
  await button(page, 'Remove group').click();
  await expect(page).toHaveTitle('Set up Migraine — Ostrel');
  // A step back through the history would end the reload.
  await expect(page).toHaveURL(/setup$/);

  // The reload discards what the page held in memory. The group that was removed must not come
  // back, and the switch pressed on the other page must read "On".
  await page.reload();
  await expect(page.getByRole('link', { name: 'Reminders · On' })).toBeVisible();
  await expect(region(page, 'Tag groups').getByRole('link')).toHaveText([
    'Might be from · 5 tags',
    'Feels like · 3 tags',
    'Where · 0 tags',
  ]);
  await page.getByRole('switch', { name: 'Archive symptom' }).click();
  await expect(button(page, 'Add a treatment')).toBeDisabled();
});

// The group is refused first, so its page must not open. The next change, though it is about
// something else, has to carry the group along.
test('a refused change is saved with the next one, and a group opens only once it is there', async ({
  signedIn: page,
}) => {
  await page.goto(`${headache}/setup`);
  const mend = await failRequests(page, saves, { status: 500 });
  await button(page, 'Add a group').click();
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  await expect(page).toHaveURL(`${headache}/setup`);
  mend();
  await page.getByRole('switch', { name: 'Archive symptom' }).click();
  // toMatchObject lets {} stand for any group but insists on the length of the array: two groups
  // that were there, then the new one, and no second copy of it.
  await expect
    .poll(() => requestElsewhere(page, `GET /health${headache}`))
    .toMatchObject({ archived: true, groups: [{}, {}, { name: 'New group' }] });
  await expect(page.getByRole('alert')).toHaveCount(0);
  // The group is saved by now, but its late success must not pull the user away from the setup
  // page.
  await expect(page).toHaveURL(`${headache}/setup`);

  // So is one that got no answer.
  const reach = await failRequests(page, saves);
  await page.getByLabel('Symptom name').fill('Migraine');
  await page.getByLabel('Symptom name').press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  reach();
  // The switch was turned on earlier in this test, so this press turns it off again, and archived
  // is expected to be false.
  await page.getByRole('switch', { name: 'Archive symptom' }).click();
  await expect
    .poll(() => requestElsewhere(page, `GET /health${headache}`))
    .toMatchObject({ archived: false, name: 'Migraine' });
});

// Name and "Each one is a" are changed offline while another device renames the symptom. The
// conflict must stay with the name alone: later saves go through without touching it, until
// "Retry" says that this device's name should win.
test('a change from another device is not replaced by the next change of something else', async ({
  signedIn: page,
}) => {
  // The path of the symptom's page, with /health in front, is also its address on the server. "as
  // const" keeps the literal type, so that the strings built from it still fit what
  // requestElsewhere accepts.
  const path = `/health${headache}` as const;
  const name = page.getByLabel('Symptom name');
  await page.goto(`${headache}/setup`);
  await name.waitFor();
  // Going offline while the page still loads would make those reads fail too, and blur which
  // alerts come from the changes.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await page.getByLabel('Each one is a').fill('spell');
  await name.fill('Migraine');
  await name.press('Enter');
  const symptom = await requestElsewhere<object>(page, path);
  // requestElsewhere is not affected by the page being offline, so it can play the other device.
  // It sends back the whole symptom with just the name altered.
  await requestElsewhere(page, `PUT ${path}`, { ...symptom, name: 'Head' });
  // In place before the network returns, because the waiting changes are sent as soon as it does.
  // The name is then reported as a conflict, and what could still be saved meets the 500, which
  // gives the two alerts in this order.
  const mend = await failRequests(page, saves, { status: 500 });
  await page.context().setOffline(false);
  await expect(page.getByRole('alert')).toHaveText([
    /This was changed somewhere else too/,
    'Could not save. Try again.',
  ]);
  mend();
  await page.getByRole('switch', { name: 'Archive symptom' }).click();
  // Waiting for archived first makes the single read after it meaningful: it sees the state after
  // the save, in which the name must still be "Head".
  await expect.poll(() => requestElsewhere(page, path)).toMatchObject({ archived: true });
  expect(await requestElsewhere(page, path)).toMatchObject({ name: 'Head' });
  await expect(page.getByRole('alert')).toContainText('This was changed somewhere else too.');
  await button(page, 'Retry').click();
  await expect.poll(() => requestElsewhere(page, path)).toMatchObject({ name: 'Migraine' });
});

// The list has to combine an addition and a removal that are both still unsaved.
test('a new tag is listed once, though another one is removed while it is saved', async ({
  signedIn: page,
}) => {
  await page.goto(`${headache}/setup`);
  await region(page, 'Tag groups').getByRole('link').first().click();
  // These saves are never let go, so the list below comes from the page's own state and not from
  // an answer.
  await holdRequests(page, saves);
  await page.getByLabel('New tag').fill('Aura');
  await page.getByLabel('New tag').press('Enter');
  await button(page, 'Remove Weather').click();
  // The group has five tags: one is added and one removed, which again gives five. The comparison
  // is by exact length and order, so a second "Aura" would fail it.
  const tags = ['Short night', 'Screen', 'Stress', 'Too little water', 'Aura'];
  await expect(region(page, 'Tags').getByRole('listitem')).toHaveText(tags);
});

// The choice of the map is never answered here, yet the episode form must already offer the parts
// of the new map, such as "Left hand".
test('an episode is placed on the map that was just chosen', async ({ signedIn: page }) => {
  await page.goto(`${headache}/setup`);
  await holdRequests(page, saves);
  await page.getByLabel('Map where it is').selectOption('hand');
  await page.getByRole('link', { name: 'Headache', exact: true }).first().click();
  await button(page, 'New episode').click();
  await expect(button(page, 'Left hand')).toBeVisible();
});

// The name is typed without Enter, and leaving the page is what sends it. The refusal then arrives
// when the field is gone, so the alert has to appear on the page that was returned to.
test('a name that is rejected after its page was left is reported', async ({ signedIn: page }) => {
  await page.goto(headache);
  await page.getByRole('link', { name: 'Set up Headache' }).click();
  await page.getByLabel('Symptom name').fill('Eczema');
  await page.goBack();
  await expect(page.getByRole('alert')).toContainText('You already have a symptom with that name.');
});

// The order starts as Headache, Eczema, Sore knee. Moving the last one up exchanges two symptoms,
// yet all three are sent with their new numbers, Headache included, although its answer gets lost.
test('moving a symptom in the settings renumbers them all, even if an answer is lost @phone', async ({
  signedIn: page,
}) => {
  await loseAnswers(page, `PUT /health${headache}`);
  const sent = sentBodies(page, saves);
  await page.goto('/profile/health');
  await button(page, 'Move Sore knee up').click();
  await expect(button(page, 'Move Eczema up')).toBeEnabled();
  await expect(button(page, 'Move Eczema down')).toBeDisabled();
  await expectAccessible(page);
  // The index in the array serves as the expected order: Headache 0, Sore knee 1, Eczema 2. The
  // requests must also have left in that sequence.
  await expect
    .poll(() => sent)
    .toMatchObject(['Headache', 'Sore knee', 'Eczema'].map((name, order) => ({ name, order })));
});

// "Hiccups" is on view before the server knows it. The move must neither drop it nor take its
// place, so it ends with number 3 behind the three known symptoms.
test('a symptom can be moved while another one is being added', async ({ signedIn: page }) => {
  await page.goto('/profile/health');
  const add = await holdRequests(page, 'POST /health/symptoms');
  await page.getByLabel('New symptom').fill('Hiccups');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Hiccups')).toBeVisible();
  await button(page, 'Move Sore knee up').click();
  add();
  await expect
    .poll(() => requestElsewhere(page, 'GET /health/symptoms'))
    .toMatchObject(
      ['Headache', 'Sore knee', 'Eczema', 'Hiccups'].map((name, order) => ({ name, order })),
    );
  await expect(page.getByRole('alert')).toHaveCount(0);
});

// The new symptom may take the name "Headache" only after the rename to "Migraine" is stored; sent
// too early, it would be refused as a duplicate.
test('a symptom gets the name that another one had a moment before', async ({ signedIn: page }) => {
  await page.goto('/profile/health');
  await page.getByRole('link', { name: 'Headache' }).click();
  await page.getByRole('link', { name: 'Set up Headache' }).click();
  const name = page.getByLabel('Symptom name');
  await name.waitFor();
  // Slows down the rename by 700 ms, long enough for the addition to overtake it if the two were
  // not kept in order. The route is set after the field has appeared, so the first read of the
  // page is not delayed.
  await page.route(`**/health${headache}`, async (route) => {
    await new Promise((goOn) => setTimeout(goOn, 700));
    await route.fallback();
  });
  await name.fill('Migraine');
  // Two links were followed to get here, so two steps back lead to the settings, and the first of
  // them leaves the name field.
  for (let step = 0; step < 2; step += 1) await page.goBack();
  await page.getByLabel('New symptom').fill('Headache');
  await page.keyboard.press('Enter');
  await expect
    .poll(() => requestElsewhere(page, 'GET /health/symptoms'))
    .toMatchObject([{ name: 'Migraine' }, {}, {}, { name: 'Headache' }]);
});

// Three cases share one symptom list: an order that waited for the network is saved, one that was
// overtaken by another device is held back until "Retry", and one whose answer was lost is not
// sent again over a newer order.
test('an order that had to wait is saved, unless another device has set one since', async ({
  signedIn: page,
}) => {
  type Listed = { uuid: string; name: string; order: number }[];
  const read = () => requestElsewhere<Listed>(page, 'GET /health/symptoms');
  // Sorts by the stored number, so the comparison does not depend on the sequence in which the
  // server lists the symptoms.
  const order = async () =>
    (await read()).toSorted((one, other) => one.order - other.order).map(({ name }) => name);
  await page.goto('/profile/health');
  await button(page, 'Move Sore knee up').waitFor();
  await page.context().setOffline(true);
  await page.getByLabel('New symptom').fill('Hiccups');
  await page.keyboard.press('Enter');
  await button(page, 'Move Sore knee down').click();
  await button(page, 'Move Eczema down').click();
  await button(page, 'Move Sore knee up').click();
  await page.context().setOffline(false);
  await expect.poll(order).toEqual(['Headache', 'Sore knee', 'Hiccups', 'Eczema']);
  // The first round must be entirely saved before the network goes again, or its remains would mix
  // with the second round.
  await page.waitForLoadState('networkidle');
  await expect(page.getByRole('alert')).toHaveCount(0);

  await page.context().setOffline(true);
  await button(page, 'Move Sore knee up').click();
  await page.getByRole('link', { name: 'Home' }).first().click();
  const newer = ['Eczema', 'Hiccups', 'Sore knee', 'Headache'];
  // Plays the other device and gives every symptom its place in "newer", for example 0 to Eczema
  // and 3 to Headache. The list is read afresh because Hiccups was created in this test and its
  // uuid is not known beforehand.
  const orderElsewhere = async () => {
    for (const one of await read()) {
      const moved = { ...one, order: newer.indexOf(one.name) };
      await requestElsewhere(page, `PUT /health/symptoms/${one.uuid}`, moved);
    }
  };
  await orderElsewhere();
  await page.context().setOffline(false);
  await expect(page.getByRole('alert')).toContainText('This was changed somewhere else too.');
  expect(await order()).toEqual(newer);
  // "Retry" puts the order of this device over the newer one: Headache, Sore knee, Hiccups, Eczema
  // with Sore knee moved up once.
  await button(page, 'Retry').click();
  await expect.poll(order).toEqual(['Sore knee', 'Headache', 'Hiccups', 'Eczema']);

  // The same if its answer was lost.
  await page.goto('/profile/health');
  const answer = await loseAnswers(page, saves);
  await button(page, 'Move Headache up').click();
  await expect(page.getByRole('alert')).toContainText('Could not save.');
  // The order did reach the server and just its answer is missing, so the other device's order is
  // the later one. The retry must notice that instead of repeating the old order.
  await orderElsewhere();
  answer();
  await page.getByRole('link', { name: 'Home' }).first().click();
  await button(page, 'Retry').click();
  await expect(page.getByRole('alert')).toContainText('This was changed somewhere else too.');
  expect(await order()).toEqual(newer);
});

// "Done" takes two requests, one that creates the remedy and one that sets its schedule. When the
// second fails, pressing again must repeat just that one.
test('a treatment is scheduled; a second "Done" creates no second remedy @everywhere', async ({
  signedIn: page,
}) => {
  const schedules = 'PUT /health/symptoms/*/remedies/*/schedule';
  const created = sentBodies(page, 'POST /health/symptoms/*/remedies');
  const scheduled = sentBodies(page, schedules);
  await page.goto(`${eczema}/setup`);
  await button(page, 'Add a treatment').click();
  const done = button(page, 'Done');
  await page.getByRole('textbox', { name: 'Action' }).fill('Oat bath');
  // Friday is pressed before Monday on purpose: the button and the request both list the days in
  // the order of the week, as "Mon, Fri" and as 0 and 4.
  for (const name of ['Other', 'Weekdays', 'Fri', 'Mon', 'Add time'])
    await button(page, name).click();
  // "Add time" has made an empty second field, and "Done" waits until it is filled.
  await expect(done).toBeDisabled();
  // Typed key by key and without a colon; it is sent as 19:30, behind the 09:00 that the form
  // brought along.
  await page.getByRole('textbox', { name: 'Time 2' }).pressSequentially('1930');
  await page.getByRole('combobox', { name: 'For' }).selectOption('Left leg');
  await expectAccessible(page);

  const mend = await failRequests(page, schedules, { status: 500 });
  await done.click();
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  mend();
  await done.click();
  await button(page, 'Oat bath · Mon, Fri').click();
  await expect.poll(() => created).toEqual([{ action: 'Oat bath' }]);
  // Index 0 is the attempt that was refused, index 1 the one after it.
  await expect
    .poll(() => scheduled[1])
    .toMatchObject({
      schedule: {
        weekdays: [0, 4],
        times: ['09:00', '19:30'],
        places: ['leg-left'],
        stop_after_days: null,
      },
    });
  await button(page, 'Remove schedule').click();
  await expect(button(page, 'Oat bath · When needed')).toBeVisible();
});

test('in a browser the upcoming reminders come from the server', async ({ signedIn: page }) => {
  await page.goto(`${eczema}/setup/flare-reminders`);
  const next = region(page, 'Coming up').getByRole('listitem').first();
  // Time and treatment sit in separate elements with no space between them, so their texts run
  // together here.
  await expect(next).toHaveText('Today 21:00Hydrocortisone cream 1%');
  await expect(button(page, 'Send me one now')).toBeDisabled();
  await expect(button(page, 'Put these on your home screen')).toHaveCount(0);
  await expectAccessible(page);
  // Quiet hours from 20:00 cover the reminder at 21:00, so the next one in the list becomes
  // Tuesday at 09:00.
  await page.getByLabel('Quiet hours start').fill('2000');
  await page.getByLabel('Quiet hours start').press('Enter');
  await expect(next).toHaveText('Tue 09:00Hydrocortisone cream 1%');
});

test('on a phone, reminders need permission, and enable the nudges @phone', async ({
  page,
  openShell,
}) => {
  // Init scripts run before the page's own, so the app finds its nudges switched off from the
  // first read. That is what lets the later message say that they are "now on". A value the app
  // has stored itself still wins, because the fallback applies to null alone.
  await page.addInitScript(() => {
    const read = Storage.prototype.getItem;
    const allOff = JSON.stringify({ water: false, coffee: false, episode: false });
    // Has to be a function and not an arrow, as the real getItem needs the storage it was called
    // on as "this".
    Storage.prototype.getItem = function (key) {
      return read.call(this, key) ?? (key.startsWith('health-nudges:') ? allOff : null);
    };
  });
  // The state is passed as an argument because the callback runs in the page, where variables of
  // the test do not exist. It changes the shell that is loaded, so it has to be called after
  // openShell.
  const answerPermission = (state: string) =>
    page.evaluate((state) => {
      if (window.standIn)
        window.standIn.operations['OstrelNotifications.request'] = () => ({ state });
    }, state);
  await openShell('phone', `${headache}/setup/flare-reminders`);
  const remind = page.getByRole('switch', { name: 'Remind me while a episode lasts' });
  await button(page, 'Sound Soft bell').click();
  await expect(button(page, 'Sound Clear bell')).toBeVisible();
  await button(page, 'Preview Ring').click();
  // One call with one argument, hence the nested arrays.
  await expect
    .poll(() => askedOf(page, 'OstrelFlareReminders.preview'))
    .toMatchObject([[{ level: 'ring', vibrate: false }]]);

  // The text of the failure is for the shell; the page is expected to show wording of its own.
  await letFail(page, 'OstrelFlareReminders.sample', 'No channel');
  await button(page, 'Send me one now').click();
  await expect(page.getByRole('alert')).toHaveText('Could not use the phone reminder. Try again.');

  await answerPermission('denied');
  await remind.click();
  await expect(page.getByRole('alert')).toHaveText('Allow notifications on this phone first.');
  // A denied permission leaves the switch off. It comes on with the second press, once the answer
  // is "granted".
  await expect(remind).not.toBeChecked();
  await answerPermission('granted');
  await remind.click();
  await expect(remind).toBeChecked();
  await expect(page.getByText('Health nudges are now on for this phone.')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await button(page, 'Put these on your home screen').click();
  await expect(
    page.getByText('Long-press the home screen, Widgets, Ostrel, Flares.'),
  ).toBeVisible();

  await page.getByRole('banner').getByLabel(/^Back/).click();
  await expect(page.getByRole('link', { name: 'Episode reminders · On' })).toBeVisible();
});
