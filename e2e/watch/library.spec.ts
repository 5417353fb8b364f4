/*
 * Walks through the watch library and the places that show its titles: search, calendar, Home and
 * the assistant's reply. A press is followed from the card or form to the state in between, such
 * as "Saving…" or a message, and on to the result. Requests are held, refused or answered with
 * altered data, to show which part of the page comes from the server and what it shows before an
 * answer. In the tests with two presses in a row, what counts is which press was last and that one
 * title stays one. Titles are added by requestElsewhere where a longer list is needed.
 */
import type { Locator } from '@playwright/test';
import { openNewChat, send } from '../chat/composing.ts';
import { failRequests, holdAnswers, requestElsewhere, sentBodies } from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, openWatch } from './watching.ts';

/** Doesn't wait until it is stable: a widget's placeholder is replaced when its code has loaded. */
const scrollTo = (widget: Locator) =>
  widget.evaluate((frame) => frame.scrollIntoView({ block: 'center' }));

test('the next episode is marked on its card, which waits for the list @everywhere', async ({
  signedIn: page,
}) => {
  await openWatch(page);
  const mark = button(page, 'Mark Harbour Lights S2 E3 watched');
  // Five headings mean that the rows have been rendered, so the accessibility check sees the
  // filled page.
  await expect(page.getByRole('main').getByRole('heading', { level: 2 })).toHaveCount(5);
  await expectAccessible(page);
  const mend = await failRequests(page, 'PATCH /watch/entries/*/episodes', {
    status: 500,
    json: { detail: 'No' },
  });
  await mark.click();
  // The message is the page's own; the "No" that the server sent as detail isn't shown. The button
  // can be pressed again.
  await expect(page.getByRole('alert')).toHaveText('Could not save S2 E3. Try again.');
  await expect(mark).toBeEnabled();
  mend();
  const go = await holdAnswers(page, 'GET /watch/entries');
  // Waiting for the request starts together with the click, so that a read which follows quickly
  // isn't missed.
  await Promise.all([page.waitForRequest(/status=watching/), mark.click()]);
  // The mark itself is saved, but the list is still held. The button keeps saying "Saving…" until
  // the list tells the next episode, and doesn't offer E3 again.
  await expect(mark).toHaveText('Saving…');
  go();
  await expect(button(page, 'Mark Harbour Lights S2 E4 watched')).toHaveText('✓ Mark watched');
  await page.getByRole('group', { name: 'Metadata credits' }).scrollIntoViewIfNeeded();
  await expect(page.getByRole('link', { name: 'TMDB', exact: true })).toHaveText('TMDB');
});

test('rows, totals and progress are the server’s; without a network, a new title is on view and a mark stays pressed', async ({
  signedIn: page,
}) => {
  // A server with another order, which counts and goes on otherwise.
  await page.route(/\/watch\/entries\?status=watching/, async (route) => {
    // The real answer is fetched and then changed: order reversed, status "paused", total 99. The
    // page couldn't arrive at these values by counting or sorting its own titles, so seeing them
    // shows that it uses the server's.
    const response = await route.fetch();
    const { data } = await response.json();
    const items = data.items.toReversed().map((one: object) => ({ ...one, status: 'paused' }));
    await route.fulfill({ response, json: { data: { ...data, items, total: 99 } } });
  });
  const row = (name: string) => page.getByRole('region', { name, exact: true });
  await openWatch(page);
  const cards = row('Continue watching').getByRole('progressbar');
  await expect(row('Continue watching')).toContainText('99');
  const before = await cards.evaluateAll((all) => all.map((one) => one.outerHTML));
  // With a single bar, a changed order could not be seen in the comparison below.
  expect(before.length).toBeGreaterThan(1);
  await page.context().setOffline(true);
  const mark = button(page, 'Mark Harbour Lights S2 E3 watched');
  await mark.click();
  await expect(page.getByText('You are offline')).toBeVisible();
  await expect(mark).toHaveText('Saving…');
  // The mark for E3 is pressed, yet the bars are the same down to their markup: progress moves
  // when the server says so.
  expect(await cards.evaluateAll((all) => all.map((one) => one.outerHTML))).toEqual(before);
  await page.getByRole('link', { name: '+ Add a title' }).click();
  await page.getByLabel('Category').selectOption('Movie');
  await page.getByLabel('Title name').fill('Our wedding');
  await button(page, 'Add title').click();
  // The new title is found by its title attribute while it waits for the network. It becomes a
  // link once it has been saved.
  await expect(row('Movies').getByTitle('Our wedding')).toBeVisible();
  // Adding a title has led away from the list and back. The waiting mark must survive that and
  // still look pressed.
  await expect(mark).toHaveText('Saving…');
  await page.context().setOffline(false);
  await expect(row('Movies').getByRole('link', { name: 'Our wedding' })).toBeVisible();
  // E4 on offer shows that the waiting mark was sent and the list was read after it.
  await expect(button(page, 'Mark Harbour Lights S2 E4 watched')).toBeEnabled();
  // A read may still be on its way.
  await page.unrouteAll({ behavior: 'ignoreErrors' });
});

test('a phone can undo the mark that was made last on a card, whichever answer came last @phone', async ({
  signedIn: page,
}) => {
  await openWatch(page);
  // Just the show marked first is held. The second mark gets its answer before it, so the answers
  // arrive in the opposite order to the presses.
  const answer = await holdAnswers(page, 'PATCH /watch/entries/harbour-lights/episodes');
  await button(page, 'Mark Harbour Lights S2 E3 watched').click();
  await button(page, 'Mark Lantern Courier S1 E130 watched').click();
  await expect(page.getByText('S1 E130 marked watched')).toBeVisible();
  answer();
  // The late answer has taken effect by now, which is when it could wrongly have taken over the
  // notice.
  await expect(button(page, 'Mark Harbour Lights S2 E4 watched')).toBeEnabled();
  await button(page, 'Undo').click();
  // E130 can be marked again, so "Undo" has taken back the mark pressed last. The one on "Harbour
  // Lights" stays, and no second "Undo" is offered for it.
  await expect(button(page, 'Mark Lantern Courier S1 E130 watched')).toBeEnabled();
  await expect(button(page, 'Undo')).toBeHidden();
});

test('on Home the undo notice is on top of the other widgets @phone', async ({ home: page }) => {
  const watching = page.getByRole('article', { name: 'Watch · Watching now' });
  await scrollTo(watching);
  await button(watching, 'Mark Harbour Lights S2 E3 watched').click();
  await expect(button(page, 'Undo')).toBeVisible();
  // The widget is moved to the middle again after the notice has appeared. A click needs a button
  // that nothing covers, so the next line fails if a widget lies on top of the notice.
  await scrollTo(watching);
  await button(page, 'Undo').click();
  await expect(button(watching, 'Mark Harbour Lights S2 E3 watched')).toBeVisible();
});

test('the search is stored in the address, and loads page by page', async ({ signedIn: page }) => {
  await openWatch(page, '/find');
  // A string is gone through letter by letter, which adds four films named A, B, C and D. With
  // them the library has the 26 titles expected below.
  for (const name of 'ABCD') {
    await requestElsewhere(page, 'POST /watch/entries', {
      title: { name, kind: 'movie', releases: [] },
    });
  }
  await page.goto('/watch');
  await expect(page.getByRole('heading', { name: 'Movies' })).toBeVisible();
  // The slash key puts the focus into the search, and Enter sends it empty, which finds the whole
  // library.
  await page.keyboard.press('/');
  await page.keyboard.press('Enter');
  await expect(page.getByText('26 titles')).toBeVisible();
  await expect(page.getByLabel('Search your library')).toBeFocused();
  const titles = page.getByRole('main').getByRole('listitem');
  // The first titles are loaded by now, so this failure hits the read for more. It must leave a
  // way to try again.
  const mend = await failRequests(page, 'GET /watch/entries', { status: 500 });
  await button(page, 'Load more').click();
  await expect(page.getByText('Could not load more titles.')).toBeVisible();
  mend();
  await button(page, 'Try again').click();
  await expect(titles).toHaveCount(26);
  await expect(button(page, 'Load more')).toBeHidden();

  await button(page, 'List').click();
  await expect(titles.first()).toContainText('· Watchlist');
  await page.getByRole('group', { name: 'Metadata credits' }).scrollIntoViewIfNeeded();
  // Scrolling to the end with all 26 loaded must not add titles a second time.
  await expect(titles).toHaveCount(26);
  await button(page, 'Movies').click();
  // The second kind replaces the first: the address has "kind=tv" and not both.
  await button(page, 'TV shows').click();
  await page.getByLabel('Personal label').pressSequentially('lisbon');
  // The empty "q=" is part of the address as well, so the comparison is with the whole query in
  // this order.
  await expect(page).toHaveURL('/watch/search?q=&view=list&kind=tv&label=lisbon');
  await expect(titles).toHaveText([
    /Portuguese at the MarketYear unknown · Watching/,
    /Tales from the Tram/,
  ]);
  await expectAccessible(page);
  // One step back leads to "Movies" with an empty label. So choosing a kind is a step in the
  // history, while the letters of "lisbon" have not added steps of their own.
  await page.goBack();
  await expect(page.getByRole('heading', { level: 1, name: 'Movies' })).toBeVisible();
  await expect(page.getByLabel('Personal label')).toBeEmpty();
});

test('a newcomer finds a title and is taken to its page', async ({ newcomer: page }) => {
  await openWatch(page);
  await expect(page.getByText('No titles here yet.')).toBeVisible();
  await page.getByRole('link', { name: '+ Add a title' }).click();
  await page.getByLabel('Category').selectOption('Anime');
  await page.getByLabel('Format').selectOption('Film');
  await page.getByLabel('Title', { exact: true }).fill('fantasy');
  await button(page, 'Search metadata').click();
  await expect(page.getByRole('article')).toContainText('The Cloud Shepherd');
  await expectAccessible(page);
  // The import is refused once, to show that the found title stays on view and can be added by
  // pressing again.
  const mend = await failRequests(page, 'POST /watch/import');
  await button(page, 'Add to watchlist').click();
  await expect(page.getByRole('alert')).toHaveText('Could not import this title.');
  mend();
  await button(page, 'Add to watchlist').click();
  await expect(page.getByRole('heading', { level: 1, name: 'The Cloud Shepherd' })).toBeVisible();
  await page.getByRole('link', { name: 'Watch', exact: true }).first().click();
  const upNext = page.getByRole('region', { name: 'Up next' });
  // The title was put on the watchlist and not started, and it is offered under "Up next".
  await expect(upNext.getByRole('link', { name: 'The Cloud Shepherd' })).toBeVisible();
});

test('without a network, a first title is on view, and nothing says that there is none', async ({
  newcomer: page,
}) => {
  await openWatch(page);
  const none = page.getByText('No titles here yet.');
  // The text must have been there first, or its absence at the end would prove nothing.
  await expect(none).toBeVisible();
  await page.getByRole('link', { name: '+ Add a title' }).click();
  await page.getByLabel('Title name').fill('Our wedding');
  // The form is open before the network goes. The title then has to be shown from what was typed.
  await page.context().setOffline(true);
  await button(page, 'Add title').click();
  await expect(page.getByTitle('Our wedding')).toBeVisible();
  await expect(none).toBeHidden();
});

test('a new title is in the library, though nothing can be read since', async ({
  signedIn: page,
}) => {
  await openWatch(page);
  const shows = page.getByRole('region', { name: 'TV shows', exact: true });
  // The library has to be loaded before the reads start to fail, as the new title is added to what
  // is already there.
  await expect(shows).toBeVisible();
  await page.getByRole('link', { name: '+ Add a title' }).click();
  await page.getByLabel('Title name').fill('Our wedding');
  await failRequests(page, 'GET /watch/**', { status: 500 });
  await button(page, 'Add title').click();
  // The title's own page opens although it can't be read; its name must come from the save.
  await expect(page.getByRole('heading', { level: 1, name: 'Our wedding' })).toBeVisible();
  await page.getByRole('link', { name: 'Your library' }).click();
  // No category was chosen, and the title is under "TV shows". A count of one rules out a copy
  // beside the saved one.
  await expect(shows.getByTitle('Our wedding')).toHaveCount(1);
});

test('a phone suggests the search text as the name of a title added by hand @phone', async ({
  newcomer: page,
}) => {
  await openWatch(page, '/find');
  const sent = sentBodies(page, 'POST /watch/entries');
  await page.getByLabel('Title', { exact: true }).fill('Our wedding');
  await page.getByLabel('Category').selectOption('Movie');
  await expect(page.getByLabel('Metadata source')).toBeHidden();
  await button(page.getByRole('form', { name: 'Find a title' }), 'Search').click();
  await expect(page.getByText('No matches.')).toBeVisible();
  await page.getByText('Add manually', { exact: true }).click();
  await page.getByLabel('Known release date (optional)').fill('2026-05-01');
  // No name is typed in this form. The heading below shows that it was taken from the search for
  // "Our wedding".
  await button(page, 'Add title').click();
  await expect(page.getByRole('heading', { level: 1, name: 'Our wedding' })).toBeVisible();
  // The list of one object fixes the number of requests at one. The date from the form has become
  // a release of kind "movie" with the name "Movie release".
  await expect
    .poll(() => sent)
    .toMatchObject([
      { title: { releases: [{ kind: 'movie', name: 'Movie release', date: '2026-05-01' }] } },
    ]);
});

test('a title whose name is typed on while it is added is one title', async ({
  newcomer: page,
}) => {
  await openWatch(page, '/find');
  // The server can add the title at the first press while the page doesn't know it yet, so the
  // second press comes without an answer to the first.
  const go = await holdAnswers(page, 'POST /watch/entries');
  const name = page.getByLabel('Title name');
  await name.fill('Our wed');
  await button(page, 'Add title').click();
  await name.fill('Our wedding');
  // The form now says "Our wedding" where "Our wed" was sent. This press has to change the name of
  // the title being added.
  await button(page, 'Add title').click();
  go();
  await expect(page.getByRole('heading', { level: 1, name: 'Our wedding' })).toBeVisible();
  // The heading alone would not show a second title under the shorter name; the server's total of
  // 1 does.
  expect(await requestElsewhere(page, 'GET /watch/entries')).toMatchObject({ total: 1 });
});

test('the calendar lists the library’s releases, and discovers others', async ({
  signedIn: page,
}) => {
  await openWatch(page, '/calendar');
  await expect(page.getByRole('article').first()).toContainText('Season 1 Episode 8');
  await expectAccessible(page);
  await page.getByLabel('Show', { exact: true }).selectOption('Discover upcoming titles');
  await button(page, 'Next page').click();
  // The second page has no releases and is the last one, so the way forward is closed.
  await expect(page.getByText('No known releases in this range on this page.')).toBeVisible();
  await expect(button(page, 'Next page')).toBeDisabled();
  await page.getByLabel('Through').fill('2030-01-01');
  // The new end is years away, well over 366 days, and is refused with a message. The next date is
  // within the limit and brings results back.
  await expect(page.getByRole('alert')).toHaveText(
    'Choose an ordered date range of at most 366 days.',
  );
  await page.getByLabel('Through').fill('2026-12-31');
  await button(page, 'Add to watchlist').first().click();
  await expect(
    page.getByRole('heading', { level: 1, name: 'Second Breakfast Club' }),
  ).toBeVisible();

  await page.route('**/watch/providers', (route) =>
    route.fulfill({ json: { data: { tmdb: { configured: false } } } }),
  );
  // The route above says that TMDB isn't configured. The page has to be loaded again to ask for
  // this, and then explains what is needed in place of results and paging.
  await page.goto('/watch/calendar');
  await page.getByLabel('Show', { exact: true }).selectOption('Discover upcoming titles');
  await expect(page.getByText('Upcoming discovery needs TMDB_READ_TOKEN')).toBeVisible();
  await expect(button(page, 'Next page')).toBeHidden();
});

test('the assistant’s recommendation is a card below its reply', async ({ signedIn: page }) => {
  await openNewChat(page);
  await send(page, 'Help me find something to watch.');
  const cards = page.getByRole('list', { name: 'Viewing recommendations' }).getByRole('article');
  await expect(cards).toHaveCount(2);
  await expect(cards.last()).toContainText('· Series');
  // The natural width is that of the loaded picture, so this fails for a broken image, whose
  // alternative text would still be found.
  await expect(page.getByAltText('Salt and Saffron cover')).toHaveJSProperty('naturalWidth', 400);
  await expectAccessible(page);
});

test('Home marks the next episode and shows what is coming, and search finds a title', async ({
  home: page,
}) => {
  const upcoming = page.getByRole('article', { name: 'Watch · Upcoming' });
  const watching = page.getByRole('article', { name: 'Watch · Watching now' });
  // A widget that is out of view may still be a placeholder, so it is brought into view before its
  // button is used.
  await scrollTo(watching);
  await button(watching, 'Mark Lantern Courier S1 E130 watched').click();
  // E130 is marked, and the widget goes on to E131 by itself.
  await expect(watching).toContainText('Next up: S1 · E131');
  await scrollTo(upcoming);
  await expect(upcoming.getByRole('listitem')).toHaveCount(6);
  await expect(upcoming.getByRole('listitem').first()).toContainText('S1 · E8 · 11 Mar');

  // This is the Command key on a Mac and Control elsewhere, so the shortcut works on both.
  await page.keyboard.press('ControlOrMeta+k');
  await page.getByRole('dialog').getByRole('combobox').fill('clockwork');
  // The pattern asks for the name and the words "Watch · Anime" in one entry, so a result from
  // another part of the app doesn't match.
  await page.getByRole('option', { name: /Clockwork Koi.*Watch · Anime/ }).click();
  await expect(page.getByRole('heading', { level: 1, name: 'Clockwork Koi' })).toBeVisible();
});
