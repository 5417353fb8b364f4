/*
 * Checks that changes to Health data survive a lost network, a closed window, a lost answer or a
 * refusal, and are recorded once for the right user. Most tests make a change while requests
 * cannot succeed, leave or reload the page, and then look at what the server holds or a fresh page
 * shows. Reading through requestElsewhere matters where the page already displays the change
 * before it is saved. Pages are given time to finish loading before the network goes, so that the
 * change and not the loading is what waits.
 */
import type { Locator, Page } from '@playwright/test';
import { failRequests, loseAnswers, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, keepTokens, openSession, test } from '../test.ts';

const drinks = 'POST /health/events';
const promise = 'You are offline. This is saved once you are back online.';
const add = (page: Page, size = 'Glass, 250 ml') =>
  page.getByRole('button', { name: `Add ${size}` }).click();
const water = (page: Page) => page.getByRole('region', { name: 'Water', exact: true });

/** Takes only this window offline. Returns the function that brings it back online. */
async function loseNetwork(page: Page): Promise<() => Promise<void>> {
  // Taking the context offline would affect all its windows, so this replaces what one window
  // reads and sends it the matching event. The property must stay configurable because it is
  // defined again on the way back; a second definition would throw otherwise.
  const tell = (online: boolean) =>
    page.evaluate((now) => {
      Object.defineProperty(navigator, 'onLine', { configurable: true, get: () => now });
      window.dispatchEvent(new Event(now ? 'online' : 'offline'));
    }, online);
  // Lets running requests finish first, so that only what comes afterwards fails.
  await page.waitForLoadState('networkidle');
  const connect = await failRequests(page, '/**');
  await tell(false);
  return async () => {
    // Requests must work again before the event is sent, since the page may send its waiting
    // changes as soon as it hears it.
    connect();
    await tell(true);
  };
}

test('offline changes are sent in order, even if the window was closed @everywhere', async ({
  newcomer: page,
}) => {
  await page.goto('/water');
  await expect(water(page)).toContainText('0 L of 2');
  await page.context().setOffline(true);
  await add(page);
  await expect(page.getByText(promise)).toBeVisible();
  await add(page);
  await page.getByRole('button', { name: '3 coffees' }).click();
  // Order decides the result: the later press on 2 must win over the 3 before it. Sent the other
  // way round, the day would end with three coffees instead of two, next to 2 × 250 = 500 ml of
  // water.
  await page.getByRole('button', { name: '2 coffees' }).click();
  await expect(page.getByRole('button', { name: '2 coffees', pressed: true })).toBeVisible();
  await expect(page.getByRole('button', { name: '3 coffees', pressed: false })).toBeVisible();

  // Leaves the app while still offline, so its page cannot send anything itself. The next start is
  // on the wallet, which shows that the changes go out without opening Water again.
  await page.goto('about:blank');
  await page.context().setOffline(false);
  await page.goto('/wallet');
  await expect
    .poll(() => requestElsewhere(page, 'GET /health/days/2026-03-09'))
    .toMatchObject({ totals: { water_ml: 500, coffee_count: 2 } });
  await expect(page.getByText(promise)).toBeHidden();
});

for (const address of ['https', 'plain http'])
  test(`on ${address} an open window sends its own changes, and those of a closed window`, async ({
    newcomer: page,
    context,
  }) => {
    const hasLocks = address === 'https';
    if (!hasLocks) {
      // Browsers offer navigator.locks only on secure pages, so removing it imitates plain HTTP.
      // As an init script of the context it runs before the code of each page, including the
      // second window opened later.
      await context.addInitScript(() =>
        Object.defineProperty(navigator, 'locks', { value: undefined }),
      );
    }
    await page.goto('/water');
    await expect(water(page)).toContainText('0 L of 2');
    const connect = await loseNetwork(page);
    await add(page);
    await expect(page.getByText(promise)).toBeVisible();
    const other = await context.newPage();
    const sentByOther = sentBodies(other, drinks);
    await other.goto('/water');
    await other.waitForLoadState('networkidle');
    await page.bringToFront();
    await connect();
    // On the page it shows from the press on.
    await expect
      .poll(() => requestElsewhere(page, 'GET /health/days/2026-03-09'))
      .toMatchObject({ totals: { water_ml: 250 } });

    await loseNetwork(page);
    await add(page, 'Bottle, 500 ml');
    await expect(page.getByText(promise)).toBeVisible();
    // The other window is online and could send the bottle, but must leave it alone as long as the
    // window that made the change is open.
    expect(sentByOther).toHaveLength(0);
    await page.close();
    // The focus event is the cue to look for changes left behind by the closed window. 250 ml from
    // before and the bottle of 500 ml make 0.75 L, sent by this window in a single request.
    await other.evaluate(() => window.dispatchEvent(new Event('focus')));
    await expect(water(other)).toContainText('0.75 L of 2');
    await expect.poll(() => sentByOther).toHaveLength(1);
  });

test('waiting changes belong to their user, who is notified if the server rejects them', async ({
  newcomer: page,
  server,
}) => {
  await page.goto('/water');
  await expect(water(page)).toContainText('0 L of 2');
  await page.context().setOffline(true);
  await add(page);
  await expect(page.getByText(promise)).toBeVisible();
  // Saves the sign-in of the first user, to return to it after someone else has used the same
  // browser.
  const tokens = await page.evaluate(() => ({
    access_token: localStorage.getItem('ostrel-auth-token') ?? '',
    refresh_token: localStorage.getItem('ostrel-refresh-token') ?? '',
  }));
  // The page is left before the network returns; otherwise it would send the drink at once and
  // nothing would be waiting for the next user.
  await page.goto('about:blank');
  await page.context().setOffline(false);
  const sent = sentBodies(page, drinks);
  await keepTokens(page, await openSession(page, server));
  await page.goto('/water');
  await expect(water(page)).toBeVisible();
  // An empty list proves something only once the page has settled, as a request could otherwise
  // still follow.
  await page.waitForLoadState('networkidle');
  expect(sent).toHaveLength(0);

  await keepTokens(page, tokens);
  const mend = await failRequests(page, drinks, { status: 422 });
  await page.goto('/water');
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Could not save a drink of water.');
  mend();
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(water(page)).toContainText('0.25 L of 2');
});

test('a change whose answer was lost is recorded only once', async ({ signedIn: page }) => {
  // Stays in place for the whole test, so each kind of entry below meets an answer that is lost
  // after the server has done its work. A new attempt must not be recorded as a second entry: 2
  // tablets become 3, and 0.75 L becomes 1 L.
  await loseAnswers(page, 'POST /health/**');
  await page.goto('/medicine');
  const tablets = page.getByRole('listitem').filter({ hasText: 'Ibuprofen' });
  await expect(tablets.first()).toContainText('2 of 4 this week');
  await page.getByRole('button', { name: 'Add Ibuprofen' }).click();
  await expect(tablets.first()).toContainText('3 of 4 this week');

  await page.goto('/water');
  await expect(water(page)).toContainText('0.75 L of 2');
  await add(page);
  await expect(water(page)).toContainText('1 L of 2');

  await page.goto('/symptoms');
  await page.getByRole('link', { name: 'Open Headache page' }).click();
  const box = page.getByLabel('Something else', { exact: true });
  await box.fill('Mint oil');
  await box.press('Enter');
  // The field empties once the entry counts as saved, so this comes before looking for duplicates
  // in the list.
  await expect(box).toBeEmpty();
  await expect(page.getByRole('listitem').filter({ hasText: 'Mint oil' })).toHaveCount(1);

  await page.goto('/health/feelings/setup');
  await page.getByRole('button', { name: 'Add a tag' }).click();
  await expect(page.getByLabel('Tag', { exact: true })).toHaveValue('New tag');

  await page.goto('/profile/health');
  const symptom = page.getByLabel('New symptom');
  await symptom.fill('Hiccups');
  await symptom.press('Enter');
  await expect(symptom).toBeEmpty();
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('changes that fail at a later start can be tried again, and are recorded only once', async ({
  signedIn: page,
  context,
}) => {
  const tablets = page.getByRole('listitem').filter({ hasText: 'Ibuprofen' }).first();
  await page.goto('/medicine');
  await expect(tablets).toContainText('2 of 4 this week');
  const other = await context.newPage();
  await other.goto('/water');
  await expect(water(other)).toContainText('0.75 L of 2');
  await context.setOffline(true);
  // A press, unlike a typed time, is hardly ever at a full minute.
  await context.clock.setFixedTime('2026-03-09T10:29:53+01:00');
  await add(other);
  await expect(other.getByText(promise)).toBeVisible();
  await other.close();
  await page.getByRole('button', { name: 'Add Ibuprofen' }).click();
  await expect(page.getByText(promise)).toBeVisible();
  await page.goto('about:blank');
  await context.setOffline(false);
  await loseAnswers(page, 'POST /health/**');
  await loseAnswers(page, 'PUT /health/**');
  // Two layers of trouble: nothing works at first, and once that ends the lost answers set up
  // above are waiting. Each retry is thus put to the test of being recorded only once.
  const start = await failRequests(page, '/health/**', { status: 503 });
  await page.goto('/wallet');
  const notSaved = page.getByRole('region', { name: 'Not saved' });
  const retry = notSaved.getByRole('button', { name: 'Retry' });
  // Allows up to 30 seconds instead of the usual limit, as both changes have to be given up before
  // they are offered for a retry.
  await expect(retry).toHaveCount(2, { timeout: 30_000 });
  start();
  // From the last to the first, because a locator is looked up anew at each press. If the first
  // entry went away, the second would move up and there would be no place 1 left.
  for (const place of [1, 0]) await retry.nth(place).click();
  await expect(notSaved).toBeHidden();
  await page.goto('/water');
  await expect(water(page)).toContainText('1 L of 2');
  await page.goto('/medicine');
  await expect(tablets).toContainText('3 of 4 this week');
});

test("a note also changed elsewhere isn't overwritten, and the typed text stays", async ({
  signedIn: page,
}) => {
  await page.goto('/symptoms');
  await page.getByRole('link', { name: 'Open headache episode' }).first().click();
  const note = page.getByLabel('Note');
  // Typed but not yet saved: saving starts when the field loses the focus. That leaves time to
  // change the note elsewhere first.
  await note.fill('Slept badly');
  const path = `/health/events/${page.url().split('/').at(-1)}` as const;
  const { revision, details } = await requestElsewhere<{ revision: number; details: object }>(
    page,
    `GET ${path}`,
  );
  // Carries the current revision, so this change is accepted and the revision known to the open
  // page falls behind. The other details are spread in so that only the note differs.
  const change = { expected_revision: revision, details: { ...details, note: 'Told in chat' } };
  await requestElsewhere(page, `PATCH ${path}`, change);
  await note.blur();
  await expect(page.getByRole('alert')).toContainText('It now reads: “Told in chat”');
  await expect(note).toHaveValue('Slept badly');
  // A deliberate second attempt may replace the other text, now that the user has been shown it.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await expect
    .poll(() => requestElsewhere(page, `GET ${path}`))
    .toMatchObject({ details: { note: 'Slept badly' } });
});

test('what waits for the network keeps no button busy and no form open', async ({
  signedIn: page,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const goOffline = async () => {
    await page.waitForLoadState('networkidle');
    await page.context().setOffline(true);
  };
  await page.goto('/health/body');
  await expect(button('Log measurement').first()).toBeVisible();
  await goOffline();
  // Two in a row, because the first must neither keep the dialog open nor block the button for the
  // second while both wait.
  for (const weight of ['71.5', '72.5']) {
    await button('Log measurement').first().click();
    await page.getByRole('dialog').getByLabel('Weight').first().fill(weight);
    await page.getByRole('dialog').getByRole('button', { name: 'Save measurement' }).click();
    await expect(page.getByRole('dialog')).toBeHidden();
  }
  await page.context().setOffline(false);
  const measurements = page.getByRole('region', { name: 'Measurements' });
  for (const weight of ['71.5 kg', '72.5 kg']) await expect(measurements).toContainText(weight);

  await page.goto('/health/feelings');
  await button('Calm').click();
  await expect(page.getByText('· kept')).toBeVisible();
  await goOffline();
  const level = page.getByRole('slider');
  // Moves the slider to its maximum; leaving it is what hands the level over to be saved. The
  // steps after it must then be passable although that change still waits.
  await level.press('End');
  await level.blur();
  await expect(page.getByText(promise)).toBeVisible();
  await button('Next').click();
  await button('Skip').click();
  await button('Close').click();
  await expect(page).toHaveURL('/health/feelings');
});

test('a day drawn offline is saved even if the user leaves at once', async ({ signedIn: page }) => {
  await page.goto('/health/feelings/draw?date=2026-03-08');
  const canvas = page.getByRole('img', { name: /so far\. Draw/ });
  await canvas.waitFor();
  await page.context().setOffline(true);
  // Two points, 60 pixels apart at the same height, make the line. Forced clicks skip Playwright's
  // checks of whether the canvas is ready to receive them.
  for (const x of [300, 360]) await canvas.click({ position: { x, y: 100 }, force: true });
  await page.getByRole('button', { name: 'Next' }).click();
  await expect(page.getByText(promise)).toBeVisible();
  await expect(page.getByRole('heading', { name: 'How was your stress yesterday?' })).toBeVisible();
  await page.goto('about:blank');
  await page.context().setOffline(false);
  await page.goto('/wallet');
  // The first level must hold one line marked as drawn. The empty object accepts any second level,
  // but the day must have exactly two.
  await expect
    .poll(() => requestElsewhere(page, 'GET /health/feelings/days/2026-03-08'))
    .toMatchObject({ levels: [{ lines: [{ arrived: 'drawn' }] }, {}] });
});

test('feelings pressed offline are all kept, and open nothing by themselves later @everywhere', async ({
  signedIn: page,
}) => {
  const feeling = (name: string) =>
    page.getByRole('main').getByRole('button', { name, exact: true });
  await page.goto('/health/feelings');
  await expect(feeling('Calm')).toBeEnabled();
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await feeling('Calm').click();
  await expect(page.getByText(promise)).toBeVisible();
  await feeling('Grateful').click();
  await expect(page.getByText(`${promise} (2 changes)`)).toBeVisible();
  const moments = page.getByRole('region', { name: 'Moments' });
  // The s flag lets the dot cross line breaks. The same order is asked for again once the network
  // is back, so sending must not reorder the two.
  await expect(moments).toContainText(/Calm.*Grateful/s);

  await page.context().setOffline(false);
  await expect(page.getByText('4 pressed')).toBeVisible();
  await expect(moments).toContainText(/Calm.*Grateful/s);
  await expect(page.getByText(promise)).toBeHidden();
  // While online, pressing a feeling opens the check-in, as "Happy" shows below. The two that were
  // sent late must not do so, because the user may be busy with something else by then.
  await expect(page).toHaveURL('/health/feelings');

  await feeling('Happy').click();
  await expect(page).toHaveURL(/check-in/);
});

test('what was typed just before a reload is saved all the same', async ({ signedIn: page }) => {
  // Reloads without leaving the field, so there is no blur to set off a save. The locator is
  // looked up anew after the reload, and therefore reads the field of the new page.
  const typeAndReload = async (box: Locator, text: string) => {
    await box.fill(text);
    await page.reload();
    await expect(box).toHaveValue(text);
  };
  await page.goto('/symptoms');
  await page.getByRole('link', { name: 'Open headache episode' }).first().click();
  await typeAndReload(page.getByLabel('Note'), 'Slept badly');
  await page.goto('/health/feelings?date=2026-03-08');
  await page.locator('main a[href*="/why/"], main a[href*="moment"]').last().click();
  await typeAndReload(page.getByLabel('Note on this moment'), 'Bad dream');
  await page.goto('/medicine');
  await page.getByRole('link', { name: /^Ibuprofen/ }).click();
  await typeAndReload(page.getByLabel('Tablets in 7 days'), '6');
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a refusal is said once, where one looks, and many leave room for the page @phone', async ({
  signedIn: page,
}) => {
  // Reading still works, so the pages load normally and only changes are refused.
  for (const method of ['POST', 'PUT', 'DELETE'] as const)
    await failRequests(page, `${method} /health/**`, { status: 500 });
  const notice = page.getByRole('region', { name: 'Not saved' });
  const press = (name: string) => page.getByRole('main').getByRole('button', { name }).click();
  const refusal = page.getByRole('main').getByText('Could not save. Try again.');
  await page.goto('/water');
  await press('Glass, 250 ml. Press to remove');
  await press('Bottle, 500 ml. Press to remove');
  await expect(refusal).toBeVisible();
  // The refusal already stands next to what was pressed, so the general notice must not repeat it
  // on the same page.
  await expect(notice).toBeHidden();

  await press('Add Glass, 250 ml');
  await press('1 coffee');
  await expect(refusal).toHaveCount(2);
  await page.goto('/health/feelings');
  await press('Happy');
  await expect(refusal).toBeVisible();
  await page.goto('/wallet');
  // On a page without these entries the notice takes over. The two removals share one message, and
  // the drink, the coffee and the feeling have one each: four in all, of which two show until the
  // rest are opened.
  await expect(notice).toContainText('Could not remove a drink of water. (2 changes)');
  await expect(notice.getByRole('alert')).toHaveCount(2);
  await notice.getByRole('button', { name: '2 more not saved' }).click();
  await expect(notice.getByRole('alert')).toHaveCount(4);
});
