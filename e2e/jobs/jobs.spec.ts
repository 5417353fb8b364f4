/*
 * Drives the jobs screens through a real browser and checks both what they show and what is stored
 * behind them. A test finds its controls by role, label or text, acts on them, and then often asks
 * for the stored state with requestElsewhere, so a screen that only looks right does not pass.
 * Many tests disturb the traffic in between: a helper is set up for one method and path before the
 * action it should affect, and the function it hands back ends the disturbance, while setOffline
 * cuts the network for the whole browser context. The order of those calls is the scenario itself,
 * so moving one usually changes what a test proves.
 */
import type { Page } from '@playwright/test';
import type { JobRole, JobRule, JobsProfile } from '#/apps/jobs/records.ts';
import { openNewChat, send } from '../chat/composing.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { askedOf, expect, letFail, test } from '../standIns.ts';
import { expectAccessible } from '../test.ts';

/**
 * With exact, the whole name has to match, including its case. Playwright refuses to act on a
 * locator that finds several elements, so a loose "Close" would be ambiguous beside "Close
 * application".
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true });

test('a newcomer goes from an advert to its application', async ({ newcomer: page }) => {
  const main = page.getByRole('main');
  // Runs twice, after the advert is saved and after the application is prepared. It waits for the
  // reply first, as the link to the role is expected in there.
  const openRoleFromReply = async () => {
    await expect(main).toContainText('A script wrote this reply');
    // By its address: a new chat's page lists the earlier chat about this role.
    await main.locator('a[href^="/jobs/roles/"]', { hasText: 'Web developer' }).click();
  };
  await page.goto('/jobs');
  await main.getByRole('searchbox').fill('https://harbourlight.example/jobs/web-developer');
  await link(page, 'Save this advert').click();
  await openRoleFromReply();
  await link(page, 'Prepare it in chat').click();
  // The chat opens with the request already written but not sent, hence the Enter that follows.
  // The pattern is tied only to the start, so the draft may go on with anything.
  await expect(main.getByRole('textbox')).toHaveValue(/^Prepare the application for Web developer/);
  await main.getByRole('textbox').press('Enter');
  await openRoleFromReply();
  await link(page, 'Apply →').click();
  // Waiting for the button to be enabled lets the page settle, so the accessibility check doesn't
  // judge a half-loaded one.
  await expect(button(page, 'Open the form')).toBeEnabled();
  await expectAccessible(page);
});

test('notes are saved to the role they were typed for, and a step is saved before it is done', async ({
  signedIn: page,
  timers,
}) => {
  await page.goto('/jobs');
  await link(page, 'Open Typewick page').click();
  await page.getByText('Notes and advert text').click();
  // Keeps the last segment of the address as the role's id. It has to be read now, since
  // page.url() belongs to another role by the time the notes are checked.
  const typedFor = page.url().split('/').at(-1);
  // Going to the second role through the search puts both roles into the browser's history. goBack
  // then leads to Typewick and goForward to Pulsgarten without loading the app anew.
  await page.getByRole('button', { name: /^Search or jump/ }).click();
  await page.getByRole('combobox').fill('Pulsgarten');
  await page.getByRole('option', { name: /^Senior front-end engineer/ }).click();
  await expect(link(page, 'Pulsgarten')).toBeVisible();
  await page.goBack();
  await expect(link(page, 'Typewick')).toBeVisible();
  await page.getByText('Notes and advert text').click();
  const notes = page.getByRole('main').getByLabel('Notes', { exact: true });
  // The timers are held before the text is typed and released only when the other role is open. A
  // save that waits for a timer therefore comes due on the wrong page, which is the moment when it
  // could pick up the wrong id.
  await timers.hold();
  await notes.fill('Ask about the editor');
  await page.goForward();
  await timers.release();
  // Both checks are needed: the role that is open now must not show the text, and the one it was
  // typed for must have it in store.
  await expect(notes).toHaveValue('');
  await expect
    .poll(() => requestElsewhere<JobRole>(page, `GET /jobs/jobs/${typedFor}`))
    .toMatchObject({ notes: 'Ask about the editor' });

  await button(page, 'Change stage').click();
  await page.getByText('Change the day or step').click();
  // What the page still loads has to be finished before the network goes, or its failed reads
  // would mix with the behaviour under test.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await page.getByRole('textbox', { name: 'Next step' }).fill('Ring Mara');
  await page.getByLabel('Day', { exact: true }).fill('2026-03-20');
  // The press ends the field, and so changes what is above the button before it is over.
  await button(page, 'Done').click({ delay: 100 });
  await page.context().setOffline(false);
  // The prompt for a next step shows that "Done" was carried out. That the timeline then names
  // "Ring Mara" shows that the typed text was stored first; the other way round, the earlier step
  // would have been recorded as done.
  await expect(page.getByText('Choose your next step')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('region', { name: 'Timeline' })).toContainText('Done: Ring Mara');
});

test('a step that was done without a network is in the timeline, though the next one was typed after it', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs');
  await link(page, 'Open Typewick page').click();
  await button(page, 'Change stage').click();
  await page.getByText('Change the day or step').click();
  const step = page.getByRole('textbox', { name: 'Next step' });
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await step.fill('Ring Mara');
  await button(page, 'Done').click();
  // The same field now holds another text while "Done" still waits for the network. If the waiting
  // changes were merged into the latest text, the timeline would read "Done: Send the portfolio"
  // instead of "Done: Ring Mara".
  await step.fill('Send the portfolio');
  await step.blur();
  await page.context().setOffline(false);
  await page.keyboard.press('Escape');
  await expect(page.getByRole('region', { name: 'Timeline' })).toContainText('Done: Ring Mara');
});

test('a role that is selected offline stays pressed on every screen, and is moved once the network is back', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/new');
  await button(page, 'Read verdict for Gridlark').click();
  const open = page.getByRole('link', { name: 'Open the role →' });
  // getAttribute can give null, which is why the id is taken with an optional chain further down.
  // A missing address would ask for a role called "undefined", and the poll would fail.
  const role = await open.getAttribute('href');
  await page.waitForLoadState('networkidle');
  const figures = page.getByRole('region', { name: 'Roles · last 30 days' });
  // Taken while the network is still there, to compare with later. The figures must not count a
  // choice that hasn't reached the server.
  const before = await figures.innerText();
  await page.context().setOffline(true);
  await button(page, 'Go for it').click();
  await expect(page.getByText('You are offline.')).toBeVisible();
  await expect(button(page, 'Pass')).toBeDisabled();
  // The snapshot came from innerText, which follows the rendered layout, while toHaveText reads
  // textContent unless told otherwise. Without the option, the two could differ though nothing had
  // changed on the screen.
  await expect(figures).toHaveText(before, { useInnerText: true });
  // The waiting choice can't live in the screen where it was made: the dialog on the role's own
  // page has to show both buttons as disabled too.
  await open.click();
  await button(page, 'Change stage').click();
  await expect(button(page, 'Go for it')).toBeDisabled();
  await expect(button(page, 'Pass')).toBeDisabled();
  await page.context().setOffline(false);
  await expect
    .poll(() => requestElsewhere<JobRole>(page, `GET /jobs/jobs/${role?.split('/').at(-1)}`))
    .toMatchObject({ stage: 'shortlisted' });

  // A step that could not be read again is no change from elsewhere.
  const mend = await failRequests(page, 'GET /jobs/**', { status: 500 });
  // Only reads fail here, so this step itself is stored. The next button has to appear without the
  // role having been read again.
  await button(page, 'I sent it').click();
  await expect(button(page, 'Move to screening')).toBeVisible();
  await page.context().setOffline(true);
  // The reads are mended while the network is still off. Once it is back, the waiting press can be
  // compared with a fresh copy of the role, and its own earlier step must not be taken for
  // somebody else's change.
  mend();
  await button(page, 'Move to screening').click();
  await page.context().setOffline(false);
  await expect(button(page, 'Move to interviewing')).toBeVisible();

  // The day of the last step is not the one on which it was closed.
  await failRequests(page, 'GET /jobs/**', { status: 500 });
  await button(page, 'Close application').click();
  const closing = page.getByRole('form', { name: 'Close application' });
  // Searched inside the form and by its exact name, so that the button that opened the form can't
  // be pressed again.
  await closing.getByRole('button', { name: 'Close', exact: true }).click();
  await expect(page.getByRole('dialog').getByText('Not selected', { exact: true })).toBeVisible();
});

test('what is typed without a network after a step was snoozed, or came with a new stage, is saved', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs');
  await link(page, 'Open Quayline page').click();
  await button(page, 'Change stage').click();
  await page.getByText('Change the day or step').click();
  await page.waitForLoadState('networkidle');
  // "as const" keeps the type as a path that starts with /jobs/jobs/ instead of widening it to any
  // string, so it still fits where a request is put together from a method and a path.
  const role = `/jobs/jobs/${page.url().split('/').at(-1)}` as const;
  // Each round presses a button and types into a field while offline, then lets both changes go
  // out together. In the first, the typed day has to win over the day that snoozing sets. In the
  // second, the stage and the typed step must both arrive: stage "applied" with "Ring Mara". The
  // rounds share one role and one open dialog, so their order counts.
  for (const [press, field, typed, saved] of [
    ['Snooze 3 days', 'Day', '2026-03-20', { next_action_due: '2026-03-20' }],
    ['I sent it', 'Next step', 'Ring Mara', { stage: 'applied', next_action: 'Ring Mara' }],
  ] as const) {
    await page.context().setOffline(true);
    await button(page, press).click();
    await page.getByRole('textbox', { name: field, exact: true }).fill(typed);
    // fill only enters the text and doesn't leave the field. Tab ends the edit before the network
    // returns.
    await page.keyboard.press('Tab');
    await page.context().setOffline(false);
    await expect.poll(() => requestElsewhere<JobRole>(page, `GET ${role}`)).toMatchObject(saved);
  }
});

test('a role that was passed without a network is not passed if it was selected somewhere else since', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/new');
  await button(page, 'Read verdict for Gridlark').click();
  const address = await page.getByRole('link', { name: 'Open the role →' }).getAttribute('href');
  const role = `/jobs/jobs/${address?.split('/').at(-1)}` as const;
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await button(page, 'Pass').click();
  await expect(button(page, 'Pass')).toBeDisabled();
  const on = { on: '2026-03-09', tz: 'Europe/Berlin' };
  // This goes through although the page is offline, as a change from another device would. It has
  // to happen before the network returns; otherwise the waiting "Pass" would be sent first and
  // there would be no conflict.
  await requestElsewhere(page, `POST ${role}/stage`, { to_stage: 'shortlisted', ...on });
  await page.context().setOffline(false);
  const question = page.getByText(/This role was changed since/);
  await expect(question).toBeVisible();
  // The question alone doesn't prove that nothing was sent, so the stored role is checked as well:
  // it still counts as one that is being gone for.
  expect(await requestElsewhere(page, `GET ${role}`)).toMatchObject({ standing: 'going_for' });

  // Passed there too, it has what was wished here.
  await requestElsewhere(page, `POST ${role}/dismiss`, on);
  await button(page, 'Retry').click();
  await expect(question).toBeHidden();
});

test('a role is selected and moved through its stages; a failure is shown in the dialog', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/new');
  await button(page, 'Read verdict for Gridlark').click();
  const box = page.getByRole('main').getByRole('searchbox');
  await box.fill('Gridlark');
  await expect(page.getByText('1 role · 1 company · Passed roles too')).toBeVisible();
  await box.fill('');
  await page.getByRole('link', { name: 'Open the role →' }).click();
  await button(page, 'Change stage').click();
  // Each step is pressed three times, twice in quick succession and once after a second, but may
  // move the role only once. Two rounds therefore end at "Move to screening"; a press that counted
  // twice would have carried the role past it.
  for (const step of ['Go for it', 'I sent it']) {
    const move = page.getByRole('dialog').getByRole('button', { name: step });
    await move.dblclick();
    // An impatient press does not find the next step in its place.
    await page.waitForTimeout(1000);
    // force skips Playwright's wait for the button to be enabled, so the press is made even on a
    // disabled one.
    await move.click({ force: true });
  }
  await expect(button(page, 'Move to screening')).toBeVisible();
  await button(page, 'Close application').click();
  // A change made on another device in the meantime doesn't mean that the role was closed.
  await requestElsewhere(page, `PATCH /jobs/jobs/${page.url().split('/').at(-1)}/application`, {
    next_action: 'Ring Mara',
  });
  // The pattern covers only closing. Other requests about the role keep working, so the message in
  // the dialog can only be about this action.
  const mend = await failRequests(page, 'POST /jobs/jobs/*/close');
  await page.getByRole('form').getByRole('button', { name: 'Close' }).click();
  await expect(page.getByRole('dialog')).toContainText('Could not save the action.');
  mend();
  await button(page, 'Retry').click();
  await expect(button(page, 'Reopen')).toBeVisible();
  await expectAccessible(page);
});

test('the CV is previewed, waits for the network, and is saved before the mail opens', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs');
  await page.getByRole('link', { name: 'Open Quayline page' }).click();
  await page.getByRole('link', { name: 'Apply →' }).click();
  await button(page, 'Open Tailored for this role').click();
  await button(page, 'Next page').click();
  await expect(page.getByRole('img', { name: 'Page 2' })).toBeVisible();
  await button(page, 'Back').click();
  const file = { name: 'Mine.doc', mimeType: 'application/msword', buffer: Buffer.from('CV') };
  await page.getByLabel('Upload your CV').setInputFiles(file);
  // "Sending" marks the file that goes out with the application. Each new upload has to take the
  // mark over, also before the network has accepted it.
  await expect(button(page, 'Open Mine.doc')).toContainText('Sending · Your upload · Word');
  // By the server's clock, which is ahead, it is newer than what is chosen next.
  await link(page, 'Download Mine.doc').waitFor();
  await page.context().setOffline(true);
  await page.getByLabel('Upload your CV').setInputFiles({ ...file, name: 'From a train.doc' });
  await expect(button(page, 'Open From a train.doc')).toContainText('Sending · Your upload · Word');
  await page.context().setOffline(false);
  await link(page, 'Download From a train.doc').waitFor();
  // The function that would release the upload is not kept, so "Late.doc" stays on its way until
  // the test ends. The file that is saved at the end can't depend on a finished upload.
  await holdRequests(page, 'POST /ai/chat/files');
  await page.getByLabel('Upload your CV').setInputFiles({ ...file, name: 'Late.doc' });
  await expect(button(page, 'Open Late.doc')).toContainText('Sending · Your upload · Word');
  // The wait starts before the press and is awaited after it. Begun later, it could miss a
  // download that starts at once.
  const download = page.waitForEvent('download');
  await button(page, 'Write the email').click();
  expect((await download).suggestedFilename()).toBe('Late.doc');
});

test('the phone’s mail app gets the CV as an attachment @phone', async ({ page, openShell }) => {
  await openShell('phone', '/jobs');
  await page.getByRole('main').getByRole('searchbox').fill('Quayline');
  await link(page, 'Senior developer, passenger apps').click();
  await link(page, 'Apply →').click();
  // The call is made to fail, yet what it was asked for can still be read afterwards. One press
  // thus checks both the message to the user and the contents of the email.
  await letFail(page, 'OstrelFiles.composeEmail', 'No mail app');
  await button(page, 'Write the email').click();
  await expect(page.getByText('Could not open the email. Try again.')).toBeVisible();
  // As one string, the arguments can be searched for the address and the file name without fixing
  // where in them these stand.
  const asked = JSON.stringify(await askedOf(page, 'OstrelFiles.composeEmail'));
  expect(asked).toContain('jobs@quayline.example');
  expect(asked).toContain('CV for Quayline.pdf');
});

test('companies that match a rule are moved rule by rule, and the filters are stored in the address', async ({
  signedIn: page,
}) => {
  // Set up before the page opens, because the companies are read as it loads.
  const mendReads = await failRequests(page, 'GET /jobs/companies', { status: 500 });
  await page.goto('/jobs/companies');
  await button(page, 'Retry').waitFor();
  mendReads();
  await button(page, 'Retry').click();
  const mend = await failRequests(page, 'PUT /jobs/companies/shelf');
  await page.getByRole('button', { name: /^3 match a rule/ }).click();
  await expect(page.getByText('Could not move all rule matches. Try again.')).toBeVisible();
  // The failed move has to outlast a change of screen: it is retried from the wallet, not from the
  // list where it was started.
  await link(page, 'Wallet').click();
  mend();
  // Collecting starts after the failed attempt, so the array holds only what "Retry" sends.
  const moves = sentBodies(page, 'PUT /jobs/companies/shelf');
  await button(page, 'Retry').click();
  await expect(button(page, 'Retry')).toBeHidden();
  await page.goBack();
  await page.getByRole('button', { name: '12 Not for me' }).click();
  // One press on "3 match a rule" becomes one request for each rule, first Crypto, then Gambling.
  // toMatchObject also compares the length of an array, so a third request in it would not match.
  // The array fills up in place, which is why polling the same variable works.
  await expect.poll(() => moves).toMatchObject([{ why: 'Crypto' }, { why: 'Gambling' }]);
  await page.getByText('Place · mode ⌄').click();
  await page.getByLabel('Valletta · 2').click();
  await expect(page).toHaveURL(/shelf=not_for_me&place=Valletta/);
  await expect(page.getByRole('heading', { name: 'Gambling · Never · 2' })).toBeVisible();
  // Choosing a filter changes the address. That must not rebuild the list of filters in a way that
  // takes the focus from the box just pressed.
  await expect(page.getByLabel('Valletta · 2')).toBeFocused();

  // The focus moves to the row beside the one that is gone.
  const back = page.getByRole('button', { name: /^Bring back/ });
  await expect(back).toHaveCount(2);
  const allow = await failRequests(page, 'PUT /jobs/companies/shelf', { status: 500 });
  // Uses the keyboard throughout, so that the focus is on the row when it goes. The first call
  // fails and must leave both rows there, the second removes one.
  const bringBack = async () => {
    await back.first().press('Enter');
    await page.getByRole('menuitem', { name: /^Watching/ }).press('Enter');
  };
  await bringBack();
  await expect(page.getByText('Could not move companies. Try again.')).toBeVisible();
  allow();
  await bringBack();
  await expect(back).toHaveCount(1);
  // If the focus had been lost with the row, it would have fallen back to the body, and this
  // locator would find nothing inside main.
  await expect(page.locator('main :focus')).toBeVisible();
  await expectAccessible(page);
});

test('companies are moved by a rule that is removed next, both without a network', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/companies');
  const move = page.getByRole('button', { name: /^3 match a rule/ });
  await move.waitFor();
  const openRule = async () => {
    await page.getByRole('link', { name: /looking for/i }).click();
    await button(page, 'Edit rule Crypto').click();
  };
  // The rule's editor is visited once while there is a network, since it has to open again without
  // one.
  await openRule();
  await page.goBack();
  await page.context().setOffline(true);
  await move.click();
  await openRule();
  const sent: string[] = [];
  // The right side of "||" runs only if the method is not GET, so the list holds just the requests
  // that change something, in the order in which they leave.
  page.on('request', (request) => request.method() === 'GET' || sent.push(request.method()));
  await button(page, 'Remove this rule').click();
  await expect(page.getByText('(2 changes)')).toBeVisible();
  await page.context().setOffline(false);
  // The screen counts two changes, but the move takes two requests, one for each matching rule.
  // The DELETE has to come last: the moves refer to a rule that would otherwise be gone already.
  await expect.poll(() => sent).toEqual(['PUT', 'PUT', 'DELETE']);
});

test('a reason that is typed while its company is being moved belongs to the new shelf', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/companies?shelf=watch');
  await page.getByRole('link', { name: /^Tidewright/ }).click();
  const why = page.getByLabel('Why (optional)');
  // Waiting for the stored reason makes sure that the field has been filled before it is
  // overwritten.
  await expect(why).toHaveValue('Ten minutes from the new flat');
  // Keeps the move on its way while the reason is typed and its field is left. Only after go() may
  // both be shown as saved, with the reason beside the new shelf.
  const go = await holdRequests(page, 'PUT /jobs/companies/shelf');
  await page.getByRole('button', { name: 'Move' }).click();
  await page.getByRole('menuitem', { name: /^If a role fits/ }).click();
  await why.fill('No open roles');
  await why.blur();
  await expect(page.getByText('Saving…')).toBeVisible();
  go();
  await expect(page.getByText(/^Saved/)).toBeVisible();
  await expect(page.getByText('If a role fits · No open roles')).toBeVisible();

  // Without a network, the old reason's end is no change from elsewhere.
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Move' }).click();
  await page.getByRole('menuitem', { name: /^Watching/ }).click();
  await why.fill('They build again');
  await why.blur();
  await page.context().setOffline(false);
  await expect(page.getByText('Watching · They build again')).toBeVisible();
});

test('quick edits to the places apply to the right place; "Cancel" adds no flag', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/profile');
  await button(page, 'Move Hamburg down').waitFor();
  const { places } = await requestElsewhere<JobsProfile>(page, '/jobs/profile');
  // Adds a place that the open page doesn't know of. The page's next changes have to be applied to
  // this longer list and must not replace it with the page's own.
  await requestElsewhere(page, 'PUT /jobs/profile', {
    places: [...places, { name: 'Porto', note: 'Added on the phone' }],
  });
  const saved = sentBodies(page, 'PUT /jobs/profile');
  // The first change is held so that "Remove" is pressed while the move is still on its way. From
  // Hamburg, Remote, Lisbon, the move gives Remote, Hamburg, Lisbon, and the removal leaves
  // Remote, Lisbon. With Porto from elsewhere, that is the list expected in the second request.
  const go = await holdRequests(page, 'PUT /jobs/profile');
  await button(page, 'Move Hamburg down').click();
  await button(page, 'Remove Hamburg').click();
  go();
  await expect
    .poll(() => saved[1])
    .toMatchObject({ places: [{ name: 'Remote' }, { name: 'Lisbon' }, { name: 'Porto' }] });
  // The focus doesn't move to "Remove Oslo".
  const place = page.getByLabel('Add a place');
  await place.fill('Oslo');
  await button(page, 'Add place').press('Enter');
  await expect(place).toHaveValue('');
  await expect(place).toBeFocused();

  // The day stays, for more corrections that were said on it.
  const [correction, day] = [page.getByLabel('Add a correction'), page.getByLabel('Said on')];
  await day.fill('2026-03-01');
  await correction.fill('No night shifts');
  await button(page, 'Keep correction').click();
  await expect(correction).toHaveValue('');
  await expect(day).toHaveValue('2026-03-01');

  const added = sentBodies(page, 'POST /jobs/flags');
  // "Dogs" is cancelled with both fields filled, which is all that a flag needs to be added, so
  // cancelling has to win over saving on leaving a field. "Garden" is confirmed with Enter and
  // must be the only one sent.
  for (const name of ['Dogs', 'Garden']) {
    await button(page, 'Add a good sign').click();
    await page.getByLabel('Name', { exact: true }).fill(name);
    await page.getByLabel('What Ostrel looks for').fill(name);
    if (name === 'Dogs') await button(page, 'Cancel').click();
    else await page.keyboard.press('Enter');
  }
  await expect(button(page, 'Close editor')).toBeVisible();
  await expect(page.locator('main :focus')).toBeVisible();
  await expect.poll(() => added).toMatchObject([{ name: 'Garden' }]);
  await expectAccessible(page);
});

test('what was added or renamed stays on view, though its list can’t be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  await button(page, 'Keep correction').waitFor();
  await page.waitForLoadState('networkidle');
  // Set up after the first reads are over. From here on nothing under /jobs can be read again, so
  // the new correction, the new rule and its later name have to stay on view without a fresh list.
  await failRequests(page, 'GET /jobs/**', { status: 500 });
  await page.getByLabel('Add a correction').fill('No night shifts');
  await button(page, 'Keep correction').click();
  await button(page, 'Add a rule').first().click();
  await page.getByLabel('Rule name').fill('Boats');
  await page.getByLabel('What this rule looks for').fill('Boats');
  await button(page, 'Add rule').click();
  await expect(button(page, 'Add rule')).toBeHidden();
  await expect(button(page, 'Edit rule Boats')).toBeVisible();
  await expect(page.getByText('No night shifts')).toBeVisible();
  await button(page, 'Edit rule Crypto').click();
  await page.getByLabel('Rule name').fill('Coins');
  await expect(page.getByText(/^Saved/)).toBeVisible();
  await expect(page.getByLabel('Rule name')).toHaveValue('Coins');
  await expect(button(page, 'Edit rule Coins')).toBeVisible();

  await failRequests(page, 'DELETE /jobs/**', { status: 500 });
  await button(page, 'Remove correction').first().click();
  await expect(page.getByText('Could not remove this correction. Try again.')).toBeVisible();
});

test('a new flag opens when it is saved, and leaves the focus in what is typed by then', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  await button(page, 'Add a good sign').click();
  await page.getByLabel('Name', { exact: true }).fill('Garden');
  await page.getByLabel('What Ostrel looks for').fill('A garden');
  // With the answer held, the page doesn't know yet that its flag was stored. The next press
  // leaves the flag's last field, and typing goes on elsewhere before the answer comes.
  const answer = await holdAnswers(page, 'POST /jobs/flags');
  await button(page, 'Add a rule').first().click();
  const rule = page.getByLabel('Rule name');
  await rule.pressSequentially('Night');
  answer();
  await expect(button(page, 'Close editor')).toBeVisible();
  // Types into whatever has the focus, not into a given field. "Night" becomes "Night shifts" only
  // if the editor that has just opened didn't take the focus.
  await page.keyboard.type(' shifts');
  await expect(rule).toHaveValue('Night shifts');

  // The editor of another one that was opened meanwhile stays open.
  await button(page, 'Add a good sign').click();
  // The editor of "Garden" is still open and has fields with the same labels, so the last match is
  // the one of the new flag.
  await page.getByLabel('Name', { exact: true }).last().fill('Balcony');
  await page.getByLabel('What Ostrel looks for').last().fill('A balcony');
  const answerAgain = await holdAnswers(page, 'POST /jobs/flags');
  await button(page, 'Edit Craft').click();
  const craft = page.getByRole('listitem').filter({ has: button(page, 'Edit Craft') });
  await craft.getByLabel('Name').click();
  answerAgain();
  await expect(button(page, 'Edit Balcony')).toBeVisible();
  await expect(page.getByText('Your flag is added when both fields are filled.')).toBeHidden();
  await expect(craft.getByLabel('Name')).toBeFocused();
});

test('what is typed into a place holds while its last change is on its way, and so does "Remove"', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const name = page.getByLabel('Place 3', { exact: true });
  await name.waitFor();
  const places = async () => (await requestElsewhere<JobsProfile>(page, '/jobs/profile')).places;
  const before = await places();
  const answer = await holdAnswers(page, 'PUT /jobs/profile');
  await name.fill('Porto');
  await name.press('Tab');
  // Tab has moved on from the name to the note, and the keys go wherever the focus is. The note is
  // typed while the answer about the new name is still held, so that answer must not reset it.
  await page.keyboard.type('By the sea');
  await page.getByLabel('Place 2', { exact: true }).fill('Faro');
  await button(page, 'Remove Faro').click();
  answer();
  const porto = { name: 'Porto', note: 'By the sea' };
  // From Hamburg, Remote and Lisbon, the third is renamed to Porto and given a note, and the
  // second is renamed to Faro and removed. Hamburg stays exactly as it was, and Porto has to keep
  // both its name and its note.
  await expect.poll(places).toEqual([before[0], porto]);
});

test('a place that is added and renamed without a network is one place', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  await page.getByLabel('Place 3', { exact: true }).waitFor();
  await page.context().setOffline(true);
  await page.getByLabel('Add a place').fill('Porto');
  await button(page, 'Add place').click();
  await page.getByLabel('Place 4', { exact: true }).fill('Faro');
  // The button is still found by the name under which the place was added, though its field
  // already reads "Faro". The move has to take the rename along.
  await button(page, 'Move Porto up').click();
  // Reads the fields in page order, so the result shows the order of the places as well as their
  // names. The pattern leaves out "Add a place".
  const names = () =>
    page
      .getByLabel(/^Place \d$/)
      .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  // Hamburg, Remote, Lisbon and the new place, renamed to Faro and moved up by one. Had adding and
  // renaming been kept apart, there would be a fifth entry or a leftover "Porto".
  const asEntered = ['Hamburg', 'Remote', 'Faro', 'Lisbon'];
  await expect.poll(names).toEqual(asEntered);
  await page.context().setOffline(false);
  const stored = async () => (await requestElsewhere<JobsProfile>(page, '/jobs/profile')).places;
  await expect.poll(async () => (await stored()).map(({ name }) => name)).toEqual(asEntered);
  // Checked once more after saving, since the answers from the server must not reorder or rename
  // what is on the screen.
  expect(await names()).toEqual(asEntered);
});

test('who renames a place without a network, comes back and names it as before finds that name again', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const place = page.getByLabel('Place 1', { exact: true });
  // Its code is fetched when it first opens.
  await link(page, 'Wallet').first().click();
  await page.goBack();
  await place.waitFor();
  await page.context().setOffline(true);
  // In the second round, "Hamburg" is again what the server has, because "Bremen" never got there.
  // It still has to count as an edit, or the waiting "Bremen" would come back into the field.
  for (const name of ['Bremen', 'Hamburg']) {
    await place.fill(name);
    await link(page, 'Wallet').first().click();
    // Going back before the screen has really changed would leave the page altogether or find the
    // old field still there.
    await expect(place).toBeHidden();
    await page.goBack();
    await expect(place).toHaveValue(name);
  }
});

test('text typed just before a reload is saved, and a place is added only once', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const about = page.getByLabel('Experience and what matters to you');
  await about.fill('Typed just before');
  // This text is only typed, not added, before the reload. "Add place" is pressed later without
  // typing it again, so the draft has to survive the reload as well.
  await page.getByLabel('Add a place').fill('Porto');
  await page.reload();
  await expect(about).toHaveValue('Typed just before');
  const profile = () => requestElsewhere<JobsProfile>(page, '/jobs/profile');
  await expect.poll(async () => (await profile()).about_md).toBe('Typed just before');

  const answer = await loseAnswers(page, 'PUT /jobs/profile');
  await button(page, 'Add place').click();
  await expect(page.getByLabel('Place 4', { exact: true })).toHaveValue('Porto');
  await expect(page.getByLabel('Add a place')).toHaveValue('');
  const names = async () => (await profile()).places.map(({ name }) => name);
  // Shows that the place was stored although its answer never arrived. Sending it again after that
  // must not add a second one, which the last check of this test would reveal.
  await expect.poll(names).toContain('Porto');
  answer();

  // A place that gets an earlier name of another one isn't renamed with it.
  await page.getByLabel('Place 4', { exact: true }).fill('Faro');
  const renamed = page.getByRole('listitem').filter({ has: page.getByLabel('Note for Faro') });
  await expect(renamed.getByRole('status').first()).toHaveText(/^Saved/);
  await page.getByLabel('Add a place').focus();
  // Each line break is typed as Enter, so this adds two places in a row. It works only if the
  // focus returns to the emptied field after the first.
  await page.keyboard.type('Porto\nLagos\n');
  await expect(page.getByLabel('Place 6', { exact: true })).toHaveValue('Lagos');
  // The first three places were there before. After them, each of the new ones may stand only
  // once, and the new Porto keeps its name though place 4 was called that before it became Faro.
  await expect.poll(async () => (await names()).slice(3)).toEqual(['Faro', 'Porto', 'Lagos']);
});

test('text typed just before its tab is closed is saved at once', async ({ signedIn: page }) => {
  // The page under test is going to be closed, so a second tab is needed to ask for the stored
  // company. It shows a plain JSON file, in which no code of the app runs that could save the text
  // in the closed tab's place.
  const other = await page.context().newPage();
  await other.goto('/shell/manifest.json');
  await page.goto('/jobs/companies');
  await page.getByRole('main').locator('a[href^="/jobs/companies/"]').first().click();
  await page.getByRole('textbox', { name: 'Sector' }).fill('Sailmaking');
  // The company's address on screen is also the path under which it is read. It has to be taken
  // before the tab is closed.
  const company = new URL(page.url()).pathname as `/${string}`;
  // With runBeforeUnload, the page's own handlers run as they do when a user closes the tab.
  // Playwright then doesn't wait for the closing to finish, hence the poll.
  await page.close({ runBeforeUnload: true });
  await expect.poll(() => requestElsewhere(other, company)).toMatchObject({ sector: 'Sailmaking' });
});

test('a text that could not be saved is sent again when its field is left, and "Remove" stays under the pointer', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const headline = page.getByLabel('Headline');
  const profile = () => requestElsewhere<JobsProfile>(page, '/jobs/profile');
  // Jobs has its own words for that, not the server's.
  const refusal = { status: 500, json: { detail: 'Value out of range' } };
  const mend = await failRequests(page, 'PUT /jobs/profile', refusal);
  await headline.fill('By the sea');
  await expect(page.getByText('Could not save', { exact: true })).toBeVisible();
  mend();
  // The text isn't touched between the failure and this point, so leaving the field is what sends
  // it again.
  await headline.blur();
  await expect.poll(profile).toMatchObject({ headline: 'By the sea' });

  // That is no new text: it replaces no newer one, and brings no place back.
  const mendAgain = await failRequests(page, 'PUT /jobs/profile', { status: 500 });
  await headline.fill('In the hills');
  await page.getByLabel('Place 3', { exact: true }).fill('Faro');
  await expect(page.getByText('Could not save', { exact: true })).toHaveCount(2);
  mendAgain();
  // Neither failed edit got to the server, so the first two places are still the original ones.
  // Writing back only these removes the third, the very place whose rename to Faro is waiting
  // here.
  const [hamburg, remote] = (await profile()).places;
  const newer = { headline: 'On the phone', places: [hamburg, remote] };
  await requestElsewhere(page, 'PUT /jobs/profile', newer);
  // Entering and leaving the field without typing tries the old text once more. It has to end in a
  // notice on both fields, with the newer headline and the shorter list left alone.
  await headline.focus();
  await headline.blur();
  await expect(page.getByText(/changed somewhere else/)).toHaveCount(2);
  expect(await profile()).toMatchObject(newer);

  // The press also saves the longer name.
  await page.getByLabel('Place 2', { exact: true }).press('End');
  // The name is made longer but its field isn't left. Pressing "Remove" does that, so the save
  // starts in the middle of the press, and the button must not slip away before the pointer is
  // released.
  await page.keyboard.type(' or wherever the trains go on time');
  await button(page, 'Remove Remote').click();
  await expect.poll(async () => (await profile()).places).toHaveLength(1);
});

test('a kind that was refused is not sent again and again while its row moves there and back', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const [rule] = await requestElsewhere<JobRule[]>(page, 'GET /jobs/rules');
  await page.getByRole('button', { name: new RegExp(`^Edit.*${rule?.name}`) }).click();
  await failRequests(page, 'PATCH /jobs/rules/*', { status: 500 });
  const sent = sentBodies(page, 'PATCH /jobs/rules/*');
  await page.getByRole('combobox', { name: 'Kind', exact: true }).selectOption('need_job');
  await expect(button(page, 'Retry').first()).toBeVisible();
  // A repeated request is something that must not happen, so there is nothing to wait for but
  // time. Counting at once would pass even if a second one were about to go out.
  await page.waitForTimeout(1000);
  expect(sent).toHaveLength(1);
});

test('who comes back to a text that was saved meanwhile goes on from there', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const headline = page.getByLabel('Headline');
  await headline.waitFor();
  const answer = await holdAnswers(page, 'PUT /jobs/profile');
  await headline.fill('By the sea');
  await link(page, 'Wallet').first().click();
  await expect(headline).toBeHidden();
  // Listening starts before the answer is released, or the response could be over before anyone
  // waits for it. Only then is the headline known to be saved while its screen is closed.
  const isSaved = page.waitForResponse(/jobs\/profile$/);
  answer();
  await isSaved;
  // Holds the next read of the profile until the check is done. The saved headline therefore has
  // to come from what the page already knows, not from a fresh copy.
  const read = await holdRequests(page, '/jobs/profile');
  await page.goBack();
  await expect(headline).toHaveValue('By the sea');
  read();
});

test('a field keeps its text until it or its window is left, though another device has changed it', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/jobs/looking-for');
  const summary = page.getByLabel('Summary');
  const before = await summary.inputValue();
  const answer = await holdAnswers(page, 'PUT /jobs/profile');
  await page.getByLabel('Headline').fill('By the sea');
  // Leaves the headline, and puts the focus into a field in which nothing is typed. Having the
  // focus is enough to keep its text, even when a newer one arrives with the next read.
  await summary.focus();
  await requestElsewhere(page, 'PUT /jobs/profile', { summary: 'From the phone' });
  answer();
  await expect(page.getByText(/^Saved/)).toBeVisible();
  await expect(summary).toHaveValue(before);
  await summary.blur();
  await expect(summary).toHaveValue('From the phone');

  await summary.focus();
  // As when the window is left: the field stays the active element.
  await summary.dispatchEvent('focusout');
  // The summary is still the active element but counts as left. The new text therefore has to come
  // in, which it wouldn't if only document.activeElement were asked.
  await requestElsewhere(page, 'PUT /jobs/profile', { summary: 'From the phone, too' });
  await moveClocks(60);
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await summary.dispatchEvent('focusin');
  await expect(summary).toHaveValue('From the phone, too');
});

test('a field shows what is stored once it is left, and a long text asks before it replaces another', async ({
  signedIn: page,
}) => {
  await page.goto('/jobs/looking-for');
  const currency = page.getByLabel('Currency (three letters)');
  const about = page.getByLabel('Experience and what matters to you');
  await currency.fill('gbp');
  await currency.press('Tab');
  await expect(currency).toHaveValue('GBP');
  // What it reads again has to come before the phone's text, or that one would be known here.
  await expect(page.getByText(/^Saved/)).toBeVisible();

  const stored = async () => (await requestElsewhere<JobsProfile>(page, '/jobs/profile')).about_md;
  await requestElsewhere(page, 'PUT /jobs/profile', { about_md: 'From the phone' });
  // Typing on is not consent: the second, longer text has to run into the same question as the
  // first, and the stored text stays untouched both times. Only "Retry" replaces it, and it sends
  // the latest text.
  for (const text of ['Typed here', 'Typed here, and on']) {
    await about.fill(text);
    await about.blur();
    await expect(page.getByText('It now reads: “From the phone”')).toBeVisible();
    expect(await stored()).toBe('From the phone');
  }
  await button(page, 'Retry').click();
  await expect.poll(stored).toBe('Typed here, and on');
});

test('"Pass" opens the role, also after "Retry"', async ({ signedIn: page }) => {
  await page.goto('/jobs');
  // Only the action fails, so the lists still load. Opening the role has to follow the success of
  // "Pass" itself, even when that comes with a later attempt.
  const mend = await failRequests(page, 'POST /jobs/jobs/**', { status: 500 });
  await page
    .getByRole('button', { name: /^Read verdict/ })
    .first()
    .click();
  await button(page, 'Pass').click();
  await button(page, 'Retry').waitFor();
  mend();
  await button(page, 'Retry').click();
  await expect(page).toHaveURL(/jobs\/roles\//);
});

test('a step whose answer was lost is not postponed twice', async ({ signedIn: page }) => {
  await page.goto('/jobs');
  await link(page, 'Open Quayline page').click();
  await button(page, 'Change stage').click();
  const role = () =>
    requestElsewhere<JobRole>(page, `GET /jobs/jobs/${page.url().split('/').at(-1)}`);
  const before = (await role()).next_action_due;
  const mend = await loseAnswers(page, 'POST /jobs/jobs/*/next-action/snooze');
  await button(page, 'Snooze 3 days').click();
  // The day changes on the server while the page has no answer. From its side this looks like a
  // failure, and simply sending the step again would postpone it by three more days.
  await expect.poll(async () => (await role()).next_action_due).not.toBe(before);
  mend();
  const postponed = (await role()).next_action_due ?? '';
  // Takes the last two characters of the date and drops a leading zero: a date ending in "-09" is
  // shown as "9 Mar".
  await expect(page.getByRole('dialog')).toContainText(`${Number(postponed.slice(-2))} Mar`);
  await expect(button(page, 'Retry')).toBeHidden();
  expect((await role()).next_action_due).toBe(postponed);

  // Who comes back before the role is read again finds the new day, and needn't postpone it once more.
  const answer = await holdAnswers(page, 'POST /jobs/jobs/*/next-action/snooze');
  await button(page, 'Snooze 3 days').click();
  await page.keyboard.press('Escape');
  await link(page, 'Jobs').first().click();
  // Nobody releases these reads, so the new day, both in the list and in the dialog, has to come
  // from the answer to the snooze.
  await holdRequests(page, 'GET /jobs/jobs/*');
  answer();
  // Three days after the first postponement, so 12 becomes "15 Mar". The sum isn't carried into
  // the next month, so both days have to fall within March.
  const day = `${Number(postponed.slice(-2)) + 3} Mar`;
  await expect(page.getByText(`Send the application, ${day}`)).toBeVisible();
  await page.goBack();
  await button(page, 'Change stage').click();
  await expect(page.getByRole('dialog')).toContainText(day);
});

test('a rule that a card suggests can be kept and dropped again offline', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  await send(page, 'Logistics companies are not for me');
  const keep = page.getByRole('switch', { name: 'Save Logistics rule' });
  // Counts the rules of that name instead of looking for one, so a rule that was saved twice would
  // show up as 2.
  const kept = async () => {
    const rules = await requestElsewhere<JobRule[]>(page, 'GET /jobs/rules');
    return rules.filter(({ name }) => name === 'Logistics').length;
  };
  await expect(page.getByRole('main')).toContainText('A rule would catch the next ones too.');
  await expect(keep).not.toBeChecked();
  await page.context().setOffline(true);
  // On, off and on again, all before anything can be sent. When the network returns, exactly one
  // rule may be left, which the last press then removes.
  for (const isKept of [true, false, true]) {
    await keep.click();
    await expect(keep).toBeChecked({ checked: isKept });
  }
  await page.context().setOffline(false);
  await expect.poll(kept).toBe(1);
  await keep.click();
  await expect.poll(kept).toBe(0);
});

test('a card in a reply saves, answers, and is still marked as done later', async ({
  signedIn: page,
  moveClocks,
}) => {
  await openNewChat(page);
  await moveClocks(120);
  await send(page, 'Which companies match my rules?');
  const allow = await failRequests(page, 'PUT /jobs/companies/shelf', { status: 500 });
  await button(page, 'Not for me · 2').click();
  await expect(page.getByText('Could not save all changes. Try again.')).toBeVisible();
  allow();
  // Nothing offers to move it after all.
  await page.getByRole('checkbox', { name: /Chainmoth/ }).click();
  // The number on the button follows the ticked companies: with Chainmoth unticked, 2 becomes 1.
  // The failed attempt with both must leave nothing behind that "Retry" would still send.
  await button(page, 'Not for me · 1').first().click();
  await expect(page.getByRole('main').getByText('They are on their shelves').first()).toBeVisible();
  await expect(button(page, 'Retry')).toHaveCount(0);
  await page.reload();
  // After the reload, nothing is left of the page's own memory, so the mark on the card has to
  // come from what was stored.
  await expect(page.getByText('✓ Not for me: 1 · kept Chainmoth')).toBeVisible();

  await moveClocks(120);
  await send(page, 'Help me sort my companies');
  // Saving the card takes two steps, first the companies and then a message in the chat. Only the
  // second fails here, and the card has to say so, as the companies needn't be saved again.
  const mend = await failRequests(page, 'POST /ai/chat/sessions/*/messages');
  await page.getByRole('button', { name: /^Save \d$/ }).click();
  await expect(page.getByText('Saved in Jobs. Could not send your reply.')).toBeVisible();
  mend();
  await button(page, 'Send reply again').click();
  // One such reply for each of the two cards. Sending the reply again must not leave a third.
  await expect(page.getByRole('main').getByText('They are on their shelves')).toHaveCount(2);

  await moveClocks(120);
  await send(page, 'Show my companies by sector');
  await expect(page.getByText('This is your shelf').first()).toBeVisible();
  const noSector = page.getByRole('button', { name: /^No sector yet/ });
  // Three questions were typed and two cards sent a message of their own, which makes five
  // replies.
  await expect(page.getByText('A script wrote this reply')).toHaveCount(5);
  await noSector.click();
  await link(page, 'Open in Companies ›').click();
  // The address has to end there, so the link may set the shelf but no further filter after it.
  await expect(page).toHaveURL(/companies\?shelf=undecided$/);
});
