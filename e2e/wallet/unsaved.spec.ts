/*
 * Drives the wallet page while the network is off, requests are held or reads fail, and checks
 * that what was entered stays on view and is saved once. The steps set a disturbance up, press,
 * look at the page in the state in between, and then often lift the disturbance and look again.
 * The functions that the request helpers return end a disturbance, so the place of each such call
 * decides which state is examined. Locators tell what the page shows; requestElsewhere tells what
 * the server has. Where a save ends at a time of its own, that server read is polled.
 */
import type { SavingsGoal, WalletTransaction } from '#/apps/wallet/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, test } from '../test.ts';

test('without a network, what was added or changed is in its list at the press; balances and sums are the server’s', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const form = page.getByRole('form', { name: 'Quick transaction' });
  const rows = (text: string) => page.getByRole('listitem').filter({ hasText: text });
  const dialog = page.getByRole('dialog');
  // The step to the parent makes the compared text take in what stands beside the available
  // balance, so that a change in a neighbouring sum is noticed too.
  const summary = page
    .getByText(/^Available/)
    .first()
    .locator('..');
  await expect(rows('Coffee and cake')).toBeVisible();
  // This is read once and kept as plain text, so it has to come after the wait for a row of the
  // list and before the network is cut.
  const asRead = (await summary.textContent()) ?? '';
  const actions = page.getByRole('button', { name: 'Actions for Coffee and cake' });
  // The code of menus and dialogs is usually here by then.
  await actions.click();
  // The menu is opened and closed while there is still a network, because it is needed again
  // offline, when code that loads on demand could not be fetched.
  await page.getByRole('menu').press('Escape');
  await expect(page.getByRole('menu')).toBeHidden();
  await page.context().setOffline(true);

  for (const [amount, what] of [
    ['4,20', 'Bread'],
    ['3', 'Bread'],
    ['2', 'Butter'],
  ] as const) {
    await form.getByLabel('Amount').fill(amount);
    await form.getByLabel('Description').fill(what);
    // Nothing is awaited between the entries: the form has to take the next one although the last
    // has had no answer. Three saves are waiting after the loop.
    await form.getByLabel('Description').press('Enter');
  }
  // The later 3.00 stands above the earlier 4.20. A list of patterns also fixes the count, so two
  // entries with the same description must stay two rows.
  await expect(rows('Bread')).toHaveText([/−€3.00/, /Everyday−€4.20/]);
  await expect(rows('Butter')).toHaveCount(1);
  // Expenses of 4.20 + 3 + 2 = 9.20 are on view by now, yet the sums must read as they did before.
  await expect(summary).toHaveText(asRead);

  await actions.click();
  await page.getByRole('menuitem', { name: 'Edit transaction' }).click();
  await dialog.getByLabel('Amount').fill('7,10');
  await dialog.getByRole('button', { name: 'Save transaction' }).click();
  // The row shows the new amount while still offline. This edit is the fourth change that waits
  // for the network.
  await expect(rows('Coffee and cake')).toContainText('−€7.10');

  await page.getByRole('button', { name: 'New account' }).click();
  await dialog.getByLabel('Name').fill('Holiday fund');
  await dialog.getByRole('button', { name: 'Create account' }).click();
  const account = page.getByRole('button', { name: /^Holiday fund/ });
  await expect(account).toHaveCount(1);
  await expect(summary).toHaveText(asRead);

  await page.context().setOffline(false);
  // Now the sum may move. It has to take in the three expenses and the corrected amount, so the
  // right figure also shows that the page has read again after the saves.
  await expect(page.getByText(/^Available/).first()).toHaveText('Available €3,679.80');
  // Four rows are taken: the three new ones and the edited one below them. Amounts are compared as
  // the server's text, so "4,20" comes back as "4.20" and "3" stays "3" without decimals.
  const recorded = async () => {
    const all = await requestElsewhere<WalletTransaction[]>(page, '/wallet/transactions');
    return all.slice(0, 4).map(({ description, amount }) => `${description} ${amount.amount}`);
  };
  const expected = ['Butter 2', 'Bread 3', 'Bread 4.20', 'Coffee and cake 7.10'];
  // The newest is first, so the order typed, 4.20 then 3 then 2, appears reversed here. Polling is
  // needed because the saves start only after the network is back.
  await expect.poll(recorded).toEqual(expected);
  // Entries that can't be acted on yet are inert. Once none is left, the counts below see the
  // settled lists, where a row kept beside its saved twin would show up.
  await expect(page.locator('[inert]')).toHaveCount(0);
  await expect(rows('Bread')).toHaveText([/−€3.00/, /−€4.20/]);
  await expect(account).toHaveCount(1);
});

test('a new account can be used though nothing can be read since; a goal waits for a read of its account', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const dialog = page.getByRole('dialog');
  await expect(page.getByText('Coffee and cake').first()).toBeVisible();
  // Reads fail from here to the end, as the returned function isn't kept. It must come after the
  // first load, or there would be no page to work with; saves still get through.
  await failRequests(page, 'GET /wallet/**', { status: 500 });
  await page.getByRole('button', { name: 'New account' }).click();
  await dialog.getByLabel('Name').fill('Holiday fund');
  await dialog.getByRole('button', { name: 'Create account' }).click();
  // With the reads failing, this option can't come from a new list of accounts. The page has to
  // offer the account from what it knows of the save.
  await page.getByLabel('Account', { exact: true }).selectOption('Holiday fund · EUR');
  await page.getByRole('button', { name: '+ New goal' }).click();
  await dialog.getByLabel('Name').fill('New bike');
  await dialog.getByLabel('Target amount').fill('500');
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  // The goal is on view but inert, and it stays so, since the read that it waits for can't succeed
  // here.
  await expect(page.locator('[inert]').filter({ hasText: 'New bike' })).toBeVisible();
});

test('a goal that is typed on while it is sent stays in its form when the network goes, and is made once', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const dialog = page.getByRole('dialog');
  await page.getByRole('button', { name: '+ New goal' }).click();
  const name = dialog.getByLabel('Name');
  await name.fill('Kayak');
  await dialog.getByLabel('Target amount').fill('900');
  // Both disturbances apply to the same request: it is held first, and its answer is lost, so the
  // page can't tell from it whether the goal was made.
  const mend = await loseAnswers(page, 'POST /wallet/goals');
  const release = await holdRequests(page, 'POST /wallet/goals');
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  // The caret goes to the end, so the "s" makes "Kayaks" of the "Kayak" that is already on its
  // way. The form now differs from what was sent and must not be closed or cleared.
  await name.press('End');
  await page.keyboard.type('s');
  await page.context().setOffline(true);
  release();
  // Longer than the first tries take.
  await page.waitForTimeout(4000);
  // With the "s" gone, the form equals what was sent first. The next press therefore repeats that
  // goal and must not make a second one.
  await name.press('Backspace');
  await expect(name).toHaveValue('Kayak');
  await expect(dialog.getByLabel('Target amount')).toHaveValue('900');
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  // The form closes while the network is still off: the goal now waits to be sent without it.
  await expect(dialog).toBeHidden();
  mend();
  await page.context().setOffline(false);
  // The goals are read just once below, so nothing may be waiting any more at that point.
  await expect(page.locator('[inert]')).toHaveCount(0);
  const goals = await requestElsewhere<SavingsGoal[]>(page, '/wallet/goals');
  expect(goals.filter(({ name }) => name === 'Kayak')).toHaveLength(1);
});

test('a goal that was typed on while it was sent is made once, also if its page was loaded anew', async ({
  signedIn: page,
}) => {
  // Here the server gets the request and makes the goal, and merely the answer is kept back. The
  // poll below relies on this: it sees the goal before the release.
  const release = await holdAnswers(page, 'POST /wallet/goals');
  await page.goto('/wallet');
  const dialog = page.getByRole('dialog');
  const name = dialog.getByLabel('Name');
  await page.getByRole('button', { name: '+ New goal' }).click();
  await name.fill('Kayak');
  await dialog.getByLabel('Target amount').fill('900');
  const made = async () => {
    const goals = await requestElsewhere<SavingsGoal[]>(page, '/wallet/goals');
    return goals.filter(({ name }) => name === 'Kayak').length;
  };
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  await name.press('End');
  await page.keyboard.type('s');
  // The reload has to wait for this. Earlier, it could cut off the request before the server had
  // made the goal.
  await expect.poll(made).toBe(1);
  await page.reload();
  // The page that asked is gone by now, so this answer can't tell the new one that the goal
  // exists.
  release();
  // The dialog is open again without a press after the reload, with the text as it was typed last
  // and not as it was sent.
  await expect(name).toHaveValue('Kayaks');
  await expect(page.getByText('Kayak', { exact: true }).first()).toBeVisible();
  // The form says "Kayak" again, which the server already has. Pressing "Create goal" has to end
  // with that goal and a count of 1.
  await name.press('Backspace');
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  await expect(dialog).toBeHidden();
  expect(await made()).toBe(1);
});

test('a goal that was changed too late is made as another one, also if its answer is lost', async ({
  signedIn: page,
}) => {
  const release = await holdAnswers(page, 'POST /wallet/goals');
  await page.goto('/wallet');
  const dialog = page.getByRole('dialog');
  const create = dialog.getByRole('button', { name: 'Create goal' });
  await page.getByRole('button', { name: '+ New goal' }).click();
  await dialog.getByLabel('Name').fill('Kayak');
  await dialog.getByLabel('Target amount').fill('900');
  await create.click();
  // The goal was sent with 900 and the form now says 1500, so the answer that is released next no
  // longer fits the form.
  await dialog.getByLabel('Target amount').fill('1500');
  release();
  // The first goal must be in the page before the next press, so that the press meets a goal known
  // to be saved.
  await expect(page.getByText('Kayak', { exact: true }).first()).toBeVisible();
  await create.click();
  // The second press doesn't make a goal yet. The dialog stays and tells that the one with 900
  // exists; it takes a third press to make another.
  await expect(dialog).toContainText('The first try was saved after all.');
  const mend = await failRequests(page, 'POST /wallet/goals');
  const sent = sentBodies(page, 'POST /wallet/goals');
  await create.click();
  // At least one request must have gone out while they fail. Ending the failure sooner could let
  // the first one through, and no retry would be tried.
  await expect.poll(() => sent.length).toBeGreaterThan(0);
  mend();
  await expect(dialog).toBeHidden();
  const made = async () => {
    const goals = await requestElsewhere<SavingsGoal[]>(page, '/wallet/goals');
    return goals.filter(({ name }) => name === 'Kayak').map(({ target }) => Number(target.amount));
  };
  // Both goals have the same name, so their targets tell them apart: 900 from the first press and
  // 1500 from the third. A third number would mean that the retry made one more.
  await expect.poll(made).toEqual([900, 1500]);
});

test('a refused goal is no longer reported once its form was opened again and sent', async ({
  signedIn: page,
}) => {
  const mend = await failRequests(page, 'POST /wallet/goals', { status: 500 });
  const release = await holdRequests(page, 'POST /wallet/goals');
  await page.goto('/wallet');
  const dialog = page.getByRole('dialog');
  await page.getByRole('button', { name: '+ New goal' }).click();
  await dialog.getByLabel('Name').fill('Kayak');
  await dialog.getByLabel('Target amount').fill('900');
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  await dialog.getByLabel('Name').fill('Kayaks');
  // The form is closed before the answer comes, so the refusal can't be shown in it and has to
  // appear in the notice.
  await page.keyboard.press('Escape');
  release();
  const notice = page.getByRole('region', { name: 'Not saved' });
  // The notice has the name that was sent, "Kayak", although "Kayaks" was typed since.
  await expect(notice).toContainText('Could not add “Kayak”.');
  mend();
  await page.getByRole('button', { name: '+ New goal' }).click();
  // Nothing is filled in before this press: the form has kept its text, and sending it also clears
  // the notice.
  await dialog.getByRole('button', { name: 'Create goal' }).click();
  await expect(dialog).toBeHidden();
  await expect(notice).toBeHidden();
});

test('a new transaction can be changed only once a read has told its ledger id', async ({
  signedIn: page,
}) => {
  // The answer to the save has only the id of its row.
  await page.route('**/api/v1/wallet/transactions', (route, request) =>
    request.method() === 'POST'
      ? route.fetch().then((response) => route.fulfill({ response, json: { data: { id: 9001 } } }))
      : route.fallback(),
  );
  // The route above lets a new transaction reach the server but replaces the body of the answer,
  // and passes other methods on. So the page learns the row id 9001 and no ledger id.
  await page.goto('/wallet');
  const form = page.getByRole('form', { name: 'Quick transaction' });
  const row = page.getByRole('listitem').filter({ hasText: 'Ferry' });
  await form.getByLabel('Amount').fill('3');
  await form.getByLabel('Description').fill('Ferry');
  // This comes after the form was filled, which needs a loaded page. From here on no read can
  // supply the ledger id.
  await failRequests(page, 'GET /wallet/transactions', { status: 403 });
  await form.getByLabel('Description').press('Enter');
  await expect(row).toHaveAttribute('id', /9001$/);
  // The row has its id from the answer, yet it stays inert: without a ledger id there is nothing
  // that a change could be sent to.
  await expect(row).toHaveJSProperty('inert', true);
});

test('without a network, another day is given to a transaction with an exact time, without a question', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const ferry = { account_id: 1, kind: 'expense', amount: '4.20', description: 'Ferry' };
  const timestamp = '2026-03-08T08:13:27.000Z';
  await requestElsewhere(page, 'POST /wallet/transactions', { ...ferry, timestamp });
  // The transaction was added behind the page's back, so the page has to be loaded again to show
  // it.
  await page.reload();
  await page.getByRole('button', { name: 'Actions for Ferry' }).click();
  await page.getByRole('menuitem', { name: 'Edit transaction' }).click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Date').fill('2026-03-02');
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Save transaction' }).click();
  await expect(dialog).toBeHidden();
  await page.context().setOffline(false);
  const saved = async () => {
    const all = await requestElsewhere<WalletTransaction[]>(page, '/wallet/transactions');
    return all.find(({ description }) => description === 'Ferry')?.timestamp;
  };
  // The old time of day isn't kept with the new day: 08:13:27 gives way to 11:00:00 UTC. Until the
  // save is through, the poll sees the old timestamp.
  await expect.poll(saved).toBe('2026-03-02T11:00:00.000Z');
});
