/*
 * Drives the journal pages in a browser and checks both what the reader sees and, in places, which
 * request bodies the page sends. Many of the tests steer the network first: they fail or hold
 * requests matched by method and path, act on the page, then call the returned function to let
 * things go on. That makes in-between states, such as a save on its way, stand still long enough
 * to be checked. The order therefore matters: a rule or a response listener is set up before the
 * action that causes the request. Expected texts, counts and dates depend on the prepared data and
 * on a clock that stands at 9 March 2026.
 */
import type { Page } from '@playwright/test';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, composer, link, row } from './places.ts';

/**
 * The method is part of the pattern. Saving posts to the same path, so a test can hold or fail the
 * reading of the feed while saves still go through.
 */
const feedRequests = 'GET /journal/journals/*/entries';

/**
 * The keys go to whatever has the focus, so a caller must first take the focus out of any text
 * field, or "/" would be typed there. Waiting for the composer keeps the keys from being pressed
 * before the page is drawn.
 */
async function search(page: Page, text: string) {
  await expect(composer(page)).toBeVisible();
  await page.keyboard.press('/');
  await page.keyboard.type(text);
}

// Collecting starts before the first navigation, so a journal created by the widget, by the search
// or after a failed read would show up in the list.
test('only the Journal itself creates a journal, and only one', async ({ newcomer: page }) => {
  const made = sentBodies(page, 'POST /journal/spaces/*/journals');
  await page.goto('/');
  const widget = page.getByRole('article', { name: 'Journal · Recent entries' });
  await expect(() => widget.scrollIntoViewIfNeeded()).toPass();
  await expect(widget).toContainText('Nothing written yet.');
  // The wait is registered before the navigation and awaited after the typing, so the answer can't
  // slip past between the two.
  const asked = page.waitForResponse('**/journal/spaces/*/journals');
  await page.goto('/search');
  await page.getByRole('main').getByRole('combobox').fill('harbour');
  await asked;
  // A failed read must not be taken for "there is no journal yet"; if it were, the page would
  // create one here and the empty list below would no longer hold.
  const mend = await failRequests(page, 'GET /journal/spaces/*/journals', { status: 500 });
  await page.goto('/journal');
  await expect(page.getByRole('alert')).toContainText('Could not open your journal.');
  expect(made).toEqual([]);
  mend();
  await button(page, 'Try again').click();
  await expect(page.getByText('Your entries will collect here, newest first.')).toBeVisible();

  // Spaces alone count as an empty entry.
  await composer(page).fill('   ');
  await expect(button(page, 'Save')).toBeDisabled();
  // The heading becomes the title of the row, and the text loses its Markdown signs: "And *more*.
  // " is shown as "And more."
  await composer(page).fill('# First words\n\nAnd *more*. ');
  await page.keyboard.press('Control+Enter');
  await expect(row(page, 'First words')).toContainText('And more.');
  await expect(page.getByText('Saved to your journal · View')).toBeVisible();
  await composer(page).fill('Next');
  await expect(page.getByText('Saved to your journal')).toBeHidden();
  // Comparing the whole list shows that opening, retrying and saving led to a single creation.
  await expect.poll(() => made).toEqual([{ name: 'Journal', privacy: 'private_to_user' }]);
});

test("a failed save keeps the text; a saved entry doesn't wait for the feed", async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await expect(page.getByRole('complementary', { name: 'On this day' })).toContainText(
    /One year ago today.*2 years ago/,
  );
  await expectAccessible(page);
  const mend = await failRequests(page, 'POST /journal/journals/*/entries');
  await composer(page).fill('Kept through a failure');
  await button(page, 'Save').click();
  await expect(page.getByRole('alert')).toHaveText('Could not save your note.');
  mend();
  // The second click of the double click must not save the text a second time, hence the count of
  // exactly one row.
  await button(page, 'Save').dblclick();
  await expect(row(page, 'Kept through a failure')).toHaveCount(1);
  await expect(page.getByRole('region', { name: 'Not saved' })).toBeHidden();
  // From here on the feed can't be read again, so the new row and the count for today have to come
  // from the save itself.
  await holdRequests(page, feedRequests);
  await composer(page).fill('Saved at once');
  await button(page, 'Save').dblclick();
  await expect(row(page, 'Saved at once')).toHaveCount(1);
  await expect(page.getByRole('region', { name: 'Today' })).toContainText('3 entries');
});

test("an entry on its way doesn't stand there as the only one while the others are loading", async ({
  signedIn: page,
}) => {
  // This hold is not released in the test, so the entry stays on its way to the end. Releasing the
  // feed alone must be enough to show its row.
  await holdRequests(page, 'POST /journal/journals/*/entries');
  const go = await holdRequests(page, feedRequests);
  await page.goto('/journal');
  await composer(page).fill('Written early');
  await button(page, 'Save').click();
  await expect(page.getByText('Loading entries…')).toBeVisible();
  go();
  await expect(row(page, 'Written early')).toBeVisible();
});

test("an entry is kept until it is saved, and isn't offered again afterwards", async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await composer(page).fill('Half an hour of words');
  // The draft has to survive two different things: moving to another page and back within the app,
  // and a full reload, which drops everything held in memory.
  await link(page, 'Continue').click();
  await link(page, 'Journal').click();
  await page.reload();
  await expect(composer(page)).toHaveValue('Half an hour of words');

  // While it saves, one can write on, also after leaving and coming back.
  const release = await holdAnswers(page, 'POST /journal/journals/*/entries');
  await button(page, 'Save').click();
  await expect(composer(page)).toHaveValue('');
  // The second entry is written and sent while the answer to the first is still held back, so two
  // saves are pending when the page is left.
  await composer(page).fill('The next thought');
  await page.keyboard.press('Control+Enter');
  await link(page, 'Continue').click();
  await link(page, 'Journal').click();
  await expect(composer(page)).toHaveValue('');
  release();
  await expect(row(page, 'The next thought')).toHaveCount(1);
  // After the reload the rows can't come from the memory of the page. One row for each text shows
  // that nothing was lost and nothing was sent twice.
  await page.reload();
  await expect(row(page, 'Half an hour of words')).toHaveCount(1);
  await expect(row(page, 'The next thought')).toHaveCount(1);
  await expect(composer(page)).toHaveValue('');
});

test("an entry that fails to save after the page was left isn't lost", async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  const saves = 'POST /journal/journals/*/entries';
  // Two rules apply to the same save: it waits until release() is called and then fails. That
  // places the failure after the journal has been left.
  const mend = await failRequests(page, saves);
  const release = await holdRequests(page, saves);
  await composer(page).fill('Saved on the way out');
  await button(page, 'Save').click();
  await link(page, 'Continue').click();
  // Seeing the log first makes sure that the other page is open before the save is allowed to
  // fail.
  await expect(page.getByRole('log')).toBeVisible();
  release();
  await expect(page.getByLabel('Unsaved text')).toHaveValue('Saved on the way out');
  mend();
  await page.getByRole('button', { name: 'Retry' }).click();
  await link(page, 'Journal').click();
  await expect(row(page, 'Saved on the way out')).toHaveCount(1);
});

test('the reader can go back through the pages, and returns to the same position @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await expect(page.getByRole('article')).toHaveCount(30);
  // Set before scrolling, because bringing the button into view is enough to start loading. The
  // alert appears without a click; the click further down is the second attempt.
  const mend = await failRequests(page, feedRequests);
  await button(page, 'Load earlier entries').scrollIntoViewIfNeeded();
  await expect(page.getByRole('alert')).toHaveText('Could not load earlier entries.');
  mend();
  await button(page, 'Load earlier entries').click();

  const entry = link(page, 'Baked bread');
  await entry.focus();
  await expect(entry).toBeInViewport();
  // A trial click does Playwright's checks without clicking, among them that the element has
  // stopped moving. The position measured next is thus a settled one.
  await entry.click({ trial: true });
  const top = async () => (await entry.boundingBox())?.y;
  const before = await top();
  await entry.press('Enter');
  await expect(button(page, 'Back to history')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(entry).toBeFocused();
  // A precision of -1 allows a difference below 10 / 2 = 5 pixels. With 412 before, 416 passes and
  // 418 doesn't. Polling measures anew until the scrolling has been restored.
  await expect.poll(top).toBeCloseTo(before ?? -1, -1);
});

test('the feed is searched by kind and date; the composer keeps its text', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await composer(page).fill('Half a thought');
  // Filling leaves the focus in the composer, where the "/" of the search would become part of the
  // text.
  await composer(page).blur();
  await search(page, 'ferry');
  const results = page.getByRole('region', { name: 'Journal search results' });
  await expect(results).toContainText('2 entries mention "ferry", newest first');
  await expectAccessible(page);
  await button(page, 'Voice notes').click();
  await expect(results.getByRole('article')).toContainText('matched in transcript');
  await expect(button(page, 'Play Voice note')).toBeVisible();
  await button(page, 'All').click();

  await button(page, 'Any time ▾').click();
  const calendar = page.getByRole('dialog', { name: 'Choose date range' });
  // Escape closes just the calendar here. The search stays open, as its date button is pressed
  // again right after.
  await page.keyboard.press('Escape');
  await expect(calendar).toBeHidden();
  await button(page, 'Any time ▾').click();
  // The first day chosen is today, 9 March, and the second, 2 March, lies before it. The range
  // must still come out in order, as 2 Mar – 9 Mar.
  await calendar.getByRole('button', { name: 'Today' }).click();
  await expect(calendar).toContainText('Choose an end date');
  // The space before the number keeps 12 March and 22 March from matching.
  await calendar.getByRole('button', { name: / 2 March,/ }).click();
  await expect(button(page, '2 Mar 2026 – 9 Mar 2026 ▾')).toBeVisible();
  await expect(results).toContainText('1 entries mention');
  await button(page, 'Clear dates').click();
  await expect(results).toContainText('2 entries mention');

  // With the calendar closed, Escape leaves the search itself. The draft must be back, and the
  // focus on the button that opens the search.
  await page.keyboard.press('Escape');
  await expect(composer(page)).toHaveValue('Half a thought');
  await expect(button(page, 'Search journal')).toBeFocused();
});

test('the calendar opens an empty day, whose entry is dated at noon @everywhere', async ({
  signedIn: page,
}) => {
  const sent = sentBodies(page, 'POST /journal/journals/*/entries');
  await page.goto('/journal');
  await button(page, 'Choose journal date').click();
  const calendar = page.getByRole('dialog', { name: 'Journal month' });
  await expect(calendar.getByLabel('8 March, 2 entries, unfinished reflection')).toBeVisible();
  await expect(calendar).toContainText('13 entries · 9 days');
  await expectAccessible(page);
  await calendar.getByLabel('28 February, 0 entries').click();
  await button(page, 'Add a note for this day').click();
  await expect(composer(page)).toBeFocused();
  await expect(button(page, 'Record a voice note')).toBeHidden();
  await composer(page).fill('Remembered later');
  await button(page, 'Save').click();
  await expect(page.getByRole('article')).toContainText('Remembered later');
  // Noon on that day at an offset of +01:00 is 11:00 in UTC. The list must hold exactly one body;
  // its other fields are not compared.
  await expect.poll(() => sent).toMatchObject([{ occurred_at: '2026-02-28T11:00:00.000Z' }]);
  await expectAccessible(page);

  await page.getByRole('link', { name: /^Open entry at/ }).click();
  await link(page, 'Back to day').click();
  await expect(page).toHaveURL('/journal/days/2026-02-28');
  // February 2026 has 28 days. JavaScript dates can roll the 30th over to 2 March, so the page has
  // to refuse the address instead of showing another day.
  await page.goto('/journal/days/2026-02-30');
  await expect(page.getByRole('alert')).toHaveText('Choose a valid day. Today');
});

test('an edit never overwrites one made elsewhere; then the entry is deleted @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await link(page, 'Thinking aloud on the way to the market').click();
  await button(page, 'Edit').click();
  // "Mi" is saved, and "Mine" is typed before its answer arrives. The answer must not put "Mi"
  // back into the field, and the second save must not be taken for a conflict with the first.
  await page.getByLabel('Entry text').fill('Mi');
  const answer = await holdAnswers(page, 'PATCH /journal/entries/*');
  await button(page, 'Save').click();
  await page.getByLabel('Entry text').fill('Mine');
  answer();
  await button(page, 'Save').click();
  await expect(page.getByLabel('Entry text')).toBeHidden();
  // Playing to the end shows that changing the text left the recording in place.
  await button(page, 'Play Voice note').click();
  await expect(page.locator('audio')).toHaveJSProperty('ended', true);
  await expectAccessible(page);

  await button(page, 'Edit').click();
  await page.getByLabel('Entry text').fill('Mine again');
  const address = page.url();
  const items = [{ item_type: 'note', position: 0, payload: { format: 'md', text: 'Theirs' } }];
  const id = address.split('/').at(-1);
  // The revision 3 belongs to the state after the two saves above. Another save before this line
  // would call for another number.
  await requestElsewhere(page, `PATCH /journal/entries/${id}`, { revision: 3, items });
  // Back online, the entry is refetched while it is being edited.
  await page.clock.setFixedTime('2026-03-09T11:30:00+01:00');
  // These are just the events, in this order; the network itself stays up, so the refetch can get
  // through.
  await page.evaluate(() => ['offline', 'online'].map((name) => dispatchEvent(new Event(name))));
  // The other version consists of a single note, so the missing voice note tells that it has
  // arrived. Saving must still report the conflict: the refetch must not make an edit begun on the
  // older version look current.
  await expect(button(page, 'Play Voice note')).toBeHidden();
  await button(page, 'Save').click();
  await expect(page.getByRole('alert')).toContainText('This entry changed elsewhere.');
  await button(page, 'Reload').click();
  await expect(page.getByText('Theirs')).toBeVisible();

  await button(page, 'Entry actions').click();
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Delete entry' }).click();
  // Another row is awaited first, since the check that "Theirs" is hidden would also pass on a
  // feed that hasn't loaded yet.
  await expect(row(page, 'Lentil soup')).toBeVisible();
  await expect(page).toHaveURL('/journal');
  await expect(row(page, 'Theirs')).toBeHidden();
  await page.goto(address);
  await expect(page.getByRole('alert')).toContainText('This entry no longer exists');
});

test('an edit that was trimmed by the server, and whose answer was lost, is no edit from elsewhere', async ({
  signedIn: page,
}) => {
  let isLost = false;
  await page.route('**/journal/entries/*', async (route, request) => {
    // Other methods, and any PATCH after the first, pass through. The flag is set before the first
    // await, so a repeated PATCH can't be caught as well.
    if (request.method() !== 'PATCH' || isLost) return route.fallback();
    isLost = true;
    // In the JSON body the line break is a backslash and an "n" before the closing quote, so
    // `ferry\n"` becomes `ferry"`. The server thus stores the text without its last line break.
    await route.fetch({ postData: request.postData()?.replace('\\n"', '"') });
    // The server has already stored the edit, but to the page the request has failed. When it
    // finds its own text there, merely trimmed, it must close the editor and not report a change
    // from elsewhere.
    await route.abort();
  });
  await page.goto('/journal');
  await link(page, 'Fog over the harbour').click();
  await button(page, 'Edit').click();
  await page.getByLabel('Entry text').fill('Fog, seen from the ferry\n');
  await button(page, 'Save').click();
  await expect(page.getByLabel('Entry text')).toBeHidden();
});

test('an edit that can only be refused again is told with its reason, and without "Retry"', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await link(page, 'Fog over the harbour').click();
  await button(page, 'Edit').click();
  await page.getByLabel('Entry text').fill('Mine');
  const id = page.url().split('/').at(-1);
  // Reading the current revision lets the edit from elsewhere be accepted. The page still holds
  // that same revision, which is outdated once the edit is stored.
  const { revision } = await requestElsewhere<{ revision: number }>(page, `/journal/entries/${id}`);
  const items = [{ item_type: 'note', position: 0, payload: { format: 'md', text: 'Theirs' } }];
  await requestElsewhere(page, `PATCH /journal/entries/${id}`, { revision, items });
  // Holding the read keeps the outcome of the save open until the editor has been left, so the
  // refusal has to be told in the notice.
  const read = await holdRequests(page, 'GET /journal/entries/*');
  await button(page, 'Save').click();
  await button(page, 'Back to history').click();
  read();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('This entry changed elsewhere.');
  await expect(notice.getByRole('textbox')).toHaveValue('Mine');
  await expect(notice.getByRole('button')).toHaveCount(1);
});

test('without a network, an edited entry shows the edit at once, and a deleted one is gone', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  await link(page, 'Fog over the harbour').click();
  await button(page, 'Edit').click();
  await page.context().setOffline(true);
  await page.getByLabel('Entry text').fill('Fog, seen from the ferry');
  await button(page, 'Save').click();
  await expect(page.getByLabel('Entry text')).toBeHidden();
  await expect(page.getByText('Fog, seen from the ferry')).toBeVisible();
  // Listening starts while still offline, as the PATCH may go out the moment the network returns.
  // Awaiting it also keeps the deletion below from starting before the edit is answered.
  const saved = page.waitForResponse((answer) => answer.request().method() === 'PATCH');
  await page.context().setOffline(false);
  await saved;

  await button(page, 'Entry actions').click();
  await page.context().setOffline(true);
  await page.getByRole('menuitem', { name: 'Delete' }).click();
  await page.getByRole('button', { name: 'Delete entry' }).click();
  await expect(page).toHaveURL('/journal');
  await expect(row(page, 'Fog, seen from the ferry')).toBeHidden();
});

test('an entry that was corrected as the network went, and then deleted, goes without a question', async ({
  signedIn: page,
}) => {
  // A server may give an entry's parts new ids with each edit.
  await page.route('**/journal/entries/*', async (route) => {
    if (route.request().method() === 'DELETE') return route.fallback();
    // Fetching first means that the server has stored the correction even though the page gets no
    // answer to it. The network goes off before the abort, so a new attempt has to wait.
    const response = await route.fetch();
    if (route.request().method() === 'PATCH') {
      await page.context().setOffline(true);
      return route.abort();
    }
    const { data } = await response.json();
    // The ids follow the revision: parts with the id "1" at revision 1 have "2" at revision 2. Ids
    // alone therefore can't tell the page whether the stored entry is its own correction.
    const items = data.items.map((item: object) => ({ ...item, id: `${data.revision}` }));
    await route.fulfill({ response, json: { data: { ...data, items } } });
  });
  await page.goto('/journal');
  await page.getByRole('link', { name: 'Thinking aloud' }).click();
  await button(page, 'Edit').click();
  await button(page, 'Entry actions').click();
  const choice = page.getByRole('menuitem', { name: 'Delete' });
  await choice.waitFor();
  // Escape must close the menu but leave the editor open, since the text is filled in next.
  await page.keyboard.press('Escape');
  await page.getByLabel('Entry text').fill('Talking to myself');
  await button(page, 'Save').click();
  await button(page, 'Entry actions').click();
  await choice.click();
  await page.getByRole('button', { name: 'Delete entry' }).click();
  await expect(page).toHaveURL('/journal');
  // The deletion was confirmed offline, so its request goes out after the network is back. No
  // further click follows: had the page asked again, this wait would not end.
  const deleted = page.waitForResponse((answer) => answer.request().method() === 'DELETE');
  await page.context().setOffline(false);
  await deleted;
});

test('the search of all apps finds an entry', async ({ signedIn: page }) => {
  await page.goto('/search');
  await page.getByRole('main').getByRole('combobox').fill('cubic metre');
  // The comma after the weekday is optional, so both "Mon, 23 Feb" and "Mon 23 Feb" match.
  await page.getByRole('option', { name: /Three van quotes.*Journal · Mon,? 23 Feb/ }).click();
  await expect(link(page, 'Today')).toHaveAttribute('href', '/journal');
});

test('the widget shows the newest entry and an unfinished one, and links to a reflection', async ({
  home: page,
}) => {
  const widget = page.getByRole('article', { name: 'Journal · Recent entries' });
  // The placeholder is replaced when the widget has loaded.
  await expect(() => widget.scrollIntoViewIfNeeded()).toPass();
  await expect(widget).toContainText(/Unfinished reflection.*Fog over the harbour.*A Sunday kind/);
  await widget.getByRole('link', { name: 'Reflect', exact: true }).click();
  await expect(button(page, 'Start check-in')).toBeVisible();

  // It can be opened once the server has it.
  const save = await holdRequests(page, 'POST /journal/journals/*/entries');
  await button(page, 'Write').click();
  await composer(page).fill('A new line');
  await page.keyboard.press('Control+Enter');
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await expect(() => widget.scrollIntoViewIfNeeded()).toPass();
  // Found by its tag and not by its role, because an inert element is not exposed to accessibility
  // tools.
  const newest = widget.locator('a', { hasText: 'A new line' });
  await expect(newest).toHaveJSProperty('inert', true);
  save();
  await expect(newest).toHaveJSProperty('inert', false);
});

test('after a press of "Save", what is typed next is the next entry', async ({
  signedIn: page,
}) => {
  await page.goto('/journal');
  // Faster than any hand, the first letters would come before the page looks after the focus.
  await page.getByRole('article').first().waitFor();
  await composer(page).fill('The first thought');
  await button(page, 'Save').click();
  // An empty composer shows that the save has taken the text; the focus is checked after that,
  // when the next letters would be typed.
  await expect(composer(page)).toHaveValue('');
  // The focus could also go to the button beside, which records.
  await expect(composer(page)).toBeFocused();
});
