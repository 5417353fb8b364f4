/*
 * Checks that nothing passes from one user to the next within the same page: services, tray timer,
 * shown data, typed text and unanswered requests. The tests begin as the sample user, end that
 * sign-in and continue as a newcomer; two of them then return to the first user, whose unfinished
 * work must have been kept. changeUser runs a check between the two users, so that what has to
 * stop is seen stopped before a new sign-in can start it again. Where memory has to survive, pages
 * are changed by the shell's open-path message, because page.goto would load everything anew.
 */
import type { Page } from '@playwright/test';
import { addNewcomer } from '../newcomer.js';
import { holdRequests, sentBodies } from '../requests.ts';
import { askedOf, expect, test } from '../standIns.ts';

/** In the same page: a reload would clear everything in memory anyway. */
async function changeUser(page: Page, server: string, whileSignedOut: () => Promise<void>) {
  // Added before the sign-out, so that only the given check runs between the two users.
  const newcomer = await addNewcomer(server);
  await signOut(page);
  await whileSignedOut();
  await signInAs(page, newcomer);
}

async function signOut(page: Page) {
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await expect(page).toHaveURL('/login');
}

async function signInAs(page: Page, { login, password }: { login: string; password: string }) {
  await page.getByLabel('Username').fill(login);
  await page.getByLabel('Password', { exact: true }).fill(password);
  await page.getByRole('button', { name: 'Sign In' }).click();
  // The sign-in has to lead to the start page, not back to where the previous user was.
  await expect(page).toHaveURL('/');
}

test('the phone’s services stop at sign-out, and start again for the next user @phone', async ({
  page,
  server,
  openShell,
}) => {
  // Lists the services that have a device, with its fields. Those without one become an empty
  // array, which flatMap drops. Sorting by name lets the tests compare with a fixed list, in
  // whatever order the services started.
  const accounts = () =>
    page.evaluate(() =>
      Object.entries(window.standIn?.state.services ?? {})
        .flatMap(([name, device]) => (device && 'deviceId' in device ? { name, ...device } : []))
        .toSorted((one, other) => one.name.localeCompare(other.name)),
    );
  const running = async () => (await accounts()).map(({ name }) => name);
  const watchReads = async () => (await askedOf(page, 'OstrelHealthData.read')).length;

  await openShell('phone', '/medicine/reminders', { healthKinds: ['steps'] });
  await page.getByRole('switch', { name: 'Remind me on this phone' }).click();
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Profile & settings' }).click();
  await page.getByRole('link', { name: 'This phone' }).click();
  const switches = page.getByRole('switch');
  await expect(switches.first()).toHaveAccessibleName('Appointment reminders');
  await expect(switches.last()).toHaveAccessibleName('Feelings reminders');
  await switches.first().click();
  await expect
    .poll(running)
    .toEqual(['appointmentReminders', 'feelingsPhone', 'healthNudges', 'medicineReminders']);
  await expect.poll(watchReads).toBe(1);
  // Kept from the first user, to compare the accounts of services that start again under the same
  // name.
  const before = await accounts();

  await changeUser(page, server, () => expect.poll(running).toEqual([]));
  // Those with a switch wait for the next user to turn it on.
  await expect.poll(running).toEqual(['feelingsPhone', 'healthNudges']);
  for (const device of await accounts()) {
    const last = before.find(({ name }) => name === device.name);
    // The check that follows would also pass if there were no account at all, so it has to be
    // shown first that there is one.
    expect(device).toHaveProperty('account');
    expect(device).not.toHaveProperty('account', last && 'account' in last && last.account);
  }
  // The count goes on through the change of user, since the page isn't reloaded: one read for the
  // first user and one more for the next.
  await expect.poll(watchReads).toBe(2);
});

/** Each page with a text that only the sample user has there. */
const places = {
  '/notes': 'The move',
  '/chat': 'Two receipts',
  '/journal': 'Fog over the harbour',
  '/grocery/recipes': 'Spinach and feta omelette',
  '/shopping': 'Floor lamp',
  '/watch': 'Harbour Lights',
  '/jobs': 'Pulsgarten',
  '/exercise': 'Upper body',
  '/symptoms': 'Eczema',
  '/medicine': 'Ibuprofen',
  '/time/day': 'Work › Mail',
  '/wallet': 'Everyday',
  '/issues': 'Harbour flat',
};

test('nothing of one user is shown to the next, in any app or in the tray', async ({
  page,
  server,
  openShell,
}) => {
  // Changes the page without a reload, so whatever the apps keep in memory is still there for the
  // next user.
  const open = (path: string) => page.evaluate((to) => window.standIn?.tell('open-path', to), path);
  const main = page.getByRole('main');
  const sidebar = page.getByRole('complementary', { name: 'Sidebar' });
  const trayTimer = () => page.evaluate(() => window.standIn?.state.trayTimer?.label);
  const boxes = {
    '/chat': main.getByPlaceholder('Ask Ostrel anything'),
    '/journal?mode=write': main.getByRole('textbox', { name: "What's on your mind?" }),
  };

  await openShell('desktop', '/time');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  await page.getByLabel('Category').selectOption('Work › Mail');
  await page.getByRole('button', { name: 'Start', exact: true }).click();
  await expect.poll(trayTimer).toBe('Work › Mail');
  // Opens a result from the search. At the end the search must start with 'New chat', and this
  // title is among the texts that must not appear.
  await page.keyboard.press('Control+k');
  await page.getByRole('combobox', { name: 'Search Ostrel' }).fill('van quotes');
  await page.getByRole('option', { name: /^Van quotes/ }).click();
  // Fills the memory of each app, and shows that the texts looked for later are really on these
  // pages. A wrong text here would make the later search pass for nothing.
  for (const [path, text] of Object.entries(places)) {
    await open(path);
    await expect(page.locator('body')).toContainText(text);
  }
  for (const [path, box] of Object.entries(boxes)) {
    await open(path);
    await expect(page).toHaveURL(path);
    await box.fill('Not for the next one');
  }

  await changeUser(page, server, () => expect.poll(trayTimer).toBe(undefined));
  // Leftovers would only be visible until the next user's answer arrives.
  const theirs = [...Object.values(places), 'Van quotes', 'Not for the next one'];
  // The set stays in the page and the test holds a handle to it, so the observer can go on adding
  // while pages change. A reload would lose both.
  const shown = await page.evaluateHandle((texts) => {
    const found = new Set<string>();
    new MutationObserver(() => {
      // What is typed into an input is not part of textContent, and the title is outside the body,
      // so both are read separately.
      const values = [...document.querySelectorAll('input')].map(({ value }) => value);
      const all = [document.title, document.body.textContent, ...values].join(' ');
      // The path is stored with the text, so a failure tells on which page it was seen.
      for (const text of texts) if (all.includes(text)) found.add(`${location.pathname}: ${text}`);
    }).observe(document.body, { childList: true, characterData: true, subtree: true });
    return found;
  }, theirs);
  for (const [path, box] of Object.entries(boxes)) {
    await open(path);
    await expect(page).toHaveURL(path);
    await expect(box).toHaveValue('');
  }
  for (const path of Object.keys(places)) {
    await open(path);
    // Waits until the page is the current one and has finished loading. Moving on sooner could
    // leave a page before it had shown a leftover.
    await expect(sidebar.locator(`a[aria-current][href="${path}"]`).first()).toBeVisible();
    await expect(main).not.toContainText('Loading');
  }
  await page.keyboard.press('Control+k');
  await expect(page.getByRole('option').first()).toHaveText('New chat');
  // Read last, so that it covers each page visited and the search opened just now.
  expect(await shown.evaluate((found) => [...found])).toEqual([]);
  expect(await trayTimer()).toBe(undefined);
});

test('what was typed until the sign-in ended is saved when its user is back, and not as the next one', async ({
  signedIn: page,
  server,
  timers,
}) => {
  const newcomer = await addNewcomer(server);
  const sent = sentBodies(page, 'PUT /jobs/profile');
  await page.goto('/jobs/looking-for');
  const summary = page.getByLabel('Summary');
  await expect(summary).not.toHaveValue('');
  // With the clock held, a delayed save of the text can't run before the sign-in has ended.
  await timers.hold();
  await summary.fill('Boats, not cars');
  // Another page of the same origin clears the storage. Browsers report such a change to the other
  // pages, so the first one loses its sign-in without a press on 'Sign out'.
  const other = await page.context().newPage();
  await other.goto('/privacypolicy.html');
  await other.evaluate(() => localStorage.clear());
  await expect(page).toHaveURL('/login');
  // From here a delayed save could run, with nobody signed in.
  await timers.release();

  await signInAs(page, newcomer);
  await page.goto('/jobs/looking-for');
  await expect(summary).toHaveValue('');
  await signOut(page);
  expect(sent).toEqual([]);

  await signInAs(page, { login: 'demo', password: 'demo' });
  // The form isn't opened again: signing in is enough for the text to be sent.
  await expect.poll(() => sent).toEqual([expect.objectContaining({ summary: 'Boats, not cars' })]);
});

test('what is in a form or not answered yet waits for its user, and never becomes the next one’s', async ({
  page,
  server,
  openShell,
}) => {
  const open = () => page.evaluate(() => window.standIn?.tell('open-path', '/jobs/looking-for'));
  const box = page.getByLabel('Add a correction');

  await openShell('desktop', '/jobs/looking-for');
  // Keeps the request open, so the user leaves while it has neither succeeded nor failed. Its body
  // is counted as sent all the same.
  const release = await holdRequests(page, 'POST /jobs/profile/corrections');
  const sent = sentBodies(page, 'POST /jobs/profile/corrections');
  await box.fill('Not answered');
  await box.press('Enter');
  await expect.poll(() => sent).toHaveLength(1);
  await box.fill('Only typed');

  await changeUser(page, server, async () => {});
  await open();
  await expect(box).toHaveValue('');
  await signOut(page);
  // Still the one request from before: it was not sent again as the newcomer.
  expect(sent).toHaveLength(1);
  // Let go between the two users, so the late answer arrives when nobody is signed in.
  release();

  await signInAs(page, { login: 'demo', password: 'demo' });
  await open();
  await expect(box).toHaveValue('Only typed');
  const corrections = page.getByRole('region', { name: 'Corrections' });
  // Exactly one: the correction must neither be lost nor appear twice, once as waiting and once as
  // stored.
  await expect(corrections.getByText('Not answered')).toHaveCount(1);
});
