/*
 * Drives the administration page through usage figures, provider keys and models, chat models and
 * account approvals, and checks both what it shows and what it sends. Failures and delays come
 * from the request helpers: each has to be in place before the click whose request it should
 * catch, and most tests later call the function it returned to let things go on.
 * `requestElsewhere` plays a second device that changes the same settings, with the token from the
 * page's local storage. Bodies are collected as requests go out, so lists of them are polled where
 * a save may still be on its way.
 */
import type { Response, Route } from '@playwright/test';
import type { AiAdminSettings } from '#/api/aiAdmin.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  keptSaves,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * The pattern has to match the whole path, so saves of chat models, which go to
 * `/ai/admin/settings/chat-models`, are not among these.
 */
const saves = 'PUT /ai/admin/settings';

test('only administrators have access, and nothing is requested for others', async ({
  signedIn: page,
}) => {
  const reads: string[] = [];
  // Listens before the page is opened, as requests sent while it loads would otherwise go unseen.
  // `/iam/user/me` doesn't match: the second half of the pattern wants a query right after
  // `/iam/user/`.
  page.on('request', (request) => {
    if (/\/ai\/admin\/|\/iam\/user\/\?/.test(request.url())) reads.push(request.url());
  });
  // Only the answer is altered. The account keeps its role on the server, so the refusal has to
  // come from the page itself.
  await page.route('**/iam/user/me', async (route) => {
    const answer = await (await route.fetch()).json();
    await route.fulfill({ json: { data: { ...answer.data, role: 'user' } } });
  });
  await page.goto('/admin');
  await expect(page.getByRole('alert')).toContainText('Admin access required');
  await page.getByRole('button', { name: 'User menu' }).click();
  // Waits for an entry that is there, because the check for the missing one would also pass while
  // the menu is still closed.
  await expect(page.getByRole('menuitem', { name: 'Profile & settings' })).toBeVisible();
  await expect(page.getByRole('menuitem', { name: 'Administration' })).toBeHidden();
  expect(reads).toEqual([]);
});

test('usage is shown for a period, in figures and day by day', async ({ signedIn: page }) => {
  await page.goto('/admin');
  await expect(page).toHaveTitle('Administration — Ostrel');
  const searches = page.getByRole('region', { name: 'Search usage' });
  const chart = searches.getByRole('figure', { name: 'Searches' });
  await expect(chart.getByRole('button')).toHaveCount(30);
  await expect(searches.getByText('Recorded since Dec 10, 2025.')).toBeVisible();
  await expectAccessible(page);

  await page.getByLabel('Usage period').selectOption('Last 7 days');
  await expect(chart.getByRole('button')).toHaveCount(7);
  // One ArrowLeft has to carry the focus from the bar that is pressed at first to the one for Mar
  // 8. The counts are left open, so the sample figures may change.
  const day = chart.getByRole('button', { name: /^Mar 8: \d+ succeeded, \d+ failed$/ });
  await chart.getByRole('button', { pressed: true }).press('ArrowLeft');
  await expect(day).toBeFocused();
  await expect(chart.getByText(/^Mar 8: /)).toBeVisible();
});

test('only the section that failed to load shows an error, and a retry fixes it', async ({
  signedIn: page,
}) => {
  // Other requests still reach the server, which is why the table of token usage has to appear
  // next to the failed section.
  const mend = await failRequests(page, 'GET /ai/admin/storage', { status: 500 });
  await page.goto('/admin');
  const storage = page.getByRole('region', { name: 'Storage' });
  await expect(storage.getByRole('alert')).toContainText('Unable to load storage usage.');
  await expect(page.getByRole('table', { name: 'Token usage by model' })).toBeVisible();
  // Has to come before the click: from here on requests pass through to the server, so the retry
  // gets a real answer.
  mend();
  await storage.getByRole('button', { name: 'Try again' }).click();
  await expect(storage.getByRole('table', { name: 'File storage' })).toContainText('Chat files');

  const refresh = page.getByRole('button', { name: 'Refresh' });
  // The wait starts before the key is pressed, as the answer could otherwise arrive before anyone
  // listens for it.
  await Promise.all([page.waitForResponse('**/ai/admin/storage'), refresh.press('Enter')]);
  await expect(refresh).toBeFocused();
});

test('a phone shows one section at a time @phone', async ({ signedIn: page }) => {
  // The parameter is there to be kept: choosing a section must add to the query, giving
  // `?from=menu&section=token-usage`, and not replace it.
  await page.goto('/admin?from=menu');
  const period = page.getByLabel('Usage period');
  await expect(page.getByRole('region')).toHaveCount(0);
  await expect(period).toBeHidden();
  const sections = page.getByRole('navigation', { name: 'Administration sections' });
  await sections.getByRole('link', { name: 'Token usage' }).click();
  await expect(page).toHaveURL(/\?from=menu&section=token-usage$/);
  await expect(period).toBeVisible();
  // This locator has no name, and Playwright refuses one that matches several elements, so the
  // check also proves that no second section is open.
  await expect(page.getByRole('region')).toHaveAccessibleName('Token usage');
  await expectAccessible(page);

  await page.getByRole('link', { name: 'Administration sections' }).click();
  await sections.getByRole('link', { name: 'Account access' }).click();
  await expect(period).toBeHidden();
  await expect(page.getByRole('button', { name: 'Approve mara' })).toBeVisible();
  await expectAccessible(page);
});

test('a saved key is only sent by the server on request', async ({ signedIn: page, timers }) => {
  const reads: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/settings/keys/')) reads.push(request.url());
  });
  const saved = sentBodies(page, saves);
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/admin');
  // With the timers held, "Saved" can't vanish before it has been seen; it goes when the test lets
  // 2000 ms pass.
  await timers.hold();
  const block = page.getByRole('region', { name: 'DeepSeek settings' });
  const field = block.getByLabel('API key', { exact: true });
  await expect(field).toBeEmpty();
  expect(reads).toEqual([]);

  await block.getByRole('button', { name: 'Copy API key' }).click();
  await expect(block.getByText('Copied')).toBeVisible();
  const sampleKey = await page.evaluate(() => navigator.clipboard.readText());
  expect(sampleKey).toMatch(/^sk-sample/);
  await block.getByRole('button', { name: 'Show API key' }).click();
  await expect(field).toHaveAttribute('type', 'text');
  await expect(field).toHaveValue(sampleKey);
  // Enter in a field that still holds the saved key must not send that key back, which the empty
  // `saved` below confirms.
  await field.press('Enter');
  await block.getByRole('button', { name: 'Hide API key' }).click();
  await expect(field).toHaveAttribute('type', 'password');
  // Copying and showing took one request between them: the key fetched for the first is used again
  // for the second.
  expect(reads).toHaveLength(1);
  expect(saved).toEqual([]);

  await field.fill('sk-another');
  await field.press('Enter');
  await expect(block.getByText('Saved', { exact: true })).toBeVisible();
  // The typed key is dropped once it is saved, so the field is as empty as it was after loading.
  // The focus stays, though, for whoever goes on typing.
  await expect(field).toBeEmpty();
  await expect(field).toBeFocused();
  await timers.pass(2000);
  await expect(block.getByText('Saved', { exact: true })).toBeHidden();

  await block.getByRole('button', { name: 'Remove saved key' }).click();
  // The question opens with the focus on the harmless answer, so pressing Enter twice in a row
  // removes nothing.
  await expect(block.getByRole('button', { name: 'Cancel' })).toBeFocused();
  // Without `exact` the name could also match "Remove saved key", as names are otherwise compared
  // by a part of them.
  await block.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(field).toHaveAttribute('placeholder', 'Enter your DeepSeek API key');
  // The whole list is compared, so it also shows that nothing else was sent. A removal is a flag
  // of its own and not an empty key.
  await expect
    .poll(() => saved)
    .toEqual([{ deepseek_api_key: 'sk-another' }, { remove_deepseek_api_key: true }]);
});

test('a key that could not be removed is not offered again once its question was cancelled', async ({
  signedIn: page,
}) => {
  await page.goto('/admin');
  // The failure is never lifted, so a successful removal can't be what makes the alert go away;
  // only Cancel is left.
  await failRequests(page, saves, { status: 500 });
  const block = page.getByRole('region', { name: 'DeepSeek settings' });
  await block.getByRole('button', { name: 'Remove saved key' }).click();
  await block.getByRole('button', { name: 'Remove', exact: true }).click();
  await expect(block.getByRole('alert')).toBeVisible();
  await block.getByRole('button', { name: 'Cancel' }).click();
  await expect(block.getByRole('alert')).toBeHidden();
});

test('a typed key is also saved by leaving the page, and never kept on the device', async ({
  home,
}) => {
  const saved = sentBodies(home, saves);
  // The held answer keeps the save under way while the device's storage is read. With the save
  // finished there might be nothing left to find, and the check would prove little.
  const answer = await holdAnswers(home, saves);
  await home.getByRole('button', { name: 'User menu' }).click();
  await home.getByRole('menuitem', { name: 'Administration' }).click();
  const block = home.getByRole('region', { name: 'Deepgram settings' });
  await block.getByLabel('API key', { exact: true }).fill('dg-key');
  // No Enter and no click elsewhere comes before this, so leaving alone has to send the key.
  await home.goBack();
  await expect.poll(() => saved).toEqual([{ deepgram_api_key: 'dg-key' }]);
  expect(await keptSaves(home)).not.toContain('dg-key');
  answer();
});

test("a saved key that loads late doesn't replace a typed or a removed one", async ({
  signedIn: page,
  timers,
}) => {
  await page.goto('/admin');
  await timers.hold();
  const block = page.getByRole('region', { name: 'DeepSeek settings' });
  const field = block.getByLabel('API key', { exact: true });
  const show = block.getByRole('button', { name: 'Show API key' });
  // Presses Show, does something else while the key is on its way, then lets it arrive.
  // `aria-disabled` marks the loading: it must still be there before the release, or the answer
  // wouldn't be late, and gone after it, so that the checks that follow see what the answer did.
  const showLate = async (meanwhile: () => Promise<void>) => {
    // The server is asked at the click and only its answer is held. In the second case it
    // therefore still carries the key that is removed meanwhile; a held request would reach the
    // server after the removal.
    const answer = await holdAnswers(page, 'GET /ai/admin/settings/keys/deepseek');
    await show.click();
    await meanwhile();
    await expect(show).toHaveAttribute('aria-disabled', 'true');
    answer();
    await expect(show).not.toHaveAttribute('aria-disabled');
  };

  await showLate(() => field.fill('sk-'));
  await expect(field).toHaveValue('sk-');
  await field.clear();
  await showLate(async () => {
    await block.getByRole('button', { name: 'Remove saved key' }).click();
    await block.getByRole('button', { name: 'Remove', exact: true }).click();
    await expect(block.getByText('Saved', { exact: true })).toBeVisible();
  });
  await expect(field).toBeEmpty();
});

test('a custom model that failed to save can be replaced, and then follows changes made elsewhere', async ({
  signedIn: page,
}) => {
  const saved = sentBodies(page, saves);
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Deepgram settings' });
  await block.getByRole('combobox', { name: 'Model' }).click();
  await page.getByRole('option', { name: 'Custom model…' }).click();
  const own = block.getByLabel('Custom model');
  await expect(own).toHaveAccessibleDescription('Enter a model id.');

  // Without a refusal the helper aborts the request, so this save fails without an answer, as it
  // would on a broken connection.
  const mend = await failRequests(page, saves);
  await own.fill(' nova-4 ');
  await own.press('Enter');
  await expect(block.getByRole('alert')).toContainText(
    'Unable to save settings. Please try again.',
  );
  mend();
  await block.getByRole('combobox', { name: 'Model' }).click();
  // Goes by the body, because an answer to another attempt at nova-4 would come from the same URL.
  // `postData` is null for a request without a body, which then doesn't count.
  const isSaved = (answer: Response) => answer.request().postData()?.includes('nova-3') ?? false;
  await Promise.all([
    page.waitForResponse(isSaved),
    page.getByRole('option', { name: /^nova-3 ?Best accuracy/ }).click(),
  ]);
  await expect(block.getByRole('alert')).toBeHidden();
  // Requests are recorded when they are sent, so the failed one is the first, with ` nova-4 `
  // trimmed to `nova-4`. Comparing only the first and the last leaves open how often it was tried
  // in between.
  await expect.poll(() => saved[0]).toEqual({ deepgram_model: 'nova-4' });
  await expect.poll(() => saved.at(-1)).toEqual({ deepgram_model: 'nova-3' });

  // From then on the field follows what is set elsewhere.
  await requestElsewhere(page, saves, { deepgram_model: 'nova-5' });
  await page.getByRole('button', { name: 'Refresh' }).click();
  // A locator looks its element up anew, so `own` finds the custom field even if it was gone while
  // nova-3 was chosen.
  await expect(own).toHaveValue('nova-5');
});

test('a model that was chosen without a network replaces one that was set elsewhere only if asked to', async ({
  signedIn: page,
}) => {
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Deepgram settings' });
  await block.getByRole('combobox', { name: 'Model' }).click();
  // The list is opened before the network goes, so only the choice itself is made offline.
  await page.context().setOffline(true);
  await page.getByRole('option', { name: /^nova-2/ }).click();
  // `page.request` doesn't use the browser's network, so this reaches the server while the page is
  // offline. The server then holds nova-4 when the page comes back with nova-2.
  await requestElsewhere(page, saves, { deepgram_model: 'nova-4' });
  await page.context().setOffline(false);
  await expect(block.getByRole('alert')).toContainText('This was changed somewhere else too.');
  const model = async () => {
    const settings = await requestElsewhere<AiAdminSettings>(page, '/ai/admin/settings');
    return settings.deepgram_model;
  };
  // Leaving the field or the page is no answer.
  await page.getByRole('link', { name: 'Home' }).first().click();
  const again = page.getByRole('button', { name: 'Retry' });
  await expect(again).toBeVisible();
  // Read from the server and not from the page: nova-2 must still be waiting for an answer, and
  // only the click on Retry may send it over nova-4.
  expect(await model()).toBe('nova-4');
  await again.click();
  await expect.poll(model).toBe('nova-2');
});

test('a search provider that needs a key is saved together with it', async ({
  signedIn: page,
  timers,
}) => {
  const saved = sentBodies(page, saves);
  await page.goto('/admin');
  await timers.hold();
  const block = page.getByRole('region', { name: 'Web search settings' });
  const provider = block.getByLabel('Search provider');
  // Neither Brave nor Mojeek is sent when it is chosen, as the list at the end shows. Mojeek goes
  // out with its key in one body, while Yahoo, which asks for none, is sent at once.
  await provider.selectOption('Brave');
  await expect(block.getByText('Brave needs an API key configured on the server.')).toBeVisible();
  await provider.selectOption('Mojeek');
  await expect(block.getByText('Add a Mojeek API key to use Mojeek.')).toBeVisible();
  await block.getByLabel('API key', { exact: true }).fill('mj-key');
  // Moves the focus out of the key field, which is what saves the key.
  await provider.focus();
  await expect(block.getByText('Saved', { exact: true })).toBeVisible();
  await expect(block.getByText('Add a Mojeek API key to use Mojeek.')).toBeHidden();
  await provider.selectOption('Yahoo');
  await expect
    .poll(() => saved)
    .toEqual([
      { mojeek_api_key: 'mj-key', search_provider: 'mojeek' },
      { search_provider: 'yahoo' },
    ]);
});

test('a key that is tried again leaves the search provider as it was chosen since', async ({
  signedIn: page,
}) => {
  const mend = await failRequests(page, saves, { status: 500 });
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Web search settings' });
  const provider = block.getByLabel('Search provider');
  await provider.selectOption('Mojeek');
  await block.getByLabel('API key', { exact: true }).fill('mj-key');
  await provider.focus();
  await expect(block.getByRole('alert')).toBeVisible();
  mend();
  await provider.selectOption('Yahoo');
  // The save that failed was made while Mojeek was chosen. Repeating it as it was would switch the
  // provider back from Yahoo.
  await page.getByRole('button', { name: 'Retry' }).click();
  const settings = () => requestElsewhere<AiAdminSettings>(page, '/ai/admin/settings');
  // The flag tells that the retried key has arrived. Looking at the provider any sooner would
  // prove nothing about the retry.
  await expect.poll(async () => (await settings()).mojeek_stored_key).toBe(true);
  expect((await settings()).search_provider).toBe('yahoo');
});

test('chat models are edited together, and edits survive a renewed token', async ({
  signedIn: page,
}) => {
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Chat models' });
  const save = block.getByRole('button', { name: 'Save chat models' });
  // The default model can't be switched off, and one that is off can't become the default. Ostrel
  // Fast is the default at first, so Ostrel Deep has to take over before the switch works.
  await expect(block.getByRole('switch', { name: 'Enable Ostrel Fast' })).toBeDisabled();
  await block.getByRole('radio', { name: 'Make Ostrel Deep default' }).check();
  await block.getByRole('switch', { name: 'Enable Ostrel Fast' }).click();
  await expect(block.getByRole('radio', { name: 'Make Ostrel Fast default' })).toBeDisabled();
  await block.getByRole('button', { name: 'Add model' }).click();
  // Typed without choosing a field, so "Add model" itself has to move the focus into the new
  // entry.
  await page.keyboard.type('Owl');
  const label = block.getByLabel('Display label for Owl', { exact: true });
  await label.fill('');
  await expect(save).toBeDisabled();
  // Found by its position, as the field's label follows its text: once it is cleared, "Display
  // label for Owl" no longer names it.
  await block.getByRole('listitem').last().getByRole('textbox').fill('Night owl');

  const token = () => page.evaluate(() => localStorage.getItem('ostrel-auth-token'));
  const before = await token();
  // Refuses one request for the settings, which makes the page renew its token. The glob ends at
  // `settings`, so the requests for chat models and keys are not touched.
  await page.route('**/ai/admin/settings', (route) => route.fulfill({ status: 401, json: {} }), {
    times: 1,
  });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await expect.poll(token).not.toBe(before);
  // The button is enabled again when loading is over. Checked earlier, the edit could still be
  // overwritten by the list that comes in.
  await expect(page.getByRole('button', { name: 'Refresh', exact: true })).toBeEnabled();
  await expect(block.getByLabel('Display label for Night owl')).toHaveValue('Night owl');

  // Stays in force to the end, so "Chat models saved." can't rest on an answer to the PUT, though
  // the server has carried it out.
  await loseAnswers(page, 'PUT /ai/admin/settings/chat-models');
  await save.click();
  await expect(block.getByText('Chat models saved.')).toBeVisible();
  await expect(block.getByLabel('Display label for Night owl')).toBeVisible();
  await page.reload();
  await expect(block.getByRole('radio', { name: 'Make Ostrel Deep default' })).toBeChecked();
  // Two models and the added one: a save that was repeated for want of an answer must not add the
  // new model twice.
  await expect(block.getByRole('listitem')).toHaveCount(3);
});

test('changes to chat models are applied to the newest list, and an older response undoes nothing', async ({
  signedIn: page,
}) => {
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Chat models' });
  const label = block.getByLabel('Display label for').first();
  await expect(label).toHaveValue('Ostrel Fast');
  const path = '/ai/admin/settings/chat-models';
  let answer = () => {};
  // Fetches the list at once but hands it over only when `answer` is called, by which time it is
  // out of date.
  const readBefore = async (route: Route) => {
    const response = await route.fetch();
    await new Promise<void>((goOn) => {
      answer = goOn;
    });
    // The page may have given up this request by then, and fulfilling it would throw.
    await route.fulfill({ response }).catch(() => {});
  };
  // Holds just the read that Refresh starts. Later requests of the page pass, and those of
  // `requestElsewhere` don't go through page routes at all.
  await page.route(`**${path}`, readBefore, { times: 1 });
  await page.getByRole('button', { name: 'Refresh' }).click();
  await label.fill('Quick');
  const [fast, deep] = await requestElsewhere<object[]>(page, `GET ${path}`);
  const models = [fast, { ...deep, label: 'Renamed elsewhere' }];
  await requestElsewhere(page, `PUT ${path}`, { models });
  // The page still edits the list from before the rename. Its save must change the first label to
  // "Quick" without undoing the second, so both are checked below.
  await block.getByRole('button', { name: 'Save chat models' }).click();
  await expect(block.getByText('Chat models saved.')).toBeVisible();
  answer();
  await expect(page.getByRole('button', { name: 'Refresh', exact: true })).toBeEnabled();
  await expect(label).toHaveValue('Quick');
  await expect(block.getByLabel('Display label for').nth(1)).toHaveValue('Renamed elsewhere');
});

test('a new account is approved', async ({ signedIn: page }) => {
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Account access' });
  const row = block.getByRole('row', { name: /^mara/ });
  await expect(row).toContainText('Pending approval');
  // Fails once, so the second click on the same button reaches the server.
  await page.route('**/approve', (route) => route.fulfill({ status: 500 }), { times: 1 });
  await row.getByRole('button').click();
  await expect(block.getByRole('alert')).toHaveText(
    'Could not approve this user. Please try again.',
  );
  const next = block.getByRole('button', { name: 'Approve tobias' });
  // Measured while the error is shown and compared after the approval: neither the change of
  // message nor the button that goes away may shift the next row.
  const place = await next.boundingBox();
  await row.getByRole('button').click();
  await expect(block.getByText('mara is approved and can now sign in.')).toBeVisible();
  await expect(row).toContainText('Approved');
  expect(await next.boundingBox()).toEqual(place);
  await expect(block.getByText('Page 1 · 3 users')).toBeVisible();
  await expect(block.getByRole('button', { name: 'Next' })).toBeDisabled();
});

test('an account stays pressed until it is approved, though another one was pressed since', async ({
  signedIn: page,
}) => {
  await page.goto('/admin');
  // The `*` stands for one segment, so the approvals of both accounts are held, and the first must
  // stay disabled while the second waits too.
  const answer = await holdRequests(page, 'POST /iam/user/*/approve');
  const first = page.getByRole('button', { name: 'Approve mara' });
  await first.click();
  await page.getByRole('button', { name: 'Approve tobias' }).click();
  await expect(first).toBeDisabled();
  answer();
  await expect(first).toBeHidden();
});

test('a page of users that failed to load has a way back', async ({ signedIn: page }) => {
  await page.route('**/iam/user/?*', async (route) => {
    // Requests count pages from 0 and the screen from 1, so 1 here is "Page 2" there. Without the
    // parameter, `Number(null)` gives 0, the first page.
    const page = Number(new URL(route.request().url()).searchParams.get('page'));
    if (page > 0) return route.abort();
    const answer = await (await route.fetch()).json();
    // Keeps the real users and raises only the total, so that there is a next page to go to.
    await route.fulfill({ json: { data: { ...answer.data, total: 26 } } });
  });
  await page.goto('/admin');
  const block = page.getByRole('region', { name: 'Account access' });
  await block.getByRole('button', { name: 'Next' }).click();
  await expect(block.getByRole('alert')).toContainText('Unable to load users.');
  // `exact` wants the number alone: with no answer for this page, no count of users follows it.
  await expect(block.getByText('Page 2', { exact: true })).toBeVisible();
  await block.getByRole('button', { name: 'Previous' }).click();
  await expect(block.getByRole('row', { name: /^mara/ })).toBeVisible();
  await expect(block.getByText('Page 1 · 26 users')).toBeVisible();
});
