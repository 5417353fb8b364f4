/*
 * Drives the screens for heart rate, sleep, steps and water in a browser and checks what they show
 * for a chosen day, after a failed read, with an altered server answer and as time passes. The
 * tests rely on sample readings whose current day is Mon 9 Mar 2026, so labels and addresses are
 * tied to that date. Requests are failed or rewritten before the screen that needs them is opened,
 * because a read that has already been answered would not be affected.
 */
import { failRequests } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test("from Health's home page to an hour, and to another day @everywhere", async ({
  signedIn: page,
}) => {
  await page.goto('/health');
  await expect(
    page.getByRole('img', { name: /^Heart rate by hour, last 24 hours, low \d+/ }),
  ).toBeVisible();
  await expect(page.getByRole('button', { name: 'Calm' })).toBeVisible();
  await expect(page.getByRole('region', { name: 'Body' })).toContainText(' kg');
  await expectAccessible(page);
  await page.getByRole('link', { name: 'Open Heart rate page' }).click();

  const heart = page.getByRole('region', { name: 'Heart rate', exact: true });
  // The click gives the keyboard its starting point, so ArrowLeft goes from the hour at 11:00 to
  // the one from 10:00 to 11:00.
  await heart.getByRole('button', { name: /^11:00: low/ }).click();
  await page.keyboard.press('ArrowLeft');
  await expect(heart.getByRole('status')).toHaveText(
    /^10:00–11:00 · \d+ bpm · Low \d+ · high \d+ · usual/,
  );
  await heart.getByRole('button', { name: 'Last 24 hours' }).click();
  // Going back to the last 24 hours has to drop the chosen hour too, so no button may stay
  // pressed.
  await expect(heart.getByRole('button', { pressed: true })).toHaveCount(0);
  await expectAccessible(page);

  await page.getByLabel('Heart history period').selectOption('Three months');
  // A day without a reading can still be chosen. It gets its own address and explains how to
  // connect a watch.
  await page.getByRole('button', { name: 'Sat 28 Feb: no reading' }).click();
  await expect(page).toHaveURL('/health/heart?date=2026-02-28');
  await expect(heart).toContainText(
    'Connect your watch from the Ostrel app on your Android phone.',
  );
  // The arrow key crosses the end of the month, from 28 February to 1 March. Focus has to move
  // along with the selection, or the next arrow press would start from the wrong day.
  await page.keyboard.press('ArrowRight');
  await expect(page.getByRole('button', { name: /^Sun 1 Mar: low/, pressed: true })).toBeFocused();
  // The name of a past day's chart goes straight from "by hour" to "low", without the "last 24
  // hours" that the current chart has.
  await expect(heart.getByRole('img', { name: /^Heart rate by hour, low/ })).toBeVisible();
});

test('sleep and steps of a day chosen in a chart @everywhere', async ({ signedIn: page }) => {
  await page.goto('/sleep');
  const nights = page.getByRole('group', { name: /^Recent nights\. Tue 3 Mar: .*; nap / });
  // Space is pressed instead of clicking, to show that a night can be chosen by keyboard.
  await nights.getByRole('button', { name: 'Select Fri 6 Mar' }).press('Space');
  await expect(page.getByRole('heading', { name: 'Night’s sleep' })).toBeVisible();
  await expect(
    page.getByRole('img', { name: /^Asleep .*; Awake \d\d:\d\d–\d\d:\d\d$/ }),
  ).toBeVisible();
  await nights.getByRole('button', { name: 'Select Mon 9 Mar' }).click();
  // The current day has the plain address, without a date in it.
  await expect(page).toHaveURL('/sleep');
  await expect(page.getByRole('heading', { name: 'Last night' })).toBeVisible();
  await expectAccessible(page);

  await page.goto('/exercise');
  await expect(page.getByText(/^Running · \d+ min$/).first()).toBeVisible();
  await page.getByRole('link', { name: 'Open Steps page' }).click();
  await expect(
    page.getByRole('img', { name: /known time, last 24 hours; busiest hour/ }),
  ).toBeVisible();
  await expect(page.getByRole('progressbar', { name: 'Steps toward your usual' })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Select Sat 28 Feb' }).click();
  await expect(page.getByText('No steps recorded for this day')).toBeVisible();
});

test("a chosen day that can't be read leaves the chart, and no figures of another day @everywhere", async ({
  signedIn: page,
}) => {
  // One day's read fails and the others still work, so each screen can be taken into the failure
  // and out again.
  await failRequests(page, 'GET /health/days/2026-03-06');
  const screens = [
    ['/health/heart', 'Heart rate'],
    ['/sleep', "Night's sleep"],
    ['/exercise/steps', 'Steps toward your usual'],
    ['/water/history', 'Selected day’s intake'],
  ] as const;
  for (const [screen, name] of screens) {
    await page.goto(screen);
    const figures = page.getByLabel(name, { exact: true });
    const day = (label: string) => page.getByRole('button', { name: label }).first();
    await expect(figures).toBeVisible();
    await day('Fri 6 Mar').click();
    await expect(page.getByRole('alert')).toContainText('Could not load this');
    // An alert is not enough: figures left over from the day before would be taken for those of
    // the chosen day.
    await expect(figures).toBeHidden();
    await day('Mon 9 Mar').click();
    await expect(figures).toBeVisible();
  }
});

test('another server may send a range of days without their events, and an event of a new type', async ({
  signedIn: page,
}) => {
  // The request still reaches the server, and just the text of its answer is changed. The patterns
  // need their g flag, since replaceAll throws without it.
  const answerWith = (path: string, usual: RegExp, other: string) =>
    page.route(path, async (route) => {
      const response = await route.fetch();
      await route.fulfill({ response, body: (await response.text()).replaceAll(usual, other) });
    });
  // Renaming the key keeps the JSON valid while the events are no longer found under their name.
  await answerWith('**/health/days?*', /"events":/g, '"left_out":');
  await answerWith('**/health/days/*', /"type":"coffee"/g, '"type":"tea"');
  await page.goto('/sleep');
  await expect(page.getByRole('group', { name: /^Recent nights.*; nap / })).toBeVisible();
  await page.goto('/health/heart');
  await expect(page.getByRole('button', { name: /^tea at/ }).first()).toBeVisible();
});

test('a browser shows since when readings are missing, and which ones failed to load', async ({
  signedIn: page,
  moveClocks,
}) => {
  // The clock is moved in seconds, here by seven hours, so that the readings stop well before the
  // present.
  await moveClocks(7 * 3600);
  await page.goto('/health');
  await expect(page.getByText(/^No readings since 10:\d\d\. They are sent when/)).toBeVisible();
  await failRequests(page, 'GET /health/settings', { status: 500 });
  await page.reload();
  await expect(page.getByText('Could not load Health. Try again.')).toBeVisible();
  // The failed settings must not take down a region that was read separately.
  await expect(page.getByRole('region', { name: 'Body' })).toContainText('kg');
});

test('a page left open over midnight moves on to the new day', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/sleep');
  await expect(page.getByRole('heading', { name: 'Last night' })).toBeVisible();
  // Fourteen hours after 10:30 it is 00:30 on the next day.
  await moveClocks(14 * 3600);
  // The tab is never really hidden here, so the event that a returning user would cause is sent by
  // hand.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByText('No sleep reading')).toBeVisible();
});

test('the widgets on Home warn of a short night and log a drink', async ({ home }) => {
  const sleep = home.getByRole('article', { name: 'Sleep · Last night' });
  // Its placeholder is replaced by the widget, perhaps in the middle of this.
  await expect(() => sleep.scrollIntoViewIfNeeded()).toPass();
  await expect(sleep.getByRole('link', { name: /^Short night .* asleep · usual/ })).toBeVisible();
  const water = home.getByRole('article', { name: 'Water', exact: true });
  const drinks = water.getByRole('button', { name: /Press to remove/ });
  // A count does not wait for anything. Without this wait it could be taken before the drinks are
  // drawn.
  await drinks.first().waitFor();
  const before = await drinks.count();
  await water.getByRole('button', { name: 'Add Glass, 250 ml' }).click();
  await expect(drinks).toHaveCount(before + 1);
});
