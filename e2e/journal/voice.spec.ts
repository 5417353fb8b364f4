/*
 * Records voice notes and spoken replies through a plugged-in microphone and checks what becomes
 * of the audio, its transcription and the text typed beside it. A recording puts its transcript
 * into the text box and can be kept as audio, which is uploaded before the entry is sent. The
 * tests make transcription or upload fail or wait, and leave, reload or sign out in between. The
 * microphone has to be plugged in before the page is opened.
 */
import type { Page } from '@playwright/test';
import { plugInMicrophone } from '../microphone.ts';
import { failRequests, holdRequests, sentBodies } from '../requests.ts';
import { expect, expectAccessible, keepTokens, openSession, test } from '../test.ts';
import { button, composer, link } from './places.ts';

const uploads = 'POST /journal/journals/*/media';

/**
 * Waits for the timer to leave 0:00, so that something is recorded, and returns once the
 * transcript is in the box. It works for a new entry and for a reply alike, as it takes the one
 * text box in the main region.
 */
async function speak(page: Page) {
  await button(page, 'Record a voice note').click();
  await expect(page.getByRole('timer')).not.toHaveText('0:00');
  await button(page, 'Stop').click();
  await expect(page.getByRole('main').getByRole('textbox')).toHaveValue(/Nothing was listened to/);
}

/** Plays it fast: on a slow machine the recording is long. */
async function playToEnd(page: Page): Promise<void> {
  const audio = page.locator('audio');
  // The mark is set back to "no" on each call and the listener added before playing, so a second
  // call can't pass on the end of the first.
  await audio.evaluate((element: HTMLAudioElement) => {
    // The default rate is set too, because loading a source resets the playback rate to it.
    element.defaultPlaybackRate = element.playbackRate = 16;
    element.dataset.played = 'no';
    element.addEventListener('ended', () => element.setAttribute('data-played', 'yes'));
  });
  await button(page, 'Play Voice note').click();
  await expect(audio).toHaveAttribute('data-played', 'yes');
  await expect(button(page, 'Pause Voice note')).toBeHidden();
}

test('a spoken entry survives a failed transcription and a failed upload', async ({
  signedIn: page,
}) => {
  const openMicrophones = await plugInMicrophone(page);
  const mendTranscription = await failRequests(page, 'POST /ai/audio/transcriptions');
  const mendUpload = await failRequests(page, uploads);
  const sent = sentBodies(page, 'POST /journal/journals/*/entries');
  await page.goto('/journal');
  await expect(button(page, 'Record a voice note')).toBeEnabled();
  await composer(page).fill('Typed');
  // The same keys start the recording and, pressed again below, stop it.
  await page.keyboard.press('Control+m');
  await expect(button(page, 'Stop')).toBeFocused();
  await expect(button(page, 'Reflect')).toBeDisabled();
  await expect(page.getByRole('timer')).not.toHaveText('0:00');
  await expectAccessible(page);
  await page.keyboard.press('Control+m');
  await expect(page.getByRole('alert')).toContainText('could not transcribe this recording');
  // The microphone has to be released even though the transcription failed.
  expect(await openMicrophones()).toBe(0);
  mendTranscription();
  await button(page, 'Retry').click();
  // The transcript goes on a new line after what was typed, and doesn't replace it.
  await expect(composer(page)).toHaveValue(/^Typed\nNothing was listened to/);
  await expect(composer(page)).toBeFocused();

  // Switching to a check-in and back must not lose the recording.
  await button(page, 'Reflect').click();
  await button(page, 'Write').click();
  await expect(page.getByLabel('Keep audio')).toBeChecked();
  await playToEnd(page);
  await button(page, 'Save').click();
  await expect(page.getByRole('alert')).toContainText('Could not store the audio.');
  // The entry isn't sent without its audio: the failed upload holds it back until the retry.
  expect(sent).toEqual([]);
  mendUpload();
  await button(page, 'Retry upload').click();

  // Counts from here on: opening the entry fetches no audio, the first playing does, and the
  // second uses what was fetched.
  const fetched = sentBodies(page, 'GET /journal/journals/*/media/*');
  await link(page, 'View').click();
  await expect(page.getByText('Journal · Voice note')).toBeVisible();
  expect(fetched).toHaveLength(0);
  await playToEnd(page);
  await playToEnd(page);
  await expect.poll(() => fetched).toHaveLength(1);
});

test('without its audio, only the text is saved', async ({ signedIn: page }) => {
  await plugInMicrophone(page);
  await failRequests(page, uploads);
  const sent = sentBodies(page, 'POST /journal/journals/*/entries');
  await page.goto('/journal');
  await speak(page);
  await button(page, 'Save').click();
  await button(page, 'Save text only').click();
  await expect(composer(page)).toHaveValue('');
  await expect(page.getByLabel('Keep audio')).toBeHidden();
  await speak(page);
  // Uploads still fail, so this save can only succeed if it doesn't try one.
  await page.getByLabel('Keep audio').uncheck();
  await button(page, 'Save').click();
  // Arrays have to match in length here, so each entry has the note as its single item and no
  // audio beside it.
  const textOnly = { items: [{ item_type: 'note' }] };
  await expect.poll(() => sent).toMatchObject([textOnly, textOnly]);
});

test('a recording that is cancelled or silent adds no text', async ({ signedIn: page }) => {
  const openMicrophones = await plugInMicrophone(page);
  // A transcript of nothing but a space counts as no speech.
  const silence = { json: { data: { text: ' ' } } };
  await page.route('**/audio/transcriptions', (route) => route.fulfill(silence));
  await page.goto('/journal');
  // The open search shows how far Escape reaches: it has to cancel the recording and leave the
  // search open.
  await button(page, 'Search journal').click();
  await button(page, 'Record a voice note').click();
  await button(page, 'Stop').press('Escape');
  await button(page, 'Record a voice note').click();
  await expect(button(page, 'Close search')).toBeVisible();
  await button(page, 'Stop').click();
  await expect(page.getByText('No speech detected')).toBeVisible();
  await expect(button(page, 'Save')).toBeDisabled();
  await button(page, 'Dismiss').click();
  await expect(page.getByText('No speech detected')).toBeHidden();
  await button(page, 'Remove recording').click();
  await expect(button(page, 'Play Voice note')).toBeHidden();
  expect(await openMicrophones()).toBe(0);
});

test('text typed during the transcription is kept', async ({ signedIn: page }) => {
  await plugInMicrophone(page);
  // Keeps the transcription waiting, so that the typing surely falls into it.
  const transcribe = await holdRequests(page, 'POST /ai/audio/transcriptions');
  await page.goto('/journal');
  await button(page, 'Record a voice note').click();
  await expect(page.getByRole('timer')).not.toHaveText('0:00');
  await button(page, 'Stop').click();
  await composer(page).fill('Typed meanwhile');
  transcribe();
  await expect(composer(page)).toHaveValue(/^Typed meanwhile\nNothing was listened to/);
});

test('a recording is restored, even if the page was left in the middle of it', async ({
  signedIn: page,
}) => {
  const openMicrophones = await plugInMicrophone(page);
  await page.goto('/journal');
  await composer(page).fill('Typed');
  await button(page, 'Record a voice note').click();
  await expect(page.getByRole('timer')).not.toHaveText('0:00');
  await link(page, 'Continue').click();
  // Leaving the page ends the recording and has to release the microphone, a moment after the
  // click.
  await expect.poll(openMicrophones).toBe(0);
  await link(page, 'Journal').click();
  await expect(composer(page)).toHaveValue(/^Typed\nNothing was listened to/);
  await page.reload();
  await playToEnd(page);
  // Nothing may follow on a further line: the reload must not transcribe the recording again and
  // add its text twice.
  await expect(composer(page)).toHaveValue(/^Typed\nNothing was listened to[^\n]*$/);

  // Another window doesn't have the text, but the recording can be transcribed again.
  await page.evaluate(() => sessionStorage.clear());
  await page.reload();
  await expect(composer(page)).toHaveValue(/^Nothing was listened to/);
  await button(page, 'Save').click();
  await expect(composer(page)).toHaveValue('');
  await page.reload();
  // A hidden control proves nothing while the page still loads, so the enabled button is awaited
  // first.
  await expect(button(page, 'Record a voice note')).toBeEnabled();
  await expect(page.getByLabel('Keep audio')).toBeHidden();
});

test('signing out deletes the unsaved recordings', async ({ signedIn: page, server }) => {
  await plugInMicrophone(page);
  await page.goto('/journal');
  await speak(page);
  await page.getByRole('button', { name: 'User menu' }).click();
  await page.getByRole('menuitem', { name: 'Sign out' }).click();
  await expect(page).toHaveURL('/login');
  await keepTokens(page, await openSession(page, server));
  await page.goto('/journal');
  await expect(button(page, 'Record a voice note')).toBeEnabled();
  // Only the audio went with the sign-out; the text is still there for the same user.
  await expect(composer(page)).toHaveValue(/^Nothing was listened to/);
  await expect(page.getByLabel('Keep audio')).toBeHidden();
});

test('a spoken reply survives the review and a failed upload, and keeps its audio', async ({
  signedIn: page,
}) => {
  await plugInMicrophone(page);
  // Together with the next line, the upload first waits and then fails on release, by which time
  // the check-in has been left.
  const mend = await failRequests(page, uploads);
  const release = await holdRequests(page, uploads);
  await page.goto('/journal');
  await link(page, 'Continue').click();
  await expect(page.getByRole('log')).toBeVisible();
  await speak(page);
  await button(page, 'End the page').click();
  await button(page, 'Back to conversation').click();
  await button(page, 'Send').click();
  await link(page, 'Journal').click();
  await expect(composer(page)).toBeVisible();
  release();
  // The failure has to be reported in the Journal too, where the reply can be sent again without
  // going back.
  await expect(page.getByRole('alert')).toContainText('Your reply was not sent.');
  mend();
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByRole('alert')).toBeHidden();
  await link(page, 'Continue').click();
  await button(page, 'Back to conversation').click();
  // The recording now belongs to the reply that was sent, so the box no longer offers to keep it.
  await expect(page.getByLabel('Keep audio')).toBeHidden();
  await button(page, 'Play Spoken reply').click();
  await expect(page.locator('audio')).toHaveJSProperty('ended', true);
});
