/*
 * Takes files into a chat message by each way in: the file chooser, the photo input, dropping,
 * pasting and the picker of files already on the server. The files gather in a tray under the
 * composer's control, and the tests follow them from there into the message that is sent. Network
 * helpers are set up before the step they are to affect, and sentBodies collects bodies only from
 * the moment it is called, so it comes first as well. The last test does the same for skills,
 * which are picked from the same menu.
 */
import type { Page } from '@playwright/test';
import { drawPdf, drawPng } from '#server/drawnFiles.ts';
import {
  failRequests,
  holdAnswers,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, messageBox, openNewChat } from './composing.ts';

const uploads = 'POST /ai/chat/files';
const messages = 'POST /ai/chat/sessions/*/messages';

/**
 * Two pages with one line each, which is where "2 pages" in the tray and the quoted "Dear Sam" in
 * the reply come from.
 */
const letter = {
  name: 'Letter.pdf',
  mimeType: 'application/pdf',
  buffer: Buffer.from(drawPdf([['Dear Sam'], ['The van']])),
};
const photo = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.from(drawPng(40, 30, (x) => [255 * x, 90, 160])),
});

const trayOf = (page: Page) => page.getByRole('group', { name: 'Files to attach' });
/**
 * Drop and paste events need a real DataTransfer, which can only be made inside the page. The test
 * therefore gets a handle to it and passes that back in with the event.
 */
const transferOf = (page: Page, name: string, type: string) =>
  page.evaluateHandle(
    (file) => {
      const transfer = new DataTransfer();
      transfer.items.add(new File(['x'], file.name, file));
      return transfer;
    },
    { name, type },
  );

test('a PDF whose upload got no answer is there once, read by the server and sent', async ({
  signedIn: page,
}) => {
  const mend = await loseAnswers(page, uploads);
  const letGo = await holdRequests(page, uploads);
  // Only another try needs to know what was there before.
  const answerReads = await holdAnswers(page, 'GET /ai/chat/files');
  await openNewChat(page);
  const tray = trayOf(page);
  await button(page, 'Attach files').click();
  // Waited for before the menu is opened, since the event would be missed if it came before anyone
  // listened.
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('menuitem', { name: 'Files', exact: true }).click();
  // Talk.key has the bytes and the type of the PDF, so only its name can be the reason why it is
  // turned down.
  await (await chooser).setFiles([letter, { ...letter, name: 'Talk.key' }]);
  await expect(messageBox(page)).toBeFocused();

  await expect(tray.getByRole('progressbar', { name: 'Uploading Letter.pdf' })).toBeVisible();
  await expect(button(tray, 'Talk.key')).toContainText('Export it as PDF first');
  await expect(button(page, 'Send')).toBeDisabled();
  await expect(button(page, 'Send')).toHaveAccessibleDescription(
    'Wait for files to finish uploading before sending.',
  );
  letGo();
  await expect(tray).toContainText('Not uploaded · Try again');
  await expectAccessible(page);
  // Uploads must work and the list of files must be readable before Retry is pressed: the new try
  // looks there for what the lost one may have left.
  mend();
  answerReads();
  await button(tray, 'Retry Letter.pdf').click();
  await expect(button(tray, 'Open Letter.pdf')).toContainText('2 pages · 1 KB');
  // An image that failed to load has a natural height of 0, so this also proves that the preview
  // arrived.
  await expect(tray.locator('img')).toHaveJSProperty('naturalHeight', 800);

  await button(page, 'Send').click();
  await expect(page.getByText('It begins: “Dear Sam').first()).toBeVisible();
  await expect(
    button(page.getByRole('group', { name: 'Attached files' }), 'Open Letter.pdf'),
  ).toBeVisible();
  const { files } = await requestElsewhere<{ files: object[] }>(page, '/ai/chat/files?q=letter');
  // Two uploads were tried, but the server may hold only one letter.
  expect(files).toHaveLength(1);
});

test('each picture without text asks for a note before the message is sent', async ({
  signedIn: page,
}) => {
  const notes = 'PATCH /ai/chat/files/*';
  const [sent, noted] = [sentBodies(page, messages), sentBodies(page, notes)];
  // Fails only the saving of notes; the pictures themselves still upload.
  const mend = await failRequests(page, notes, { status: 500 });
  await openNewChat(page);
  await page
    .getByLabel('Attach photos input')
    .setInputFiles(['Door.png', 'Roof.png', 'Yard.png'].map(photo));
  const prompt = page.getByRole('group', { name: 'A few words about your picture' });
  const words = (name: string) =>
    prompt.getByLabel(`Ostrel found no text in ${name}. What does it show?`);
  const addWords = button(trayOf(page), 'Add a few words');

  await expect(addWords).toHaveCount(3);
  // Starts with the second of the three pictures, to show that the prompt is about the one that
  // was pressed.
  await addWords.nth(1).click();
  await expect(words('Roof.png')).toBeFocused();
  // Enter without words must save nothing; no empty note turns up in the list at the end.
  await page.keyboard.press('Enter');
  await words('Roof.png').fill(' A loose tile ');
  await page.keyboard.press('Enter');
  await expect(prompt.getByRole('alert')).toHaveText('Could not save these words. Try again.');
  await expect(messageBox(page)).toBeDisabled();
  await expectAccessible(page);
  mend();
  await button(prompt, 'Save').click();
  await expect(addWords).toHaveCount(2);
  await expect(messageBox(page)).toBeFocused();

  // Sending now asks for the pictures that still lack words, first Door.png, then Yard.png. The
  // message waits until each has been answered or skipped.
  await page.keyboard.press('Enter');
  await words('Door.png').fill('The lock');
  await page.keyboard.press('Enter');
  await expect(words('Yard.png')).toBeFocused();
  expect(sent).toEqual([]);
  await button(prompt, 'Skip').click();
  await expect.poll(() => sent).toMatchObject([{ file_ids: { length: 3 } }]);
  // The loose tile is there twice because the refused try counts too, and both times without the
  // spaces around it. Yard.png was skipped and has no entry.
  expect(noted).toEqual([{ note: 'A loose tile' }, { note: 'A loose tile' }, { note: 'The lock' }]);
});

test('words for a picture that were written without a network are not asked for again', async ({
  signedIn: page,
}) => {
  await openNewChat(page);
  await page.getByLabel('Attach photos input').setInputFiles(photo('Door.png'));
  const addWords = button(trayOf(page), 'Add a few words');
  await addWords.click();
  await page.context().setOffline(true);
  await page.keyboard.type('The lock');
  await page.keyboard.press('Enter');
  // The words can't have reached the server yet, but the prompt is done with all the same and the
  // button for them is gone.
  await expect(messageBox(page)).toBeEnabled();
  await expect(addWords).toBeHidden();
});

test('files can be dropped, and pictures pasted', async ({ signedIn: page }) => {
  await openNewChat(page);
  const zone = page.getByRole('region', { name: 'Chat conversation' });
  const dataTransfer = await transferOf(page, 'List.txt', 'text/plain');
  await zone.dispatchEvent('dragenter', { dataTransfer });
  await expect(page.getByText('Drop to attach')).toBeVisible();
  await zone.dispatchEvent('drop', { dataTransfer });
  await expect(button(trayOf(page), 'Open List.txt')).toBeVisible();
  await expect(page.getByText('Drop to attach')).toBeHidden();

  // Cells of a spreadsheet come with a picture of them, which is not what is meant.
  for (const [name, html] of [
    ['Cells.png', '<table><tr><td>Rent</td></tr></table>'],
    ['Screen.png', '<img src="https://a.example/screen.png">'],
  ] as const) {
    await messageBox(page).evaluate(
      (box, [clipboardData, copied]) => {
        clipboardData.setData('text/html', copied);
        box.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true }));
      },
      [await transferOf(page, name, 'image/png'), html] as const,
    );
  }
  // Screen.png was pasted last, so once it is there, Cells.png would have had its turn. The other
  // way round, its absence would prove nothing.
  await expect(button(trayOf(page), 'Open Screen.png')).toBeVisible();
  await expect(button(trayOf(page), 'Open Cells.png')).toBeHidden();
});

test('files on the server can be searched, previewed and attached @everywhere', async ({
  signedIn: page,
  isMobile,
}) => {
  await openNewChat(page);
  const picker = page.getByRole('dialog', { name: 'Your Ostrel files' });
  const tick = (name: string) => picker.getByRole('checkbox', { name: `Select ${name}` });
  const openPicker = async () => {
    await button(page, 'Attach files').click();
    // The same entry is a button in the sheet on a phone and a menu item elsewhere. The digit
    // makes the press wait until the number of files is known and isn't zero.
    await page
      .getByRole(isMobile ? 'button' : 'menuitem', { name: /^Your Ostrel files [1-9]/ })
      .click();
  };

  await openPicker();
  await expect(button(picker, 'Add files')).toBeDisabled();
  await expect(picker.getByRole('region', { name: 'Made by Ostrel' })).toContainText(
    '7 Mar · text · 1 KB',
  );
  await expect(picker.locator(':focus')).toHaveCount(1);
  await tick('Moving list.md').check();
  await expectAccessible(page);
  await picker.getByLabel('Search files').fill('nowhere');
  await expect(picker.getByText('No files found')).toBeVisible();
  // Finds the file in spite of the capitals. Moving list.md is no longer in view but stays ticked,
  // hence "Add 2 files" below.
  await picker.getByLabel('Search files').fill('RENTAL');
  await tick('Rental agreement.pdf').check();
  await button(picker, 'Open Rental agreement.pdf').click();
  const viewer = page.getByRole('dialog', { name: 'Rental agreement.pdf' });
  await expect(viewer.getByRole('img').first()).toBeVisible();
  // Closes the viewer alone; the picker beneath it has to stay open with its ticks.
  await page.keyboard.press('Escape');
  await expect(viewer).toBeHidden();
  await button(picker, 'Add 2 files').click();
  await expect(trayOf(page).getByRole('listitem')).toContainText([
    'Moving list.md',
    'Rental agreement.pdf',
  ]);

  await openPicker();
  // A file that is already in the tray shows as ticked and can't be changed here, so it isn't
  // attached twice.
  await expect(tick('Moving list.md')).toBeChecked();
  await expect(tick('Moving list.md')).toBeDisabled();
});

test('a phone picks a skill in the sheet, or starts a chat that creates one @phone', async ({
  signedIn: page,
}) => {
  const sent = sentBodies(page, messages);
  await openNewChat(page);
  const sheet = page.getByRole('dialog');
  const openSkills = async () => {
    await button(page, 'Attach files').click();
    await expect(sheet).toHaveAccessibleName('Add to your message');
    await sheet.getByRole('button', { name: /^Skills \d/ }).click();
  };

  await openSkills();
  await expectAccessible(page);
  await sheet.getByRole('button', { name: /^Write a cover letter/ }).click();
  // Taken off again, so that the message at the end goes out without a skill.
  await button(page, 'Remove Write a cover letter').click();

  await openSkills();
  await sheet.getByLabel('Describe a task chat should learn').fill('Water the plants');
  await button(sheet, 'Make this a skill').click();
  await expect(page).toHaveURL(/\/chat\/.+/);
  await expect
    .poll(() => sent)
    .toEqual([{ content: 'Make this a skill: Water the plants', file_ids: [] }]);
});
