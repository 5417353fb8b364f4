/*
 * Checks time tracking as a user sees it: timers, logged entries, rules, device keys and what
 * happens to them without a network. The present is fixed at 10:30 in Berlin, 09:30 UTC, on 9
 * March 2026, and passes only when moveClocks is called. requestElsewhere plays another device,
 * and is also how a test asks what the server really has. The helpers that fail, hold or lose
 * requests are set before the press that they concern, and most tests call the function they
 * return to let things go on.
 */
import type { TimeCategory, TimeEntry, TimeRule, TimeTimeline } from '#/apps/time/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';

test('an app of the week is assigned to a new activity, including past time @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/time');
  // The present week has only begun, so the test looks at the one before, whose time is past as a
  // whole.
  await page.getByRole('link', { name: 'Previous week' }).click();
  await expect(page.getByText(/tracked · .* the week before/)).toBeVisible();
  await page.getByRole('button', { name: /Show all \d+ apps/ }).click();
  await page.getByRole('button', { name: /^Natter/ }).click();
  await page.getByRole('button', { name: 'File under a category…' }).click();
  // The path is typed with a blank at either end, and the message below must show it without them.
  // Its first part, 'Friends', then turns up as an area.
  await page.getByRole('dialog').getByLabel('Category').fill(' Friends › Chatting ');
  // Without `exact`, this would also match the button 'File under a category…'.
  await page.getByRole('button', { name: 'File', exact: true }).click();
  await expect(page.getByText('Filed under Friends › Chatting.')).toBeVisible();
  await expect(page.getByRole('region', { name: 'By area' })).toContainText('Friends');
  await expectAccessible(page);
});

test('a newcomer starts a timer, and stops it at the second attempt', async ({
  newcomer: page,
}) => {
  await page.goto('/time');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  await page.getByRole('button', { name: 'Create category' }).click();
  await page.getByRole('dialog').getByLabel('Name').fill('Work');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await page.getByRole('button', { name: 'Start', exact: true }).click();
  const bar = page.getByRole('region', { name: 'Running timer' });
  await expect(bar).toContainText('Work');
  const mend = await failRequests(page, 'POST /time/entries/*/stop');
  await bar.getByRole('button', { name: 'Stop' }).click();
  // After the failed stop the bar must still show the timer with its start, or there would be
  // nothing to press a second time.
  await expect(bar).toContainText(/Since .* · /);
  await mend();
  await bar.getByRole('button', { name: 'Stop' }).click();
  await expect(bar).toBeHidden();
});

test('a timer that is blocked by another one can be started once that is stopped', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/time');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  const form = page.getByRole('form', { name: 'Start a timer' });
  await form.getByLabel('Category').selectOption('Work › Mail');
  await form.getByLabel('Note').fill('Offers');
  // Another device starts a timer at 10:00 in Berlin, half an hour before the present, while the
  // form is open here. The page learns of it only when its own start is refused.
  await requestElsewhere(page, 'POST /time/entries', {
    category_id: await form.getByLabel('Category').inputValue(),
    started_at: '2026-03-09T09:00:00.000Z',
    note: '',
  });
  await form.getByRole('button', { name: 'Start' }).click();
  await expect(form.getByRole('alert')).toHaveText('A timer is already running.');
  await page.getByRole('button', { name: 'Stop' }).click();
  // The alert goes once its reason is gone; the form keeps its category and note for the second
  // try.
  await expect(form.getByRole('alert')).toBeHidden();
  // Waits for the server itself, since the next start can be accepted only when no timer runs
  // there.
  await expect.poll(() => requestElsewhere(page, '/time/entries/running')).toBeNull();
  // The first timer was stopped at 10:30. With the clocks at 10:31, the next one starts after that
  // end and not at the same instant.
  await moveClocks(60);
  await form.getByRole('button', { name: 'Start' }).click();
  await expect(page.getByRole('region', { name: 'Running timer' })).toContainText('Offers');
});

test('without a network one timer can be stopped and the next one started', async ({
  signedIn: page,
  moveClocks,
}) => {
  await page.goto('/time');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  const form = page.getByRole('form', { name: 'Start a timer' });
  await form.getByLabel('Category').selectOption('Work › Mail');
  await form.getByLabel('Note').fill('Offers');
  const category_id = await form.getByLabel('Category').inputValue();
  const timer = { category_id, started_at: '2026-03-09T09:00:00.000Z', note: '' };
  await requestElsewhere(page, 'POST /time/entries', timer);
  await form.getByRole('button', { name: 'Start' }).click();
  await expect(form.getByRole('alert')).toHaveText('A timer is already running.');
  await page.context().setOffline(true);
  // The stop and the start below are both pressed offline. They must reach the server in this
  // order: a start that came first would be refused, as it was a moment ago.
  await page.getByRole('button', { name: 'Stop' }).click();
  await moveClocks(60);
  await form.getByRole('button', { name: 'Start' }).click();
  await page.context().setOffline(false);
  // The note was typed before the refusal, so it also shows that the form lost nothing on the way.
  await expect(page.getByRole('region', { name: 'Running timer' })).toContainText('Offers');
});

test('a timer that is stopped without a network ends when the user pressed', async ({
  signedIn: page,
  moveClocks,
}) => {
  const [category] = await requestElsewhere<{ id: string }[]>(page, 'GET /time/categories');
  const timer = { category_id: category?.id, started_at: '2026-03-09T09:00:00.000Z', note: '' };
  const { id } = await requestElsewhere<TimeEntry>(page, 'POST /time/entries', timer);
  await page.goto('/time');
  await expect(page.getByRole('button', { name: 'Stop' })).toBeVisible();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Stop' }).click();
  // The message shows that the press has been dealt with, so the clocks can move without changing
  // its time.
  await expect(page.getByText('You are offline.')).toBeVisible();
  // The stop is sent an hour after the press. If the server took the time of its arrival, the
  // entry would end at 10:30 UTC instead of the expected 09:30.
  await moveClocks(3600);
  await page.context().setOffline(false);
  const day = 'GET /time/timeline?start=2026-03-09&end=2026-03-09&tz=Europe/Berlin';
  // The stop goes out some time after the network is back, so the question is repeated until the
  // entry has its end.
  await expect(async () => {
    const { entries } = await requestElsewhere<TimeTimeline>(page, day);
    expect(entries.find((entry) => entry.id === id)?.ended_at).toBe('2026-03-09T09:30:00.000Z');
  }).toPass();
});

test('a timer is seen at its start and at its stop, also without a network', async ({
  signedIn: page,
  moveClocks,
}) => {
  const open = (name: string) => page.getByRole('link', { name, exact: true }).first().click();
  const bar = page.getByRole('region', { name: 'Running timer' });
  await page.goto('/time/day');
  // The day is opened while there is a network, so that the page has its entries and total later
  // on. This is the total without the new timer, and it must still be shown offline.
  const total = await page.getByText(/^\d+h \d+m tracked$/).innerText();
  await open('Week');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  await page.getByLabel('Category').selectOption('Work › Mail');
  await page.getByLabel('Note').fill('Offers');
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Start', exact: true }).click();
  // Offline, the page can't have heard from the server, so the bar comes from the press alone.
  await expect(bar).toContainText('Offers');
  await expect(page.getByRole('form', { name: 'Start a timer' })).toBeHidden();
  // Half an hour: the timer runs from 10:30 to 11:00 in Berlin, which the server must have as
  // 09:30 to 10:00 UTC.
  await moveClocks(1800);
  await bar.getByRole('button', { name: 'Stop' }).click();
  await expect(bar).toBeHidden();
  await open('Day');
  const entry = page.getByRole('list', { name: 'Activity' }).getByText('Offers');
  await expect(entry).toBeVisible();
  // Only the server sums it up.
  await expect(page.getByText(total, { exact: true })).toBeVisible();

  await page.context().setOffline(false);
  const day = 'GET /time/timeline?start=2026-03-09&end=2026-03-09&tz=Europe/Berlin';
  // Only the minute is compared, as the seconds of the stop don't matter here.
  const ended_at = expect.stringMatching(/^2026-03-09T10:00/);
  const times = { started_at: '2026-03-09T09:30:00.000Z', ended_at };
  await expect(async () => {
    const { entries } = await requestElsewhere<TimeTimeline>(page, day);
    expect(entries).toContainEqual(expect.objectContaining({ note: 'Offers', ...times }));
  }).toPass();
  // The page showed the entry before the server knew of it. Once the server's own copy has
  // arrived, the two must not stand side by side.
  await expect(entry).toHaveCount(1);
  await expect(bar).toBeHidden();
});

test('a timer that was begun and stopped without a network leaves alone that of another device', async ({
  signedIn: page,
  moveClocks,
}) => {
  const bar = page.getByRole('region', { name: 'Running timer' });
  await page.goto('/time');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  await page.getByLabel('Category').selectOption('Work › Mail');
  const category_id = await page.getByLabel('Category').inputValue();
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Start', exact: true }).click();
  await expect(bar).toBeVisible();
  await moveClocks(60);
  // The timer here starts at 10:30 and is stopped at 10:32, while that of the other device starts
  // at 10:31, in between.
  const timer = { category_id, started_at: '2026-03-09T09:31:00.000Z', note: 'Elsewhere' };
  // The page is offline at this moment, so it can't learn of the other timer before it sends its
  // own.
  await requestElsewhere(page, 'POST /time/entries', timer);
  await moveClocks(60);
  await bar.getByRole('button', { name: 'Stop' }).click();
  await expect(bar).toBeHidden();
  await page.context().setOffline(false);
  // The start is refused because the other timer runs. The stop that was pressed after it belongs
  // to the refused timer, and must not end the one that is running.
  await expect(page.getByText('A timer is already running.')).toBeVisible();
  // After a reload the bar can only come from what the server has, so 'Elsewhere' proves that its
  // timer was left running.
  await page.reload();
  await expect(bar).toContainText('Elsewhere');
});

test('a timer that was stopped is not back for a moment, though the page was left before the answer', async ({
  signedIn: page,
}) => {
  const [category] = await requestElsewhere<{ id: string }[]>(page, 'GET /time/categories');
  const timer = { category_id: category?.id, started_at: '2026-03-09T09:00:00.000Z', note: '' };
  await requestElsewhere(page, 'POST /time/entries', timer);
  await page.goto('/time');
  const answer = await holdAnswers(page, 'POST /time/entries/*/stop');
  await page.getByRole('button', { name: 'Stop' }).click();
  // Leaves the page while the answer to the stop is still held, so that it arrives when the screen
  // with the timer is gone.
  await page.getByRole('link', { name: 'Wallet' }).first().click();
  const isStopped = page.waitForResponse(/\/stop$/);
  answer();
  await isStopped;
  // The next reading of the running timer is held until the end. What the page shows on return is
  // thus what it already knew, and a timer kept from before the stop would be seen.
  const read = await holdRequests(page, 'GET /time/entries/running');
  await page.goBack();
  await expect(page.getByRole('button', { name: 'Start a timer' })).toBeVisible();
  read();
});

test('a failed refetch shows an error beside the old data', async ({
  signedIn: page,
  moveClocks,
}) => {
  const open = (name: string) => page.getByRole('link', { name, exact: true }).first().click();
  // The names of the links, each with the parts that its screen loads. A part stands as it is
  // worded in the error, so 'Rules' must show both 'Could not load rules.' and 'Could not load
  // unsorted time.'
  const screens = {
    Week: ['this week'],
    Day: ['this day'],
    Rules: ['rules', 'unsorted time'],
    Settings: ['categories', 'devices'],
  };
  await page.goto('/time');
  await page.waitForLoadState('networkidle');
  const next = page.getByRole('link', { name: 'Next week' });
  const place = await next.boundingBox();
  // Each screen is opened once while the server answers, so that there is old data to keep.
  for (const name of Object.keys(screens)) {
    await open(name);
    await page.waitForLoadState('networkidle');
  }
  await expect(page.getByRole('list', { name: 'Devices' })).toBeVisible();
  // An hour later the same screens have to ask again when they are opened, and now the server
  // answers with an error.
  await moveClocks(3600);
  const mend = await failRequests(page, 'GET /time/**', { status: 500 });
  for (const [name, parts] of Object.entries(screens)) {
    await open(name);
    for (const what of parts) await expect(page.getByText(`Could not load ${what}.`)).toBeVisible();
    // The button beside it keeps its room.
    if (name === 'Week') expect(await next.boundingBox()).toEqual(place);
  }
  // Settings is the last screen opened. Its list is still there, so the error stands beside the
  // old data and not in its place.
  await expect(page.getByRole('list', { name: 'Areas' })).toBeVisible();
  await mend();
  await page.getByRole('button', { name: 'Retry' }).first().click();
  await expect(page.getByText('Could not load categories.')).toBeHidden();
});

test('a timer that was deleted elsewhere disappears when it is stopped', async ({
  newcomer: page,
}) => {
  const work = await requestElsewhere<{ id: string }>(page, 'POST /time/categories/resolve', {
    path: 'Work',
  });
  const { id } = await requestElsewhere<{ id: string }>(page, 'POST /time/entries', {
    category_id: work.id,
    started_at: '2026-03-09T09:00:00.000Z',
    note: '',
  });
  await page.goto('/time');
  const stop = page.getByRole('button', { name: 'Stop' });
  await expect(stop).toBeVisible();
  // The page is not told of this and still shows the timer. Its stop concerns an entry that the
  // server no longer has, and the timer must go all the same.
  await requestElsewhere(page, `DELETE /time/entries/${id}`);
  await stop.click();
  await expect(page.getByRole('button', { name: 'Start a timer' })).toBeVisible();
});

test('at midnight the page moves to the new day, and keeps the entry being written', async ({
  newcomer: page,
  moveClocks,
}) => {
  await page.goto('/time/day');
  await page.getByRole('button', { name: 'Log time' }).click();
  const note = page.getByRole('dialog').getByLabel('Note');
  await note.fill('Late mails');
  // Closing the dialog must not throw away the note, which is there again when it is opened ten
  // minutes later.
  await page.keyboard.press('Escape');
  await moveClocks(600);
  await page.getByRole('button', { name: 'Log time' }).click();
  await expect(note).toHaveValue('Late mails');
  // It is 10:40 by now, so 14 hours more make 00:40 on Tuesday.
  await moveClocks(14 * 3600);
  // Moving the clocks fires no timer, so the page is made to look at the time as if its tab had
  // just come back into view.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  // The open dialog hides the rest of the page from the accessibility tree, so the heading is
  // found only with includeHidden.
  await expect(
    page.getByRole('heading', { name: 'Tuesday 10 March', includeHidden: true }),
  ).toBeVisible();
  await expect(note).toHaveValue('Late mails');
});

test('an entry is logged, rejected if it overlaps another, and deleted', async ({
  newcomer: page,
}) => {
  await page.goto('/time/day?date=2026-01-05');
  // The page was opened before there was a category, so it has to be loaded again before the form
  // can offer 'Work'.
  await requestElsewhere(page, 'POST /time/categories/resolve', { path: 'Work' });
  await page.reload();
  const dialog = page.getByRole('dialog');
  // Leaves the times as the form presets them, 09:00 to 10:00 on this day. A second call therefore
  // overlaps the entry of the first.
  const log = async () => {
    await page.getByRole('button', { name: 'Log time' }).click();
    await dialog.getByLabel('Category').selectOption('Work');
    // After the note, Tab leads to the button that adds it.
    await dialog.getByLabel('Note').press('Tab');
    await page.keyboard.press('Enter');
  };
  // The answer to the first attempt is lost, yet the day must show the hour. The dialog closes
  // once the line is mended.
  const mendLine = await loseAnswers(page, 'POST /time/entries');
  await log();
  await expect(page.getByText('1h 00m tracked')).toBeVisible();
  mendLine();
  await expect(dialog).toBeHidden();
  await log();
  await expect(dialog.getByRole('list', { name: 'Overlapping entries' })).toContainText(
    'Work, 09:00',
  );
  // A user who closes the form before the answer is notified as well.
  const go = await holdRequests(page, 'POST /time/entries');
  await dialog.getByRole('button', { name: 'Add entry' }).click();
  await page.keyboard.press('Escape');
  await expect(dialog).toBeHidden();
  go();
  const notice = page.getByRole('region', { name: 'Not saved' });
  // The form is gone, so the reason for the refusal has to appear in the notice.
  await expect(notice).toContainText('Could not save the entry. This overlaps another entry.');
  await notice.getByRole('button', { name: 'Dismiss' }).click();
  // Playwright refuses to click if several elements match, so a further entry with a button of its
  // own would make the test fail here.
  await page.getByRole('list', { name: 'Activity' }).getByRole('button').click();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Delete Work' }).click();
  await page.getByRole('button', { name: 'Delete', exact: true }).click();
  await expect(page.getByText('Nothing tracked on this day.')).toBeVisible();

  // What is typed until the answer corrects the new entry.
  const answer = await holdAnswers(page, 'POST /time/entries');
  await log();
  await dialog.getByLabel('Note').fill('At the harbour');
  answer();
  // The entry exists by now, so this press has to change it. Adding another at the same hour would
  // be refused as an overlap, and the dialog would stay open.
  await dialog.getByRole('button', { name: 'Add entry' }).click();
  await expect(dialog).toBeHidden();
  await expect(page.getByRole('list', { name: 'Activity' })).toContainText('At the harbour');
});

/**
 * What is typed when the form is opened again, field by field in this order, and the rows that the
 * day must then list. An `end` of '' empties that field in the first attempt, so the entry is
 * running; without `end` the preset 10:00 stays. A changed note or start corrects the same entry,
 * while a whole other period, such as 13:00 to 17:00, adds a second one.
 */
const left = [
  {
    what: 'is finished there, with the times that it was logged with',
    typed: { Note: 'At the harbour, early' },
    logged: [/09:00 – 10:00.*early/],
  },
  {
    what: 'is not replaced by the afternoon',
    typed: { End: '2026-01-05T17:00', Start: '2026-01-05T13:00' },
    logged: [/09:00 – 10:00/, /13:00 – 17:00/],
  },
  {
    what: 'gets its corrected start while it is running',
    end: '',
    typed: { Start: '2026-01-05T08:00' },
    logged: [/08:00 – running/],
  },
  {
    what: 'is not replaced by an earlier one while it is running',
    end: '',
    typed: { End: '2026-01-05T08:00', Start: '2026-01-05T07:00' },
    logged: [/07:00 – 08:00/, /09:00 – running/],
  },
];

for (const { what, end, typed, logged } of left) {
  test(`an entry whose form was left while it was sent ${what}`, async ({ newcomer: page }) => {
    await requestElsewhere(page, 'POST /time/categories/resolve', { path: 'Work' });
    await page.goto('/time/day?date=2026-01-05');
    const dialog = page.getByRole('dialog');
    const log = page.getByRole('button', { name: 'Log time' });
    const add = dialog.getByRole('button', { name: 'Add entry' });
    const entries = page.getByRole('list', { name: 'Activity' }).getByRole('listitem');
    // Holds the first attempt, so that the note is typed and the form left before the server can
    // answer.
    const release = await holdRequests(page, 'POST /time/entries');
    await log.click();
    await dialog.getByLabel('Category').selectOption('Work');
    if (end !== undefined) await dialog.getByLabel('End').fill(end);
    await add.click();
    // Typed after the press, so it is not part of what was sent.
    await dialog.getByLabel('Note').fill('At the harbour');
    await page.keyboard.press('Escape');
    release();
    // A list with one pattern demands exactly one row. The form is opened again only when the
    // first entry is in the day.
    await expect(entries).toHaveText([/09:00 – /]);
    await log.click();
    for (const [field, value] of Object.entries(typed)) await dialog.getByLabel(field).fill(value);
    await add.click();
    // The number and the order of the rows count too: in the second case, one row or a row at
    // 13:00 ahead of that at 09:00 would fail.
    await expect(entries).toHaveText(logged);
  });
}

test('an entry that was changed elsewhere can be saved once its form is reopened', async ({
  newcomer: page,
}) => {
  const work = await requestElsewhere<{ id: string }>(page, 'POST /time/categories/resolve', {
    path: 'Work',
  });
  // The times have odd seconds on purpose. The last check expects them unchanged, so a form that
  // shows only minutes must not round what the user left alone.
  const entry = {
    category_id: work.id,
    started_at: '2026-01-05T09:00:10.000Z',
    ended_at: '2026-01-05T09:30:40.000Z',
    note: '',
  };
  const { id } = await requestElsewhere<{ id: string }>(page, 'POST /time/entries', entry);
  await page.goto('/time/day?date=2026-01-05');
  await page.getByRole('list', { name: 'Activity' }).getByRole('button').click();
  // The other device changes revision 1, which makes it revision 2. The page loaded the entry
  // before that, so its first save is still based on revision 1 and is refused.
  await requestElsewhere(page, `PATCH /time/entries/${id}`, {
    ...entry,
    note: 'Hers',
    revision: 1,
  });
  // Begins to listen after the other device's change, so that only what the page sends is
  // collected.
  const sent = sentBodies(page, 'PATCH /time/entries/*');
  const dialog = page.getByRole('dialog');
  const save = dialog.getByRole('button', { name: 'Save' });
  await page.getByRole('button', { name: 'Edit Work' }).click();
  await save.click();
  await expect(dialog).toContainText('This entry changed somewhere else.');
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.getByText('Hers')).toBeVisible();

  await page.getByRole('button', { name: 'Edit Work' }).click();
  // If the end is incomplete, the previous one isn't sent in its place.
  await dialog.getByLabel('End').press('Backspace');
  await save.click();
  // The focus shows the user which field is wrong. That nothing was sent is proved by the last
  // check.
  await expect(dialog.getByLabel('End')).toBeFocused();
  await dialog.getByRole('button', { name: 'Cancel' }).click();

  await page.getByRole('button', { name: 'Edit Work' }).click();
  await dialog.getByLabel('Note').fill('Mine');
  await save.click();
  await expect(dialog).toBeHidden();
  // The first body is that of the refused save. Exactly one more may follow, based on revision 2;
  // the attempt with the incomplete end would show up here as well.
  await expect.poll(() => sent.slice(1)).toEqual([{ ...entry, note: 'Mine', revision: 2 }]);
});

test('an app that is filed under an area renamed right before, both without a network, is in that area', async ({
  signedIn: page,
}) => {
  // The day and the settings are both opened with a network, and waited for, since neither could
  // be loaded after it is cut.
  await page.goto('/time/day?date=2026-03-06');
  const session = page.getByRole('button', { name: /Room Sketch/ });
  await session.waitFor();
  await page.getByRole('link', { name: 'Settings', exact: true }).click();
  const edit = page.getByRole('button', { name: 'Edit Work', exact: true });
  await edit.waitFor();
  await page.context().setOffline(true);
  await edit.click();
  await page.getByLabel('Name').fill('Job');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.goBack();
  await session.click();
  await page.getByRole('button', { name: 'File…' }).first().click();
  // Uses the new name of the area, which so far only this page knows.
  await page.getByLabel('Category').fill('Job › Drawing');
  await page.keyboard.press('Enter');
  await expect(page.getByRole('dialog')).toBeHidden();
  await page.context().setOffline(false);
  const pathsOf = async () =>
    (await requestElsewhere<TimeCategory[]>(page, 'GET /time/categories')).map(({ path }) => path);
  // 'Job › Mail' shows that the rename took the existing activity along, and 'Job › Drawing' that
  // the app was filed in the same area. Other categories are of no interest.
  await expect.poll(pathsOf).toEqual(expect.arrayContaining(['Job › Mail', 'Job › Drawing']));
});

test('rules are reordered, and an unsorted app is ignored', async ({ signedIn: page }) => {
  await page.goto('/time/rules');
  // The name holds the app and not the position, so the locator follows the rule as it moves.
  const down = page.getByRole('button', { name: 'Move down: App org.quay.Keyring' });
  await down.click();
  // It counts at once, without waiting for the first answer.
  await down.click({ force: true });
  // Two presses take the rule from the first place to the third, and two more below bring it back.
  await expect(page.getByText('3. App org.quay.Keyring')).toBeVisible();
  // At the top, the focus stays on the button that is now disabled, and doesn't move to "Move down".
  const up = page.getByRole('button', { name: 'Move up: App org.quay.Keyring' });
  // Pressed by key, because the focus is what the checks below are about.
  await up.press('Enter');
  await up.press('Enter');
  await expect(page.getByText('1. App org.quay.Keyring')).toBeVisible();
  await expect(up).toBeFocused();
  await expect(up).toBeDisabled();
  // If two devices change a rule at once, it keeps both changes.
  await page.getByRole('button', { name: 'Edit: App org.quay.Keyring' }).click();
  // Read and changed while the dialog is open with the older rule in it. The save below changes
  // only the app id, and must not bring back the old title condition.
  const rules = await requestElsewhere<TimeRule[]>(page, 'GET /time/rules');
  const rule = rules.find(({ app_id }) => app_id === 'org.quay.Keyring');
  await requestElsewhere(page, `PATCH /time/rules/${rule?.id}`, { ...rule, title_contains: 'Tax' });
  await page.getByLabel('App id').fill('org.quay.Safe');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('1. App org.quay.Safe and title contains “Tax”')).toBeVisible();
  const ignore = page.getByRole('button', { name: 'Ignore org.quay.Natter' });
  // From here on no fresh list can be loaded, so the app can only vanish because the page itself
  // takes it out.
  await failRequests(page, 'GET /time/**', { status: 500 });
  await ignore.first().click();
  await expect(page.getByText('Could not load rules.')).toBeVisible();
  await expect(ignore).toHaveCount(0);
  await expectAccessible(page);
});

test('an unsorted app is gone at the press, also before the rules are read', async ({
  signedIn: page,
}) => {
  // Never released: for the whole test the page has no rules to which it could add the new one.
  await holdRequests(page, 'GET /time/rules');
  await page.goto('/time/rules');
  const ignore = page.getByRole('button', { name: 'Ignore org.quay.Natter' });
  await ignore.first().click();
  await expect(ignore).toHaveCount(0);
});

test('in a browser the check links to Settings, where a key is shown once', async ({
  signedIn: page,
}) => {
  await page.goto('/time/settings/computer');
  await page.getByRole('button', { name: 'Add another device by key' }).click();
  await page.getByRole('dialog').getByLabel('Name').fill('Work laptop');
  await page.getByRole('button', { name: 'Create key' }).click();
  await expect(page.getByLabel('Device key')).toHaveText(/^[\w-]{43}$/);
  await page.getByRole('button', { name: 'Done' }).click();
  const row = page.getByRole('listitem').filter({ hasText: 'Work laptop' });
  await row.getByRole('button', { name: 'Revoke' }).click();
  // The row has a button of this name too. The one that confirms comes last in the document.
  await page.getByRole('button', { name: 'Revoke' }).last().click();
  await expect(row).toContainText('Revoked');
  await expectAccessible(page);
});

test('Home starts and stops a timer, and shows the week’s apps', async ({ signedIn: page }) => {
  await page.goto('/');
  await page.getByRole('button', { name: 'Start a timer' }).click();
  const form = page.getByRole('form', { name: 'Start a timer' });
  // The form opens further down on Home, or may do so, and has to be brought into view.
  await expect(form).toBeInViewport();
  await form.getByLabel('Category').selectOption('Work › Mail');
  await form.getByRole('button', { name: 'Start' }).click();
  await expect(page.getByRole('list', { name: 'Apps by time' }).getByRole('listitem')).toHaveCount(
    5,
  );
  await page.getByRole('button', { name: 'Stop', exact: true }).click();
  await expect(page.getByText('No timer running.')).toBeVisible();
});

test('what stays open during a flight has the times of the new zone', async ({
  signedIn,
  browser,
  baseURL,
}) => {
  // In a context with a zone of its own, none can be set.
  const context = await browser.newContext({
    baseURL,
    storageState: await signedIn.context().storageState(),
    timezoneId: undefined as never,
  });
  // The new context took over the stored tokens, so its page is signed in too.
  const page = await context.newPage();
  // The fixed clock belongs to the other page. Without this, the new one would run on the real
  // date.
  await page.clock.setFixedTime(await signedIn.evaluate(() => Date.now()));
  const device = await context.newCDPSession(page);
  // Changes the zone under an open page, as a flight does. The empty id lifts the zone in force
  // before the next is set, and the event gives the page its cue to look again, as no reload
  // follows.
  const flyTo = async (timezoneId: string) => {
    await device.send('Emulation.setTimezoneOverride', { timezoneId: '' });
    await device.send('Emulation.setTimezoneOverride', { timezoneId });
    await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  };
  const bench = '/exercise/exercises/e8e4c15e-0000-4000-8000-000000000001';
  // Berlin is one hour ahead of UTC in March and Kiritimati 14, so 07:00 becomes 20:00, and the
  // evening of one day the next day. Honolulu is 10 hours behind UTC, 11 behind Berlin, which
  // turns a morning into the day before.
  for (const [path, before, zone, after] of [
    ['/time/day', '07:00 – 07:35', 'Pacific/Kiritimati', '20:00 – 20:35'],
    [bench, 'March 4, 2026', 'Pacific/Kiritimati', 'March 5, 2026'],
    ['/health/body', '76 kgMarch 8, 2026', 'Pacific/Honolulu', '76 kgMarch 7, 2026'],
  ] as const) {
    // The round before ended in another zone, so each page is first loaded in Berlin.
    await flyTo('Europe/Berlin');
    await page.goto(path);
    await expect(page.getByRole('main')).toContainText(before);
    await flyTo(zone);
    await expect(page.getByRole('main')).toContainText(after);
  }
  // The test opened this context itself, so it also has to close it.
  await context.close();
});
