/*
 * Drives the water and coffee pages in a browser: logging and removing drinks, correcting a time,
 * and changing the goal, the containers and the trackers. The tests hold or fail the requests
 * behind a press, go offline, or let a second client change the same day, and then compare what
 * the page shows with what was sent or stored. Times are sent in UTC while the page shows them an
 * hour later, so 09:30Z appears as 10:30. The day is Monday 9 March 2026, and `moveClocks` takes
 * seconds.
 */
import type { HealthDay } from '#/apps/health/records.ts';
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('drinks are logged and removed, coffees counted @everywhere', async ({ newcomer: page }) => {
  await page.goto('/water');
  const sent = sentBodies(page, 'POST /health/events');
  const water = page.getByRole('region', { name: 'Water', exact: true });
  await water.getByRole('button', { name: 'Add Bottle, 500 ml' }).click();
  await expect(water).toContainText('0.5 L of 2');
  await expectAccessible(page);
  const mend = await failRequests(page, 'DELETE /health/events/*');
  // The refused removal has to leave the bottle in place, because the same button is pressed again
  // after `mend`.
  await water.getByRole('button', { name: 'Bottle, 500 ml. Press to remove' }).click();
  await expect(water.getByRole('alert')).toHaveText('Could not save. Try again.');
  mend();
  await water.getByRole('button', { name: 'Bottle, 500 ml. Press to remove' }).click();
  await expect(water).toContainText('0 L of 2');

  // A cup sets the count to its own number, so this makes it 4. Pressing the last filled cup again
  // takes one away, which gives 3.
  await page.getByRole('button', { name: '4 coffees' }).click();
  await expect(page.getByRole('button', { name: '5 coffees', pressed: false })).toBeVisible();
  await page.getByRole('button', { name: '4 coffees' }).click();
  await expect(page.getByRole('img', { name: /Mon 9 Mar: 3 coffees$/ })).toBeVisible();
  // A double click counts as one press. The first click lowers 3 to 2, and a second one of its own
  // would take the last filled cup away and leave 1.
  await page.getByRole('button', { name: '2 coffees' }).dblclick();
  await expect(page.getByRole('img', { name: /Mon 9 Mar: 2 coffees$/ })).toBeVisible();

  await water.getByRole('link', { name: 'Open Water page' }).click();
  await page.getByRole('button', { name: 'Select Sun 8 Mar' }).click();
  await expect(page.getByRole('button', { name: 'Select Sun 8 Mar', pressed: true })).toBeVisible();
  // A drink for a day that is over is put at its last minute, 23:59.
  await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(
    page.getByRole('img', { name: /^Water through the day\. 23:59: 0\.25 L/ }),
  ).toBeVisible();
  // The coffees are not in this list. The bottle was logged for now, 10:30 on the page, and the
  // glass for 23:59 on 8 March, which is 22:59 in UTC.
  await expect
    .poll(() => sent)
    .toMatchObject([
      { started_at: '2026-03-09T09:30:00.000Z' },
      { started_at: '2026-03-08T22:59:00.000Z' },
    ]);
  await expectAccessible(page);
});

test('a drink shows at its press, and is gone at the press that removes it', async ({
  newcomer: page,
}) => {
  await page.goto('/water');
  const water = page.getByRole('region', { name: 'Water', exact: true });
  const answer = await holdRequests(page, 'POST /health/events');
  for (const _ of [1, 2]) await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(water).toContainText('0.5 L of 2');
  // Leaves out inert buttons. A glass whose save is still under way is shown and counted in the
  // total, but can't be removed yet, hence no match at first.
  const glasses = water.locator('button:not([inert])[title$="Press to remove"]');
  await expect(glasses).toHaveCount(0);
  // Held before the two saves are answered, so the glasses have to become removable from those
  // answers, without the day being read again.
  const readAgain = await holdRequests(page, 'GET /health/days/*');
  answer();
  await expect(glasses).toHaveCount(2);
  // Also for who leaves while the day is read again.
  await page.getByRole('link', { name: 'Sleep', exact: true }).click();
  await expect(water).toBeHidden();
  await page.goBack();
  await expect(glasses).toHaveCount(2);
  await expect(water).toContainText('0.5 L of 2');

  const remove = await holdRequests(page, 'DELETE /health/events/*');
  await glasses.first().click();
  // The glass is gone while its DELETE is still held.
  await expect(glasses).toHaveCount(1);
  const removed = page.waitForResponse((response) => response.request().method() === 'DELETE');
  remove();
  await removed;
  await expect(water).toContainText('0.25 L of 2');
  // The reads held since before the removal are let go last. They must not bring the removed glass
  // back: 500 ml less 250 ml stays 0.25 L.
  readAgain();
  await expect(water).toContainText('0.25 L of 2');
});

test('a drink that was refused and is pressed again is one drink, and not said to be missing', async ({
  newcomer: page,
  moveClocks,
}) => {
  await page.goto('/water');
  const water = page.getByRole('region', { name: 'Water', exact: true });
  const mend = await failRequests(page, 'POST /health/events', { status: 500 });
  await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(water.getByRole('alert')).toBeVisible();
  mend();
  // Five seconds later the second press has a time of its own, and still the two presses have to
  // end as one drink.
  await moveClocks(5);
  await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(water.getByRole('button', { name: /Press to remove/ })).toHaveCount(1);
  // By then, the shell would say what nobody else does.
  await page.waitForTimeout(500);
  // Looks at the whole page and not just at the water region, since the message could come from
  // outside it.
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a glass that never arrived is not taken for one that another device has added since', async ({
  newcomer: page,
}) => {
  await page.goto('/water');
  const water = page.getByRole('region', { name: 'Water', exact: true });
  // Given no status, this failure is a missing line and not a refusal, so the page can't tell from
  // an answer whether its glass was stored.
  const mend = await failRequests(page, 'POST /health/events');
  await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(water.getByRole('alert')).toBeVisible();
  mend();
  // Same kind and same amount as the glass that failed, but at another time. If the page took this
  // one for its own, the second press would end with one glass instead of two.
  const started_at = '2026-03-09T08:00:00.000Z';
  const details = { amount_ml: 250 };
  await requestElsewhere(page, 'POST /health/events', { type: 'water', started_at, details });
  await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(water.getByRole('button', { name: /Press to remove/ })).toHaveCount(2);
});

test('a coffee that is added after the cups were pressed counts too, also offline', async ({
  newcomer: page,
}) => {
  await page.goto('/water/coffee');
  // Finds a cup only while it is pressed, so a count of zero means that the cup was released, not
  // that it has left the page.
  const cup = (name: string) => page.getByRole('button', { name, pressed: true });
  await page.getByRole('button', { name: '3 coffees' }).waitFor();
  // What the page needs has to be loaded before the line is cut.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  // The third cup makes 3, the added coffee 4, and pressing the fourth cup brings it back to 3,
  // with nothing sent so far.
  await page.getByRole('button', { name: '3 coffees' }).click();
  await page.getByRole('button', { name: 'Add coffee' }).click();
  await cup('4 coffees').click();
  await expect(cup('4 coffees')).toHaveCount(0);
  await expect(cup('3 coffees')).toBeVisible();
  const counts = sentBodies(page, 'PUT /health/days/*/coffee');
  await page.context().setOffline(false);
  // Two counts go out, both 3: one for the first press and one for the last. The coffee added in
  // between is not sent as a count, so a single 3 would not be enough to undo it.
  await expect.poll(() => counts).toMatchObject([{ count: 3 }, { count: 3 }]);
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('quick edits of the goal add up; containers and trackers can be set', async ({
  newcomer: page,
}) => {
  await page.goto('/water/history');
  const goal = page.getByLabel('Goal in litres');
  const release = await holdRequests(page, 'PUT /health/settings');
  // Three quick clicks of 0.1 L each turn 2 into 2.3 while the first save is still on hold. Steps
  // reckoned from the saved goal would end at 2.1.
  await page.getByRole('button', { name: 'Increase goal' }).click({ clickCount: 3 });
  await expect(goal).toHaveValue('2.3');
  await page.getByRole('button', { name: 'Remove Glass' }).click();
  // The spaces around the name are cut off, and the container keeps its 500 ml.
  await page.getByLabel('Container 1 name').fill(' Flask ');
  await page.keyboard.press('Enter');
  release();
  await expect(page.getByRole('button', { name: 'Add Flask, 500 ml' })).toBeVisible();
  await expect(page.getByText('goal 2.3 L')).toBeVisible();
  await goal.fill('25');
  await goal.press('Enter');
  // Entered straight after 25 in the same field; the decimal comma is understood, and the page
  // ends on 1.75 L.
  await goal.fill('1,75');
  await goal.press('Enter');
  await expect(page.getByText('goal 1.75 L')).toBeVisible();

  await page.goto('/profile/health');
  await page.getByRole('switch', { name: 'Show Coffee' }).click();
  // The switch is enabled again once its change is saved. Loading the next page earlier could cut
  // the save off.
  await expect(page.getByRole('switch', { name: 'Show Coffee' })).toBeEnabled();
  await page.goto('/water');
  // Checked first, so that the missing coffee region is not just a page that hasn't loaded yet.
  await expect(page.getByRole('region', { name: 'Water', exact: true })).toBeVisible();
  await expect(page.getByRole('region', { name: 'Coffee' })).toHaveCount(0);
});

test('a container is removed once and the goal raised once, though the answers are lost', async ({
  newcomer: page,
}) => {
  await page.goto('/water/history');
  // The server carries out what it is sent, but the page doesn't hear of it. Whatever the page
  // does about that, one press may raise the goal only once, to 2.1 and not 2.2.
  await loseAnswers(page, 'PUT /health/settings');
  await page.getByRole('button', { name: 'Remove Glass' }).click();
  await page.getByRole('button', { name: 'Increase goal' }).click();
  await expect(page.getByText('goal 2.1 L')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
  // Arrays have to agree in length here, so one listed container also proves that no other is
  // left.
  expect(await requestElsewhere(page, 'GET /health/settings')).toMatchObject({
    water_goal_ml: 2100,
    water_containers: [{ name: 'Bottle' }],
  });
});

test('a container whose removal was refused is back, and goes by "Retry"', async ({
  newcomer: page,
}) => {
  await page.goto('/water/history');
  const mend = await failRequests(page, 'PUT /health/settings', { status: 500 });
  const container = page.getByRole('button', { name: 'Remove Glass' });
  await container.click();
  // The refused removal is undone on the page, and its message offers to repeat it.
  await expect(page.getByText('Could not save. Try again.')).toBeVisible();
  await expect(container).toBeVisible();
  mend();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('alert')).toBeHidden();
  await expect(container).toBeHidden();
});

test('a container is removed, though a new name for it was refused just before', async ({
  newcomer: page,
}) => {
  await page.goto('/water/history');
  const saved = sentBodies(page, 'PUT /health/settings');
  const mend = await failRequests(page, 'PUT /health/settings', { status: 500 });
  // Works together with the failure above: the rename is kept waiting until the removal has been
  // pressed too, and is refused after that.
  const refuse = await holdRequests(page, 'PUT /health/settings');
  await page.getByLabel('Container 1 name').fill('Mug');
  // The press takes the focus from the name, which sends "Mug" before the removal.
  await page.getByRole('button', { name: 'Remove Glass' }).click();
  const refused = page.waitForResponse((response) => response.status() === 500);
  refuse();
  await refused;
  // Ends the failure after the rename was refused, so that the removal gets through. Its body has
  // to carry the old name "Bottle", not the refused one.
  mend();
  await expect(page.getByLabel('Container 1 name')).toHaveValue('Bottle');
  await expect.poll(() => saved.at(-1)).toMatchObject({ water_containers: [{ name: 'Bottle' }] });
});

test('a rejected time of a coffee stays in its box, and the next attempt succeeds', async ({
  newcomer: page,
}) => {
  await page.goto('/water/coffee');
  await page.getByRole('button', { name: 'Add coffee' }).click();
  const sent = sentBodies(page, 'PATCH /health/events/*');
  const field = page.getByLabel('Time of coffee 1');
  await page.getByRole('button', { name: 'Correct coffee 1, 09:00' }).click();
  await field.fill('07:00');
  // Escape drops the 07:00 and gives the focus back to the button. The Enter further down relies
  // on that focus to open the field again.
  await field.press('Escape');
  await expect(page.getByRole('button', { name: 'Correct coffee 1, 09:00' })).toBeFocused();
  await expectAccessible(page);

  const { events } = await requestElsewhere<HealthDay>(page, '/health/days/2026-03-09');
  // Moves the coffee to 09:15 and so raises its revision from 1 to 2, while the page still holds
  // 1.
  await requestElsewhere(page, `PATCH /health/events/${events[0]?.uuid}`, {
    expected_revision: 1,
    started_at: '2026-03-09T09:15:00+01:00',
  });
  await page.keyboard.press('Enter');
  await field.fill('08:10');
  await field.press('Enter');
  // The page takes over the other device's 09:15 but keeps the typed 08:10 in the field, so
  // nothing has to be typed twice.
  await expect(page.getByRole('group', { name: /Mon 9 Mar: 09:15$/ })).toBeVisible();
  await expect(page.getByRole('alert')).toContainText('somewhere else');
  await expect(field).toHaveValue('08:10');
  // Leaving the field is no answer.
  await field.blur();
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible();
  await field.press('Enter');
  await expect(page.getByRole('button', { name: 'Correct coffee 1, 08:10' })).toBeFocused();
  // The first attempt names the outdated revision and is turned down; the next one names 2 and is
  // accepted.
  await expect.poll(() => sent).toMatchObject([{ expected_revision: 1 }, { expected_revision: 2 }]);
});

test('a page that was left open shows a drink that was logged on another device', async ({
  newcomer: page,
  moveClocks,
}) => {
  const water = page.getByRole('region', { name: 'Water', exact: true });
  await page.goto('/water');
  await expect(water).toContainText('0 L of 2');
  const glass = { type: 'water', details: { amount_ml: 250 } };
  const drink = () => requestElsewhere(page, 'POST /health/events', glass);
  await drink();
  await moveClocks(30);
  // Plays the return to a tab that was in the background, which makes the page read the day again.
  await page.evaluate(() =>
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true })),
  );
  await expect(water).toContainText('0.25 L of 2');

  await page.context().setOffline(true);
  // The other client still reaches the server while the page is offline. Coming back online is
  // enough here, without the event from above.
  await drink();
  await moveClocks(30);
  await page.context().setOffline(false);
  await expect(water).toContainText('0.5 L of 2');
});

test("a drink that fails to save after its day was left isn't lost", async ({ newcomer: page }) => {
  await page.goto('/water/history');
  const add = page.getByRole('button', { name: 'Add Glass, 250 ml' });
  await add.waitFor();
  const mend = await failRequests(page, 'POST /health/events');
  // The failure is delayed until another day is selected, so that it arrives when the drink's own
  // day is no longer on view.
  const release = await holdRequests(page, 'POST /health/events');
  await add.click();
  await page.getByRole('button', { name: 'Select Sun 8 Mar' }).click();
  await expect(add).toBeEnabled();
  release();
  await expect(page.getByText('Could not save a drink of water.')).toBeVisible();
  mend();
  await page.getByRole('button', { name: 'Retry' }).click();
  // The retried glass lands on 9 March, where it was pressed, and not on the selected 8 March.
  await expect(page.getByRole('group', { name: /Mon 9 Mar: 0\.25 L$/ })).toBeVisible();
});
