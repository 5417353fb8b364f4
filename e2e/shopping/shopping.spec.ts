/*
 * Takes the shopping screens through the life of a thing to buy: added, its options judged,
 * bought, noted on and bought again, and also seen from Home, the profile and chat. Much of it
 * concerns timing. Helpers hold, fail or lose the requests of a page, and each returns a function
 * that ends this, so a test can act in between. Another helper changes or reads data past the
 * page, as a second device would. The tests rely on the names, prices and dates of the sample
 * data, and on a clock that stands at 9 March.
 */
import type { Page } from '@playwright/test';
import { purchaseUpdateBody, type ShoppingThing } from '#/apps/shopping/records.ts';
import { sampleThingId } from '#server/shopping/sample.ts';
import { button, messageBox, openNewChat, send } from '../chat/composing.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

/**
 * These are page addresses, but with /wallet in front they also serve as API paths, as in the
 * calls of requestElsewhere below.
 */
const lamp = `/shopping/${sampleThingId(1)}`;
const headphones = `/shopping/${sampleThingId(2)}`;
const boxes = `/shopping/${sampleThingId(12)}`;
const item = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });

/**
 * An option's menu button carries the option's name, so `menu` can be "More" as well as "Orla Arc,
 * 1.6 m". It returns after the click and doesn't wait for anything to be saved.
 */
async function choose(page: Page, menu: string, name: string) {
  await button(page, menu).click();
  await item(page, name).click();
}

test('a thing is added, given a link and dropped', async ({ newcomer: page }) => {
  await page.goto('/shopping');
  const main = page.getByRole('main');
  await expect(main).toContainText('Set monthly amount');
  const box = page.getByLabel('Paste a link, or say what you need');
  await box.fill('Sorrel 8');
  const mend = await failRequests(page, 'POST /wallet/shopping');
  await box.press('Enter');
  await expect(main.getByRole('alert')).toHaveText('Could not save.');
  await expectAccessible(page);
  await mend();
  // The name isn't typed again: what failed to save must still be there for this button to add.
  await page.getByRole('button', { name: /you say what matters/ }).click();
  await expect(page).toHaveTitle('Sorrel 8 — Ostrel');
  await button(main, 'Add').click();
  await page.getByLabel('Paste a link', { exact: true }).fill('https://quay.example/s8');
  await page.keyboard.press('Enter');
  await expect(button(page, 'quay.example')).toContainText('Your link, 9 Mar · quay.example');
  await expect(main).toContainText('No prices yetThe small server reads no shops');
  await choose(page, 'More', 'Dropped');
  await expect(main).toContainText('Dropped');
  // One step back has to reach the list, so neither adding nor dropping the thing may leave a
  // further entry in the history.
  await page.goBack();
  await expect(box).toBeVisible();
  await expect(main).not.toContainText('Sorrel 8');
});

test('a thing that was added after its page was left is not in the box again', async ({
  signedIn: page,
}) => {
  await page.goto('/shopping');
  const box = page.getByLabel('Paste a link, or say what you need');
  const add = await holdRequests(page, 'POST /wallet/shopping');
  await box.fill('Sorrel 8');
  await box.press('Enter');
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Wallet', exact: true })).toBeVisible();
  // Released once Wallet is shown, so the thing is saved while the box that it was typed into is
  // off the screen. On return the box must not offer the text again.
  add();
  await page.goBack();
  await expect(page.getByRole('main')).toContainText('Sorrel 8');
  await expect(box).toHaveValue('');
});

test('who has gone on to something else is not taken to the new thing', async ({
  signedIn: page,
}) => {
  await page.goto('/shopping');
  const main = page.getByRole('main');
  const add = await holdRequests(page, 'POST /wallet/shopping');
  await page.getByLabel('Paste a link, or say what you need').fill('Sorrel 8');
  await page.keyboard.press('Enter');
  // Using the list while the request is held counts as having gone on. The answer may then add the
  // thing to the list, but not change the address.
  await main.getByText(/^Bought \d/).click();
  add();
  await expect(main).toContainText('Sorrel 8');
  await expect(page).toHaveURL('/shopping');
});

test('a favourite that is taken back and chosen again before it is saved is one', async ({
  signedIn: page,
}) => {
  await page.goto(lamp);
  const option = button(page, 'Orla Arc, 1.6 m');
  // Holding the saves makes the screen show each choice before the server has confirmed any.
  // Picking isn't a PUT, so it isn't held.
  const save = await holdRequests(page, 'PUT /wallet/shopping/**');
  const sent = sentBodies(page, 'PUT /wallet/shopping/**');
  await expect(option.getByLabel('Favourite')).toBeVisible();
  await choose(page, 'Orla Arc, 1.6 m', 'Favourite');
  await expect(option.getByLabel('Favourite')).toBeHidden();
  await choose(page, 'Orla Arc, 1.6 m', 'This one');
  await expect(option).toHaveAttribute('aria-current');
  await expect(option.getByLabel('Favourite')).toBeHidden();
  await choose(page, 'Orla Arc, 1.6 m', 'Favourite');
  await expect(option.getByLabel('Favourite')).toBeVisible();
  save();
  // The list grows as requests go out, so it can be polled. It must end with both changes in the
  // order they were made; sending the second one first would leave the option without its mark.
  await expect.poll(() => sent).toEqual([{ favourite: false }, { favourite: true }]);
});

test('things typed one after the other are all added, and the last one opens', async ({
  newcomer: page,
}) => {
  await page.goto('/shopping');
  const box = page.getByLabel('Paste a link, or say what you need');
  const add = await holdRequests(page, 'POST /wallet/shopping');
  await box.focus();
  // The names go to the keyboard and not to the box. Each Enter must therefore empty the box and
  // leave the focus in it, although no request has been answered yet.
  for (const name of ['Tea', 'Jam', 'Rice']) {
    await page.keyboard.type(name);
    await page.keyboard.press('Enter');
  }
  add();
  await expect(page.getByRole('main').getByRole('heading', { name: 'Rice' })).toBeVisible();
  await page.goBack();
  // A count of exactly three shows that no name was lost and none was added twice.
  await expect(page.getByRole('link', { name: /^(Tea|Jam|Rice)/ })).toHaveCount(3);
});

test('options are judged, one is bought, and Wallet links back to it @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto(lamp);
  const main = page.getByRole('main');
  const orla = button(page, 'Orla Arc, 1.6 m');
  await expect(orla).toBeVisible();
  await expectAccessible(page);
  const mend = await failRequests(page, 'POST /wallet/shopping/**');
  await choose(page, 'Orla Arc, 1.6 m', 'This one');
  await button(main.getByRole('alert'), 'Close').click();
  await mend();
  await choose(page, 'Orla Arc, 1.6 m', 'This one');
  await expect(main).toContainText('Ready to buy');
  await choose(page, 'Fennick Reader, 1.5 m', 'Rule out');
  await page.getByLabel('Reason').fill('Too thin');
  await button(page.getByRole('dialog'), 'Rule out').click();
  // Two options of the sample lamp are ruled out from the start, so this one makes three.
  await expect(main).toContainText('Ruled out 3');

  await button(page, 'Bought it').click();
  const dialog = page.getByRole('dialog', { name: 'Bought' });
  // The dialog starts with the picked option and its price. Choosing another option below has to
  // change the currency as well.
  await expect(dialog.getByLabel('Paid')).toHaveValue('109.00');
  await choose(page, 'Choose what you bought', 'Tolvan Studio, 1.45 m');
  await expect(dialog).toContainText('£');
  // A decimal comma is accepted and the amount completed: "79,5" becomes £79.50 further down.
  await dialog.getByLabel('Paid').fill('79,5');
  await choose(page, 'From: No account', 'Travel card');
  // The menu must be gone first, or the accessibility check would judge it along with the dialog.
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expectAccessible(page);
  await button(dialog, 'Bought').click();
  await expect(dialog).toBeHidden();
  await expect(button(page, 'Edit purchase')).toHaveText('£79.50');
  await page.getByRole('link', { name: 'March →' }).click();
  // The address names a single transaction, so the purchase was also entered in Wallet, from where
  // its link leads back.
  await expect(page).toHaveURL(/\/wallet#transaction-\d+/);
  await main.getByRole('link', { name: 'Tolvan Studio, 1.45 m' }).click();
  await expect(main).toContainText('Bought 9 Mar');
});

test('a verdict that could not be saved is forgotten once another one replaces it', async ({
  signedIn: page,
}) => {
  await page.goto(lamp);
  const main = page.getByRole('main');
  // Both a pick and a mark fail here, which leaves two alerts, one for each option.
  const mend = await failRequests(page, '/wallet/shopping/*/options/**', { status: 500 });
  await choose(page, 'Orla Arc, 1.6 m', 'This one');
  await choose(page, 'Fennick Reader, 1.5 m', 'Favourite');
  await expect(main.getByRole('alert')).toHaveCount(2);
  mend();
  // Picking Tolvan replaces the failed pick of Orla, and ruling Fennick out replaces its failed
  // mark. With both overtaken, neither an alert nor a "Retry" may remain, since retrying would
  // bring back an old verdict.
  await choose(page, 'Tolvan Studio, 1.45 m', 'This one');
  await choose(page, 'Fennick Reader, 1.5 m', 'Rule out');
  await button(page.getByRole('dialog'), 'Rule out').click();
  await expect(main).toContainText('Ruled out 3');
  await expect(main).toContainText('Ready to buy');
  await expect(page.getByRole('alert')).toHaveCount(0);
  await expect(button(page, 'Retry')).toHaveCount(0);
});

test('"Add price" saves the price that it offers', async ({ signedIn: page }) => {
  await page.goto(headphones);
  const paid = page.getByRole('dialog').getByLabel('Paid');
  await button(page, 'Bought it').click();
  // Saves the purchase without a price, which is what makes "Add price" appear.
  await paid.fill('');
  await button(page, 'Bought').click();
  await button(page, 'Add price').click();
  await expect(paid).toHaveValue('189');
  await button(page, 'Bought').click();
  // Asks the server and not the page, as the offered 189 could be shown without having been saved.
  await expect
    .poll(() => requestElsewhere<ShoppingThing>(page, `/wallet${headphones}`))
    .toMatchObject({ purchases: [{ paid: { amount: '189' } }] });
});

test('the reason for the next option stays while the last one is ruled out', async ({
  signedIn: page,
}) => {
  await page.goto(lamp);
  // The server gets the request, but the page doesn't hear back until `answer` is called. That
  // leaves time to close this question and open it for the next option.
  const answer = await holdAnswers(page, 'PUT /wallet/shopping/**');
  await choose(page, 'Tolvan Studio, 1.45 m', 'Rule out');
  const question = page.getByRole('dialog', { name: 'Why not?' });
  await button(question, 'Rule out').click();
  await page.keyboard.press('Escape');
  await choose(page, 'Fennick Reader, 1.5 m', 'Rule out');
  await question.getByLabel('Reason').fill('Too thin');
  // The late answer belongs to Tolvan. It must neither close the dialog, which now asks about
  // Fennick, nor empty its reason.
  answer();
  await expect(page.getByText('Ruled out 3')).toBeVisible();
  await expect(question.getByLabel('Reason')).toHaveValue('Too thin');
});

test('the next press after "This one" hits the option that it was meant for', async ({
  signedIn: page,
  timers,
}) => {
  await page.goto(lamp);
  const options = page.getByRole('columnheader');
  await expect(options).toHaveCount(3);
  // The picked option moves to the front after a delay. With the timers held, the test can show
  // that the columns keep their order right after the press, when a second press might follow.
  await timers.hold();
  await choose(page, 'Tolvan Studio, 1.45 m', 'This one');
  await expect(button(page, 'Tolvan Studio, 1.45 m')).toHaveAttribute('aria-current');
  await expect(options).toHaveText([/^Orla/, /^Fennick/, /^Tolvan/]);
  await timers.release();
  await expect(options).toHaveText([/^Tolvan/, /^Orla/, /^Fennick/]);
});

test('a refusal to rule an option out keeps the question and the reason; without a network it shows at once', async ({
  signedIn: page,
  context,
}) => {
  await page.goto(lamp);
  await choose(page, 'Fennick Reader, 1.5 m', 'Rule out');
  const question = page.getByRole('dialog', { name: 'Why not?' });
  const mend = await failRequests(page, 'PUT /wallet/shopping/**', { status: 500 });
  await button(question, 'Rule out').click();
  await expect(question.getByRole('alert')).toHaveText('Could not save.');
  // Who closes it is still told that the option isn't ruled out.
  await page.keyboard.press('Escape');
  await expect(page.getByRole('main').getByRole('alert')).toContainText('Could not save.');
  // Who then picks it isn't offered to rule it out after all, which the shell would do a moment later.
  await choose(page, 'Fennick Reader, 1.5 m', 'This one');
  await expect(button(page, 'Fennick Reader, 1.5 m')).toHaveAttribute('aria-current');
  // An alert that must not come can't be waited for, so the test gives it a second to appear
  // before checking.
  await page.waitForTimeout(1000);
  await expect(page.getByRole('alert')).toBeHidden();

  await choose(page, 'Fennick Reader, 1.5 m', 'Rule out');
  await question.getByLabel('Reason').fill('Too thin');
  await button(question, 'Rule out').click();
  await expect(question.getByRole('alert')).toHaveText('Could not save.');
  await expect(question.getByLabel('Reason')).toHaveValue('Too thin');
  mend();
  // Without a network there is no refusal to wait for. The dialog closes at once and the reason is
  // shown, whereas the error 500 above kept the question open.
  await context.setOffline(true);
  await button(question, 'Rule out').click();
  await expect(question).toBeHidden();
  await expect(page.getByRole('main')).toContainText('Too thin');
  await context.setOffline(false);
  await expect(page.getByRole('main')).toContainText('Ruled out 3');
});

test('"Retry" picks an option, but leaves the thing where it was moved since', async ({
  signedIn: page,
}) => {
  await page.goto(lamp);
  // Just the pick fails. Moving the thing to "Later" is a different request and succeeds.
  const mend = await failRequests(page, 'POST /wallet/shopping/*/options/*/pick', { status: 500 });
  await choose(page, 'Orla Arc, 1.6 m', 'This one');
  await expect(page.getByRole('main').getByRole('alert')).toBeVisible();
  await choose(page, 'More', 'Later');
  mend();
  // "Retry" is pressed from Wallet, so the failed pick has to outlive the page on which it was
  // made.
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  // A pick normally makes the thing ready to buy. Repeated this late it must set the option but
  // keep the stage "later", which was chosen after it.
  await button(page, 'Retry').click();
  await expect
    .poll(() => requestElsewhere<ShoppingThing>(page, `/wallet${lamp}`))
    .toMatchObject({ picked_option: expect.any(String), stage: 'later' });
});

test('a swipe rules an option out, and opens no menu @phone', async ({ signedIn: page }) => {
  await page.goto(lamp);
  await expect(page.getByRole('banner').getByRole('link', { name: /Shopping/ })).toContainText(
    'Shopping',
  );
  const card = button(page, 'Tolvan Studio, 1.45 m');
  // Touches are sent to a point of the window, so the card has to be inside it. The point is 30
  // pixels below the card's top edge.
  await card.evaluate((element) => element.scrollIntoView({ block: 'center' }));
  const y = ((await card.boundingBox())?.y ?? 0) + 30;
  // Playwright has no swipe of its own, so the touches go through Chromium's DevTools protocol.
  const device = await page.context().newCDPSession(page);
  // The finger travels 110 pixels to the left, from 300 to 190, with a stop at 260 so that the
  // page sees a movement and not a single jump.
  for (const [type, x] of [
    ['touchStart', 300],
    ['touchMove', 260],
    ['touchMove', 190],
  ] as const) {
    await device.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x, y }] });
  }
  await expect(page.getByText('Rule out', { exact: true })).toBeVisible();
  // The list is empty because no finger is left on the screen. Letting go opens the question, and
  // must not also count as a press on the card, which would open its menu.
  await device.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  await expect(page.getByLabel('Reason')).toHaveValue('On or off only');
  await expect(page.getByRole('menu')).toHaveCount(0);
});

test('an item gets a price mark, and an edit keeps changes made in the meantime', async ({
  signedIn: page,
}) => {
  await page.goto(headphones);
  await button(page, 'your price €170').click();
  await page.getByRole('textbox', { name: 'Your price' }).fill('175,5');
  await page.keyboard.press('Enter');
  await expect(
    page.getByRole('img', { name: /^Price over time: €219, .*your price €175.50$/ }),
  ).toBeVisible();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expectAccessible(page);

  await choose(page, 'More', 'Edit');
  await page.getByLabel('Name', { exact: true }).fill('Headphones');
  // The edit form is already open when the stage changes, so it was filled from older data. Saving
  // may change the name, but must not put the old stage back.
  await requestElsewhere(page, `PUT /wallet${headphones}/stage`, { stage: 'later' });
  await button(page, 'Save').click();
  await expect(page.getByRole('main')).toContainText(/Headphones.*Later/);
  const conversions = sentBodies(page, 'POST /wallet/shopping/*/convert');
  await button(page, 'Look at others').click();
  await expect(page.getByRole('heading', { name: 'Options 1' })).toBeVisible();
  // One entry stands for one request, and null for its missing body.
  await expect.poll(() => conversions).toEqual([null]);
});

test('after buying: the price, a note, a return date, and buying again', async ({
  signedIn: page,
}) => {
  await page.goto(boxes);
  const main = page.getByRole('main');
  await button(page, 'Add price').click();
  await expect(page.getByLabel('How many', { exact: true })).toHaveValue('1');
  // Three for 10 makes 3.333 each, which is shown as €3.33.
  await page.getByLabel('How many', { exact: true }).fill('3');
  await page.getByLabel('Paid').fill('10');
  await button(page, 'Bought').click();
  await expect(main).toContainText('€3.33 each');
  await expect(page.getByRole('dialog')).toBeHidden();

  await page.getByLabel('How are they?').fill('Sturdy');
  const saved = page.waitForResponse(/\/purchases\//);
  await button(page, 'Save').click();
  await expect(main).toContainText('“Sturdy”');
  // The note's save must be over before the failures are set up, as they match the same kind of
  // request and could catch it too.
  await saved;
  const mend = await failRequests(page, 'PUT /wallet/shopping/**');
  await button(page, 'Send back until: Add date').click();
  const day = page.getByLabel('Send back until');
  await day.fill('2026-03-19');
  await expect(main.getByRole('alert')).toHaveText('Could not save.');
  // A date that wasn't saved is taken out of the field again, so the field doesn't claim what the
  // server lacks.
  await expect(day).toHaveValue('');
  await mend();
  await day.fill('2026-03-20');
  // A click elsewhere ends the editing, and the field turns back into a button that names the
  // date.
  await main.getByText('“Sturdy”').click();
  await expect(button(page, 'Send back until: 20 Mar')).toBeVisible();
  await expectAccessible(page);
  const repeats = sentBodies(page, 'POST /wallet/shopping/*/purchases/*/again');
  await button(page, 'Buy again').click();
  await expect(main).toContainText('Ready to buy');
  await expect.poll(() => repeats).toEqual([null]);
  // Buying again starts a new thing with its own address and leaves the old purchase as it was.
  await expect(page).not.toHaveURL(boxes);
});

test('a purchase whose answer was lost is recorded once, and keeps changes from another device', async ({
  signedIn: page,
}) => {
  await page.goto(headphones);
  await button(page, 'Bought it').click();
  const dialog = page.getByRole('dialog');
  // The server records the purchase, but the page doesn't learn of it. Whatever the page sends
  // afterwards must not record a second one.
  const mend = await loseAnswers(page, 'POST /wallet/shopping/*/purchases');
  await button(dialog, 'Bought').click();
  await expect(dialog).toBeHidden();
  mend();
  const purchases = () =>
    requestElsewhere<ShoppingThing>(page, `/wallet${headphones}`).then((thing) => thing.purchases);
  const [bought, second] = await purchases();
  expect(second).toBeUndefined();

  await button(page, 'Edit purchase').click();
  await dialog.getByLabel('Where').fill('Quay Sound');
  // Changes the note and the quantity while the dialog is open with the older values. The save
  // below may then bring in the shop alone: sending the form's old note or quantity would undo
  // this change.
  await requestElsewhere(page, `PUT /wallet${headphones}/purchases/${bought?.uuid}`, {
    ...(bought && purchaseUpdateBody(bought)),
    note: 'Said elsewhere',
    quantity: 2,
  });
  await button(dialog, 'Bought').click();
  await expect(dialog).toBeHidden();
  expect(await purchases()).toMatchObject([
    { shop: 'Quay Sound', note: 'Said elsewhere', quantity: 2 },
  ]);
});

test('a note also written on another device stays typed, and only replaces it when saved again', async ({
  signedIn: page,
}) => {
  await page.goto(boxes);
  const main = page.getByRole('main');
  const note = page.getByLabel('How are they?');
  await note.fill('Sturdy');
  const [bought] = (await requestElsewhere<ShoppingThing>(page, `/wallet${boxes}`)).purchases;
  await requestElsewhere(page, `PUT /wallet${boxes}/purchases/${bought?.uuid}`, {
    ...(bought && purchaseUpdateBody(bought)),
    note: 'Said elsewhere',
  });
  // This save meets a note that the page didn't know of, so it is refused and the other text is
  // shown. The second press is made knowing that text, and may replace it.
  await button(page, 'Save').click();
  await expect(main.getByRole('alert')).toContainText('It now reads: “Said elsewhere”');
  await expect(note).toHaveValue('Sturdy');
  await button(page, 'Save').click();
  await expect(main).toContainText('“Sturdy”');
});

test('a date that is saved after a note keeps the note, even if the page is left', async ({
  signedIn: page,
}) => {
  await page.goto(boxes);
  const sent = sentBodies(page, 'PUT /wallet/shopping/**');
  // Keeps the note's save unanswered while the date is entered, so the page can't take the note
  // from an answer and has to remember it for the next request.
  const answer = await holdAnswers(page, 'PUT /wallet/shopping/**');
  await page.getByLabel('How are they?').fill('Sturdy');
  await button(page, 'Save').click();
  await button(page, 'Send back until: Add date').click();
  await page.getByLabel('Send back until').fill('2026-03-20');
  await page.getByRole('banner').getByRole('link', { name: 'Shopping' }).click();
  await expect(page.getByRole('link', { name: 'March Shopping' })).toBeVisible();
  answer();
  // The second request carries the date and must repeat the note. Until it is sent, sent[1] is
  // undefined and the poll goes on.
  await expect.poll(() => sent[1]).toMatchObject({ note: 'Sturdy', send_back_until: '2026-03-20' });
});

test('a thing that failed to load has a way back @phone', async ({ signedIn: page }) => {
  await page.goto('/shopping/gone');
  await expect(page.getByRole('alert')).toHaveText(
    'Could not load this thing. It no longer exists.',
  );
  await page.getByRole('link', { name: 'Back to Shopping' }).click();
  await expect(page).toHaveURL('/shopping');
});

test('the questions can be answered on Home', async ({ home: page }) => {
  const widget = page.getByRole('article', { name: 'Shopping', exact: true });
  await widget.getByRole('button', { name: /Balcony chair, still want it/ }).click();
  await button(page, 'Later').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  const next = widget.getByRole('button', { name: /Skerry Shell.*Picked 4 days ago · €89.90/ });
  // The focus is beside what is gone, and not on a button.
  await expect(widget.locator(':focus')).toHaveCount(1);
  await next.click();
  await button(page, 'Bought it').click();
  await button(page, 'Bought').click();
  // Each question has a button, so none left means that both have been answered.
  await expect(widget.getByRole('button')).toHaveCount(0);
  await expect(widget).toContainText('Bought€148');
});

test('the month lists what counts, and accepts a new amount', async ({ signedIn: page }) => {
  await page.goto('/shopping');
  await page.locator('summary', { hasText: 'Bought' }).click();
  await expect(page.getByRole('link', { name: /Wool socks/ })).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('link', { name: 'March Shopping' }).click();
  await expect(page.getByRole('region', { name: 'Bought' })).toContainText(
    '6 Mar · 1 × Marlow Quiet€44.90',
  );
  await button(page, 'Monthly amount').click();
  await page.getByRole('textbox', { name: 'Amount' }).fill('');
  await expect(button(page, 'Save')).toBeDisabled();
  // The line break presses Enter, which submits the form. Typing works without another click
  // because the emptied field still has the focus.
  await page.keyboard.type('100\n');
  // More is bought than the new amount allows, and the difference is shown as negative and not cut
  // off at zero.
  await expect(page.getByRole('main')).toContainText('Left-€65');
  await expect(page.getByRole('dialog')).toBeHidden();
  await expectAccessible(page);
  await page.goto('/shopping/month?month=soon');
  await expect(page.getByRole('alert')).toHaveText('Could not load the month.');
});

test('preferences are added, changed and removed @everywhere', async ({ signedIn: page }) => {
  // Set before the page is opened, so that the very first read fails.
  const mend = await failRequests(page, 'GET /wallet/shopping/preferences', { status: 500 });
  await page.goto('/profile/shopping');
  await expect(page.getByRole('alert')).toHaveText('Could not load Shopping.');
  // The page isn't reloaded after this; the click below waits until its button can be used.
  mend();
  await button(page, 'Add to Brands').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Name').fill('Glimmet');
  await dialog.getByLabel('Liked or avoided').selectOption('Avoided');
  await button(dialog, 'Save').click();
  await page.getByRole('button', { name: 'Glimmet Avoided' }).click();
  await button(dialog, 'Remove').click();
  await expect(page.getByRole('region', { name: 'Brands' })).not.toContainText('Glimmet');
  const shoes = page.getByRole('button', { name: /^Shoes/ });
  await shoes.click();
  await dialog.getByLabel('Value').fill('42');
  const release = await holdRequests(page, 'PUT /wallet/shopping/preferences/*');
  await button(dialog, 'Save').click();
  // What is typed meanwhile keeps the dialog open, with what was saved.
  await dialog.getByLabel('Your words').fill('Wide ones');
  // The pattern ends in "preferences", so it matches the list being read again and not the save,
  // whose address goes on after that word.
  const readAgain = page.waitForResponse('**/preferences');
  release();
  // Waits for the whole body and not just the headers, so that the new list can reach the dialog
  // before its fields are checked.
  await (await readAgain).finished();
  await expect(button(dialog, 'Save')).toBeEnabled();
  await expect(dialog.getByLabel('Value')).toHaveValue('42');
  await button(dialog, 'Save').click();
  await expect(shoes).toHaveText(/42\s*“Wide ones” · bought 1 Feb/);
  await expect(dialog).toBeHidden();
  await expectAccessible(page);
});

test('a thing is researched in chat, where its card works unless the chat is busy', async ({
  signedIn: page,
}) => {
  await page.goto(lamp);
  await page.getByRole('button', { name: /^Does the Fennick/ }).click();
  await expect(messageBox(page)).toHaveValue(/^Does the Fennick.*\?\n\nShopping: \/shopping\//);
  await button(page, 'Send').click();
  await expect(page.getByRole('main')).toContainText('A script wrote this reply');
  // The reply can be copied once it is complete, so this waits until the chat is no longer busy
  // and the card can be used.
  await expect(button(page, 'Copy reply')).toBeAttached();
  const orla = button(page, 'Orla Arc, 1.6 m');
  await choose(page, 'Orla Arc, 1.6 m', 'This one');
  await expect(orla).toHaveAttribute('aria-current', 'true');
  await send(page, 'Take your time');
  // The new message makes the chat busy again, which has to block the card in the earlier reply.
  await expect(orla).toBeDisabled();
});

test('replies show purchases, items and the month', async ({ signedIn: page }) => {
  await openNewChat(page);
  for (const [index, [question, shown]] of (
    [
      ['What did I buy lately?', '“Warm, and they dry overnight”'],
      ['What am I shopping for?', 'Foot dimmer'],
      ['What must my things to buy be like?', /Not like.*Options 3/],
      ['How is my shopping this month?', 'Shopping · €250 a month'],
    ] as const
  ).entries()) {
    await send(page, question);
    // Each finished reply adds one such button, so after the second question there must be two.
    // Then last() is sure to find the list of the newest reply.
    await expect(button(page, 'Copy reply')).toHaveCount(index + 1);
    await expect(page.getByRole('list', { name: 'Shopping' }).last()).toContainText(shown);
  }
  await expectAccessible(page);
});
