/*
 * Checks what a reply offers beyond its text: the work behind it, the changes it made, its files
 * and its cards. The tests that need an existing chat find it by title through openChat, while the
 * last one builds its own conversation with say. Replies are picked by position in the log, so the
 * order in which messages are sent decides which reply a check reads.
 */
import { expect, expectAccessible, test } from '../test.ts';
import { logOf, openChat, repliesOf, say } from './talking.ts';

test('a reply expands to show its work, down to the results of each call @everywhere', async ({
  signedIn: page,
}) => {
  await openChat(page, 'When to go to Lisbon');
  await expect(repliesOf(page)).toContainText('Late September.');
  await page.getByRole('button', { name: '2 tool calls 14s' }).click();
  const work = page.getByRole('region', { name: 'Reply work' });
  await expect(work).toContainText('I will look up the usual weather first.');

  await work.getByRole('button', { name: '“Lisbon average temperature by month”' }).click();
  await expect(
    work.getByRole('link', { name: 'The best months for walking in Lisbon' }),
  ).toHaveAttribute('href', 'https://walks.example/lisbon/seasons');
  await work.getByRole('button', { name: 'Lisbon through the year' }).click();
  await expect(work).toContainText('The Atlantic stays cool');

  await work.getByRole('button', { name: 'Unfold thought' }).press('Enter');
  // Names match as parts and without regard to case, so without exact "Fold thought" would also
  // find "Unfold thought" and pass on a thought that is still folded.
  await expect(work.getByRole('button', { name: 'Fold thought', exact: true })).toBeFocused();
  await expectAccessible(page);
  // A click on the thought's own text folds it again, not just its button.
  await work.getByRole('region', { name: 'Thinking' }).getByText('Walking wants mild days').click();
  await expect(work.getByRole('button', { name: 'Unfold thought' })).toBeVisible();
});

test('a save that failed is shown first, with its reason in the work', async ({
  signedIn: page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await openChat(page, 'Two receipts');
  const changes = page.getByRole('list', { name: 'Changes' }).getByRole('listitem');
  // The array must match the whole list in order: exactly two entries, the failed one first.
  await expect(changes).toHaveText(['Wall paint not saved', / added$/]);
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Copy reply' }).click();
  // Polled because the click returns before the clipboard is written. The pattern wants a blank
  // line after the question, then one link to the wallet and nothing after it.
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toMatch(/Shall I take Everyday\?\n\n\[.+\]\(\/wallet\)$/);

  await page.getByRole('button', { name: '3 tool calls 1 was not saved' }).click();
  await expect(changes).toHaveCount(0);
  await expect(page.getByText('Recorded a transaction × 2 1 failed')).toBeVisible();
  await page.getByRole('button', { name: 'Wall paint' }).click();
  await expect(logOf(page).getByRole('alert')).toHaveText('There is no account called Moving.');
});

test('files that a reply read or created open in the viewer', async ({ signedIn: page }) => {
  await openChat(page, 'The flat at the harbour');
  await expect(logOf(page).getByText('Switched to Ostrel Deep')).toBeAttached();
  await expect(repliesOf(page).last()).toContainText('Ostrel Deep');
  await expect(repliesOf(page).first()).not.toContainText('Ostrel Fast');
  await page.getByRole('button', { name: 'Moving list.md made in this reply' }).click();
  await expect(page.getByRole('dialog')).toContainText('Ask Sam for the van');
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: /^2 tool calls/ }).click();
  await page
    .getByRole('region', { name: 'Reply work' })
    .getByRole('button', { name: 'Rental agreement.pdf', exact: true })
    .click();
  await expect(page.getByRole('dialog')).toContainText('The flat at the harbour');
});

test('a card answers in the chat, and changes made by a reply show in its app', async ({
  signedIn: page,
}) => {
  await page.goto('/chat');
  await say(page, 'Show my companies by sector');
  const sectors = repliesOf(page).first();
  await expect(sectors).toContainText('Coldlane');
  await say(page, 'Logistics companies are not for me');
  // Waiting for the second reply comes first, so that the card in the first one is checked after
  // the answer. The company must leave a card that showed it before.
  await expect(repliesOf(page).nth(1)).toContainText('Coldlane');
  await expect(sectors).not.toContainText('Coldlane');

  await say(page, 'Help me sort my companies');
  // Positions count from zero: this is the third reply, and its button alone brings the fourth,
  // with no call of say.
  await repliesOf(page).nth(2).getByRole('button', { name: 'Save 6' }).click();
  await expect(repliesOf(page).nth(3)).toContainText('They are on their shelves in Jobs.');
});
