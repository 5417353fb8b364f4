/*
 * Goes through the everyday use of the wallet: recording, correcting, removing and restoring
 * transactions, saving for goals, adding accounts, and coming back to an entry that was begun. The
 * steps act through roles and labels as a user would, then check rows, sums, focus and address. To
 * fix the order of events, a request is held or made to fail before the press that sends it, and
 * the returned function lets things go on. A second device is played by requestElsewhere, which
 * changes or reads the server's data without the page knowing.
 */
import type { WalletTransaction } from '#/apps/wallet/records.ts';
import { failRequests, holdRequests, loseAnswers, requestElsewhere } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('an expense is recorded in one line, and then another one', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/wallet');
  await expect(page).toHaveTitle('Wallet — Ostrel');
  const form = page.getByRole('form', { name: 'Quick transaction' });
  const amount = form.getByLabel('Amount');
  await amount.fill('1,234');
  await form.getByLabel('Description').fill('Library fine');
  // "1,234" is not accepted as an amount, while "12,50" below is taken as 12.50: a comma with two
  // digits after it is a decimal separator.
  await expect(form.getByRole('button', { name: 'Add' })).toBeDisabled();
  await amount.fill('12,50');
  await form.getByLabel('Category', { exact: true }).selectOption('Fun');
  await amount.press('Enter');

  const today = page.getByRole('region', { name: 'Today' });
  // The category and the amount are separate elements, so their texts meet without a space. The
  // sign is a real minus and not a hyphen.
  await expect(today.getByRole('listitem').filter({ hasText: 'Library fine' })).toContainText(
    'Everyday · Fun−€12.50',
  );
  // After a save the focus is back in the amount, which is empty, so the next expense can be typed
  // at once. The category stays chosen.
  await expect(amount).toBeFocused();
  await expect(amount).toBeEmpty();
  await expect(form.getByLabel('Category', { exact: true })).toHaveValue(/\d/);
  await expectAccessible(page);

  // The page stays open overnight.
  await expect(form.getByLabel('Date')).toHaveValue('2026-03-09');
  // 86,400 seconds are 24 hours, which takes the form from 9 to 10 March.
  await moveClocks(86_400);
  // Moving the clocks doesn't hide or show the page, so the event is sent by hand. It gives the
  // page an occasion to notice the new day.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(form.getByLabel('Date')).toHaveValue('2026-03-10');
  // The row itself hasn't changed; the heading that it stands under follows from the new day.
  await expect(page.getByRole('region', { name: 'Yesterday' })).toContainText('Library fine');
});

test('money set aside for a goal shows in the goal and on both accounts @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const side = page.getByRole('complementary', { name: 'Accounts and goals' });
  await expect(side).toContainText('€1,260.00 to go');
  const goal = side.getByRole('form', { name: 'Add money to Two weeks in Lisbon' });
  // More than one goal may offer this, and the first is the one for Lisbon, whose form is looked
  // up by name above.
  await side.getByText('+ Add money').first().click();
  await goal.getByLabel('Savings amount').fill('60,00');
  await goal.getByRole('button', { name: 'Save contribution' }).click();
  // 1,260.00 less the 60.00 put in leaves 1,200.00.
  await expect(side).toContainText('€1,200.00 to go');
  await expect(goal).toBeHidden();

  // A locator is looked up anew at each use, so this one follows the first row of today through
  // the changes of account below.
  const moved = page.getByRole('region', { name: 'Today' }).getByRole('listitem').first();
  await expect(moved).toContainText('Everyday → Two weeks in Lisbon');
  await side.getByRole('button', { name: 'Two weeks in Lisbon' }).click();
  // One transfer is seen from two sides: chosen by the goal's account it adds 60.00, and chosen by
  // "Everyday" it takes 60.00 away.
  await expect(moved).toContainText('+€60.00');
  await side.getByRole('button', { name: /^Everyday/ }).click();
  await expect(moved).toContainText('−€60.00');
});

test('a removed transaction is restored by "Undo"; a rejected removal is reported', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const row = page.getByRole('listitem').filter({ hasText: 'Coffee and cake' });
  const remove = async () => {
    await row.getByRole('button', { name: 'Actions for Coffee and cake' }).click();
    await page.getByRole('menuitem', { name: 'Remove transaction' }).click();
  };
  const mend = await failRequests(page, 'DELETE /wallet/transactions/*');
  await remove();
  // The row has to be there still, or again, as the message is shown inside it.
  await expect(row).toContainText('Could not remove this transaction.');
  mend();

  await remove();
  const undo = page.getByRole('status').filter({ hasText: 'Transaction removed' });
  // The button that had the focus goes away with its row, so the focus moves to the notice, where
  // "Undo" is within reach of the keyboard.
  await expect(undo).toBeFocused();
  await expect(row).toBeHidden();
  await undo.getByRole('button', { name: 'Undo' }).click();
  await expect(undo).toBeHidden();
  // With the notice gone, the focus returns to the row that was brought back. The row may hold a
  // single button, or this locator would be ambiguous.
  await expect(row.getByRole('button')).toBeFocused();
});

test('a removed transaction is gone at the press, and those of other days stay in place', async ({
  signedIn: page,
  timers,
}) => {
  await page.goto('/wallet');
  const below = page.getByText('Flea market');
  await expect(below).toBeVisible();
  // The box is measured while everything is still in place. It would be null for a hidden element,
  // hence the wait above.
  const place = await below.boundingBox();
  await timers.hold();
  // Holding the request opens the time between press and answer, in which the row must already be
  // gone.
  const remove = await holdRequests(page, 'DELETE /wallet/transactions/*');
  // The only one of its day.
  await page.getByRole('button', { name: 'Actions for Coffee and cake' }).first().click();
  await page.getByRole('menuitem', { name: 'Remove transaction' }).click();
  await expect(page.getByText('Coffee and cake').first()).toBeHidden();
  // This comparison isn't retried, so it follows the wait for the row to vanish. Equal boxes mean
  // that the day has kept its space although its single row is gone.
  expect(await below.boundingBox()).toEqual(place);
  remove();
  await expect(page.getByText('Transaction removed')).toBeVisible();
  // Measured again after the answer, because the notice and the final removal could each move what
  // is below.
  expect(await below.boundingBox()).toEqual(place);
});

test('"Undo" brings back what was removed last, whichever answer came last', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const undo = page.getByRole('button', { name: 'Undo' });
  const rows = (text: string) => page.getByRole('listitem').filter({ hasText: text });
  const remove = async (name: string) => {
    await page
      .getByRole('button', { name: `Actions for ${name}` })
      .first()
      .click();
    // The last menu may still be closing.
    const menu = page.getByRole('menu', { name: `Actions for ${name}` });
    await menu.getByRole('menuitem', { name: 'Remove transaction' }).click();
  };
  // A count of 1 shows that the list has loaded and gives the state that "Undo" has to restore.
  await expect(rows('Flea market')).toHaveCount(1);
  const all = await requestElsewhere<WalletTransaction[]>(page, '/wallet/transactions');
  const first = all.find(({ description }) => description === 'Coffee and cake');
  // Just this transaction's removal is held. The one of "Flea market" passes, so the answers come
  // in the opposite order to the presses.
  const answer = await holdRequests(page, `DELETE /wallet/transactions/${first?.ledger_id}`);
  await remove('Coffee and cake');
  await remove('Flea market');
  await expect(undo).toBeVisible();
  // Waiting starts before the release, or a quick answer could arrive unnoticed and the wait would
  // never end.
  const removed = page.waitForResponse(`**/transactions/${first?.ledger_id}`);
  answer();
  await removed;
  // The late answer must have had its effect on the page before "Undo" is pressed; otherwise the
  // press would not show whether that answer took the notice over.
  await expect(page.locator('main [inert]')).toHaveCount(0);
  await undo.click();
  // "Flea market" was removed last and comes back, although the answer for "Coffee and cake"
  // arrived after it.
  await expect(rows('Flea market')).toHaveCount(1);
  await expect(rows('Coffee and cake')).toHaveCount(0);

  // Nor does it bring back the one before, while the last one is still being removed.
  await remove('Flea market');
  await expect(undo).toBeVisible();
  // From here any removal is held, so "Electricity" is still being removed when "Undo" is pressed.
  const answerLast = await holdRequests(page, 'DELETE /wallet/transactions/*');
  await remove('Electricity');
  // The click isn't awaited yet, since it may have to wait for the button. The pause lets it try
  // while the answer is still held.
  const undone = undo.click();
  await page.waitForTimeout(300);
  answerLast();
  await undone;
  // The press belongs to "Electricity". "Flea market", whose "Undo" was on view just before, stays
  // removed.
  await expect(rows('Electricity')).toHaveCount(1);
  await expect(rows('Flea market')).toHaveCount(0);
});

test('a correction keeps the day and moves the money', async ({ signedIn: page }) => {
  await page.goto('/wallet');
  // Only the latest rows are rendered at first.
  await page.getByLabel('Search transactions').fill('Flowers');
  const row = page.getByRole('listitem').filter({ hasText: 'Flowers' });
  const actions = row.getByRole('button', { name: 'Actions for Flowers' });
  const dialog = page.getByRole('dialog', { name: 'Edit transaction' });
  const edit = async () => {
    await actions.click();
    await page.getByRole('menuitem', { name: 'Edit transaction' }).click();
  };
  await edit();
  await dialog.press('Escape');
  // Closing with Escape hands the focus back to the button that the menu was opened from.
  await expect(actions).toBeFocused();
  await edit();
  await expect(dialog.getByLabel('Date')).toHaveValue('2026-02-15');
  await expectAccessible(page);
  await dialog.getByLabel('Type').selectOption('Transfer');
  // A transfer has no category, so the field goes away once the type is changed.
  await expect(dialog.getByLabel('Category')).toBeHidden();
  await dialog.getByLabel('To account').selectOption('Everyday');
  const save = dialog.getByRole('button', { name: 'Save transaction' });
  // Backspace empties one part of the date and leaves it incomplete. Saving is then refused, and
  // the focus is put back on the field.
  await dialog.getByLabel('Date').press('Backspace');
  await save.click();
  await expect(dialog.getByLabel('Date')).toBeFocused();
  // The digits fill the parts of the field in the order month, day, year: 02, 14, 2026. This
  // relies on the focus that was checked just before.
  await page.keyboard.type('02142026');
  await save.click();
  await expect(dialog).toBeHidden();
  const day = page.getByRole('region', { name: '14 Feb' });
  // The transaction was paid from "Cash", and as a transfer it now names both accounts, under the
  // day that was typed.
  await expect(day).toContainText('Cash → Everyday');
});

test('a correction keeps changes from another device, and its failure is reported on any page', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const row = page.getByRole('listitem').filter({ hasText: 'Coffee' });
  const dialog = page.getByRole('dialog', { name: 'Edit transaction' });
  await row.getByRole('button', { name: 'Actions for Coffee and cake' }).click();
  await page.getByRole('menuitem', { name: 'Edit transaction' }).click();
  // The description is changed here before the other device changes the amount, so this form is
  // older than what the server will have.
  await dialog.getByLabel('Description').fill('Coffee with Ada');

  const all = await requestElsewhere<WalletTransaction[]>(page, '/wallet/transactions');
  const coffee = all.find((one) => one.description === 'Coffee and cake');
  // The other device sends the whole transaction with the old description and a new amount of
  // 7.77. The page isn't told of it.
  await requestElsewhere(page, `PUT /wallet/transactions/${coffee?.ledger_id}`, {
    account_id: coffee?.account_id,
    kind: 'expense',
    amount: '7.77',
    description: 'Coffee and cake',
    timestamp: coffee?.timestamp,
  });
  // The read is held until "Cancel" has closed the dialog, so that the failure comes when there is
  // no form left to show it.
  const refuse = await holdRequests(page, 'GET /wallet/transactions');
  const mend = await failRequests(page, 'PUT /wallet/transactions/*');
  await dialog.getByRole('button', { name: 'Save transaction' }).click();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  refuse();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Edit transaction: Could not record the transaction.');
  mend();
  // The correction is sent again from the notice, without opening the form.
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(notice).toBeHidden();
  // Both changes are in the row: the description from this page and the 7.77 from the other
  // device. Sending the old form as a whole would have put the former amount back.
  await expect(row).toContainText(/Coffee with Ada.*€7.77/);
});

test('a correction stays open if more was typed while it was saving', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  await page.getByRole('button', { name: 'Actions for Coffee and cake' }).click();
  await page.getByRole('menuitem', { name: 'Edit transaction' }).click();
  const description = page.getByRole('dialog').getByLabel('Description');
  const save = await holdRequests(page, 'PUT /wallet/transactions/*');
  await description.fill('Coffee');
  await description.press('Enter');
  // "Coffee" is on its way when this is typed. The keys add to the text, where fill would replace
  // it.
  await description.pressSequentially(' with Ada');
  save();
  // The exact match waits for the first save to be shown in the list. Just then the dialog would
  // close if the added text didn't keep it open.
  await expect(page.getByText('Coffee', { exact: true })).toBeVisible();
  await expect(description).toHaveValue('Coffee with Ada');
  // The second press sends the longer text. With nothing typed since, the dialog may close.
  await page.getByRole('button', { name: 'Save transaction' }).click();
  await expect(description).toBeHidden();
  await expect(page.getByText('Coffee with Ada')).toBeVisible();
});

test('an expense whose answer was lost is not recorded twice', async ({ signedIn: page }) => {
  await page.goto('/wallet');
  const form = page.getByRole('form', { name: 'Quick transaction' });
  await form.getByLabel('Amount').fill('4.20');
  await form.getByLabel('Description').fill('Bread');
  await loseAnswers(page, 'POST /wallet/transactions');
  // Reads fail as well, so the page can't find out that the expense was recorded after all. It has
  // to report a failure and keep the form.
  const mend = await failRequests(page, 'GET /wallet/transactions');
  await form.getByRole('button', { name: 'Add' }).click();
  await expect(form.getByRole('alert')).toHaveText('Could not add this transaction.');
  mend();
  await form.getByRole('button', { name: 'Add' }).click();
  await expect(form.getByLabel('Description')).toBeEmpty();
  // Both presses stand for the same expense, so there is one row although the first one had
  // reached the server.
  await expect(page.getByRole('listitem').filter({ hasText: 'Bread' })).toHaveCount(1);
});

test('a new account is a step in the history: Back closes it, typed text stays @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const dialog = page.getByRole('dialog', { name: 'New account' });
  const open = page.getByRole('button', { name: 'New account' });
  await open.click();
  await dialog.getByLabel('Name').fill('Holiday fund');
  // Opening the dialog has added a step to the history. Going back closes it and stays on the
  // wallet.
  await page.goBack();
  await expect(dialog).toBeHidden();
  await open.click();
  await expect(dialog.getByLabel('Name')).toHaveValue('Holiday fund');
  await dialog.getByRole('button', { name: 'Create account' }).click();
  await expect(dialog).toBeHidden();
  // The end of the pattern matters: after the account is made, no trace of the dialog may be left
  // in the address.
  await expect(page).toHaveURL(/\/wallet$/);
  await expect(page.getByRole('button', { name: /^Holiday fund/ })).toContainText('€0.00');
});

test('an amount can be typed right after "Add expense" on Home', async ({ home }) => {
  await home.getByRole('link', { name: 'Add expense' }).click();
  // Without the exact match, a label such as "Savings amount" would be found too.
  await expect(home.getByLabel('Amount', { exact: true })).toBeFocused();
});

test("a slow answer doesn't affect a user who has moved on", async ({ home }) => {
  await home.getByRole('link', { name: 'Add expense' }).click();
  // One pattern covers both the new account and the new transaction, so neither has an answer
  // until the release.
  const answer = await holdRequests(home, 'POST /wallet/*');
  await home.getByRole('button', { name: 'New account' }).click();
  const dialog = home.getByRole('dialog', { name: 'New account' });
  await dialog.getByLabel('Name').fill('Holiday fund');
  await dialog.getByRole('button', { name: 'Create account' }).click();
  // The user goes back while the account is still being saved, so its answer will find the dialog
  // already closed.
  await home.goBack();
  await home.getByLabel('Amount', { exact: true }).fill('3');
  await home.getByLabel('Description').fill('Bread');
  await home.getByLabel('Description').press('Enter');
  // "Bread" is sent and "Butter" is the next entry. An answer for the first must not empty the
  // form of the second.
  await home.getByLabel('Description').fill('Butter');

  answer();
  await expect(home.getByRole('listitem').filter({ hasText: 'Bread' })).toBeVisible();
  await expect(home.getByRole('button', { name: /^Holiday fund/ })).toBeVisible();
  await expect(home.getByLabel('Description')).toHaveValue('Butter');
  // A late answer for the account must not go back once more in the history; that would leave this
  // address.
  await expect(home).toHaveURL(/\/wallet\?entry=expense$/);
});

test('only an error on the first load replaces the page', async ({ signedIn: page }) => {
  const mend = await failRequests(page, 'GET /wallet/goals', { status: 500 });
  await page.goto('/wallet');
  await expect(page.getByText('Could not load wallet.')).toBeVisible();
  // The first load needs the goals too: without them there is no form at all, just the message and
  // "Try again".
  await expect(page.getByRole('form')).toHaveCount(0);
  mend();
  await page.getByRole('button', { name: 'Try again' }).click();

  const description = page.getByLabel('Description');
  await description.fill('Half a sentence');
  // Now the page is there, and later reads of the goals fail. Adding a category makes the page
  // read again.
  await failRequests(page, 'GET /wallet/goals');
  await page.getByText('+ Category').click();
  await page.getByLabel('New category name').fill('Books');
  await page.getByLabel('New category name').press('Enter');
  await expect(page.getByText('Could not load wallet.')).toBeVisible();
  // The message appears beside the form this time, and the unfinished entry is still in it.
  await expect(description).toHaveValue('Half a sentence');
});

test('a link scrolls to its transaction', async ({ signedIn: page }) => {
  await page.goto('/wallet#transaction-3');
  await expect(page.locator('#transaction-3')).toBeInViewport();
});

test('an empty wallet explains how to start', async ({ newcomer: page }) => {
  await page.goto('/wallet');
  await expect(page.getByText('A place for your money')).toBeVisible();
  await page.getByRole('button', { name: 'Create your first account' }).click();
  const dialog = page.getByRole('dialog', { name: 'New account' });
  await dialog.getByLabel('Name').fill('Cash');
  // The network goes after the dialog is open and before the press, so the first account is shown
  // without an answer from the server.
  await page.context().setOffline(true);
  await dialog.getByRole('button', { name: 'Create account' }).click();
  // This wait comes first, because the check for a hidden text below would pass at once on a page
  // that hasn't changed yet.
  await expect(page.getByLabel('Accounts and goals')).toContainText('Cash');
  await expect(page.getByText('Add an expense or income above')).toBeHidden();
});

test('an entry that was begun is there again after a reload, and a recorded one leaves nothing', async ({
  signedIn: page,
}) => {
  await page.goto('/wallet');
  const kind = page.getByLabel('Transaction type');
  const day = page.getByLabel('Date', { exact: true });
  const what = page.getByLabel('Description');
  await kind.selectOption('income');
  await day.fill('2026-03-05');
  await what.fill('Sold a chair');
  // The type, day and text all differ from what an empty form shows, so finding them after the
  // reload proves that they were stored.
  await page.reload();
  await expect(what).toHaveValue('Sold a chair');
  await expect(kind).toHaveValue('income');
  await expect(day).toHaveValue('2026-03-05');
  await page.getByLabel('Amount', { exact: true }).fill('12');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(what).toHaveValue('');
  // Recording empties the text but leaves the type for the next entry, as long as the page stays
  // open.
  await expect(kind).toHaveValue('income');
  await page.reload();
  // After another reload the form starts afresh with "expense" and today, 9 March. A leftover of
  // the entry would show "income" or 5 March.
  await expect(kind).toHaveValue('expense');
  await expect(day).toHaveValue('2026-03-09');
});
