/*
 * Drives the Medicine pages in a browser, from adding a medicine to ticking doses, correcting
 * times, counting stock and setting reminders. The expected dates and times belong to a clock that
 * reads Monday 9 March 2026, 10:30, one hour ahead of UTC, until a test moves it. Helpers put
 * failures, delays and lost answers between page and server; those that fail or hold requests
 * return the function that ends the disturbance. Order matters throughout: a recorder of sent
 * bodies is attached before the action it watches, and a disturbance is in place before the press
 * that should meet it.
 */
import type { Page, Route } from '@playwright/test';
import { sampleMedicineId } from '#server/health/medicines/sample.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, mainOf, region } from './symptomsSample.ts';

const ibuprofen = `/medicine/${sampleMedicineId(400)}`;
const magnesium = `/medicine/${sampleMedicineId(401)}`;
const doses = 'PUT /health/medicines/doses';

/**
 * A plain string matches any part of the label here, whatever its case, so a short name can find a
 * longer one. Text boxes below are matched exactly instead, which keeps "How many" apart from "How
 * many are left".
 */
const toggle = (page: Page, name: string | RegExp) => page.getByRole('switch', { name });
const box = (page: Page, name: string) => page.getByRole('textbox', { name, exact: true });

/** Opens Magnesium, from now on without fixed times. */
async function takeAsNeeded(page: Page): Promise<void> {
  // The const assertion keeps the literal shape of the path in its type. Without it the type would
  // widen to string, and the "GET" and "PUT" strings built from it would lose that shape too.
  const path = `/health/medicines/${sampleMedicineId(401)}` as const;
  await page.goto(magnesium);
  const stored = await requestElsewhere(page, `GET ${path}`);
  // Sends the whole stored medicine back with only two fields replaced. Object() is there because
  // the answer has no declared type and could not be spread otherwise. The times are emptied
  // together with the change of kind, so that no fixed dose stays behind.
  await requestElsewhere(page, `PUT ${path}`, { ...Object(stored), kind: 'as_needed', times: [] });
  // The change went round the page, which still shows the medicine with its fixed times until it
  // loads again.
  await page.reload();
}

test('a first medicine is added, taken, changed and deleted @everywhere', async ({
  newcomer: page,
}) => {
  await page.goto('/medicine');
  await expect(mainOf(page)).toContainText('No medicines yet');
  await button(page, 'Add').click();
  // The dialog has to survive a reload, since the next steps fill it in without a second press on
  // "Add".
  await page.reload();
  const editor = page.getByRole('dialog');
  await box(page, 'Name').fill(' Zinc ');
  await editor.getByLabel('Strength').fill('25 mg');
  await editor.getByLabel('Amount').fill('1,5');
  // One day before the start, which the review further down gives as 2026-03-09. Clearing the
  // field afterwards makes the medicine open-ended again.
  await editor.getByLabel('Ends').fill('2026-03-08');
  await expect(editor).toContainText('The end date cannot be before the start date.');
  await editor.getByLabel('Ends').fill('');
  const fold = editor.getByText('Stock and low-stock warnings');
  await fold.click();
  await editor.getByLabel('In stock now').fill('0.3');
  // Closes the section over the bad stock of 0.3. The message must still be visible while its
  // field is folded away, or the disabled "Add medicine" button would have no explanation.
  await fold.click();
  await expect(editor.getByText('The stock must be a number')).toBeVisible();
  await expect(button(page, 'Add medicine')).toBeDisabled();
  await fold.click();
  await editor.getByLabel('In stock now').fill('9');
  // Shows what became of the typed text: the spaces around "Zinc" are gone, and "1,5" with a
  // decimal comma is read as one and a half.
  await expect(region(page, 'Medicine review')).toHaveText(
    'Zinc 25 mg · Every day · 08:00 × 1½ · Starts 2026-03-09',
  );
  await expectAccessible(page);

  const mend = await failRequests(page, 'POST /health/medicines');
  await button(page, 'Add medicine').click();
  await expect(editor).toContainText('Could not save. Try again.');
  await mend();
  // Two causes of a duplicate at once: an answer that does not arrive, and a double click. The
  // overview must still count one medicine afterwards. It is running low because 9 tablets at 1½ a
  // day last only 6 days.
  await loseAnswers(page, 'POST /health/medicines');
  await button(page, 'Add medicine').dblclick();
  await expect(page.getByText('Zinc added')).toBeVisible();
  await expect(page).toHaveURL('/medicine');
  await expect(mainOf(page)).toContainText('1 medicine · 1 running low');

  await toggle(page, 'Zinc, late, was due at 08:00').click();
  await expect(page.getByRole('img', { name: 'Every scheduled dose taken' })).toBeVisible();
  // 9 tablets less the 1½ just taken leave 7½, which is five more daily doses, Tuesday to
  // Saturday. Sunday, six days from now, is the first day without enough.
  await page.getByRole('link', { name: /Zinc.*7½ 6 days · Sun/ }).click();
  await button(page, 'Change').click();
  await button(page, 'Add a time').click();
  await editor
    .getByLabel('Time 2', { exact: true })
    .getByLabel('Time', { exact: true })
    .fill('07:00');
  await button(page, 'Save').click();
  // The added 07:00 has already passed today, yet the history stays at 1 of 1 and does not turn
  // into 1 of 2. The two times run together because the text of both entries is read as one
  // string.
  await expect(page.getByRole('img', { name: 'Last 14 days: 1 of 1 taken' })).toHaveText(
    '07:0008:00',
  );

  // Kept from before the deletion, so that the address of a medicine that is gone can be opened
  // afterwards.
  const address = page.url();
  await button(page, 'Delete').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(page.getByText('Zinc deleted')).toBeVisible();
  await expect(mainOf(page)).toContainText('No medicines yet');
  await page.goto(address);
  await expect(page.getByRole('alert')).toContainText('This medicine could not be found.');
});

test('doses follow the clock, and earlier ones are recorded at their time', async ({
  signedIn: page,
  moveClocks,
}) => {
  // The recorded list keeps growing while the test runs, so later checks poll it for its newest
  // entry instead of reading it once.
  const sent = sentBodies(page, doses);
  await page.goto('/medicine');
  const vitamin = region(page, 'Every day').getByRole('link', { name: /Vitamin D/ });
  await expect(vitamin.getByRole('img')).toHaveAccessibleName('Current day: due');
  const strip = page.getByRole('group', { name: 'Magnesium, 20:00, last seven days' });
  await expect(strip.getByRole('img', { name: 'Sat 7 Mar: missed' })).toBeVisible();
  await expect(region(page, 'As needed')).not.toContainText('Hydrocortisone');
  await expectAccessible(page);

  const saturday = region(page, 'Scheduled doses, Sat 7 Mar');
  const forgotten = saturday.getByRole('switch', { name: 'Magnesium 150 mg, 20:00' });
  const mend = await failRequests(page, doses);
  await forgotten.click();
  await expect(page.getByText('Could not save the dose. Try again.')).toBeVisible();
  // A failed save has to take the tick back, or the dose would look recorded when it is not.
  await expect(forgotten).not.toBeChecked();
  await mend();
  // Watches for a request that must not happen: ticking Magnesium has no reason to load the
  // history of another medicine. The check on the empty list comes after both presses, when such a
  // request would have been recorded.
  const otherHistory = sentBodies(page, `GET /health/medicines/${sampleMedicineId(404)}`);
  await forgotten.click();
  await expect(strip.getByRole('img', { name: 'Sat 7 Mar: taken' })).toBeAttached();
  // A forgotten dose is recorded at the time it was due, not at the time of the press. 20:00 local
  // time on Saturday is 19:00 UTC, although the switch is pressed on Monday at 10:30.
  await expect
    .poll(() => sent.at(-1))
    .toMatchObject({ day: '2026-03-07', taken_at: '2026-03-07T19:00:00.000Z' });
  // A second press takes the dose back, and the day returns to showing when it was due.
  await forgotten.click();
  await expect(saturday).toContainText('Due at 20:00');
  expect(otherHistory).toHaveLength(0);

  // Moves the clock by whole hours, converted to seconds, then fires the event a page gets when
  // its tab is shown or hidden, as the cue to look at the time again. Three hours lead from 10:30
  // to 13:30, and eleven more to 00:30 on Tuesday, which is why the next check finds a new day and
  // an open dose from yesterday.
  const pass = async (hours: number) => {
    await moveClocks(hours * 3600);
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  };
  await pass(3);
  await expect(vitamin.getByRole('img')).toHaveAccessibleName('Current day: overdue');
  await pass(11);
  await expect(region(page, 'Scheduled doses, Tue 10 Mar')).toContainText(
    'Earlier dose still open (yesterday 20:00)',
  );
});

test('the dialog for a pack opens above any page of Health, and one Back closes it @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto(`/medicine/${sampleMedicineId(404)}`);
  await expect(region(page, 'Stock')).toContainText('Running low');
  await expectAccessible(page);
  await button(page, 'Correct the count').click();
  await expect(box(page, 'How many are left')).toHaveValue('10');
  // Opening the dialog has to count as one step in the browser history. One Back then removes the
  // dialog alone and leaves the medicine underneath; a second entry would leave the dialog open,
  // and none would leave the page.
  await page.goBack();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(region(page, 'Stock')).toBeVisible();

  // The query names the medicine, so the dialog can open over a page that has nothing to do with
  // it. After saving, the address must be plain "/water" again, or a reload would open the dialog
  // once more.
  await page.goto(`/water?pack=${sampleMedicineId(404)}`);
  await expect(button(page, '60 · last pack')).toHaveAttribute('aria-pressed', 'true');
  // Replaces the preselected 60 of the last pack. The 10 tablets counted above plus 30 make the 40
  // in the preview.
  await button(page, '30').click();
  await expect(page.getByText('After saving: 40 tablets, enough until Sun 29 Mar.')).toBeVisible();
  await button(page, 'Save').click();
  await expect(page.getByText('Riboflavin: 40 tablets')).toBeVisible();
  await expect(page).toHaveURL('/water');
  await page.goto('/water?count=gone');
  await expect(page.getByRole('dialog')).toContainText('This medicine could not be found.');
});

test('the size of a pack is typed right after its press, in place of the usual one', async ({
  signedIn: page,
}) => {
  await page.goto(`/medicine/${sampleMedicineId(404)}`);
  await button(page, 'Add a pack').click();
  // Typed without clicking into a field first. The box must therefore have the focus and its
  // suggested number selected; otherwise the digits would go nowhere or be added to that number.
  await page.keyboard.type('45');
  await expect(box(page, 'How many')).toHaveValue('45');
});

test('the stock is saved as a count is typed', async ({ signedIn: page }) => {
  const sent = sentBodies(page, 'POST /health/medicines/*/stock');
  await page.goto('/medicine/count');
  await expect(mainOf(page)).toContainText('Vitamin DMon, Wed, Fri');
  await expect(mainOf(page)).not.toContainText('Iron');
  const go = await holdRequests(page, 'POST /health/medicines/*/stock');
  const count = box(page, 'Magnesium tablets left');
  await count.clear();
  await count.pressSequentially('12.3');
  await expect(page.getByRole('alert')).toContainText('Enter a count in quarter steps');
  go();
  // One body for each valid state of the field: null once cleared, 1 after the first digit, 12
  // after the second. Neither "12." nor "12.3" adds a body, the latter because it is not a quarter
  // step. The match also fixes the length, so a fourth request would fail it.
  await expect.poll(() => sent).toMatchObject([{ amount: null }, { amount: 1 }, { amount: 12 }]);
  await expectAccessible(page);
});

test('a count that was refused does not replace the pack that was added since', async ({
  signedIn: page,
}) => {
  await page.goto('/medicine/count');
  const mend = await failRequests(page, 'POST /health/medicines/*/stock', { status: 500 });
  await box(page, 'Vitamin D tablets left').fill('40');
  await expect(page.getByRole('alert')).toBeVisible();
  mend();
  await page.getByRole('link', { name: 'Medicine', exact: true }).first().click();
  await page.getByRole('link', { name: /^Vitamin D/ }).click();
  await button(page, 'Add a pack').click();
  await button(page, 'Save').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  // Sends the old count of 40 again, after a pack has changed the stock. It has to meet a
  // conflict, because saving it now would wipe out the tablets of that pack.
  await button(page, 'Retry').click();
  await expect(page.getByRole('alert')).toContainText('This was changed somewhere else too.');
});

test('quick changes to a medicine build on each other, and a rejected one is undone', async ({
  signedIn: page,
}) => {
  const edits = 'PUT /health/medicines/*';
  const sent = sentBodies(page, edits);
  await page.goto(ibuprofen);
  // Holds the first save so that the second change is made before the first is answered. The
  // second body must then carry both, paused and the limit of 6.5 read from "6,5"; built from the
  // stored medicine alone, it would undo the pause.
  const go = await holdRequests(page, edits);
  await button(page, 'Pause').click();
  await box(page, 'Tablets in 7 days').fill('6,5');
  await page.keyboard.press('Enter');
  go();
  await expect(page.getByText('Ibuprofen paused')).toBeVisible();
  await expect.poll(() => sent[1]).toMatchObject({ paused: true, weekly_limit: 6.5 });

  await page.goto(magnesium);
  // Only its own: a change that was still being saved when its page closed is sent again.
  const ownEdits = `PUT /health/medicines/${sampleMedicineId(401)}` as const;
  await failRequests(page, ownEdits, { status: 422, json: { detail: 'invalid_schedule' } });
  await toggle(page, 'Snooze').click();
  await expect(page.getByRole('alert')).toContainText('The schedule is not valid.');
  // The press had switched it off, so being checked again shows that the rejected change was
  // rolled back.
  await expect(toggle(page, 'Snooze')).toBeChecked();
});

test('the widget logs a tablet as a remedy of the open episode, at the time of the press', async ({
  signedIn: page,
  moveClocks,
}) => {
  const uses = sentBodies(page, 'POST /health/symptoms/*/uses');
  await page.goto('/');
  const widget = page.getByRole('article', { name: 'Medicine · Scheduled doses' });
  await expect(widget.getByRole('listitem').first()).toContainText('Vitamin D');
  await widget.getByRole('switch').first().click();
  await expect(widget.getByRole('listitem').first()).toContainText('Magnesium');

  await button(page, 'Took something').click();
  await expect(button(page, 'Add Ibuprofen')).toBeEnabled();
  // Both checks come before the network goes: the button depends on loaded data, and the panel
  // must have brought it into view by itself.
  await expect(button(page, 'Add Ibuprofen')).toBeInViewport();
  await page.context().setOffline(true);
  await button(page, 'Add Ibuprofen').click();
  await expect(page.getByRole('button', { name: '10:30', exact: true })).toBeVisible();
  // A minute passes between the press and the sending. The use must keep 10:30, which is 09:30 UTC
  // in the body, and not take the time at which the network returned.
  await moveClocks(60);
  await page.context().setOffline(false);
  await button(page, 'Correct use at 10:30').click();
  await expect(page.getByLabel('Time used')).toBeVisible();
  await expect.poll(() => uses).toMatchObject([{ used_at: '2026-03-09T09:30:00.000Z' }]);
});

test('a dose taken after a headache has ended is logged, also offline', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/medicine');
  await expect(button(page, 'Add Ibuprofen')).toBeEnabled();
  await page.getByRole('link', { name: 'Symptoms', exact: true }).first().click();
  await page.getByRole('link', { name: 'Open Headache page' }).click();
  await button(page, "It's over").waitFor();
  await page.context().setOffline(true);
  await button(page, "It's over").click();
  // 600 seconds turn 10:30 into 10:40, so the tablet is taken after the headache has ended. Both
  // changes are still waiting at that point, and the later one is listed under its own time.
  await moveClocks(600);
  await page.getByRole('link', { name: 'Medicine', exact: true }).first().click();
  await button(page, 'Add Ibuprofen').click();
  await page.context().setOffline(false);
  await button(page, 'Correct Ibuprofen at 10:40').click();

  // One that is added while its time is corrected is another one, though the request is lost once.
  const sent = sentBodies(page, doses);
  const correct = await holdRequests(page, doses);
  await page.getByLabel('Time taken').fill('2026-03-09T10:35');
  await page.keyboard.press('Enter');
  await expect.poll(() => sent).toHaveLength(1);
  // Playwright asks the route added last first, so this one takes the next request before the hold
  // does, and it expires after that one use. The correction to 10:35 is held already and is not
  // touched by it.
  await page.route('**/health/medicines/doses?*', (route) => route.abort(), { times: 1 });
  await button(page, 'Add Ibuprofen').click();
  correct();
  const times = page.getByRole('button', { name: /^Correct Ibuprofen/ });
  await expect(times).toHaveText(['10:35', '10:40']);
});

test('a dose that "Retry" has saved after a reload is not due again when the line breaks', async ({
  signedIn: page,
}) => {
  await page.goto('/medicine');
  const mend = await failRequests(page, doses);
  const taken = toggle(page, 'Vitamin D, taken at 10:30');
  await toggle(page, 'Vitamin D, late, was due at 10:00').click();
  await taken.waitFor();
  await page.reload();
  await button(page, 'Retry').waitFor();
  mend();
  const answer = await holdAnswers(page, doses);
  // Waiting starts before the press, since a request sent in between would be missed. Awaiting it
  // below ensures that the save is under way before reading is made to fail.
  const sent = page.waitForRequest('**/health/medicines/doses?*');
  await button(page, 'Retry').click();
  await sent;
  // Set up after the save is sent and before its answer is let through, so the reading that
  // follows the save fails. The tick must then rest on the answer to the save alone.
  await failRequests(page, 'GET /health/**');
  answer();
  await page.getByText('Could not load doses.').waitFor();
  await expect(taken).toBeChecked();
});

test('a use whose corrected time was refused is removed without another word about it', async ({
  signedIn: page,
}) => {
  await takeAsNeeded(page);
  await button(page, 'Add Magnesium').click();
  const taken = page.getByRole('button', { name: /^Correct Magnesium/ });
  await taken.click();
  const removals = '**/health/medicines/doses/*';
  // Correcting a time logs the dose anew and removes the old one, so one failed DELETE is enough
  // to refuse the correction. The route ends after one use, which lets "Remove use" succeed below.
  await page.route(removals, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await page.getByLabel('Time taken').fill('2026-03-09T09:00');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  await button(page, 'Remove use').click();
  await expect(taken).toHaveCount(0);
  await button(page, 'Add Magnesium').click();
  await expect(taken).toHaveCount(1);
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a dose that "Retry" has saved after a reload is no longer said to have failed, though Medicine can’t be read', async ({
  signedIn: page,
}) => {
  await page.goto('/medicine');
  const mend = await failRequests(page, doses);
  await toggle(page, 'Vitamin D, late, was due at 10:00').click();
  await toggle(page, 'Vitamin D, taken at 10:30').waitFor();
  await page.reload();
  await button(page, 'Retry').waitFor();
  await page.getByRole('link', { name: 'Journal', exact: true }).click();
  mend();
  const answer = await holdAnswers(page, doses);
  const sent = page.waitForRequest('**/health/medicines/doses?*');
  await button(page, 'Retry').click();
  await sent;
  // Held and not released within this test: the notice has to go because the save was answered,
  // without waiting for the doses to be read again.
  await holdRequests(page, 'GET /health/**');
  answer();
  await expect(page.getByRole('region', { name: 'Not saved' })).toBeHidden();
});

test('moving a logged dose leaves exactly one, even if removing the old one fails', async ({
  signedIn: page,
}) => {
  await takeAsNeeded(page);
  await button(page, 'Add Magnesium').dblclick();
  await button(page, 'Correct Magnesium at 10:30').click();
  // Waits for the field first because it is locked while an earlier move is still running; typing
  // into it sooner would fail.
  const moveTo = async (time: string) => {
    await expect(page.getByLabel('Time taken')).toBeEditable();
    await page.getByLabel('Time taken').fill(`2026-03-09T${time}`);
    await page.keyboard.press('Enter');
  };
  const removals = '**/health/medicines/doses/*';
  await page.route(removals, (route) => route.fulfill({ status: 500, json: {} }), { times: 1 });
  await moveTo('09:00');
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');
  await expect(page.getByLabel('Time taken')).toHaveValue('2026-03-09T09:00');

  // The server carries out the removal, but the page only sees a broken connection. The list must
  // still end with 09:15 alone, with neither 10:30 nor 09:00 left over from the attempts before.
  await page.route(removals, (route) => route.fetch().then(() => route.abort()), { times: 1 });
  await moveTo('09:15');
  const corrected = page.getByRole('button', { name: /^Correct Magnesium/ });
  await expect(corrected).toHaveText(['09:15']);
  await expect(page.getByRole('alert')).toHaveCount(0);

  // Who comes back meanwhile would otherwise move it a second time.
  const goOn = await holdRequests(page, doses);
  await corrected.click();
  await moveTo('09:30');
  await page.getByRole('link', { name: 'Medicine', exact: true }).first().click();
  await page.getByRole('link', { name: 'Count what is left' }).waitFor();
  await page.goBack();
  await corrected.click();
  await expect(page.getByLabel('Time taken')).not.toBeEditable();
  goOn();
  await expect(corrected).toHaveText(['09:30']);

  // Nor can one be removed that waited for the network, while it is logged anew.
  const answer = await holdAnswers(page, doses);
  await corrected.click();
  await expect(page.getByLabel('Time taken')).toBeEditable();
  await page.context().setOffline(true);
  await moveTo('09:45');
  await expect(corrected).toHaveText(['09:45']);
  const isSent = page.waitForRequest((request) => request.method() === 'PUT');
  await page.context().setOffline(false);
  await isSent;
  await corrected.click();
  await expect(button(page, 'Remove use')).toBeDisabled();
  answer();
  await expect(corrected).toHaveText(['09:45']);

  // Nor while an attempt that got no answer waits for the network: it may have been logged anew.
  for (const part of ['doses*', 'doses/*']) {
    // The order makes the case: the server does its work, then the network goes, and only then
    // does the request fail. Any new attempt therefore has to wait, with the page unable to know
    // what was recorded. The first pattern catches the logging of the new time, the second, with
    // its slash, the removal of the old one.
    const lose = async (route: Route) => {
      await route.fetch();
      await page.context().setOffline(true);
      await route.abort();
    };
    await page.route(`**/health/medicines/${part}`, lose, { times: 1 });
    await corrected.click();
    await moveTo(part === 'doses*' ? '09:50' : '09:55');
    await corrected.click();
    await expect(button(page, 'Remove use')).toBeDisabled();
    await page.context().setOffline(false);
    await expect(page.getByLabel('Time taken')).toHaveCount(0);
  }
  await expect(corrected).toHaveText(['09:55']);

  // One that was moved or removed on another device does not come back.
  const day = 'GET /health/medicines/days/2026-03-09' as const;
  const { as_needed } = await requestElsewhere<{ as_needed: { uuid: string }[] }>(page, day);
  // Empties the day on the server while this page still lists the dose. Moving it to 10:00 must
  // end with no dose on either side, not log the removed one anew.
  for (const { uuid } of as_needed)
    await requestElsewhere(page, `DELETE /health/medicines/doses/${uuid}`);
  await corrected.click();
  await moveTo('10:00');
  await expect(corrected).toHaveCount(0);
  expect(await requestElsewhere(page, day)).toMatchObject({ as_needed: [] });

  // What was logged or ticked stays so, though its day can't be read since.
  await page.goto('/medicine');
  await expect(button(page, 'Add Magnesium')).toBeEnabled();
  // Begins only once the page has loaded, so the buttons are there to press, but each later
  // reading of the day fails. The three presses have to stay on view without it.
  await failRequests(page, day, { status: 500 });
  await button(page, 'Add Magnesium').click();
  await button(page, 'Add Ibuprofen').click();
  await page
    .getByRole('switch', { name: /^Vitamin D/ })
    .first()
    .click();
  await expect(page.getByText(/^Could not load/).first()).toBeVisible();
  await expect(corrected).toHaveText(['10:30']);
  await expect(button(page, 'Correct use at 10:30')).toBeVisible();
  await expect(page.getByRole('switch', { name: 'Vitamin D, taken at 10:30' })).toBeChecked();
});

test('snooze steps are shown when a dose rings, and settings build on each other', async ({
  signedIn: page,
}) => {
  const saves = 'PUT /health/medicines/settings';
  const sent = sentBodies(page, saves);
  await page.goto('/medicine/reminders');
  await expect(mainOf(page)).toContainText('Turn them on in the Ostrel app for Android.');
  await expectAccessible(page);
  const go = await holdRequests(page, saves);
  await button(page, 'Persistent').click();
  // Each step counts from the ring before it, not from 14:00: steps of 5, 10, 15 and 30 minutes
  // give 14:05, 14:15, 14:30 and the last call at 15:00.
  await expect(mainOf(page)).toContainText(
    '14:00, 14:05, 14:15, 14:30, then the last call at 15:00.',
  );
  await box(page, 'Alarm sentence').fill(' Now, please ');
  await page.keyboard.press('Enter');
  go();
  // The second body must hold the steps of the first change, which was still on hold, as well as
  // the sentence without its outer spaces.
  await expect
    .poll(() => sent[1])
    .toMatchObject({ snooze_steps: [5, 10, 15, 30], alarm_sentence: 'Now, please' });

  await button(page, 'Remove step 1, 5m').click();
  await button(page, 'Step').click();
  // Goes straight to the new step, which must have the focus. 241 is just over the limit;
  // Backspace leaves 24, which is valid. It stays last in the saved list, as steps keep the order
  // they were added in and are not sorted.
  await page.keyboard.type('241');
  await expect(page.getByRole('alert')).toContainText('from 1 to 240.');
  await page.keyboard.press('Backspace');
  await page.keyboard.press('Enter');
  await expect.poll(() => sent.at(-1)).toMatchObject({ snooze_steps: [10, 15, 30, 24] });
});

test('a day whose doses can’t be read leaves the days below it on view', async ({
  signedIn: page,
}) => {
  // Only Saturday fails, so a failure that spread to its neighbours would show as a lower number
  // of regions.
  await failRequests(page, 'GET /health/medicines/days/2026-03-07', { status: 500 });
  await page.goto('/medicine');
  await expect(page.getByRole('region', { name: /^Scheduled doses, / })).toHaveCount(7);
});
