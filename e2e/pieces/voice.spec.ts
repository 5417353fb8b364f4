/*
 * Drives the two composers of the voice page through a plugged-in microphone. One test lets the
 * transcription fail before it succeeds; the other answers it with blank text. Both end their
 * recordings and then check that no microphone is still open.
 */
import { plugInMicrophone } from '../microphone.ts';
import { failRequests } from '../requests.ts';
import { expect, expectAccessible, test } from './test.ts';

// Playwright sets up a fixture only for a function that names it, so naming signedIn does the work
// and the body can be empty.
test.beforeEach(({ signedIn: _ }) => {});

test('a recording is transcribed at the second try, and stays to be heard', async ({
  page,
  openPieces,
}) => {
  const openMicrophones = await plugInMicrophone(page);
  const mend = await failRequests(page, 'POST /ai/audio/transcriptions');
  await openPieces('voice');
  const entry = page.getByRole('region', { name: 'Entry' });
  const button = (name: string) => entry.getByRole('button', { name });
  await expect(button('Record a voice note')).toBeEnabled();
  await entry.getByRole('textbox').fill('Typed');

  // The shortcut is pressed while the textbox has the focus from fill, so it has to work from
  // within the text.
  await page.keyboard.press('Control+m');
  await expect(button('Stop')).toBeFocused();
  // Waits until the timer has moved on, so that the recording isn't empty when it is stopped.
  await expect(entry.getByRole('timer')).not.toHaveText('0:00');
  await expectAccessible(page);
  await page.keyboard.press('Control+m');
  await expect(entry.getByRole('alert')).toContainText('could not transcribe this recording');
  expect(await openMicrophones()).toBe(0);

  // From here on the request gets through, so Retry has to send the recording that was kept after
  // the failure.
  mend();
  await button('Retry').click();
  await expect(entry.getByRole('textbox')).toHaveValue(/^Typed\nNothing was listened to/);
  await expect(entry.getByRole('textbox')).toBeFocused();
  await expect(entry.getByLabel('Keep audio')).toBeChecked();
  await button('Play Voice note').click();
  // Becomes true only once the audio has played to its end, which proves more than that playing
  // began.
  await expect(entry.locator('audio')).toHaveJSProperty('ended', true);
  await expectAccessible(page);
  await button('Remove recording').click();
  await expect(button('Play Voice note')).toBeHidden();
});

test('a dictation that is cancelled, or silent, leaves nothing', async ({ page, openPieces }) => {
  const openMicrophones = await plugInMicrophone(page);
  // A single space, not an empty string: text without any words has to count as silence too.
  const silence = { json: { data: { text: ' ' } } };
  await page.route('**/audio/transcriptions', (route) => route.fulfill(silence));
  await openPieces('voice');
  const message = page.getByRole('region', { name: 'Message' });
  const button = (name: string) => message.getByRole('button', { name });

  await button('Record a voice note').click();
  await button('Stop').press('Escape');
  // This click needs the record button back, so it also checks that Escape ended the first
  // recording.
  await button('Record a voice note').click();
  await button('Stop').click();
  await expect(message).toContainText('No speech detected');
  await expect(message.getByLabel('Keep audio')).toBeHidden();
  await button('Dismiss').click();
  await expect(message).not.toContainText('No speech detected');
  expect(await openMicrophones()).toBe(0);
});
