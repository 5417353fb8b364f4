/*
 * Checks that what a user enters is on view right at the press, whether the network is gone, slow
 * or failing, and that it agrees with the server afterwards. The usual course is to load the
 * needed screens, go offline or make reads fail, act, look at the page, and then restore the
 * network and look again. Where the page alone proves too little, requestElsewhere asks the server
 * directly or plays a second device. It still gets through while the page is offline. Times such
 * as 10:30 come from the clock that the tests run on, on Mon 9 Mar 2026.
 */
import type { Page } from '@playwright/test';
import type { FeelingsSetup } from '#/apps/health/feelings/records.ts';
import { sampleMedicineId } from '#server/health/medicines/sample.ts';
import { failRequests, holdAnswers, holdRequests, requestElsewhere } from '../requests.ts';
import { expect, test } from '../test.ts';
import { eczema, headache, todaysHeadache } from './symptomsSample.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

const goOffline = async (page: Page) => {
  // Requests still under way would be cut off by going offline, and the screen would then lack
  // data that the test takes for granted.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
};
const goOnline = async (page: Page) => {
  await page.context().setOffline(false);
  // Once the notice is gone, the page has noticed the network. The reload then drops what it held
  // in memory, so later checks see a screen that was built anew.
  await expect(page.getByText(/^You are offline/)).toBeHidden();
  await page.reload();
};

test('a headache, what was taken for it and its end are seen at their press, also offline', async ({
  signedIn: page,
}) => {
  const going = page.getByRole('region', { name: 'Open episodes' });
  await page.goto('/symptoms');
  await page.getByRole('link', { name: 'Open Headache page' }).click();
  // The page has to be complete before the network goes, as nothing more can be loaded afterwards.
  await page.getByLabel('Something else', { exact: true }).waitFor();
  await goOffline(page);
  const mint = page.getByRole('listitem').filter({ hasText: 'Mint oil' });
  // The same remedy is entered twice. The first round expects the item to end in one 10:30, the
  // second in two, so a repeated use adds a time to the same item and not another item.
  for (const times of ['10:30', '10:30 10:30']) {
    await page.getByLabel('Something else', { exact: true }).fill('Mint oil');
    await page.keyboard.press('Enter');
    await expect(mint).toHaveText(new RegExp(`${times.replace(' ', '.*')}$`));
  }
  await button(page, "It's over").click();
  // Moving by a link inside the app works offline, where a page.goto would have to fetch the page.
  await page.getByRole('link', { name: 'Symptoms', exact: true }).first().click();
  await expect(going.getByRole('heading', { name: 'Headache' })).toBeHidden();
  await button(page, 'New headache').click();
  await expect(going.getByRole('heading', { name: 'Headache' })).toBeVisible();
  await goOnline(page);
  await expect(going.getByRole('heading', { name: 'Headache' })).toBeVisible();
  await going.getByRole('link', { name: 'Open headache episode' }).click();
  // The new episode lists the remedy once, although it was used twice in the one before.
  await expect(mint).toHaveCount(1);
  // Splitting the address at its slashes gives the protocol, an empty part, the host, "symptoms"
  // and then the symptom's id, at index 4.
  const symptom = page.url().split('/')[4];
  const remedies = await requestElsewhere(page, `GET /health/symptoms/${symptom}/remedies`);
  // A use_count of 2 proves that both offline uses arrived and that neither was sent twice.
  expect(remedies).toContainEqual(expect.objectContaining({ name: 'Mint oil', use_count: 2 }));
});

test('a pack, and then a count, are the stock at their press, also offline', async ({
  signedIn: page,
}) => {
  const stock = page.getByRole('region', { name: 'Stock' });
  await page.goto('/medicine');
  await page.getByRole('link', { name: /^Riboflavin/ }).click();
  await expect(stock).toContainText('10 tablets left');
  await goOffline(page);
  await button(page, 'Add a pack').click();
  await button(page, 'Save').click();
  // The pack holds 60 tablets, so 10 become 70 without any answer from the server.
  await expect(stock).toContainText('70 tablets left');
  // How long that lasts, only the server says.
  await expect(stock).toContainText('Running low');
  await button(page, 'Correct the count').click();
  await page.getByLabel('How many are left').fill('45');
  await button(page, 'Save').click();
  // A count replaces the stock instead of adding to it: 70 becomes 45, not 115.
  await expect(stock).toContainText('45 tablets left');
  await goOnline(page);
  await expect(stock).toContainText('45 tablets left');
  // Back online, the server has worked out the supply anew, and the warning that had to stay while
  // offline goes away.
  await expect(stock).not.toContainText('Running low');
});

test('a count made offline holds for the dose and the pack before it, but replaces no newer count', async ({
  signedIn: page,
}) => {
  const stock = page.getByRole('region', { name: 'Stock' });
  // Waiting for the new number at the end keeps the next step from starting before the count has
  // been taken in.
  const count = async (left: string) => {
    await button(page, 'Correct the count').click();
    await page.getByLabel('How many are left').fill(left);
    await button(page, 'Save').click();
    await expect(stock).toContainText(`${left} softgels left`);
  };
  await page.goto('/medicine');
  await page.getByRole('link', { name: /^Vitamin D/ }).click();
  // Opening the medicine's page once and going back loads both screens, so that both can be used
  // offline.
  await stock.waitFor();
  await page.goBack();
  await goOffline(page);
  await page
    .getByRole('switch', { name: /^Vitamin D/ })
    .first()
    .click();
  await page.getByRole('link', { name: /^Vitamin D/ }).click();
  await button(page, 'Add a pack').click();
  await button(page, 'Save').click();
  // The count comes last, after the dose and the pack. The stock must end at exactly 45: applying
  // either of the two on top of it would give another number.
  await count('45');
  await goOnline(page);
  // It is shown before it is saved.
  const medicine = `/health/medicines/${sampleMedicineId(402)}` as const;
  const saved = () => requestElsewhere(page, `GET ${medicine}`);
  // The poll repeats the question until the server has the count, since the page shows 45 earlier
  // than that.
  await expect.poll(saved).toMatchObject({ stock: 45 });

  await goOffline(page);
  // This count was made knowing a stock of 45. Before it can be sent, another device sets 50,
  // which makes it the older of the two.
  await count('44');
  await requestElsewhere(page, `POST ${medicine}/stock`, { kind: 'correction', amount: 50 });
  await goOnline(page);
  // The page has to say that its own count was not taken, and show 50 instead of 44.
  await expect(page.getByRole('alert')).toContainText('This was changed somewhere else too.');
  await expect(stock).toContainText('50 softgels left');
});

test('doses that are answered offline stay so on every screen, and undo nothing newer', async ({
  signedIn: page,
}) => {
  const vitamin = page.getByRole('switch', { name: /^Vitamin D/ }).first();
  const corrected = button(page, 'Correct use at 08:08');
  await page.goto('/medicine');
  await button(page, 'Correct use at 08:12').waitFor();
  await goOffline(page);
  await vitamin.click();
  await button(page, 'Correct use at 08:12').click();
  // The use is moved from 08:12 to 08:08, which also renames its button. The new name is what the
  // test looks for from here on.
  await page.getByLabel('Time used').fill('2026-03-09T08:08');
  await page.keyboard.press('Enter');
  await expect(corrected).toBeVisible();
  // Leaving for another screen and coming back shows that the offline answers belong to more than
  // the one screen they were given on.
  await page.getByRole('link', { name: 'Count what is left' }).click();
  await page.goBack();
  await expect(corrected).toBeVisible();
  await expect(vitamin).toBeChecked();

  const dose = { medicine_uuid: sampleMedicineId(402), day: '2026-03-09', time: '10:00' };
  // The same dose is marked as skipped on the server after it was ticked offline, so the server's
  // answer is the newer one.
  await requestElsewhere(page, 'PUT /health/medicines/doses', { ...dose, status: 'skipped' });
  await goOnline(page);
  // Nobody else touched the corrected use, so it stays, while the tick on the vitamin gives way to
  // the newer "skipped".
  await expect(corrected).toBeVisible();
  await expect(vitamin).toHaveAccessibleName('Vitamin D, skipped, was due at 10:00');
});

test('a press is drawn before the next one can come, also on a slow device', async ({
  signedIn: page,
}) => {
  await page.goto('/water/coffee');
  const cups = page.getByRole('group', { name: 'Coffees' });
  await expect(cups.getByRole('button', { pressed: true })).toHaveCount(2);
  // A slow device takes the next press before it gets to any timer.
  const full = await cups.evaluate(async (group) => {
    const left = () => group.querySelectorAll<HTMLElement>('[aria-pressed=true]');
    // Two cups are full, and pressing the second leaves one.
    left()[1]?.click();
    // Each await of null just lets waiting promise callbacks run. No timer or new task gets a turn
    // in these ten steps, so a redraw put off to a timer would still show two full cups.
    for (let step = 0; step < 10; step += 1) await null;
    return left().length;
  });
  expect(full).toBe(1);

  await page.goto('/medicine');
  for (const name of [/^Cetirizine, due/, 'Hydrocortisone cream 1% 21:00']) {
    const tick = page.getByRole('switch', { name });
    await expect(tick).not.toBeChecked();
    const drawn = await tick.evaluate(async (element: HTMLElement) => {
      element.click();
      for (let step = 0; step < 10; step += 1) await null;
      // The value is read inside the same evaluate call as the click, before the browser does
      // anything else. It is the text of the aria-checked attribute, hence the comparison with
      // 'true' as a string.
      return element.ariaChecked;
    });
    expect(drawn).toBe('true');
  }
});

test('a feeling, a new tag and a new symptom are there at their press, also offline', async ({
  signedIn: page,
}) => {
  await page.goto('/health/feelings');
  const moments = page.getByRole('region', { name: 'Moments' }).getByRole('link');
  const grateful = page.getByRole('main').getByRole('button', { name: 'Grateful' });
  // The set-up is opened from the Feelings page, so that both have been loaded when the network
  // goes and going back works offline.
  await page.getByRole('link', { name: /^Feelings set-up/ }).click();
  await button(page, 'Add a tag').waitFor();
  await goOffline(page);
  await button(page, 'Add a tag').click();
  // The keys go to whatever has the focus. Adding a tag must therefore put the focus in its name
  // and let the typing replace "New tag".
  await page.keyboard.type('Ferry');
  // Nothing is confirmed before leaving: going back must keep the typed name by itself.
  await page.goBack();
  await expect(page.getByRole('link', { name: 'Ferry' })).toBeVisible();
  await page.goBack();
  await expect(grateful).toBeVisible();
  const before = await moments.count();
  await grateful.click();
  await expect(moments).toHaveCount(before + 1);
  await goOnline(page);
  // The same number after the reload means that the feeling was neither lost nor saved a second
  // time.
  await expect(moments).toHaveCount(before + 1);
  const { tags } = await requestElsewhere<FeelingsSetup>(page, 'GET /health/feelings/setup');
  expect(tags.map(({ label }) => label)).toContain('Ferry');
  // A tag still called "New tag" on the server would mean that its adding was sent but its
  // renaming was not.
  expect(tags.map(({ label }) => label)).not.toContain('New tag');

  await page.goto('/symptoms');
  await page.getByLabel('New symptom').waitFor();
  await goOffline(page);
  await page.getByLabel('New symptom').fill('Hiccups');
  await page.keyboard.press('Enter');
  await expect(page.getByText('Hiccups').first()).toBeVisible();
  await goOnline(page);
  await expect(page.getByText('Hiccups').first()).toBeVisible();
});

test('what was added stays on view, though nothing can be read since', async ({
  signedIn: page,
}) => {
  await page.goto('/symptoms');
  await page.getByLabel('New symptom').waitFor();
  // The symptom itself can still be saved, but the day can't be read again afterwards. The
  // returned function ends the failure.
  const mend = await failRequests(page, 'GET /health/days/*', { status: 500 });
  await page.getByLabel('New symptom').fill('Hiccups');
  await page.keyboard.press('Enter');
  await expect(page.getByText(/^Could not load/).first()).toBeVisible();
  await expect(button(page, 'New hiccups')).toBeVisible();
  mend();

  await page.goto(todaysHeadache);
  const used = page.getByRole('button', { name: 'Correct use at 10:30' });
  const use = page
    .getByRole('main')
    .getByRole('button', { name: /Walk by the water/ })
    .first();
  await expect(use).toBeEnabled();
  // The first reads have to be finished, or the failure set up next would hit them instead of
  // those that follow a save.
  await page.waitForLoadState('networkidle');
  await failRequests(page, 'GET /health/**', { status: 500 });
  await use.click();
  await page.getByLabel('Something else', { exact: true }).fill('Mint oil');
  await page.keyboard.press('Enter');
  await expect(page.getByText(/^Could not load/).first()).toBeVisible();
  // One of the two is the walk and the other the mint oil. Both were recorded at 10:30 and neither
  // could be read back.
  await expect(used).toHaveCount(2);
});

test('what was taken for the first time has its time, though the remedies can no longer be read', async ({
  signedIn: page,
}) => {
  await page.goto(todaysHeadache);
  await page.getByLabel('Something else', { exact: true }).fill('Mint oil');
  // The box is filled first and Enter pressed after the failure is in place, so the list of
  // remedies is known from before but can't be read after the save.
  await page.waitForLoadState('networkidle');
  await failRequests(page, 'GET /health/symptoms/*/remedies', { status: 500 });
  await page.keyboard.press('Enter');
  await expect(page.getByText(/^Could not load/).first()).toBeVisible();
  const mint = page.getByRole('listitem').filter({ hasText: 'Mint oil' });
  await expect(mint).toContainText('10:30');
});

test('a new treatment stays on view, though nothing can be read since', async ({
  signedIn: page,
}) => {
  await page.goto(`${eczema}/setup`);
  await button(page, 'Add a treatment').click();
  await page.getByLabel('Action', { exact: true }).fill('Cold milk');
  // The server gets the treatment, but its answer waits until every following read is set to fail.
  // Otherwise a quick read could bring the treatment in and prove nothing.
  const answer = await holdAnswers(page, 'PUT /health/**');
  // The wait is set up before the click and awaited after it, so that a fast request can't slip
  // past.
  const sent = page.waitForRequest(/schedule$/);
  await button(page, 'Done').click();
  await sent;
  await failRequests(page, 'GET /health/**', { status: 500 });
  answer();
  await expect(page.getByText(/^Could not load/).first()).toBeVisible();
  await expect(page.getByRole('button', { name: /^Cold milk/ })).toBeVisible();
});

test('what was used is seen, though the answer tells nothing of it', async ({ signedIn: page }) => {
  await page.route('**/uses?*', async (route, request) => {
    if (request.method() === 'GET') return route.fallback();
    // The use is really recorded, but the page gets an empty object back and has to show what it
    // knows by itself. Reads are passed on unchanged.
    await route.fetch();
    await route.fulfill({ json: {} });
  });
  await page.goto('/medicine');
  await button(page, 'Add Ibuprofen').click();
  const used = button(page, 'Correct use at 10:30');
  await expect(used).toBeVisible();
  await page.goto(todaysHeadache);
  await page.getByLabel('Something else', { exact: true }).fill('Mint oil');
  await page.keyboard.press('Enter');
  // Ibuprofen, added on the medicine screen, and the mint oil both carry the time 10:30 here.
  await expect(used).toHaveCount(2);
});

test('a read that has failed takes nothing off the view while it is tried again', async ({
  signedIn: page,
}) => {
  // Each row names a read, a screen that uses it and a field that must be there even when that
  // read fails.
  const reads = [
    ['GET /health/medicines', headache, 'Something else'],
    ['GET /health/feelings/reminders', '/health/feelings', 'Note on the day'],
    ['GET /health/feelings/latest', '/health/feelings/move', 'Energy'],
  ] as const;
  for (const [read, screen, field] of reads) {
    const answer = await failRequests(page, read, { status: 500 });
    await page.goto(screen);
    await page.getByLabel(field, { exact: true }).waitFor();
    answer();
    // The failure is over, but the next try is held back, so the screen is caught in the middle of
    // reading again.
    const release = await holdRequests(page, read);
    // Cutting off the first four characters, "GET ", leaves the path to look for in the address.
    const again = page.waitForRequest((request) => request.url().includes(read.slice(4)));
    // Whatever is saved reads all anew.
    await page.getByRole('main').getByRole('slider').first().press('ArrowRight');
    await page.keyboard.press('Tab');
    await again;
    await expect(page.getByLabel(field, { exact: true })).toBeVisible();
    // The held read is let go before the next round opens another screen.
    release();
  }
});
