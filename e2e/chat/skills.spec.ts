/*
 * Takes skills through their whole life in the browser: created by a dropped file or in a chat,
 * used, edited, compared, and merged with a newer shipped text. Many tests hold or fail certain
 * requests through the helpers from requests.ts, to put typing, leaving and reloading at a chosen
 * moment of a save. What was really stored is then read with requestElsewhere instead of from the
 * page. In these tests the order matters: a hold or a wait is set up before the step that sends
 * the request.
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

const main = (page: Page) => page.getByRole('main');
/**
 * Exact names are needed here: "Back to skill" would otherwise also match "Back to Skills", and a
 * click on two matches fails.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const link = (page: Page, name: string) => page.getByRole('link', { name, exact: true });
const saves = 'PUT /ai/chat/skills/*/text';

test('a skill is created by dropping a file, or in a chat', async ({ signedIn: page }) => {
  await page.goto('/chat/skills');
  await expect(main(page).getByRole('link')).toHaveCount(8);
  await expectAccessible(page);
  const drop = async (files: Record<string, string>) => {
    // A DataTransfer with files can exist only inside the page. It is therefore built there from
    // plain texts, and the handle lets dispatchEvent pass that same object to the drop.
    const dataTransfer = await page.evaluateHandle((texts) => {
      const dropped = new DataTransfer();
      for (const [name, text] of Object.entries(texts)) dropped.items.add(new File([text], name));
      return dropped;
    }, files);
    await page.getByRole('region', { name: 'Skills' }).dispatchEvent('drop', { dataTransfer });
  };
  // Without a SKILL.md among the files nothing is saved, and the alert says what to drop instead.
  await drop({ 'notes.txt': '' });
  await expect(main(page).getByRole('alert')).toHaveText(
    'Drop a SKILL.md file or a folder that has one.',
  );
  // Two files are dropped: SKILL.md becomes the skill, its name "pack-light" shown as "Pack
  // light", and notes.txt is counted as the 1 file left out.
  await drop({ 'notes.txt': '', 'SKILL.md': '---\nname: pack-light\n---\nOne bag.' });
  await expect(main(page).getByRole('status')).toHaveText(
    'Saved Pack light. 1 other file was left out: skills hold text only.',
  );
  await expect(page.getByRole('link', { name: 'Pack light Yours · added today' })).toBeVisible();

  await page.getByLabel('Describe a task chat should learn').fill('brew tea');
  await button(page, 'Make this a skill').click();
  await main(page)
    .getByRole('link', { name: /^Brew tea/ })
    .click();
  await expect(page.getByText('Yours · made in chat today')).toBeVisible();
  await link(page, 'Try it').click();
  // The skill must be attached to the message before it is sent, or the reply would have no skill
  // to load and the count of uses below would not be 1.
  await expect(button(page, 'Remove Brew tea')).toBeVisible();
  await button(page, 'Send').click();
  await page.getByRole('link', { name: 'Skill loaded: Brew tea' }).click();
  await expect(page.getByText('1 last 8 weeks')).toBeVisible();
});

test('a use links to what it saved, and to its reply', async ({ signedIn: page }) => {
  await page.goto('/chat/skills/shopping/uses');
  await link(page, 'Rain jacket for cycling').click();
  // The address ends in 36 hexadecimal digits and hyphens, the length of a UUID, so the link leads
  // to one saved item and not to the app in general.
  await expect(page).toHaveURL(/\/shopping\/[\da-f-]{36}$/);
  await page.goBack();
  await main(page).getByRole('link', { name: 'Which bicycle for the quay' }).last().click();
  await expect(page.getByText('I could not reach the shop this week.')).toBeAttached();
  await expect(main(page).getByText('tyres of 42 mm or more')).toBeInViewport();
});

test('one visit to the editor creates one version of an override', async ({ signedIn: page }) => {
  // Recording starts before any typing, so that sent[0] is surely the first save of this visit.
  const sent = sentBodies(page, saves);
  await page.goto('/chat/skills/tailor-cv/edit');
  const text = page.getByLabel('Skill text');
  await expect(text).toBeVisible();
  await expect(button(page, 'Remove override')).toBeHidden();
  // The first save stays unanswered while the second text is typed. The page can't know yet which
  // version it made, which is the moment when a second version could slip in.
  const answer = await holdAnswers(page, saves);
  await text.fill('One page.');
  await expect.poll(() => sent).toHaveLength(1);
  await text.fill('Half a page.');
  answer();
  await expect(main(page).getByRole('status')).toHaveText('Saved');
  // The first save names no version and so creates one. The second must carry the id from the
  // first answer, so that it changes that version instead of adding another.
  expect(sent[0]).not.toHaveProperty('version_id');
  await expect
    .poll(() => sent[1])
    .toMatchObject({ body: 'Half a page.', version_id: expect.any(String) });
  await expectAccessible(page);

  await button(page, 'Versions').click();
  await expect(page.getByRole('dialog').getByRole('listitem')).toContainText([
    'chat uses this one',
    'the one you edited',
  ]);
  await page.getByRole('link', { name: /^Compare Ostrel's/ }).click();
  await expect(page.locator('ins')).toHaveText('Half a page.');
  await button(page, 'Remove override').click();
  await expect(page).toHaveURL('/chat/skills/tailor-cv');
  // With the override gone, the skill's page shows the shipped text again.
  await expect(page.getByText('Keep to two pages.')).toBeVisible();
});

test("a text that can't be saved is kept, even after leaving", async ({ signedIn: page }) => {
  await page.goto('/chat/skills/portuguese-drill/edit');
  // The saves fail until mend is called. Leaving the editor and then the skill must not lose the
  // text: the first page says "Not saved", and the next one names the skill and offers "Retry".
  const mend = await failRequests(page, saves);
  await page.getByLabel('Skill text').fill('Only verbs.');
  await button(page, 'Back to skill').click();
  await expect(main(page).getByRole('status')).toHaveText('Not saved Retry');
  await page.getByRole('link', { name: /^Settled/ }).click();
  await expect(page.getByText('Could not save the skill “Portuguese drill”.')).toBeVisible();
  // The failing has to end before "Retry" is clicked, or the retry would fail as well.
  mend();
  await button(page, 'Retry').click();
  await expect
    .poll(() => requestElsewhere(page, '/ai/chat/skills/portuguese-drill'))
    .toMatchObject({ body: 'Only verbs.' });
});

test('who comes back before a saved text is read again goes on from it', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/skills/portuguese-drill/edit');
  const text = page.getByLabel('Skill text');
  const answer = await holdAnswers(page, saves);
  // Started before the save is let go, and not awaited yet: awaiting it here would never end,
  // because the answer is still held.
  const saved = page.waitForResponse((one) => one.request().method() === 'PUT');
  await text.fill('Only verbs');
  await page.getByRole('link', { name: /^Settled/ }).click();
  // The editor must be gone before going back, so that the return is a new visit and not the same
  // box still on the screen.
  await text.waitFor({ state: 'hidden' });
  // The skill's text is held on its way in, so that the editor opens before it has been read
  // again. Only then does the typing below show which text the page starts from.
  const read = await holdRequests(page, 'GET /ai/chat/skills/portuguese-drill');
  answer();
  await saved;
  await page.goBack();
  await text.press('End');
  // Typed at the end of "Only verbs" while the read is held. Had the editor started from the older
  // text, or had the late read replaced what was typed, the stored body would not be "Only verbs,
  // please".
  await text.pressSequentially(', please');
  read();
  await expect
    .poll(() => requestElsewhere(page, '/ai/chat/skills/portuguese-drill'))
    .toMatchObject({ body: 'Only verbs, please' });
});

test('a text that was saved after a reload is there for who comes back, and typed on', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/skills/portuguese-drill/edit');
  const text = page.getByLabel('Skill text');
  // The save is held across the reload, so the text in the box afterwards has to come from what
  // the browser kept.
  const answer = await holdRequests(page, saves);
  await text.fill('Only verbs');
  await page.reload();
  await expect(text).toHaveValue('Only verbs');
  await page.getByRole('link', { name: /^Settled/ }).click();
  await text.waitFor({ state: 'hidden' });
  const saved = page.waitForResponse((one) => one.request().method() === 'PUT');
  answer();
  await saved;
  // Held only after the save has been answered, so that going back meets a stored text that the
  // page has not read again.
  const read = await holdRequests(page, 'GET /ai/chat/skills/portuguese-drill');
  await page.goBack();
  await expect(text).toHaveValue('Only verbs');
  await text.press('End');
  await text.pressSequentially(', please');
  read();
  await expect
    .poll(() => requestElsewhere(page, '/ai/chat/skills/portuguese-drill'))
    .toMatchObject({ body: 'Only verbs, please' });
});

test('a text that was changed elsewhere too is kept through a reload, also under another title', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/skills/portuguese-drill/edit');
  const text = page.getByLabel('Skill text');
  // The editor must have loaded the old text before it is changed elsewhere. Otherwise it would
  // open with the new one, and there would be no conflict to show.
  await text.waitFor();
  const theirs = { title: 'Drill', description: 'For Lisbon', body: 'Only nouns.' };
  await requestElsewhere(page, 'PUT /ai/chat/skills/portuguese-drill/text', theirs);
  await text.fill('Only verbs.');
  await expect(main(page).getByRole('status')).toContainText('It now reads: “Only nouns.”');
  await page.reload();
  await expect(text).toHaveValue('Only verbs.');
  await button(page, 'Retry').click();
  // "Retry" settles the conflict by field: the body typed here wins, while the title "Drill" and
  // the description "For Lisbon" from the other side stay.
  await expect
    .poll(() => requestElsewhere(page, '/ai/chat/skills/portuguese-drill'))
    .toMatchObject({ ...theirs, body: 'Only verbs.' });
});

test('a change to a shipped skill is added to the override @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/chat/skills/shopping');
  await expect(button(page, 'Versions')).toHaveAccessibleDescription('Ostrel has a new version');
  await expectAccessible(page);
  await button(page, 'Versions').click();
  await link(page, "See Ostrel's change").click();
  // A 409 stands for a text that changed in the meantime. The page must say so and stay usable, so
  // that the same button works once mend has been called.
  const mend = await failRequests(page, 'POST /ai/chat/skills/*/change', { status: 409 });
  await button(page, 'Add to my override').click();
  await expect(page.getByRole('alert')).toHaveText(
    'This change has moved on. Reloading the latest text.',
  );
  await expectAccessible(page);
  mend();
  await button(page, 'Add to my override').click();
  await expect(page).toHaveURL('/chat/skills/shopping');
  // The review shows the same text, and stays visible for a moment after the address has changed.
  await expect(button(page, 'Add to my override')).toBeHidden();
  // Both texts must be there in this order, so the change was added and did not replace what the
  // override said.
  await expect(main(page)).toContainText(/a used one first.*Count delivery/);
  await page.goto('/chat/skills/shopping/change');
  await expect(page.getByText('There is no newer Ostrel text to review.')).toBeVisible();
});

test('a long skill is truncated, its uses can be found, and every page leads back @phone', async ({
  signedIn: page,
}) => {
  // Gives "Rule 0" to "Rule 119", one on each line, which is where the 120 on the "Show all"
  // button comes from.
  const body = Array.from({ length: 120 }, (_, index) => `- Rule ${index}`).join('\n');
  const text = { title: 'Shopping', description: '', body };
  await requestElsewhere(page, 'PUT /ai/chat/skills/shopping/text', text);
  await page.goto('/chat/skills');
  // Needed twice: the first goBack below ends at the skill, the second at the list, where the
  // skill has to be opened again.
  const open = () => page.getByRole('button', { name: /Shopping/ }).click();
  await open();
  await button(page, 'Versions').click();
  await page.getByRole('link', { name: /^Compare your/ }).click();
  await expect(page.getByRole('heading', { name: 'Compare versions' })).toBeVisible();
  await page.goBack();
  await expect(link(page, 'Edit')).toBeVisible();
  await page.goBack();
  await open();
  await expect(link(page, 'Edit')).toBeVisible();
  await page.getByText('Rule 50', { exact: true }).scrollIntoViewIfNeeded();
  // Scrolling down to the middle of the text takes the "Edit" link out of view.
  await expect(link(page, 'Edit')).toBeHidden();
  await button(page, 'Show all · 120 lines').click();

  await page.getByRole('link', { name: 'Used 5 times' }).click();
  await expect(page.getByText('3 with your override')).toBeVisible();
  await expect(main(page).getByRole('listitem')).toHaveCount(5);
  await expectAccessible(page);
  // Each link exists only on the page that the one before it leads to, so the loop climbs from the
  // uses to the skill, the list and the chat.
  for (const back of ['Back to skill', 'Back to Skills', 'Back to Chat'])
    await link(page, back).click();
  await expect(page).toHaveURL('/chat');
});
