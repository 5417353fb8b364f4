/*
 * Checks that text begun in a form outlives a reload, a day's pause, a detour or a failed save,
 * and that each save ends in exactly the records it should. A test opens a form, types, disturbs
 * the page, its clock or its network, and then looks at the fields again. Disturbances are set up
 * before the press that they are to catch, and each helper for them hands back a function that
 * ends it. Where the screen can't prove what was stored, requestElsewhere reads the records
 * themselves. Locators are looked up anew at each use, so one declared at the top of a test still
 * works after the page has loaded again.
 */
import type { Locator, Page } from '@playwright/test';
import type { Ingredient } from '#/apps/kitchen/catalog/records.ts';
import type { WalletAccount, WalletTransaction } from '#/apps/wallet/records.ts';
import { sampleThingId } from '#server/shopping/sample.ts';
import { failRequests, holdRequests, loseAnswers, requestElsewhere } from './requests.ts';
import { expect, test } from './test.ts';

/**
 * Matches the whole name, and its case. "Add" in the Wallet form would otherwise also find longer
 * names that contain it, and a press fails as soon as its locator finds more than one element.
 */
const button = (page: Page | Locator, name: string) =>
  page.getByRole('button', { name, exact: true });

/**
 * One form of the table below, with the way to it and the one field that the test fills.
 */
interface Begun {
  path: string;
  /** What to press there first, one after the other. */
  open?: (string | RegExp)[];
  /** What is typed into it. */
  field: string;
  /**
   * Has to differ from what the field holds at first, or a kept text would look the same as a
   * fresh form.
   */
  text: string;
  /** What nobody touched, as a new form has it on the next day. */
  untouched?: [label: string, value: RegExp];
}

const headache = '/symptoms/5a3b1e00-0000-4000-8000-000000000510';

/**
 * The clock starts on 9 March 2026 and the test moves it by a day, so a date that is worked out
 * anew reads 10 March, while one that was kept with the typed text would still read 9 March. The
 * target date lies 90 days ahead: from 10 March, 21 days to the end of March, 30 in April, 31 in
 * May and 8 in June give 8 June. Plain strings in "open" also find names that merely contain them;
 * the anchored expressions are for names where that would be too loose.
 */
const forms: Begun[] = [
  { path: '/wallet', field: 'Description', text: 'Half', untouched: ['Date', /^2026-03-10$/] },
  {
    path: '/health/body?log=1',
    field: 'Notes',
    text: 'After the run',
    untouched: ['Measured at', /^2026-03-10T/],
  },
  {
    path: '/health/body',
    open: ['Abandon goal', 'Set a goal'],
    field: 'Target weight (kg)',
    text: '70',
    untouched: ['Target date', /^2026-06-08$/],
  },
  {
    path: '/medicine?medicine=new',
    field: 'Name',
    text: 'Ibup',
    untouched: ['Starts', /^2026-03-10$/],
  },
  {
    path: '/grocery/inventory',
    open: ['Use Butter'],
    field: 'Note',
    text: 'For the cake',
    untouched: ['Amount used (g)', /^$/],
  },
  {
    path: '/watch/harbour-lights',
    open: [/^History/, 'Log a viewing'],
    field: 'Viewing note (optional)',
    text: 'On the sofa',
    untouched: ['Watched on', /^2026-03-10$/],
  },
  { path: '/watch/harbour-lights', open: [/^Label$/], field: 'New label', text: 'Rain' },
  { path: headache, field: 'Something else', text: 'Ginger tea' },
  { path: '/water/coffee?date=2026-03-09', field: 'Add coffee at', text: '14:30' },
  { path: '/issues/FLAT-7', field: 'Comment', text: 'Two offers' },
  { path: '/jobs/looking-for', open: ['Add a rule'], field: 'Rule name', text: 'Night shifts' },
  { path: '/journal', field: "What's on your mind?", text: 'Fog again' },
  { path: '/profile', open: [/^Change$/], field: 'New email', text: 'jonna@harbour.example' },
];

for (const { path, open = [], field, text, untouched } of forms) {
  // Field and path are both in the title because Playwright wants titles in a file to be unique,
  // and a path can have more than one row, as harbour-lights does.
  test(`what was typed into ${field} on ${path} is there a day later, until "Cancel"`, async ({
    signedIn: page,
    moveClocks,
  }) => {
    // Runs three times in a test and has to cope with a page that its earlier runs have changed.
    // On the first visit to the goal form it presses "Abandon goal" and then "Set a goal"; on the
    // next the goal is already gone, so it passes over the first step and presses only the second.
    const openForm = async () => {
      await page.goto(path);
      const typed = page.getByLabel(field, { exact: true });
      for (const name of open) {
        const step = page.getByRole('button', { name }).or(page.getByRole('tab', { name })).first();
        // isVisible answers at once and doesn't wait, so the page must have settled before it is
        // asked. Either the step itself or the last step shows that; waiting for the step alone
        // would hang on one that is rightly gone.
        await expect(
          step.or(page.getByRole('button', { name: open.at(-1) })).first(),
        ).toBeVisible();
        if (await step.isVisible()) await step.click();
      }
      return typed;
    };
    const typed = await openForm();
    // Read before anything is typed, since a form needn't start out empty. "Cancel" has to bring
    // back exactly this value.
    const atFirst = await typed.inputValue();
    await typed.fill(text);
    await moveClocks(24 * 3600);
    await openForm();
    await expect(typed).toHaveValue(text);
    // Only what was typed is kept. A field that nobody touched must follow the new day, or a form
    // begun yesterday would quietly record yesterday's date.
    if (untouched)
      await expect(page.getByLabel(untouched[0], { exact: true })).toHaveValue(untouched[1]);
    // The last visit tells whether "Cancel" really dropped the kept text or just closed the form
    // over it.
    await button(page, 'Cancel').click();
    await openForm();
    await expect(typed).toHaveValue(atFirst);
  });
}

for (const [path, field, sends] of [
  ['/issues/FLAT-11', 'Comment', 'Add comment'],
  ['/journal', "What's on your mind?", 'Save'],
  ['/health/body?log=1', 'Notes', 'Save measurement'],
] as const) {
  test(`from a long text, Tab leads to “${sends}” first, and not to "Cancel"`, async ({
    signedIn: page,
  }) => {
    await page.goto(path);
    const box = page.getByRole('textbox', { name: field, exact: true });
    await box.fill('The office is open on Tuesdays.');
    await box.press('Tab');
    // Checked before Enter is pressed, because Enter goes to whatever has the focus: on "Cancel"
    // it would discard the text instead of saving it.
    await expect(button(page, sends)).toBeFocused();
    await page.keyboard.press('Enter');
    await expect(page.getByRole('main')).toContainText('The office is open on Tuesdays.');
  });
}

test('a long text outlives Tab and Enter in a form that cannot be saved yet', async ({
  signedIn: page,
}) => {
  await page.goto('/health/body?log=1');
  // The unit makes this no number, so the form can't be saved. Its button must take the focus all
  // the same: Tab would skip a disabled one, and Enter would then press whatever comes next.
  await page.getByLabel('Weight (kg)').fill('82.5 kg');
  const notes = page.getByLabel('Notes');
  await notes.fill('After breakfast');
  await notes.press('Tab');
  await expect(button(page, 'Save measurement')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(notes).toHaveValue('After breakfast');
});

test('a title that was begun by hand is there again in its category', async ({
  signedIn: page,
}) => {
  const name = page.getByLabel('Title name');
  await page.goto('/watch/find');
  await page.getByLabel('Category').selectOption('movie');
  await name.fill('The harbour, 1998');
  // Nothing is chosen again after this, so the category and the title both have to come from what
  // was kept.
  await page.reload();
  await expect(name).toHaveValue('The harbour, 1998');
  await expect(page.getByLabel('Category')).toHaveValue('movie');
});

test('a purchase that was begun is bought on the day on which it is recorded', async ({
  signedIn: page,
  moveClocks,
}) => {
  const shop = page.getByLabel('Where');
  const open = async () => {
    await page.goto(`/shopping/${sampleThingId(1)}`);
    await button(page, 'Bought it').click();
  };
  await open();
  await shop.fill('At the harbour');
  await moveClocks(24 * 3600);
  await open();
  await expect(shop).toHaveValue('At the harbour');
  // The day was left alone and so moves on from 9 to 10 March, while the shop, which was typed,
  // stays.
  await expect(button(page, 'When: 10 Mar')).toBeVisible();
});

test('a form whose save got no answer just before an update of Ostrel is still saved once', async ({
  signedIn: page,
}) => {
  const name = page.getByLabel('Name', { exact: true });
  await page.goto('/wallet');
  await button(page, 'New account').click();
  // The two belong together: the save gets no answer, and the list that could tell whether it
  // arrived can't be read either. The form is left not knowing if the account exists.
  const mend = [
    await loseAnswers(page, 'POST /wallet/accounts'),
    await failRequests(page, 'GET /wallet/accounts'),
  ];
  await name.fill('Tea money');
  await name.press('Enter');
  await expect(page.getByRole('dialog').getByRole('alert')).toBeVisible();
  await name.fill('Tea and cake');
  // As the version before it has kept what is known of that save.
  await page.evaluate(() => {
    // Current property names on the left, earlier ones on the right. The quotes and the colon in
    // the replacement confine it to keys of the stored JSON, so "lastSent": turns into "sent":
    // while typed text keeps its words.
    const earlier = { unanswered: 'tried', lastSent: 'sent', knownIds: 'known', newIds: 'made' };
    for (const [key, text] of Object.entries(sessionStorage)) {
      const kept = Object.entries(earlier).reduce(
        (all, [now, then]) => all.replaceAll(`"${now}":`, `"${then}":`),
        String(text),
      );
      sessionStorage.setItem(key, kept);
    }
  });
  // Has to come before the reload, so that the new page can reach the server and find out what
  // became of the first save.
  for (const end of mend) end();
  await page.reload();
  await expect(name).toHaveValue('Tea and cake');
  await name.fill('Tea money');
  await name.press('Enter');
  await expect(name).toBeHidden();
  const accounts = await requestElsewhere<WalletAccount[]>(page, 'GET /wallet/accounts');
  // Counts by the common beginning, because a second account could bear either name, "Tea money"
  // or "Tea and cake".
  expect(accounts.filter((one) => one.name.startsWith('Tea'))).toHaveLength(1);
});

test('what got no answer is still one record when it is changed after a reload', async ({
  signedIn: page,
}) => {
  const name = page.getByLabel('Name', { exact: true });
  await page.goto('/grocery/catalog');
  await button(page, 'Add ingredient').click();
  const mend = [
    await loseAnswers(page, 'POST /grocery/ingredient'),
    await failRequests(page, 'GET /grocery/ingredient'),
  ];
  await name.fill('Samphire');
  await name.press('Enter');
  await expect(page.getByRole('dialog').getByRole('alert')).toBeVisible();
  await name.fill('Samphires');
  for (const end of mend) end();
  await page.reload();
  await expect(name).toHaveValue('Samphires');
  // A third name, neither the one that was sent nor the one that was kept over the reload. The
  // save has to rename the record from the first try and not add another.
  await name.fill('Marsh samphire');
  await name.press('Enter');
  await expect(name).toBeHidden();
  const all = await requestElsewhere<Ingredient[]>(page, 'GET /grocery/ingredient');
  // Covers all three spellings, "Samphire", "Samphires" and "Marsh samphire"; the last one is why
  // case is ignored.
  expect(all.filter((one) => /samphire/i.test(one.name))).toHaveLength(1);
});

test('a recipe that was left while its ingredients were sent is not replaced by the next one', async ({
  signedIn: page,
}) => {
  const name = page.getByLabel('Recipe name');
  const link = '/grocery/recipes/new?import=https://cooks.example/potatoes';
  await page.goto(link);
  await button(page, '2 lemons Unmatched').click();
  await page.getByLabel('Ingredient 2').selectOption('Lemons');
  await page.getByLabel('Amount').fill('2');
  await name.fill('Lemon wedges');
  const release = await holdRequests(page, 'POST /grocery/recipe/*/ingredient');
  // Listening starts before the press, as a request that went out earlier would not be noticed.
  // Once it arrives, the recipe itself has been made, since the path of its ingredients contains
  // its id.
  const sending = page.waitForRequest('**/grocery/recipe/*/ingredient');
  await button(page, 'Save recipe').click();
  await sending;
  await name.fill('Lemon wedge');
  await page.getByRole('link', { name: 'Home', exact: true }).first().click();
  release();
  await page.goto(link);
  await name.fill('Supper');
  await button(page, 'Save recipe').click();
  await expect(name).toBeHidden();
  await page.goto('/grocery/recipes');
  // "Lemon wedges" is the name under which the first recipe was sent. If the second save were
  // taken for a continuation of the first, "Supper" would have replaced it.
  for (const made of ['Lemon wedges', 'Supper']) {
    await expect(page.getByRole('heading', { name: made, exact: true })).toBeVisible();
  }
});

test('what is typed on before a save has to wait for the network still belongs to it', async ({
  signedIn: page,
}) => {
  const name = page.getByLabel('Name', { exact: true });
  await page.goto('/grocery/catalog');
  await button(page, 'Add ingredient').click();
  const letGo = await holdRequests(page, 'POST /grocery/ingredient');
  await name.fill('Samphire');
  await name.press('Enter');
  await page.getByLabel('Note').fill('From the marsh');
  // The connection goes while the request is still held, so letting go sends it into a network
  // that isn't there.
  await page.context().setOffline(true);
  letGo();
  // Until it waits.
  await page.waitForTimeout(600);
  await expect(name).toHaveValue('Samphire');
  await name.press('Enter');
  await expect(name).toBeHidden();
  await page.context().setOffline(false);
  const found = async () => {
    const all = await requestElsewhere<Ingredient[]>(page, 'GET /grocery/ingredient');
    return all.filter((one) => one.name === 'Samphire').map(({ notes }) => notes);
  };
  // One entry with the note proves two things: the note typed after Enter was saved too, and the
  // second Enter made no second record. It polls because the save goes out only once the network
  // is back.
  await expect.poll(found).toEqual(['From the marsh']);
});

test('what was refused after it had waited for the network is in its form again', async ({
  signedIn: page,
}) => {
  const photo = { name: 'photo.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('a photo') };
  const store = page.getByLabel('Store');
  await page.goto('/grocery/inventory/scan');
  await page.locator('input[aria-label="Receipt photo"]').setInputFiles(photo);
  const line = (name: string) => page.getByRole('article', { name });
  // Leaves EGGS as the one line to import, so that no other line needs an ingredient.
  for (const name of ['SAMPLE', 'MILK', 'LEMONS', 'BANANAS']) {
    await line(name).getByLabel('Import').uncheck();
  }
  await line('EGGS').getByLabel('Ingredient').selectOption('Eggs');
  await store.fill('Corner Larder');
  await page.getByLabel('Bought on').fill('2026-03-09T09:15');
  await page.context().setOffline(true);
  await button(page, 'Import reviewed receipt').click();
  await expect(store).toBeHidden();
  // Set up before the network returns, because the waiting import goes out as soon as it can. The
  // form had already closed, so it must open again with its contents.
  await failRequests(page, 'POST /grocery/scan/receipt/import', { status: 400 });
  await page.context().setOffline(false);
  await expect(store).toHaveValue('Corner Larder');
});

test.describe('an entry in Wallet', () => {
  const what = (page: Page) => page.getByLabel('Description');
  const kind = (page: Page) => page.getByLabel('Transaction type');
  const leave = (page: Page) =>
    page.getByRole('link', { name: 'Home', exact: true }).first().click();
  const open = (page: Page, link: string) =>
    page.getByRole('link', { name: link, exact: true }).first().click();

  // Half a loaf stays with expenses and the chair with income. The plain Wallet link names no kind
  // and so opens income, the one used last.
  test('is kept for its kind: a link opens the kind that it names, and Wallet the last one', async ({
    home: page,
  }) => {
    await open(page, 'Add expense');
    await what(page).fill('Half a loaf');
    await leave(page);
    await open(page, 'Add income');
    await expect(what(page)).toBeEmpty();
    await what(page).fill('Sold a chair');
    await leave(page);
    await open(page, 'Wallet');
    await expect(kind(page)).toHaveValue('income');
    await expect(what(page)).toHaveValue('Sold a chair');
    await leave(page);
    await open(page, 'Add expense');
    await expect(kind(page)).toHaveValue('expense');
    await expect(what(page)).toHaveValue('Half a loaf');
  });

  test('takes its text along when the user changes its kind, also after it has failed', async ({
    home: page,
  }) => {
    await open(page, 'Add expense');
    await what(page).fill('Sold a chair');
    // Focused first, so that the test notices if changing the kind swaps the form and drops the
    // focus.
    await kind(page).focus();
    await kind(page).selectOption('income');
    await expect(kind(page)).toBeFocused();
    await expect(what(page)).toHaveValue('Sold a chair');
    await page.reload();
    await expect(kind(page)).toHaveValue('income');
    await expect(what(page)).toHaveValue('Sold a chair');

    const mend = await failRequests(page, 'POST /wallet/transactions');
    await page.getByLabel('Amount', { exact: true }).fill('12');
    await button(page, 'Add').click();
    await expect(page.getByRole('alert')).toBeVisible();
    await kind(page).selectOption('expense');
    await expect(what(page)).toHaveValue('Sold a chair');
    mend();
    await button(page, 'Add').click();
    const recorded = async () => {
      const all = await requestElsewhere<WalletTransaction[]>(page, 'GET /wallet/transactions');
      return all.filter(({ description }) => description === 'Sold a chair').map((one) => one.kind);
    };
    // A single "expense" shows that the failed try as income left no record behind.
    await expect.poll(recorded).toEqual(['expense']);
    await page.reload();
    await expect(what(page)).toBeEmpty();
  });
});

test('the next thing in a form that was left while it was sent can have the day on which the first was made', async ({
  signedIn: page,
  moveClocks,
}) => {
  const open = () => page.goto('/medicine?medicine=new');
  const name = page.getByLabel('Name', { exact: true });
  const starts = page.getByLabel('Starts', { exact: true });
  await open();
  await name.fill('Zinc');
  await starts.fill('2026-03-08');
  const release = await holdRequests(page, 'POST /health/medicines');
  await button(page, 'Add medicine').click();
  await name.fill('Zinc tablets');
  await page.keyboard.press('Escape');
  release();
  await moveClocks(24 * 3600);
  await open();
  // This is also the date that a new form offered on the day before. It must count as the user's
  // choice and not as an untouched date that moves on to 10 March.
  await starts.fill('2026-03-09');
  await expect(starts).toHaveValue('2026-03-09');
});

// Runs once with a save that succeeds and once with one that the server refuses.
for (const refusal of [undefined, { status: 500 }]) {
  const what = refusal ? 'refused' : 'saved';
  test(`what was ${what} after its form was left is not replaced by what is typed over it there`, async ({
    signedIn: page,
  }) => {
    const mend = refusal && (await failRequests(page, 'POST /fitness/exercises', refusal));
    // Holds the save until the form has been left; once released, it meets the refusal if one was
    // set up above.
    const release = await holdRequests(page, 'POST /fitness/exercises');
    await page.goto('/exercise/exercises');
    const dialog = page.getByRole('dialog');
    const add = page.getByRole('button', { name: 'New exercise' });
    const save = dialog.getByRole('button', { name: 'Save exercise' });
    const retry = page.getByRole('button', { name: 'Retry' });
    const listed = (name: string) => page.getByRole('link', { name, exact: true });
    await add.click();
    await page.keyboard.type('Day 1');
    // The next one has it too.
    await dialog.getByLabel('Category').selectOption('cardio');
    await save.click();
    await dialog.getByLabel('Notes').fill('Slowly');
    await page.keyboard.press('Escape');
    release();
    await expect(refusal ? retry : listed('Day 1')).toBeVisible();
    mend?.();
    await add.click();
    // The form still has "Day 1" in it. End, Backspace and 2 turn that into "Day 2", the way a
    // user would reuse the text for the next exercise.
    await dialog.getByLabel('Name').press('End');
    await page.keyboard.press('Backspace');
    await page.keyboard.type('2');
    await save.click();
    await expect(listed('Day 2')).toBeVisible();
    // The refused "Day 1" has to be kept apart from the form, or "Day 2" would have overwritten
    // what Retry sends.
    if (refusal) await retry.click();
    await expect(listed('Day 1')).toBeVisible();
  });
}
