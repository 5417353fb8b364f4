/*
 * Checks that text typed into a note survives failing, held or unanswered requests, closed windows
 * and writes from elsewhere. A test usually opens a sample page, disturbs one kind of request,
 * types, and then polls the stored draft over requestElsewhere, apart from the editor. What
 * failRequests and holdRequests return ends the disturbance when called, so the place of that call
 * decides what the app has to live through. Stored bodies end in a line break that nobody typed.
 */
import type { Locator, Page } from '@playwright/test';
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { bodyOf, goToEnd, openNote, press, titleOf, treeOf } from './pages.ts';

const saves = 'PUT /kb/documents/*/draft';
const creation = 'POST /kb/spaces/*/notes';

test('a sentence typed offline is still there after the window was closed', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'Bicycle', 'Hub');
  // Playwright can't intercept the save that a closing page sends.
  await page.evaluate(() => {
    // This replacement lasts only until the reload, which brings a new window with its own fetch.
    window.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
  });
  // This failure outlasts the reload, so the restored text still counts as not saved until mend is
  // called.
  const mend = await failRequests(page, saves);
  await goToEnd(page);
  await page.keyboard.type(' gears and');
  await expect(page.getByRole('alert')).toContainText(
    'Could not save. Your draft is kept on this device.',
  );
  await page.reload();
  await expect(bodyOf(page)).toHaveText('Hub gears and');
  await expect(page.getByText('Not saved')).toBeVisible();
  mend();
  // What the closed window was still saving may be sent first.
  const saved = page.getByRole('main').getByText('Saved', { exact: true }).waitFor();
  // The kept text may be saved without help, and the Retry button may then be gone before it is
  // pressed. Either outcome lets the test go on.
  await Promise.race([press(page, 'Retry'), saved]);
  await expectSaved().toBe('Hub gears and\n');
  await expect(page.getByRole('alert')).toBeHidden();
});

test('a page that is renamed offline has its new name in the tree', async ({ signedIn: page }) => {
  await openNote(page, 'Bicycle');
  await page.context().setOffline(true);
  await titleOf(page).fill('Rides');
  // Opening another page while offline leaves the new name to the tree alone. After the reload
  // further down, it has to be there again.
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  await expect(treeOf(page).getByRole('link', { name: 'Rides', exact: true })).toBeVisible();
  await page.context().setOffline(false);
  await page.reload();
  await expect(treeOf(page).getByRole('link', { name: 'Rides', exact: true })).toBeVisible();
});

test('a new page and its title stay in the tree, though that can’t be read again', async ({
  signedIn: page,
}) => {
  await page.goto('/notes');
  await treeOf(page).getByRole('link', { name: 'Books' }).waitFor();
  // The list fails only once the tree has been filled, so the new page and its title can't come
  // from a later reading of it.
  await failRequests(page, 'GET /kb/spaces/*/notebook', { status: 500 });
  await press(page, 'New page');
  // The address ends in a 36-character id only once the page has been created. The typing that
  // follows clicks nothing first, so it also needs the title to have the focus.
  await expect(page).toHaveURL(/documents\/[\da-f-]{36}$/);
  await page.keyboard.type('Plans');
  await expect(page.getByText('Could not load pages.').first()).toBeVisible();
  await expect(treeOf(page).getByRole('link', { name: 'Plans', exact: true })).toBeVisible();
});

test('a new page is saved as it was written, though its window was closed before it had an id', async ({
  signedIn: page,
}) => {
  await page.goto('/notes');
  // While the creation is held, the page has no id, and both title and body are typed in that
  // state. Enter leads from the one to the other.
  const create = await holdRequests(page, creation);
  await press(page, 'New page');
  await expect(page.getByText('Saving…')).toBeVisible();
  await page.keyboard.type('Plans');
  await page.keyboard.press('Enter');
  await page.keyboard.type('Buy rope');
  await expect(bodyOf(page)).toHaveText('Buy rope');
  // The reload comes before the release: if the creation were let go first, the page could get its
  // id while its window was still open.
  await page.reload();
  create();
  const plans = treeOf(page).getByRole('link', { name: 'Plans', exact: true });
  // This waits until the link carries a real id, which the next step cuts from the end of the
  // address to read the draft.
  await expect(plans).toHaveAttribute('href', /documents\/[\da-f-]{36}$/);
  const draft =
    `/kb/documents/${(await plans.getAttribute('href'))?.split('/').at(-1)}/draft` as const;
  await expect
    .poll(() => requestElsewhere(page, draft))
    .toMatchObject({ title: 'Plans', body: 'Buy rope\n' });
});

test('what is typed after the creation of a page was refused is saved with the rest', async ({
  signedIn: page,
}) => {
  await page.goto('/notes');
  const mend = await failRequests(page, creation, { status: 500 });
  await press(page, 'New page');
  await page.keyboard.type('Plans');
  const failure = page.getByRole('region', { name: 'Not saved' });
  await expect(failure).toContainText('Could not create a page.');
  // On a busy machine, the pauses between letters are sent too.
  await expect(page.getByLabel('Unsaved text')).toHaveValue(/^Plans/);
  await expect(page.getByRole('main').getByText('Not saved', { exact: true })).toBeVisible();
  // Creations work again before the message is dismissed, so the next letters typed can bring
  // about one that succeeds.
  mend();
  await failure.getByRole('button', { name: 'Dismiss' }).click();
  await titleOf(page).press('End');
  // The list is held so that ' May' is typed after a save but before the list is read. The tree
  // must end up with 'Plans for May', not with the shorter 'Plans for'.
  const read = await holdRequests(page, 'GET /kb/spaces/*/notebook');
  await page.keyboard.type(' for');
  await expect(page.getByRole('main').getByText('Saved', { exact: true })).toBeVisible();
  await page.keyboard.type(' May');
  read();
  await expect(
    treeOf(page).getByRole('link', { name: 'Plans for May', exact: true }),
  ).toBeVisible();
});

test('a page whose refused creation was dismissed is not created by leaving it', async ({
  signedIn: page,
}) => {
  await page.goto('/notes');
  const creations = sentBodies(page, creation);
  await failRequests(page, creation, { status: 500 });
  await press(page, 'New page');
  await page.keyboard.type('Plans');
  await expect(page.getByLabel('Unsaved text')).toHaveValue(/^Plans/);
  await expect(page.getByRole('main').getByText('Not saved', { exact: true })).toBeVisible();
  await page.getByRole('button', { name: 'Dismiss' }).click();
  // Pauses in the typing may have sent more than one creation, so the number is taken here instead
  // of being assumed. Leaving the page must add none.
  const sent = creations.length;
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  await expect(titleOf(page)).toHaveValue('Books');
  await expect.poll(() => creations).toHaveLength(sent);
});

// The first way cuts off the whole browser context, a new tab included. The second replaces fetch
// in the one page only, so there the browser still believes it is online.
for (const [line, cut] of [
  ['without a network', (page: Page) => page.context().setOffline(true)],
  [
    'over a line that refuses',
    (page: Page) =>
      page.evaluate(() => {
        window.fetch = () => Promise.reject(new TypeError('Failed to fetch'));
      }),
  ],
] as const) {
  test(`a text that was written ${line} is saved though its tab was closed`, async ({
    signedIn: page,
  }) => {
    const { idOf } = await openNote(page, 'Bicycle', 'Hub');
    await cut(page);
    await goToEnd(page);
    await page.keyboard.type(' gears');
    await expect(page.getByText('Not saved')).toBeVisible();
    // The new tab shares the context, and with it the browser's storage, so what the closed page
    // kept can be found from here.
    const tab = await page.context().newPage();
    await page.close();
    await tab.context().setOffline(false);
    // A page outside the notes is opened on purpose: the text has to be sent without its note
    // being visited again.
    await tab.goto('/wallet');
    await expect
      .poll(() => requestElsewhere(tab, `/kb/documents/${idOf('Bicycle')}/draft`))
      .toMatchObject({ body: 'Hub gears\n' });
  });
}

test('what a closed tab has left goes on where its page is open, and outlives a conflict', async ({
  signedIn: page,
  moveClocks,
}) => {
  const { expectSaved } = await openNote(page, 'Bicycle', 'Hub');
  const typeAtEnd = async (window: Page, text: string) => {
    await goToEnd(window);
    await window.keyboard.type(text);
  };
  // The step passed as meanwhile runs after the tab has loaded the text and before it types. The
  // tab's words therefore build on what was stored before that step.
  const leaveInTab = async (text: string, meanwhile: (tab: Page) => Promise<unknown>) => {
    const tab = await page.context().newPage();
    await tab.goto(page.url());
    await expect(bodyOf(tab)).toHaveAttribute('contenteditable', 'true');
    await meanwhile(tab);
    await typeAtEnd(tab, text);
    await expect(tab.getByText('Not saved')).toBeVisible();
    await tab.close();
  };
  // The event is repeated until the text shows up, as a single one could come before the closed
  // tab's text can be found. The short timeout leaves room for further tries.
  const comeBackTo = (left: Locator) =>
    expect(async () => {
      await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
      await expect(left).toBeVisible({ timeout: 1000 });
    }).toPass();
  // Nothing else has changed the page here, so the open editor takes the text over: 'Hub' becomes
  // 'Hub gears'. The network is still off, so it can't have come by way of the server.
  await leaveInTab(' gears', () => page.context().setOffline(true));
  await comeBackTo(bodyOf(page).getByText('Hub gears'));
  await typeAtEnd(page, ' and');
  await page.context().setOffline(false);
  await expectSaved().toBe('Hub gears and\n');

  // Which save is later is told by the time.
  await moveClocks(1);
  // Now both sides start from 'Hub gears and': the open page saves ' brakes' while the tab adds '
  // bell'. The tab's text can't simply go on, and is shown apart instead.
  await leaveInTab(' bell', async (tab) => {
    // It would read that, and go on from there.
    await failRequests(tab, 'GET /kb/documents/*/draft');
    await typeAtEnd(page, ' brakes');
    await expectSaved().toBe('Hub gears and brakes\n');
  });
  const left = page.getByLabel('Unsaved text');
  await comeBackTo(left);
  // The text kept aside is the title, an empty line and the body.
  await expect(left).toHaveValue('Bicycle\n\nHub gears and bell\n');
  // The text kept aside must outlive an ordinary save, and below also a change of page right after
  // typing.
  await typeAtEnd(page, '!');
  await expectSaved().toBe('Hub gears and brakes!\n');
  await expect(left).toBeVisible();
  await page.keyboard.type('!');
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  await expectSaved().toBe('Hub gears and brakes!!\n');
  await expect(left).toBeVisible();
});

test('what is typed just before leaving is saved, also while the lists are read after an earlier save', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'Bicycle', 'Hub');
  await page.context().setOffline(true);
  await goToEnd(page);
  await page.keyboard.type(' gears');
  await expect(page.getByText('Not saved')).toBeVisible();
  // Held before the network returns, so that the reading of the list that follows the first save
  // gets stuck.
  const read = await holdRequests(page, 'GET /kb/spaces/*/notebook');
  // The wait is set up before going online, or the request could slip by. Once it is seen, ' and'
  // is sure to be typed while the list is outstanding.
  const reading = page.waitForRequest('**/notebook?*');
  await page.context().setOffline(false);
  await reading;
  await page.keyboard.type(' and');
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  read();
  await expectSaved().toBe('Hub gears and\n');
});

test('a text that was left waits for no list that is read after an earlier one', async ({
  signedIn: page,
}) => {
  await openNote(page, 'Bicycle', 'Hub');
  // The release is not kept: the lists stay unanswered to the end, so no save may depend on them.
  await holdRequests(page, 'GET /kb/spaces/*/notebook');
  const sent = sentBodies(page, saves);
  for (const next of ['Books', 'Lisbon']) {
    await goToEnd(page);
    await page.keyboard.type('!');
    await treeOf(page).getByRole('link', { name: next }).click();
    await expect(titleOf(page)).toHaveValue(next);
  }
  // One save for each page that was left: 'Bicycle' on the way to 'Books', then 'Books' on the way
  // to 'Lisbon'.
  await expect.poll(() => sent.length).toBe(2);
});

test('a reopened page waits for its own last save', async ({ signedIn: page }) => {
  const { expectSaved } = await openNote(page, 'Bicycle', 'Hub');
  const letGo = await holdRequests(page, saves);
  await goToEnd(page);
  await page.keyboard.type(' gears');
  await treeOf(page).getByRole('link', { name: 'Books' }).click();
  await expect(titleOf(page)).toHaveValue('Books');
  await page.goBack();
  // The page stays in loading while its save is held. Shown sooner, it could start from 'Hub' and
  // lose ' gears'.
  await expect(page.getByText('Loading note…')).toBeVisible();
  letGo();
  await goToEnd(page);
  await page.keyboard.type('!');
  await expectSaved().toBe('Hub gears!\n');
});

test('a change made elsewhere is never overwritten', async ({ signedIn: page }) => {
  // Init scripts run before the page's own at each navigation, so this has to precede openNote.
  // With both ways of copying refused, the app must offer the text in a field.
  await page.addInitScript(() => {
    navigator.clipboard.writeText = () => Promise.reject(new Error('Refused'));
    document.execCommand = () => false;
  });
  const { writeElsewhere, expectSaved } = await openNote(page, 'Bicycle', 'Hub');
  // Written after the editor has loaded 'Hub', so the save of ' gears' rests on an outdated
  // version and is refused.
  await writeElsewhere('From the phone');
  await goToEnd(page);
  await page.keyboard.type(' gears');
  await expect(page.getByRole('alert')).toContainText('This page was changed somewhere else.');
  await press(page, 'Copy draft');
  await expect(page.getByLabel('Text to copy')).toHaveValue('Bicycle\n\nHub gears\n');
  await page.keyboard.press('Escape');
  await press(page, 'Reload saved version');
  await expect(bodyOf(page)).toHaveText('From the phone');
  await goToEnd(page);
  await page.keyboard.type('!');
  // The reload gave up ' gears', so only the mark typed afterwards joins the other device's text.
  await expectSaved().toBe('From the phone!\n');
});

test('who comes back to a page sees what was written on another device, and can simply type on', async ({
  signedIn: page,
  moveClocks,
}) => {
  const { writeElsewhere, expectSaved } = await openNote(page, 'Bicycle', 'Hub\n\nGears\n');
  await goToEnd(page);
  await writeElsewhere('Hub\n\nBrakes\n\nGears\n');
  await moveClocks(60);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(bodyOf(page)).toContainText('Brakes');
  // Its last word comes a moment later.
  await writeElsewhere('Hub\n\nBrakes, bell\n\nGears\n');
  await page.keyboard.type(' and');
  await expectSaved().toBe('Hub\n\nBrakes, bell\n\nGears and\n');

  // Beside the other device, this one was visible all the time.
  await writeElsewhere('Saddle\n\nGears and\n');
  await moveClocks(60);
  // No visibilitychange is sent this time: typing alone must bring in 'Saddle', and ' bell' still
  // lands behind 'Gears and'.
  await page.keyboard.type(' bell');
  await expectSaved().toBe('Saddle\n\nGears and bell\n');
  await expect(bodyOf(page)).toContainText('Saddle');
  await expect(page.getByRole('alert')).toBeHidden();
});

test('a restored revision whose answer was lost is on view, and can be written on', async ({
  signedIn: page,
}) => {
  const { expectSaved } = await openNote(page, 'The move');
  const restores = sentBodies(page, 'POST /kb/documents/*/restore');
  // With the title emptied, its return below shows that the restored revision's title is on view
  // too, not just its body.
  await titleOf(page).fill('');
  await press(page, 'History');
  // Only the answer gets lost, so the revision is restored while the app hears nothing of it. The
  // count at the end shows that it didn't ask a second time.
  await loseAnswers(page, 'POST /kb/documents/*/restore');
  const revisions = page.getByLabel('Note history').getByRole('listitem');
  await revisions.last().getByRole('button').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Restore' }).click();
  await expect(bodyOf(page)).toContainText('Saw the flat at the harbour.');
  await expect(titleOf(page)).toHaveValue('The move');
  await goToEnd(page);
  await page.keyboard.type(' And on.');
  await expectSaved().toContain(' And on.');
  await expect.poll(() => restores).toHaveLength(1);
});

test('an older revision is restored, and the current text becomes a revision too', async ({
  signedIn: page,
}) => {
  await openNote(page, 'The move');
  const restores = sentBodies(page, 'POST /kb/documents/*/restore');
  const revisions = page.getByLabel('Note history').getByRole('listitem');
  await press(page, 'History');
  await expect(revisions).toHaveText([/^Rev 4.*Current$/, /^Rev 3/, /^Rev 2/, /^Rev 1.*Restore$/]);
  await expectAccessible(page);
  // This rename is made after the list was checked, so restoring has to keep it as a revision of
  // its own.
  await titleOf(page).fill('Moving');
  const question = page.getByRole('dialog', { name: 'Restore this revision?' });
  // The cancelled round must send nothing, which is why a single restore is expected after two
  // rounds.
  for (const answer of ['Cancel', 'Restore']) {
    await revisions.last().getByRole('button').click();
    await question.getByRole('button', { name: answer }).click();
  }
  await expect(bodyOf(page)).toContainText('Saw the flat at the harbour.');
  await expect(titleOf(page)).toHaveValue('The move');
  await expect.poll(() => restores).toHaveLength(1);
  await press(page, 'History');
  // The four revisions from before, one for the text titled 'Moving' and one for the restored text
  // make six.
  await expect(revisions).toHaveCount(6);
});

test('a page has an icon, sub-pages and links in both directions', async ({ signedIn: page }) => {
  const { idOf } = await openNote(page, 'Paint and lamps');
  await press(page, 'Links');
  const links = page.getByLabel('Note links');
  await expect(links).toContainText('No backlinks');
  await expect(links.getByRole('link', { name: 'Flats to view Broken link' })).toBeVisible();
  await links.getByRole('link', { name: 'Measurements' }).click();
  await expect(page.getByLabel('Linked from').getByRole('link')).toHaveText([
    'The move',
    'Paint and lamps',
  ]);

  // idOf knows the whole list that was read on opening, so it also finds pages other than the
  // opened one.
  await page.goto(`/notes/folders/${idOf('Tomatoes')}`);
  const icons = sentBodies(page, 'PUT /kb/entries/*/icon');
  await press(page, 'Change page icon');
  const picker = page.getByRole('dialog', { name: 'Page icon' });
  await picker.getByLabel('Color 3').click();
  await picker.getByRole('button', { name: 'Remove' }).click();
  await expect(picker).toBeHidden();
  // Labels count colors from one and requests from zero, so 'Color 3' is sent as 2. Removing
  // clears the icon and the color together.
  await expect
    .poll(() => icons)
    .toEqual([
      { icon: 'icon:file-text', color: 2 },
      { icon: null, color: null },
    ]);

  await page.getByText('Sub-pages', { exact: true }).click();
  const mend = await failRequests(page, 'POST /kb/spaces/*/notes');
  await press(page, 'Sub-page');
  await expect(page.getByRole('region', { name: 'Not saved' })).toContainText(
    'Could not create a sub-page.',
  );
  // Going back to the parent shows that the failure is reported there as well, where Retry can
  // still create the sub-page.
  await page.goBack();
  await page.getByText('Sub-pages', { exact: true }).click();
  const subPages = page.getByRole('group', { name: 'Sub-pages' });
  await expect(subPages.getByRole('alert')).toContainText('Could not create a sub-page.');
  mend();
  await subPages.getByRole('button', { name: 'Retry' }).click();
  // Nothing was typed into the sub-page, so it is listed as 'Untitled', and opening it puts the
  // cursor in its title.
  await subPages.getByRole('link', { name: 'Untitled' }).click();
  await expect(titleOf(page)).toBeFocused();
  await page.goto('/notes/documents/nowhere');
  await expect(page.getByRole('alert')).toHaveText('Could not load this note. Recent notes');
});
