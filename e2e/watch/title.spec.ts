/*
 * Drives the page of a single title in a browser and checks what it shows while a save is waiting,
 * after one has failed and after a reload. The tests open a title with openWatch and then act
 * through roles and accessible names, as a user would. Many first prepare a route pattern with a
 * helper that returns a function, and calling that function later lets the requests go on or ends
 * the failure. So the order matters: the helper comes before the click it is meant to affect, and
 * the interim state is checked before the function is called.
 */
import type { Page } from '@playwright/test';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, check, openWatch } from './watching.ts';

const whatNext = (page: Page) => page.getByRole('region', { name: 'What next' });
/**
 * Waits until nothing in main is marked busy. It also passes at once if no save has begun yet, so
 * call it after a step that surely started one.
 */
const saved = (page: Page) => expect(page.locator('main [aria-busy="true"]')).toHaveCount(0);

test('changes show at once and are sent in order; only a failed one is undone', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/harbour-lights');
  // The same pattern is set to fail and is then held, so the status change fails only after go().
  // Until then the page can be checked with Paused shown but not saved.
  await failRequests(page, 'PUT /watch/entries/*');
  const go = await holdRequests(page, 'PUT /watch/entries/*');
  const ticks = sentBodies(page, 'PATCH /watch/entries/*/episodes');
  await button(page, 'Status: Watching').click();
  await page.getByRole('menuitemradio', { name: 'Paused' }).click();
  await expect(button(page, 'Status: Paused')).toBeVisible();
  await check(page, 'S2 E5').click();
  await expect(page.getByText('Also mark the 2 earlier episodes watched?')).toBeVisible();
  await expectAccessible(page);
  await button(page, 'Mark earlier').click();
  await expect(whatNext(page)).toContainText('Caught up');
  await expect(check(page, 'S2 E6')).toBeDisabled();
  // The ticks are already shown but not sent, because they queue behind the held status change.
  expect(ticks).toEqual([]);

  go();
  await expect(page.getByRole('alert')).toHaveText('Could not save.');
  await expect(button(page, 'Status: Watching')).toBeVisible();
  await saved(page);
  // toMatchObject ignores extra fields but not extra array items, so there must be exactly two
  // requests: episode 5 from the tick, then 3 and 4 together from "Mark earlier".
  await expect
    .poll(() => ticks)
    .toMatchObject([{ changes: [{ episode: 5 }] }, { changes: [{ episode: 3 }, { episode: 4 }] }]);
  // The failed status took none of the ticks with it: episodes 3, 4 and 5 are part of the 13.
  await expect(page.getByRole('tab', { name: 'Episodes 13/18' })).toBeVisible();

  await failRequests(page, 'PATCH /watch/entries/*/episodes');
  // S2 E1 is watched already, so this click unmarks it. That it is checked again below shows that
  // the failed change was undone.
  await check(page, 'S2 E1').click();
  await expect(page.getByText('Could not save S2 E1. Try again.')).toBeVisible();
  await expect(check(page, 'S2 E1')).toBeChecked();
  // A second failure joins the first in one message instead of replacing it.
  await check(page, 'S2 E2').click();
  await expect(page.getByText('Could not save S2 E1, S2 E2. Try again.')).toBeVisible();
});

test('"Retry" does not put a status in place of one that was chosen since', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/harbour-lights');
  const choose = async (name: string) => {
    // The button's name contains the current status, so it is found by its beginning, whichever
    // status is set.
    await page.getByRole('button', { name: /^Status:/ }).click();
    await page.getByRole('menuitemradio', { name }).click();
  };
  const mend = await failRequests(page, 'PUT /watch/entries/*', { status: 500 });
  await choose('Dropped');
  await expect(page.getByRole('alert')).toHaveText('Could not save.');
  await page.getByRole('link', { name: 'Your library' }).click();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Could not save your change to “Harbour Lights”.');
  // Saving works again before Paused is chosen, so that this save succeeds and has to clear the
  // notice about Dropped.
  mend();
  await page.goBack();
  await choose('Paused');
  await expect(button(page, 'Status: Paused')).toBeVisible();
  await saved(page);
  await page.getByRole('link', { name: 'Your library' }).click();
  await expect(page.getByRole('heading', { name: 'Your library' })).toBeVisible();
  await expect(notice).toBeHidden();
  // Asks for the stored entry, since the page could show Paused even if Dropped had been saved
  // last.
  const entry = await requestElsewhere(page, '/watch/entries/harbour-lights');
  expect(entry).toMatchObject({ status: 'paused' });
});

test('quick presses add up, each based on the last revision, even after leaving the page', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/portuguese-at-the-market');
  const go = await holdRequests(page, 'PUT /watch/entries/*');
  const sent = sentBodies(page, 'PUT /watch/entries/*');
  // Two presses while the first save is held. The count goes from 7 to 8 and then 9, so the second
  // press must build on the unsaved 8.
  await button(page, 'One more episode').click({ clickCount: 2 });
  await page.getByRole('textbox', { name: 'Episodes watched' }).selectText();
  // The keys replace the selected text one by one: the field reads 0, 02 and 025, which are saved
  // as 0, 2 and 25.
  await page.keyboard.type('025');
  await page.getByRole('link', { name: 'Your library' }).click();
  await expect(page.getByRole('heading', { name: 'Your library' })).toBeVisible();
  go();
  // Five saves in the order of the presses, with expected revisions 1 to 5: each is based on the
  // revision that the one before it led to. The page they came from has been left by then, so
  // sending must not depend on it.
  await expect
    .poll(() => sent)
    .toMatchObject(
      [8, 9, 0, 2, 25].map((count, turn) => ({
        episodes_watched: count,
        expected_revision: turn + 1,
      })),
    );
});

test('the episode just marked is rated by pointer and keyboard, and unmarked', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/lantern-courier');
  // Only 50 rows of the long season are drawn at first. E101 is among them, near the next episode
  // E130, while E51 appears only after "Show earlier episodes".
  await expect(page.getByRole('checkbox')).toHaveCount(50);
  await expect(check(page, 'S1 E101')).toBeVisible();
  await button(whatNext(page), 'Mark watched').click();
  const rate = button(page, 'Rate just watched S1 E130');
  await rate.click();
  // A click 5 pixels from the left edge falls in the first half of the first star, which gives
  // 0.5.
  await page.getByRole('group', { name: 'Rating stars' }).click({ position: { x: 5, y: 10 } });
  await expect(rate).toHaveText('Rated 0.5');
  await expect(rate).toBeFocused();
  await rate.click();
  // One step down from 0.5 is zero, which counts as no rating, so the button offers "Rate it"
  // again.
  await page.getByRole('slider').press('ArrowLeft');
  await expect(rate).toHaveText('Rate it');
  // End jumps to the top of the scale, 10, and one step of 0.5 to the left gives 9.5.
  await page.getByRole('slider').press('End');
  await page.getByRole('slider').press('ArrowLeft');
  await button(page, 'Done').click();
  await expect(button(page, 'Rating for S1 E130')).toHaveText('9.5');
  // Undo still belongs to the marking, although the episode has been rated in the meantime.
  await button(page, 'Undo').click();
  await expect(check(page, 'S1 E130')).not.toBeChecked();
  await button(page, 'Show earlier episodes').click();
  await expect(check(page, 'S1 E51')).toBeVisible();
  await saved(page);
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test("a season is marked as a whole, a double click doesn't undo that, and ratings are requested", async ({
  signedIn: page,
}) => {
  await openWatch(page, '/tales-from-the-tram');
  await expect(whatNext(page).getByRole('button')).toHaveCount(0);
  // The second click arrives when the season is already marked, and must not turn it back.
  await button(page, 'Mark all watched').dblclick();
  await expect(whatNext(page)).toContainText('All 10 episodes watched');
  await button(page, 'Mark completed').click();
  await expect(whatNext(page)).toContainText('You have not rated this title yet.');

  await openWatch(page, '/ministry-of-weather');
  const seasons = page.getByRole('group', { name: 'Seasons' }).getByRole('button');
  // An array checks the number and order of the buttons too. A season watched in full has no
  // count, so Season 1 shows "0/6" only after it is unmarked below.
  await expect(seasons).toHaveText(['Season 1', 'Season 2 2/6', 'Season 3 0/6', 'Specials 0/2']);
  await seasons.first().click();
  await button(page, 'Unmark season').click();
  // The question repeats the name of the button that opened it, so the search is limited to the
  // dialog.
  await button(page.getByRole('dialog'), 'Unmark season').click();
  await expect(seasons.first()).toHaveText('Season 1 0/6');

  await openWatch(page, '/cold-case-kitchen');
  await button(page, 'Mark 9 episodes').click();
  await expect(whatNext(page)).toContainText('S1 · E10');
});

test('a season that could not be unmarked is still asked about, with that reason and no older one, until "Cancel"', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/ministry-of-weather');
  await failRequests(page, 'PATCH /watch/entries/*/episodes', { status: 500 });
  // Leaves an older failure on the page, which the dialog opened below must not take over.
  await check(page, 'S2 E3').click();
  await expect(page.getByText('Could not save S2 E3. Try again.')).toBeVisible();
  await page.getByRole('group', { name: 'Seasons' }).getByRole('button').first().click();
  await button(page, 'Unmark season').click();
  const question = page.getByRole('dialog');
  await expect(question.getByRole('alert')).toHaveCount(0);
  await button(question, 'Unmark season').click();
  // The whole text has to match, so the message names only the new failure and not S2 E3.
  await expect(question.getByRole('alert')).toHaveText('Could not save S1 E1. Try again.');
  await button(question, 'Cancel').click();
  await expect(question).toBeHidden();
  // Matches part of a text, so it covers both the message about S1 E1 and the older one about S2
  // E3.
  await expect(page.getByText('Could not save')).toBeHidden();
});

test('a title that could not be deleted is not offered again once its question was left', async ({
  signedIn: page,
  timers,
}) => {
  await openWatch(page, '/ministry-of-weather');
  await failRequests(page, 'DELETE /watch/entries/*', { status: 500 });
  await button(page, 'Title actions').click();
  await page.getByRole('menuitem', { name: 'Delete title' }).click();
  const question = page.getByRole('dialog');
  await button(question, 'Delete title').click();
  await expect(question.getByRole('alert')).toBeVisible();
  // Timers are held before the dialog closes, and a second of them is then run on purpose.
  // toBeHidden passes as soon as nothing is there, so without this a notice that comes a little
  // later would be missed.
  await timers.hold();
  await page.keyboard.press('Escape');
  await expect(question).toBeHidden();
  await timers.pass(1000);
  await expect(page.getByRole('region', { name: 'Not saved' })).toBeHidden();
});

test('a phone rates in a sheet, and undo restores the date and the rating @phone', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/the-long-thaw');
  // The row is found by its checkbox, so the same locator still fits when its rating or date
  // changes.
  const row = page.getByRole('listitem').filter({ has: check(page, 'S1 E3') });
  await button(page, 'Rating for S1 E3').click();
  await button(page, '7').click();
  await button(page, '+ 0.5').click();
  await expectAccessible(page);
  await button(page, 'Save rating').click();
  await expect(row).toContainText('7.5');
  await expect(button(page, 'Rating for S1 E3')).toBeFocused();
  // Keeps the whole text of the row, with its date and the new 7.5, to compare it after the undo.
  const before = (await row.textContent()) ?? '';
  await check(page, 'S1 E3').click();
  await expect(page.getByText('S1 E3 marked unwatched')).toBeVisible();
  // Prepared only after the unmarking is shown, since undoing it uses the same route. The first
  // undo fails, and its button has to stay for a second attempt.
  const mend = await failRequests(page, 'PATCH /watch/entries/*/episodes');
  await button(page, 'Undo').click();
  await expect(page.getByText('Could not undo. Try again.')).toBeVisible();
  mend();
  await button(page, 'Undo').click();
  await expect(button(page, 'Undo')).toBeHidden();
  await saved(page);
  await expect(row).toHaveText(before);
});

test('a film that was seen is in its history at the press, and a double press records it once', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/orbit-of-small-things');
  const card = whatNext(page);
  const record = await holdRequests(page, 'POST /watch/entries/*/viewings');
  const sent = sentBodies(page, 'POST /watch/entries/*/viewings');
  await button(card, 'Mark watched today').dblclick();
  // The viewing is still held here: the History tab counts it at once, while the card keeps its
  // old text until the answer comes.
  await expect(page.getByRole('tab', { name: 'History 1' })).toBeVisible();
  await expect(card).toContainText('Not watched yet');
  await expect.poll(() => sent).toHaveLength(1);
  // Nor does it go again if only the title can't be read any more.
  await failRequests(page, 'GET /watch/entries/*', { status: 500 });
  record();
  await expect(card).toContainText('Last watched 9 Mar');
  await saved(page);
  // Checked again because the first check passes as soon as one request is there. A second one
  // from the double press, or a repeat after the failed read, would show up by now.
  await expect.poll(() => sent).toHaveLength(1);
});

test('the next viewing can be typed while the last one is being recorded', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/orbit-of-small-things');
  await page.getByRole('tab', { name: 'History' }).click();
  await button(page, 'Log a viewing').click();
  const note = page.getByLabel('Viewing note (optional)');
  await note.fill('With Mara');
  const record = await holdRequests(page, 'POST /watch/entries/*/viewings');
  await button(page, 'Record viewing').click();
  // The form is emptied at the press, before the answer, which makes room for the next note.
  await expect(note).toHaveValue('');
  await note.fill('Alone');
  record();
  await expect(whatNext(page)).toContainText('Last watched 9 Mar');
  await saved(page);
  // The answer to the first viewing must not clear or close a form in which a new note was begun.
  await expect(note).toHaveValue('Alone');
  await button(page, 'Record viewing').click();
  // This time nothing was typed after the press, so the form closes.
  await expect(note).toBeHidden();
  await expect(page.getByText('2 viewings recorded')).toBeVisible();
});

test('an episode that is ticked without a network was watched on that day', async ({
  signedIn: page,
  moveClocks,
}) => {
  await openWatch(page, '/harbour-lights');
  await expect(check(page, 'S2 E3')).toBeVisible();
  await page.context().setOffline(true);
  await check(page, 'S2 E3').click();
  await expect(page.getByText('You are offline.')).toBeVisible();
  // Moves the time on by one day, in seconds, before the network returns. The tick is thus sent a
  // day after it was made and must still carry 9 Mar.
  await moveClocks(86_400);
  await page.context().setOffline(false);
  await expect(page.getByText('You are offline.')).toBeHidden();
  await saved(page);
  // After a reload the date comes from what was stored, not from what the page remembered.
  await page.reload();
  await expect(page.getByRole('listitem').filter({ has: check(page, 'S2 E3') })).toContainText(
    'Watched 9 Mar',
  );
});

test('the library knows what was watched since a save from before a reload, also on a slow line', async ({
  signedIn: page,
}) => {
  const ticks = 'PATCH /watch/entries/*/episodes';
  await openWatch(page, '/harbour-lights');
  const go = await holdRequests(page, ticks);
  await check(page, 'S2 E3').click();
  await page.reload();
  await page.getByRole('link', { name: 'Watch', exact: true }).first().click();
  const next = page.getByRole('link', { name: 'Harbour Lights' }).first();
  // The tick from before the reload is still held, so the library names E3 as the next episode.
  await expect(next).toContainText('S2 · E3');
  await next.click();
  // The list is asked for but its answer is kept back until E3 and E4 are saved, so it arrives
  // late and may be out of date.
  const answer = await holdAnswers(page, 'GET /watch/entries');
  go();
  await saved(page);
  await check(page, 'S2 E4').click();
  await saved(page);
  answer();
  // Gives the late answer time to arrive, so that the check below would notice if it replaced
  // newer knowledge.
  await page.waitForLoadState('networkidle');
  await page.getByRole('link', { name: 'Watch', exact: true }).first().click();
  await expect(next).toContainText('S2 · E5');
});

test('a film gets priority, labels, a review and viewings, and is deleted', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/orbit-of-small-things');
  await button(page, 'Status: Watchlist').click();
  await expectAccessible(page);
  // The menu stays open between the three clicks, and so has to be closed with Escape.
  await page.getByRole('menuitem', { name: 'Lower watchlist priority' }).click({ clickCount: 3 });
  await expect(page.getByRole('group', { name: 'Watchlist priority', exact: true })).toHaveText(
    '65',
  );
  await page.keyboard.press('Escape');
  await button(page, 'Label').click();
  // Typed without choosing a field, so the press on "Label" must have moved the focus there. The
  // newline acts as Enter, and the spaces around the word are dropped.
  await page.keyboard.type(' space \n');
  await expect(button(page, 'Remove label space')).toBeVisible();

  await button(page, 'Write a review').click();
  await page.getByLabel('Your review').fill('**Lovely**');
  await page.getByRole('tab', { name: 'History' }).click();
  await button(page, 'Log a viewing').click();
  const season = page.getByLabel('Season (optional)');
  await season.fill('2');
  await page.getByLabel('Viewing note (optional)').fill('On the sofa');
  await button(page, 'Record viewing').click();
  await button(page, 'Log a viewing').click();
  // The season is carried over to the next viewing, but only until the page is reloaded, as the
  // empty field below shows.
  await expect(season).toHaveValue('2');
  await page.reload();
  await page.getByRole('tab', { name: 'History' }).click();
  await button(page, 'Log a viewing').click();
  await expect(season).toHaveValue('');
  // Here the answer is lost rather than the request. The rewatch must be counted once, which makes
  // 2 with the viewing logged above, and no error may be shown.
  const mendLine = await loseAnswers(page, 'POST /watch/entries/*/viewings');
  await button(page, 'Log a rewatch today').click();
  await expect(page.getByText('2 viewings recorded')).toBeVisible();
  await expect(page.getByRole('alert')).toBeHidden();
  mendLine();
  await page.getByRole('tab', { name: 'Review' }).click();
  await button(page, 'Preview').click();
  // The asterisks are gone because the preview renders the Markdown.
  await expect(page.getByRole('region', { name: 'Review preview' })).toHaveText('Lovely');
  await expectAccessible(page);
  await button(page, 'Save review').click();
  await expect(button(page, 'Edit review')).toBeVisible();

  await button(page, 'Title actions').click();
  await expect(page.getByRole('menuitem', { name: 'View on Cinemeta / IMDb' })).toHaveAttribute(
    'target',
    '_blank',
  );
  await page.getByRole('menuitem', { name: 'Refresh metadata' }).click();
  await saved(page);
  const askToDelete = async () => {
    await button(page, 'Title actions').click();
    await page.getByRole('menuitem', { name: 'Delete title' }).click();
  };
  await askToDelete();
  const mend = await failRequests(page, 'DELETE /watch/entries/*');
  await button(page, 'Delete title').click();
  await expect(page.getByRole('dialog')).toContainText('Could not delete title.');
  mend();
  // The user knows: the shell doesn't say it again.
  await button(page, 'Cancel').click();
  await expect(page.getByRole('dialog')).toBeHidden();
  await expect(button(page, 'Retry')).toBeHidden();
  await askToDelete();
  await button(page, 'Delete title').click();
  await expect(page.getByRole('heading', { name: 'Your library' })).toBeVisible();
  // Shows that the list has loaded. Without it, the count of 0 below would also pass on a page
  // that is still empty.
  await expect(page.getByRole('link', { name: 'Paper Lighthouse' })).toBeVisible();
  await expect(page.getByRole('link', { name: 'Orbit of Small Things' })).toHaveCount(0);
});

test('a review written elsewhere is only overwritten by saving again, even after a reload', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/a-quiet-heist');
  await button(page, 'Write a review').click();
  await page.getByLabel('Your review').fill('Mine');
  // Changes the entry outside the page, which still builds on revision 1. Its own save of the
  // review then meets a newer revision and is turned down.
  const entry = await requestElsewhere<object>(page, '/watch/entries/a-quiet-heist');
  await requestElsewhere(page, 'PUT /watch/entries/a-quiet-heist', {
    ...entry,
    review: 'Theirs',
    rating: 6,
    expected_revision: 1,
  });
  const conflict = page.getByText('It now reads: “Theirs” Your draft is still here');
  await button(page, 'Save review').click();
  await expect(conflict).toBeVisible();
  // The other change's rating is taken over as well, not just its review.
  await expect(button(page, 'Title rating: 6')).toBeVisible();
  await page.reload();
  await page.getByRole('tab', { name: 'Review' }).click();
  await expect(page.getByRole('tabpanel')).toContainText('Theirs');
  // The draft outlives the reload beside the stored text, and only "Retry" puts it in place of
  // "Theirs".
  await expect(page.getByLabel('Unsaved text')).toHaveValue('Mine');
  await button(page, 'Retry').click();
  await expect(page.getByRole('tabpanel')).toContainText('Mine');
});

test('on a page left open, an episode can be ticked from the day it airs', async ({
  signedIn: page,
  moveClocks,
}) => {
  await openWatch(page, '/harbour-lights');
  const toAir = page.getByRole('checkbox', { disabled: true }).first();
  // The name is noted now because toAir looks for a disabled box each time it is used, and would
  // find another one once this box is enabled.
  const name = (await toAir.getAttribute('aria-label')) ?? '';
  await moveClocks(8 * 86_400);
  // Tells the page that its visibility changed, as when a user returns to the tab, so that it can
  // notice the new day without a reload.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect(page.getByRole('checkbox', { name })).toBeEnabled();
});
