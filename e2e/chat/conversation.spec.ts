/*
 * Drives the chat screens in a real browser, from the first message to long histories, reloads,
 * second tabs and scheduled replies. Most tests lay their holds or failures on the network or the
 * server clock first, act as the user, check the state in between, and then call the function that
 * the hold returned to let things go on. That order matters: a hold laid after the click could
 * come too late. What the server has stored is asked for with `requestElsewhere` and `chatNamed`,
 * apart from what the page shows. Scroll tests compare positions in px before and after a late
 * change.
 */
import type { Page } from '@playwright/test';
import type { ChatMessage } from '#/apps/chat/records.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { boxOf, chatNamed, cutReplies, logOf, openChat, repliesOf, say } from './talking.ts';

const messages = '/ai/chat/sessions/*/messages';
const thinking = (page: Page) => page.getByRole('region', { name: 'Thinking so far' });

/** In px, below the top of the view. */
async function topOfLastReply(page: Page): Promise<number> {
  // Both boxes are measured from the browser's viewport, so their difference doesn't depend on
  // where the view stands: a reply at 84 in a view at 64 gives 20. A reply that begins above the
  // view gives a negative number.
  const view = page.getByRole('region', { name: 'Conversation messages' });
  // The boxes are read one after the other, and one that isn't visible is null and counts as 0
  // below. A single reading can therefore be off while the page is still moving, which is why
  // callers poll.
  const [reply, log] = [await repliesOf(page).last().boundingBox(), await view.boundingBox()];
  return Math.round((reply?.y ?? 0) - (log?.y ?? 0));
}

// Follows one message through three stages: its chat being created, its reply running live, and
// the stored reply taking the live one's place.
test('a new chat gets a reply, and links to the record that it saved @everywhere', async ({
  signedIn: page,
  serverClock,
}) => {
  await page.goto('/chat');
  await expect(page.getByRole('heading', { name: 'Good morning, Jonna' })).toBeVisible();
  await expectAccessible(page);
  // Held before anything is sent, so that the reply can't be over before its thinking has been
  // looked at.
  const release = serverClock.hold(3);
  const create = await holdAnswers(page, 'POST /ai/chat/sessions');
  await say(page, 'I spent 12.50 on tulips');
  // A handle keeps hold of this one DOM node, where a locator would look the log up again. It is
  // taken while the chat's creation is still unanswered.
  const log = await logOf(page).elementHandle();
  create();
  await expect(page).toHaveURL(/\/chat\/[\da-f-]{36}$/);
  await expect(thinking(page)).toContainText('An expense of 12.50');
  // If the log had been built anew when the chat got its id, the old node would be detached and
  // this would be false. A log that was never found gives undefined, which fails too.
  expect(await log?.evaluate((element) => element.isConnected)).toBe(true);
  await expectAccessible(page);

  // The stored reply is slow to load: the live one stays in the meantime.
  const answer = await holdRequests(page, `GET ${messages}`);
  release();
  await expect(page.getByRole('button', { name: 'Stop' })).toBeHidden();
  await expect(page.getByRole('region', { name: 'Reply so far' })).toContainText('A script wrote');
  await expect(logOf(page).getByRole('alert')).toBeHidden();
  answer();
  await expect(repliesOf(page)).toContainText('I recorded 12.50 EUR');
  // The message was shown before the server had it, and is now also among the loaded ones. It must
  // not stand there twice.
  await expect(page.getByRole('article', { name: 'Your message' })).toHaveCount(1);
  await expect(page.getByRole('list', { name: 'Reply progress' })).toBeHidden();
  // The page may report the chat as read a moment after showing the reply, so the record is asked
  // for until it says so.
  await expect
    .poll(() => chatNamed(page, 'I spent 12.50 on tulips'))
    .toMatchObject({ unread: false });

  await page
    .getByRole('list', { name: 'Changes' })
    .getByRole('link', { name: 'Tulips added' })
    .click();
  await expect(page).toHaveURL('/wallet');
  await expect(page.getByText('Tulips', { exact: true })).toBeVisible();
});

test('a starter is sent once, continues after a reload, and can be stopped', async ({
  newcomer: page,
  serverClock,
  timers,
}) => {
  await page.goto('/chat');
  const starter = page.getByRole('button', { name: 'Plan my week' });
  await starter.waitFor();
  // The returned function is dropped on purpose: the reply stays at its thinking through the
  // reload, until "Stop" ends it.
  serverClock.hold(3);
  await timers.hold();
  // Two quick clicks stand for an impatient user. The second must not create another chat, which
  // the count at the end checks.
  await starter.dblclick();
  await expect(page.getByRole('status', { name: 'Starting conversation' })).toContainText(
    'a workable week',
  );
  await timers.release();
  await expect(thinking(page)).toContainText('A plan needs');

  // The reload wipes what the page had in memory, so the thinking shown next has to be fetched
  // again.
  await page.reload();
  await expect(thinking(page)).toContainText('A plan needs');
  await expect(page.getByRole('article', { name: 'Your message' })).toHaveCount(1);
  await page.getByRole('button', { name: 'Stop' }).click();
  await expect(page.getByText('Reply stopped')).toBeVisible();
  await repliesOf(page)
    .getByRole('button', { name: /^Thought/ })
    .click();
  // A name given as a string matches any part of the accessible name, so without `exact` this
  // would fit "Thinking so far" as well.
  await expect(page.getByRole('region', { name: 'Thinking', exact: true })).toContainText(
    'A plan needs',
  );
  // Counts the chats on the server, not in the page. The newcomer starts with none, so a second
  // click that got through would make this 2.
  expect(await requestElsewhere(page, '/ai/chat/sessions')).toHaveLength(1);
});

test('a user can leave a chat while it is created or answered, and stays where they went', async ({
  signedIn: page,
}) => {
  await page.goto('/chat');
  // Keeps the page without its new chat's id until the user has gone to Home.
  const create = await holdAnswers(page, 'POST /ai/chat/sessions');
  await say(page, 'Help me decide');
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await expect(page).toHaveURL('/');
  create();
  // The whole block is run again until it passes, as the chat may not be answered yet at the first
  // look.
  await expect(async () => {
    expect(await chatNamed(page, 'Help me decide')).toMatchObject({
      status: 'waiting',
      unread: true,
    });
  }).toPass();
  // Checked a second time, now that the creation has been answered: a late answer must not pull
  // the user back into the chat.
  await expect(page).toHaveURL('/');

  // Goes by the link instead of loading the address, and waits for the suggestions, so that the
  // next message can't be typed into the chat being left.
  const openNewChat = async () => {
    await page.getByRole('link', { name: 'New chat' }).first().click();
    await page.getByRole('list', { name: 'Suggestions' }).waitFor();
  };
  await openNewChat();
  await say(page, 'Take your time');
  // The first reply is known to be running before the user leaves it, so "Hello" is answered in
  // another chat while this one is still at work.
  await expect(logOf(page).getByText('Running a command')).toBeVisible();
  await openNewChat();
  await say(page, 'Hello');
  await expect(repliesOf(page)).toContainText('These are the things I can do');
});

// Makes two tests, one for each way of losing the connection. `as const` keeps the two words as
// literal types instead of plain strings.
for (const how of ['breaks', 'dies'] as const) {
  test(`a reply whose connection ${how} is followed to its end`, async ({
    signedIn: page,
    serverClock,
  }) => {
    await cutReplies(page, how);
    await page.goto('/chat');
    // The rest of the reply is kept back until the chat has its address, so the page has to pick
    // it up over a new connection.
    const release = serverClock.hold(3);
    await say(page, 'Help me decide');
    await expect(page).toHaveURL(/\/chat\/[\da-f-]{36}$/);
    release();
    await expect(repliesOf(page)).toContainText('Which of the three rows');
    await expect(logOf(page).getByRole('alert')).toBeHidden();
  });
}

test("a message being sent isn't lost by a reload, or while another screen is open", async ({
  signedIn: page,
}) => {
  const id = await openChat(page, 'When to go to Lisbon');
  // The message stays on its way while the page is reloaded. The box is already empty by then, so
  // its text has to be kept somewhere that outlives the page.
  const goOn = await holdRequests(page, `POST ${messages}`);
  await say(page, 'A long thought');
  await expect(boxOf(page)).toHaveValue('');
  await page.reload();
  goOn();
  await expect(boxOf(page)).toHaveValue('A long thought');

  const mend = await failRequests(page, `POST ${messages}`, { status: 500 });
  // The page asks this to find out what became of a message. Holding the answer puts off the
  // verdict until the user is on another screen, where the notice has to appear.
  const fail = await holdAnswers(page, 'GET /ai/chat/sessions/*/waiting');
  await boxOf(page).press('Enter');
  await expect(boxOf(page)).toHaveValue('');
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  fail();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Your message wasn’t sent.');
  // Lifted before "Retry" is pressed, or the second attempt would meet the same 500.
  mend();
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(notice).toBeHidden();
  await page.goto(`/chat/${id}`);
  // One reply that the chat already had, and one to the message that was retried.
  await expect(repliesOf(page)).toHaveCount(2);
  await expect(boxOf(page)).toHaveValue('');
});

test('a message that has arrived is not in the box after a reload, above what is typed next', async ({
  signedIn: page,
}) => {
  const id = await openChat(page, 'When to go to Lisbon');
  // Gives the texts of the user's messages as the server has them, in its order.
  const said = async () => {
    const path = `/ai/chat/sessions/${id}/messages` as const;
    const stored = await requestElsewhere<ChatMessage[]>(page, path);
    return stored.filter(({ role }) => role === 'user').map(({ content }) => content);
  };
  await expect(repliesOf(page)).toHaveCount(1);
  await loseAnswers(page, `POST ${messages}`);
  // The page is still looking for it.
  await holdRequests(page, 'GET /ai/chat/sessions/*/waiting');
  // Waiting starts before the message is sent, so that a failure that comes at once isn't missed.
  const lost = page.waitForEvent('requestfailed', (request) => request.method() === 'POST');
  await say(page, 'Hello');
  await lost;
  // Now neither the waiting list nor the stored messages can tell the reloaded page that "Hello"
  // has arrived, while the user already types.
  await holdRequests(page, `GET ${messages}`);
  await page.reload();
  // Typed key by key with pauses, unlike `fill`, so that a text put back into the box meanwhile
  // would get mixed up with it.
  await boxOf(page).pressSequentially('And by train?', { delay: 50 });
  await page.keyboard.press('Enter');
  // `slice(1)` leaves out the question that the chat began with. The exact list rules out a
  // "Hello" sent twice, and one joined with the next message.
  await expect.poll(async () => (await said()).slice(1)).toEqual(['Hello', 'And by train?']);
});

test('an unsent message belongs to its tab, also after a reload, and outlives it', async ({
  signedIn: page,
}) => {
  const id = await openChat(page, 'When to go to Lisbon');
  // Waits for the chat to be loaded, because nothing can be fetched after the next step.
  await expect(repliesOf(page)).toHaveCount(1);
  // The line is dead, also for what is sent while the tab is closed.
  await page.evaluate(() => {
    // A promise that never settles gives the page neither an answer nor an error. The replacement
    // lives in this document alone, so the reload brings the real `fetch` back.
    window.fetch = () => new Promise(() => {});
  });
  await say(page, 'And by train?');
  // A page of the same context shares its storage, as a second tab of the same browser does.
  const other = await page.context().newPage();
  await other.goto('/chat');
  await boxOf(other).waitFor();
  await page.reload();
  await expect(boxOf(page)).toHaveValue('And by train?');
  await other.goto(`/chat/${id}`);
  await expect(repliesOf(other)).toHaveCount(1);
  // While the first tab is open, the message is that tab's alone, even with the same chat open
  // here.
  await expect(boxOf(other)).toHaveValue('');
  await page.close();
  // The closed tab leaves its message to the one that remains, which takes it over without a
  // reload.
  await expect(boxOf(other)).toHaveValue('And by train?');
});

test('a message that is being answered after all leaves its box again', async ({
  signedIn: page,
}) => {
  await openChat(page, 'When to go to Lisbon');
  await expect(repliesOf(page)).toHaveCount(1);
  const readMessages = await failRequests(page, `GET ${messages}`);
  const reconnect = await failRequests(page, '/ai/chat/**');
  // Playwright asks the route added last first, so this one sees the POST before the wider failure
  // above can take it. `fallback` hands a GET on to the earlier routes.
  await page.route(`**/api/v1${messages}`, (route) => {
    if (route.request().method() === 'GET') return route.fallback();
    // It arrives, but the line breaks before its reply begins.
    route.fetch().catch(() => {});
    // The fetch isn't awaited: the server goes on with the message while the page sees its request
    // fail.
    return route.abort();
  });
  await say(page, 'Take your time');
  await expect(boxOf(page)).toHaveValue('Take your time');
  // Reading the messages still fails after this, so the page gets to show the running reply before
  // it can load the stored messages.
  reconnect();
  await expect(page.getByText('Running a command')).toBeVisible();
  readMessages();
  await expect(boxOf(page)).toHaveValue('');
});

test('a new chat keeps open dialogs and sent messages while it gets its id @phone', async ({
  signedIn: page,
}) => {
  // Both messages are sent before the chat has an id, so the second has to wait for the first
  // one's chat.
  const create = await holdRequests(page, 'POST /ai/chat/sessions');
  await page.goto('/chat');
  await say(page, 'Take your time');
  await say(page, 'And a second one');
  await page.getByRole('button', { name: 'Attach files' }).tap();
  const sheet = page.getByRole('dialog');
  await expect(sheet).toBeVisible();
  create();
  // An open dialog hides the rest of the page from the accessibility tree, and roles are looked up
  // there. `includeHidden` finds the message behind the sheet.
  await expect(
    page.getByRole('article', { name: 'Waiting message', includeHidden: true }),
  ).toContainText('And a second one');
  await expect(sheet).toBeVisible();
});

test('messages after the first one go to the same chat, even if another is open', async ({
  signedIn: page,
}) => {
  const create = await holdRequests(page, 'POST /ai/chat/sessions');
  const other = await chatNamed(page, 'When to go to Lisbon');
  await page.goto('/chat');
  await say(page, 'Take your time');
  await say(page, 'And a second one');
  await page
    .getByRole('link', { name: /^When to go to Lisbon/ })
    .first()
    .click();
  await expect(page).toHaveURL(`/chat/${other.id}`);
  await expect(logOf(page)).toContainText('Late September');
  // The chat gets its id while another one is on screen, so the second message can't simply go to
  // the chat that is open.
  create();
  await expect(async () => {
    const { id } = await chatNamed(page, 'Take your time');
    const waiting = await requestElsewhere(page, `/ai/chat/sessions/${id}/waiting`);
    // `toMatchObject` wants arrays of equal length, so this also says that no other message is
    // waiting.
    expect(waiting).toMatchObject({ messages: [{ content: 'And a second one' }] });
  }).toPass();
  await expect(logOf(page)).not.toContainText('And a second one');
});

test('a reader who has scrolled up a little stays at the same line when the reply is finished', async ({
  signedIn: page,
  serverClock,
}) => {
  // So low a view makes even a short reply overflow, which leaves something to scroll.
  await page.setViewportSize({ width: 1280, height: 320 });
  await page.goto('/chat');
  const release = serverClock.hold(50);
  await say(page, 'Hello');
  const words = logOf(page).getByText('These are the things I can do here');
  await words.waitFor();
  // The wheel acts on whatever is under the pointer, so the pointer has to be over the log first.
  await logOf(page).hover();
  await page.mouse.wheel(0, -40);
  // The wheel call returns before the page has scrolled. This button shows that the page has
  // noticed the reader leaving the end, so the position can be measured.
  await page.getByRole('button', { name: 'Jump to latest' }).waitFor();
  const before = await words.boundingBox();
  release();
  await expect(repliesOf(page)).toBeVisible();
  // With 0 digits, the two may differ by less than half a px.
  expect((await words.boundingBox())?.y).toBeCloseTo(before?.y ?? 0, 0);
});

test('the last words of a reply stay on view when its cards come below them @everywhere', async ({
  signedIn: page,
  serverClock,
}) => {
  await page.goto('/chat');
  const release = serverClock.hold(3);
  await say(page, 'What am I shopping for?');
  const words = logOf(page).getByText('These are the things');
  await words.waitFor();
  release();
  await expect(repliesOf(page)).toBeVisible();
  // Cards that are still loading could push the words away later. Looking before the network is
  // quiet would pass too early.
  await page.waitForLoadState('networkidle');
  await expect(words).toBeInViewport();
});

test('a message that waited for a reply with cards comes into view with its own reply @everywhere', async ({
  signedIn: page,
  serverClock,
}) => {
  await page.goto('/chat');
  const release = serverClock.hold(3);
  await say(page, 'What am I shopping for?');
  // The first reply must have begun, so that the next message has to wait instead of being
  // answered at once.
  await page.getByRole('region', { name: 'Reply so far' }).waitFor();
  await say(page, 'Take your time');
  await page.getByRole('article', { name: 'Waiting message' }).waitFor();
  release();
  await expect(repliesOf(page)).toHaveCount(1);
  await page.waitForLoadState('networkidle');
  await expect(logOf(page).getByText('Take your time')).toBeInViewport();
});

test("a conversation that can't be loaded shows an error, and is retried", async ({
  signedIn: page,
}) => {
  const mend = await failRequests(page, `GET ${messages}`, { status: 500 });
  await openChat(page, 'How many boxes');
  const alert = page.getByRole('alert').filter({ hasText: 'Could not load this conversation.' });
  await expect(alert).toContainText('The chat service returned an error (500).');
  // A conversation that failed to load must not pass for an empty new chat.
  await expect(page.getByRole('list', { name: 'Suggestions' })).toBeHidden();
  const go = await holdRequests(page, `GET ${messages}`);
  await alert.getByRole('button', { name: 'Try again' }).click();
  // The failure is lifted before the held request is let go, so that the retry gets a real answer.
  mend();
  go();
  await expect(repliesOf(page)).toContainText('twenty');
});

test('a reply that ends while the page is hidden is announced once', async ({
  signedIn: page,
  moveClocks,
}) => {
  const shown: unknown[] = [];
  // Makes `noteShown` a function of the page that runs here, so the titles gather in `shown`
  // outside the page.
  await page.exposeFunction('noteShown', (title: string) => shown.push(title));
  // Runs before the page's own scripts, so they find this class in place of the browser's. Its
  // permission is already granted, and creating one just reports the title.
  await page.addInitScript(`window.Notification = class {
    static permission = 'granted';
    static async requestPermission() {}
    constructor(title) { noteShown(title); }
  }`);
  const hide = (hidden: boolean) =>
    page.evaluate(
      (value) => {
        // `visibilityState` can't be assigned, so a property of the document itself covers it. It
        // must be configurable, or the second call couldn't define it again.
        Object.defineProperty(document, 'visibilityState', { value, configurable: true });
        document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
      },
      hidden ? 'hidden' : 'visible',
    );
  const running = logOf(page).getByText('Running a command');

  // One that this device only observes, then one of its own.
  await openChat(page, 'A room in Alfama');
  // In round 1 the running reply becomes the first and `shown` holds one title; "Take your time"
  // then starts the reply of round 2, which makes it two.
  for (const count of [1, 2]) {
    await expect(running).toBeVisible();
    await hide(true);
    // The reply runs until the clocks have moved by two minutes; 130 seconds is just past those
    // 120.
    await moveClocks(130);
    await expect(repliesOf(page)).toHaveCount(count);
    await expect.poll(() => shown).toEqual(Array(count).fill('Reply ready'));
    await hide(false);
    await say(page, count === 1 ? 'Take your time' : 'Thank you');
  }
  await expect(repliesOf(page)).toHaveCount(3);
  // "Thank you" was answered while the page was visible, so the third reply adds no notification.
  expect(shown).toHaveLength(2);
});

test('a long chat opens at its last reply or its anchor, and links back to the end @everywhere', async ({
  signedIn: page,
}) => {
  // One message a minute, the even ones from the user: `m398` is the last question, `m399` the
  // last reply, and `m101` a reply far up.
  const history = Array.from({ length: 400 }, (_, at) => ({
    id: `m${at}`,
    role: at % 2 ? 'assistant' : 'user',
    content: `Line ${at}.`,
    created_at: new Date(Date.UTC(2026, 0, 1, 0, at)).toISOString(),
  }));
  // With status 200 this doesn't fail anything: it answers the reading of messages with the
  // made-up history.
  await failRequests(page, `GET ${messages}`, { status: 200, json: { data: history } });
  const line = (at: number) => logOf(page).getByText(`Line ${at}.`, { exact: true });
  const jump = page.getByRole('button', { name: 'Jump to latest' });
  const view = page.getByRole('region', { name: 'Conversation messages' });

  const id = await openChat(page, 'How many boxes');
  await expect(line(380)).toBeAttached();
  await expect(line(399)).toBeInViewport();
  // The question just before the last reply is out of sight, as the chat opens at the reply
  // itself.
  await expect(line(398)).not.toBeInViewport();
  await expect(jump).toBeHidden();
  await expect(async () => {
    await view.evaluate((element) => element.scrollBy(0, -600));
    await expect(line(330)).toBeAttached({ timeout: 100 });
  }).toPass({ intervals: [0] });
  await jump.click();
  await expect(line(399)).toBeInViewport();
  await expect(jump).toBeHidden();

  // A change of the hash alone would only move within the open page. `?again` makes it another
  // address, so the chat is really loaded anew at its anchor.
  await page.goto(`/chat/${id}?again#message-m101`);
  await expect(line(85)).toBeAttached();
  await expect(line(101)).toBeInViewport();
  await jump.click();
  await expect(line(399)).toBeInViewport();
});

test('a chat opens where its last reply begins, whatever else comes late @everywhere', async ({
  signedIn: page,
}) => {
  // Both parts are held back, so the chat is first laid out without them.
  const late = [
    await holdRequests(page, 'GET /ai/chat/sessions/*/follow-up'),
    await holdRequests(page, 'GET /ai/chat/sessions/*/events'),
  ];
  await openChat(page, 'Which bicycle for the quay');
  await expect.poll(() => topOfLastReply(page)).toBe(20);
  for (const show of late) show();
  // Both late parts must be there before measuring again, or the old position would pass before
  // anything could shift it.
  await expect(page.getByRole('button', { name: 'Edit schedule' })).toBeAttached();
  await expect(logOf(page)).toContainText('Follow-up updated');
  await expect.poll(() => topOfLastReply(page)).toBe(20);
});

test('a reply that has just ended stays in place when its stored copy is loaded', async ({
  signedIn: page,
}) => {
  await openChat(page, 'When to go to Lisbon');
  await expect(repliesOf(page)).toHaveCount(1);
  // Laid once the first reply is loaded, so it is the stored copy of the next one that stays away.
  const load = await holdRequests(page, `GET ${messages}`);
  await say(page, 'Hello');
  const live = page.getByRole('region', { name: 'Reply so far' });
  await expect(live).toContainText('These are the things I can do here');
  await expect(page.getByRole('button', { name: 'Stop' })).toBeHidden();
  await page.getByRole('link', { name: 'New chat' }).first().click();
  await page.getByRole('list', { name: 'Suggestions' }).waitFor();
  // Coming back, the page still has the live reply to show, as its stored copy hasn't been loaded.
  await page.goBack();
  await live.waitFor();
  load();
  await expect(repliesOf(page)).toHaveCount(2);
  await expect.poll(() => topOfLastReply(page)).toBe(20);
});

/** Has the chat's follow-up run as soon as no other chat is working. */
async function runFollowUp(page: Page, id: string): Promise<void> {
  const followUp = `/ai/chat/sessions/${id}/follow-up` as const;
  // An action names the revision it was meant for, so the current one has to be read just before.
  const { revision } = await requestElsewhere<{ revision: number }>(page, followUp);
  const retry = { action: 'retry', expected_revision: revision };
  await requestElsewhere(page, `POST ${followUp}/actions`, retry);
  // The queued line takes room in the log. Waiting for it here lets callers measure positions
  // afterwards.
  await expect(logOf(page)).toContainText('Follow-up retry queued');
}

// The text also steers the test: the second contains "message", so that reader first sends one and
// waits for its reply.
for (const reader of ['has just opened the chat', 'has read the reply to a message']) {
  test(`a scheduled reply moves nothing for who ${reader} @everywhere`, async ({
    signedIn: page,
    moveClocks,
  }) => {
    const id = await openChat(page, 'Which bicycle for the quay');
    await expect(page.getByRole('button', { name: 'Edit schedule' })).toBeAttached();
    // The events stand above the last reply too.
    await expect(logOf(page)).toContainText('Follow-up updated');
    if (reader.includes('message')) {
      await say(page, 'Hello');
      await expect(logOf(page)).toContainText('These are the things I can do here');
      await expect(page.getByRole('button', { name: 'Stop' })).toBeHidden();
    }
    const replies = await repliesOf(page).count();
    // Bound to its index, not to `last()`, which would point at the new reply once that arrives.
    const read = repliesOf(page).nth(replies - 1);
    await runFollowUp(page, id);
    const before = await read.boundingBox();
    await moveClocks(130);
    await expect(repliesOf(page)).toHaveCount(replies + 1);
    await expect(page.getByRole('button', { name: 'Stop' })).toBeHidden();
    // A reply that goes from 300 to 260 has moved by -40: within the 100 allowed after a message,
    // but too much for who has just opened the chat, where it must stay under 1.
    const moved = ((await read.boundingBox())?.y ?? 0) - (before?.y ?? 0);
    // At the log's end, the follow-up tells how the run went: in a line more or less.
    expect(Math.abs(moved)).toBeLessThan(reader.includes('message') ? 100 : 1);
  });
}

test('who has gone to the end of a scheduled reply is taken along to its last words', async ({
  signedIn: page,
  serverClock,
}) => {
  await page.setViewportSize({ width: 1280, height: 500 });
  const id = await openChat(page, 'Which bicycle for the quay');
  await expect(page.getByRole('button', { name: 'Edit schedule' })).toBeAttached();
  await runFollowUp(page, id);
  const replies = await repliesOf(page).count();
  // Held before the other chat is stopped, since the queued run starts as soon as that one is out
  // of the way.
  const release = serverClock.hold(6);
  const { id: working } = await chatNamed(page, 'A room in Alfama');
  await requestElsewhere(page, `POST /ai/chat/sessions/${working}/abort`);
  await expect(page.getByRole('button', { name: 'Stop' })).toBeVisible();
  const view = page.getByRole('region', { name: 'Conversation messages' });
  // How many px are left below the view: 2000 high, 400 of it visible and scrolled to 1520 leaves
  // 80.
  const left = () => view.evaluate((log) => log.scrollHeight - log.clientHeight - log.scrollTop);
  expect(await left()).toBeGreaterThan(80);
  await view.evaluate((log) => log.scrollTo(0, log.scrollHeight));
  // Hidden once the page counts the reader as being at the end. Releasing earlier could add words
  // before it knows.
  await expect(page.getByRole('button', { name: 'Jump to latest' })).toBeHidden();
  release();
  await expect(repliesOf(page)).toHaveCount(replies + 1);
  // Allows for a scroll position that isn't a whole number of px.
  await expect.poll(left).toBeLessThan(2);
});

test('search passes a question to a new chat, also while the last one is being created', async ({
  signedIn: page,
}) => {
  await page.goto('/search');
  await page.getByRole('combobox').fill('tides in May');
  await page.getByRole('option', { name: /Ask Ostrel “tides in May”/ }).click();
  await expect(boxOf(page)).toHaveValue('tides in May');

  // Never let go, so the chat for "Hello" is still being created when the second question comes.
  await holdRequests(page, 'POST /ai/chat/sessions');
  await say(page, 'Hello');
  await page.keyboard.press('Control+k');
  await page.getByRole('combobox').fill('and in June');
  await page.getByRole('option', { name: /Ask Ostrel/ }).click();
  await expect(boxOf(page)).toHaveValue('and in June');
  // The suggestions show that this is a fresh chat, and not the one that "Hello" was sent to.
  await expect(page.getByRole('list', { name: 'Suggestions' })).toBeVisible();
});

test('the greeting offers open chats: six to pick up, or twelve on a phone @everywhere', async ({
  signedIn: page,
  isMobile,
}) => {
  await page.goto('/chat');
  const offered = page.getByRole('region', { name: isMobile ? 'Your chats' : 'Pick up' });
  await expect(offered.getByRole('link')).toHaveCount(isMobile ? 12 : 6);
  await offered.getByRole('link', { name: /When to go to Lisbon/ }).click();
  await expect(repliesOf(page)).toContainText('Late September.');
  // Opening the chat marks it as read on the server, which may come after the reply is shown.
  await expect.poll(() => chatNamed(page, 'When to go to Lisbon')).toMatchObject({ unread: false });
});
