/*
 * Tests the profile and settings pages: texts and switches that save themselves, the photo, the
 * email address, the password and the devices. The saving tests cut the network or refuse
 * requests, type, and then compare the recorded PATCH bodies with what the fields show. Changes by
 * another device come from requestElsewhere, which still reaches the server while the page is
 * offline. The photo tests draw a two-coloured picture and measure how much blue is left, which
 * tells where it was cropped.
 */
import type { Page, Route } from '@playwright/test';
import {
  failRequests,
  holdRequests,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { test } from '../standIns.ts';
import { expect, expectAccessible } from '../test.ts';

/**
 * page.unroute needs the same pattern as page.route to find the handler, so both take it from
 * here.
 */
const profilePath = '**/api/v1/iam/user/me/profile';

/** A red picture with a blue left half, as a file that a browser can open. */
async function picture(page: Page, width: number, height: number) {
  // Drawn in the page, because the test itself runs in Node, which has no canvas.
  const address = await page.evaluate(
    ([wide, high]) => {
      const canvas = document.createElement('canvas');
      canvas.width = wide;
      canvas.height = high;
      const context = canvas.getContext('2d');
      if (context) {
        context.fillStyle = 'red';
        context.fillRect(0, 0, wide, high);
        context.fillStyle = 'blue';
        // Painted over the red, so in a picture 1200 wide the columns 0 to 599 are blue and the
        // rest stay red.
        context.fillRect(0, 0, wide / 2, high);
      }
      return canvas.toDataURL('image/png');
    },
    [width, height] as const,
  );
  // A data URL has its base64 text after the first comma; what comes before is the type.
  const buffer = Buffer.from(address.slice(address.indexOf(',') + 1), 'base64');
  return { name: 'me.png', mimeType: 'image/png', buffer };
}

/** What the shell shows as the user's photo: its size, and how much of its middle row is blue. */
const shownPhoto = (page: Page) =>
  page
    .getByRole('button', { name: 'User menu' })
    .locator('img')
    .evaluate(async (element) => {
      const image = element as HTMLImageElement;
      // Before the image is loaded its natural width is 0, and there would be nothing to draw.
      await image.decode();
      const canvas = document.createElement('canvas');
      const width = image.naturalWidth;
      canvas.width = width;
      // The photo is taken to be square, which is why half the width also gives the middle row
      // below.
      canvas.height = width;
      const context = canvas.getContext('2d');
      context?.drawImage(image, 0, 0);
      const row = context?.getImageData(0, width / 2, width, 1).data ?? [];
      // Each pixel takes four bytes, red, green, blue and alpha, so the blue of pixel 3 is at
      // index 14. The threshold of 128 leaves room for colours that compression has blurred.
      const isBlue = (pixel: number) => (row[pixel * 4 + 2] ?? 0) > 128;
      const blue = Array.from({ length: width }, (_, pixel) => pixel).filter(isBlue).length;
      // Rounded to two decimals, so that a pixel more or less at the edge doesn't matter: 123 of
      // 512 gives 0.24.
      return { width, blue: Math.round((blue / width) * 100) / 100 };
    });

test('texts are saved automatically, show everywhere at once, and survive a failure @everywhere', async ({
  signedIn: page,
  timers,
}) => {
  const sent: unknown[] = [];
  let refuse = false;
  await page.route(profilePath, (route) => {
    // Reads always pass, even while saves are refused.
    if (route.request().method() !== 'PATCH') return route.continue();
    // Recorded before the decision below, so refused bodies are in the list too.
    sent.push(route.request().postDataJSON());
    return refuse ? route.abort() : route.continue();
  });
  await page.goto('/profile/profile');
  const name = page.getByLabel('Display name');
  const headline = page.getByLabel('Headline');
  // With the timers held, no delay can cause the save, so it has to come from leaving the field.
  await timers.hold();
  await name.fill('Anna Berg');
  // Leaving a field saves it immediately.
  await headline.focus();
  await expect.poll(() => sent).toEqual([{ display_name: 'Anna Berg' }]);
  await expect(page.getByRole('button', { name: 'User menu' })).toContainText('AB');

  refuse = true;
  // Eight times nine characters are 72. The field keeps 63 of them, which is exactly seven
  // repetitions.
  await headline.fill('Gardener '.repeat(8));
  await expect(headline).toHaveValue('Gardener '.repeat(7));
  await expect(page.getByText('63/63')).toBeVisible();
  // The focus stays in the headline this time, so the save has to come from the delay.
  await timers.pass(600);
  // A failure is said a moment after it has happened.
  await expect(async () => {
    // Each round moves the held timers on a little and then looks again, because the refusal
    // itself arrives in real time and the message's delay starts after it.
    await timers.pass(300);
    await expect(page.getByRole('alert')).toContainText("Couldn't save.", { timeout: 500 });
  }).toPass();
  refuse = false;
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // The field is filled anew after this, so the text has to come from what was stored.
  await page.reload();
  await expect(headline).toHaveValue('Gardener '.repeat(7));
  await expectAccessible(page);
});

test('a text that was typed while an earlier one waited for the network replaces nothing newer', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const name = page.getByLabel('Display name');
  await name.waitFor();
  await page.context().setOffline(true);
  await name.fill('Anna Berg');
  await page.getByLabel('Headline').fill('Gardener');
  await page.getByLabel('About').focus();
  // The headline on the server is now newer than the one waiting here, while the name is
  // untouched.
  await requestElsewhere(page, 'PATCH /iam/user/me/profile', { headline: 'Elsewhere' });
  await page.context().setOffline(false);
  await expect(page.getByText('This was changed somewhere else too.')).toBeVisible();
  // The name was in nobody's way and is saved. The headline keeps the other device's text until
  // the user decides.
  const stored = { display_name: 'Anna Berg', headline: 'Elsewhere' };
  expect(await requestElsewhere(page, 'GET /iam/user/me/profile')).toMatchObject(stored);

  // Going on in another field is no answer.
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  // Holds back the read that follows the next save, so that the hidden alert can be checked before
  // the answer arrives.
  const compare = await holdRequests(page, 'GET /iam/user/me/profile');
  await page.getByLabel('About').fill('I cook');
  await name.focus();
  await expect(page.getByRole('alert')).toBeHidden();
  compare();
  await page.getByRole('button', { name: 'Retry' }).click();
  // The retry carries the refused headline and the text typed since in one request.
  await expect.poll(() => sent).toEqual([{ headline: 'Gardener', about: 'I cook' }]);
});

test('what was refused stays on offer while another text is saved', async ({ signedIn: page }) => {
  await page.goto('/profile/profile');
  const name = page.getByLabel('Display name');
  await name.waitFor();
  await page.context().setOffline(true);
  await name.fill('Anna Berg');
  await page.getByLabel('Headline').fill('Gardener');
  await page.getByLabel('About').focus();
  await requestElsewhere(page, 'PATCH /iam/user/me/profile', { display_name: 'Elsewhere' });
  // Recording starts while the page is still offline, so the saves sent on reconnecting are
  // caught.
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  await page.context().setOffline(false);
  await expect(page.getByText('This was changed somewhere else too.')).toBeVisible();
  // The name is missing here because another device has changed it; the headline is free to go.
  await expect.poll(() => sent).toEqual([{ headline: 'Gardener' }]);
  await page.getByLabel('About').fill('I cook');
  // What is typed next has its turn once that text was read again.
  const readAgain = page.waitForResponse(
    (answer) =>
      sent.length === 2 && answer.request().method() === 'GET' && /profile$/.test(answer.url()),
  );
  // Leaving the field sends the second body. The listener above was set first, as the answer could
  // otherwise arrive unseen.
  await name.focus();
  await readAgain;
  // Typing on in the refused text is no answer either.
  const compare = await holdRequests(page, 'GET /iam/user/me/profile');
  // The End key puts the caret behind "Anna Berg", so the letters typed next make it "Anna
  // Berger".
  await name.press('End');
  await page.keyboard.type('er');
  await expect(page.getByRole('alert')).toBeHidden();
  compare();
  await page.getByRole('button', { name: 'Retry' }).click();
  // The first two bodies are the headline and the about text; only what the retry sends is
  // compared.
  await expect.poll(() => sent.slice(2)).toEqual([{ display_name: 'Anna Berger' }]);
});

test('texts that were refused one after the other stay on view, and one goes on from them', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const name = page.getByLabel('Display name');
  await name.waitFor();
  await page.context().setOffline(true);
  await name.fill('Anna Berg');
  await page.getByLabel('Headline').fill('Gardener');
  await page.getByLabel('Headline').blur();
  // Refusals are in place before the network returns, so both waiting texts meet them.
  const mend = await failRequests(page, 'PATCH /iam/user/me/profile', { status: 500 });
  await page.context().setOffline(false);
  await expect(page.getByRole('alert')).toContainText("Couldn't save.");
  await expect(name).toHaveValue('Anna Berg');
  mend();
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  await name.press('End');
  await page.keyboard.type('er');
  await name.blur();
  // One edit of the name brings the refused headline along, although that field wasn't touched
  // again.
  await expect.poll(() => sent).toEqual([{ display_name: 'Anna Berger', headline: 'Gardener' }]);
});

test('who types on after several texts were refused is not asked about their own words', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const [headline, about] = [page.getByLabel('Headline'), page.getByLabel('About')];
  await headline.waitFor();
  await page.context().setOffline(true);
  // Two rounds leave four edits waiting, with an older and a newer version of both texts.
  for (const text of ['Cook', 'Baker']) {
    await headline.fill(text);
    await about.fill(`${text}, mostly bread`);
    await about.blur();
  }
  const mend = await failRequests(page, 'PATCH /iam/user/me/profile', { status: 500 });
  await page.context().setOffline(false);
  await expect(page.getByText("Couldn't save.")).toBeVisible();
  mend();
  // Typed instead of pressing Retry. The page must not take its own earlier versions for a change
  // made elsewhere.
  await headline.fill('Baker in Lisbon');
  await headline.blur();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // The about text was not edited again, yet its last version has to be stored, not the one from
  // the first round.
  const stored = { headline: 'Baker in Lisbon', about: 'Baker, mostly bread' };
  expect(await requestElsewhere(page, 'GET /iam/user/me/profile')).toMatchObject(stored);
});

/** "Gardener" is refused as the headline, and a name saved after it. */
async function saveBesideRefused(page: Page): Promise<void> {
  // The closing quote belongs to the pattern: a body with "Gardener" as the whole value is
  // refused, while "Gardeners" passes. Other requests fall through to earlier handlers or the
  // network.
  await page.route(profilePath, (route) =>
    route.request().postData()?.includes('Gardener"')
      ? route.fulfill({ status: 500, json: {} })
      : route.fallback(),
  );
  await page.goto('/profile/profile');
  const [name, headline] = [page.getByLabel('Display name'), page.getByLabel('Headline')];
  await headline.fill('Gardener');
  await headline.blur();
  await expect(page.getByRole('alert')).toContainText("Couldn't save.");
  // Both names have to wait offline, so the second replaces the first while the refused headline
  // is still pending.
  await page.context().setOffline(true);
  for (const text of ['Anna Berg', 'Anna Berger']) {
    await name.fill(text);
    await name.blur();
  }
  await page.context().setOffline(false);
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect(headline).toHaveValue('Gardener');
}

test('beside a text that was refused, another one is shown and saved as it was typed last', async ({
  signedIn: page,
}) => {
  await saveBesideRefused(page);
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  const [name, headline] = [page.getByLabel('Display name'), page.getByLabel('Headline')];
  // Leaving and returning builds the fields again, so their texts can't just be what was left in
  // the inputs.
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await expect(name).toBeHidden();
  await page.goBack();
  await expect(headline).toHaveValue('Gardener');
  await expect(name).toHaveValue('Anna Berger');
  await headline.fill('Gardeners');
  await headline.blur();
  // The name is not in the body, as it was saved before; sending it again could overwrite a newer
  // one.
  await expect.poll(() => sent).toEqual([{ headline: 'Gardeners' }]);
});

test('a refused text is sent again when it was replaced without a network, and typed back', async ({
  signedIn: page,
}) => {
  await saveBesideRefused(page);
  // From here on "Gardener" is accepted, so what happens next depends on whether it is sent at
  // all.
  await page.unroute(profilePath);
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  await page.context().setOffline(true);
  // The last text equals the one that was refused. If it were taken for unchanged, it would never
  // be sent.
  for (const text of ['Cook', 'Gardener']) {
    await page.getByLabel('Headline').fill(text);
    await page.getByLabel('Headline').blur();
    // Longer than the first try takes.
    await page.waitForTimeout(500);
  }
  await page.context().setOffline(false);
  // Looks at the last body alone, so it doesn't matter whether "Cook" was sent before it.
  await expect.poll(() => sent.at(-1)).toEqual({ headline: 'Gardener' });
});

test('a text that was typed back without a network is not lost if its first version was refused', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const headline = page.getByLabel('Headline');
  await headline.waitFor();
  await page.context().setOffline(true);
  // The headline ends where it began, with another field's edit in between. The refusal of the
  // first "Gardener" must not take the last one with it.
  for (const [label, text] of [
    ['Headline', 'Gardener'],
    ['Display name', 'Anna'],
    ['Headline', 'Cook'],
    ['Headline', 'Gardener'],
  ] as const) {
    await page.getByLabel(label).fill(text);
    await page.getByLabel(label).blur();
  }
  // Matches the word anywhere in the body, so a request that carries the headline together with
  // the name is refused as well.
  await page.route(profilePath, (route) =>
    route.request().postData()?.includes('Gardener')
      ? route.fulfill({ status: 500, json: {} })
      : route.fallback(),
  );
  await page.context().setOffline(false);
  const retry = page.getByRole('button', { name: 'Retry' });
  await retry.waitFor();
  await expect(headline).toHaveValue('Gardener');
  // Lifted before Retry is pressed, so that the second attempt can succeed.
  await page.unroute(profilePath);
  await retry.click();
  await expect(retry).toBeHidden();
  await page.reload();
  await expect(headline).toHaveValue('Gardener');
});

test('a text that was typed and taken back without a network leaves alone what another device wrote', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const headline = page.getByLabel('Headline');
  // Whatever the field holds at the start is typed back later, which leaves no change to save.
  const before = await headline.inputValue();
  await page.context().setOffline(true);
  for (const text of ['Gardener', before]) {
    await headline.fill(text);
    await headline.blur();
    // Longer than the first try takes.
    await page.waitForTimeout(500);
  }
  await requestElsewhere(page, 'PATCH /iam/user/me/profile', { headline: 'Cook' });
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  await page.context().setOffline(false);
  // Awaited first: once "Cook" is shown, the page is online again and has read the profile. An
  // empty list then means that nothing was sent, not that it was too early.
  await expect(headline).toHaveValue('Cook');
  expect(sent).toEqual([]);
});

test('a text that was written without a network, with many pauses, is sent once', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const about = page.getByLabel('About');
  await about.waitFor();
  await page.context().setOffline(true);
  for (const text of ['I cook', 'I cook for one', 'I cook for two']) {
    await about.fill(text);
    await about.blur();
    // Longer than the first try takes.
    await page.waitForTimeout(500);
  }
  const sent = sentBodies(page, 'PATCH /iam/user/me/profile');
  await page.context().setOffline(false);
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // The two earlier versions must not be sent: each would be overwritten at once by the next.
  await expect.poll(() => sent).toEqual([{ about: 'I cook for two' }]);
});

test('a text that was typed without a network stays when the focus moves to a button among its fields', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/profile');
  const headline = page.getByLabel('Headline');
  await headline.waitFor();
  await page.context().setOffline(true);
  await headline.fill('Gardener');
  // Focused and not clicked, so no dialog opens. The text isn't stored yet, and falling back to
  // the stored one would lose it.
  await page.getByRole('button', { name: 'Add photo' }).focus();
  await expect(headline).toHaveValue('Gardener');
});

test('typed text is saved when the section is left by Back, or the shell keeps it @phone', async ({
  signedIn: page,
  timers,
}) => {
  await page.goto('/profile');
  await expectAccessible(page);
  const card = page.getByRole('link', { name: 'Edit profile, Jonna' });
  const headline = page.getByLabel('Headline');
  // Held so that the save comes from going back, not from the delay after typing.
  await timers.hold();
  await card.click();
  await headline.fill('On the road');
  await page.goBack();
  await expect(card).toContainText('On the road');
  // A failure is said a moment late.
  await timers.release();

  await page.route(profilePath, (route) => route.abort());
  await card.click();
  await headline.fill('Back home');
  // The field that failed is gone after this, so the message has to come from the shell.
  await page.goBack();
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Could not save your profile.');
  await page.unroute(profilePath);
  await notice.getByRole('button', { name: 'Retry' }).click();
  await expect(notice).toBeHidden();
  await expect(card).toContainText('Back home');
});

test('a photo is positioned by keyboard and pointer, and a removed one can be restored', async ({
  signedIn: page,
}) => {
  await page.goto('/profile');
  await page.getByRole('button', { name: 'Add photo' }).click();
  const dialog = page.getByRole('dialog');
  const file = dialog.locator('input[type=file]');
  // The name and type say PNG but the bytes are no picture, so the refusal has to come from
  // reading the contents.
  await file.setInputFiles({ name: 'a.png', mimeType: 'image/png', buffer: Buffer.from('no') });
  await expect(dialog.getByRole('alert')).toHaveText(
    "a.png can't be used. Choose a JPG, PNG or WebP image.",
  );
  await expectAccessible(page);
  // Twice as wide as high, so a square crop has room to move sideways.
  await file.setInputFiles(await picture(page, 1200, 600));
  await expect(dialog).toHaveAccessibleName('Crop your photo');
  const position = dialog.getByRole('group', { name: 'Photo position' });
  // The focus has to be here already, because the arrow keys below are sent without a click on a
  // control.
  await expect(position).toBeFocused();
  await expectAccessible(page);

  // The picture's right end, then 12 steps back towards its middle.
  const box = await position.boundingBox();
  if (!box) throw new Error('No cropper.');
  await page.mouse.move(box.x + 200, box.y + 100);
  await page.mouse.down();
  // Pulls the picture 500 pixels to the left, which leaves the crop at its right end, where
  // everything is red.
  await page.mouse.move(box.x - 300, box.y + 100);
  await page.mouse.up();
  for (let step = 0; step < 12; step += 1) await page.keyboard.press('ArrowRight');
  await dialog.getByRole('button', { name: 'Save photo' }).click();
  await expect(dialog).toBeHidden();
  await expect(page.getByRole('status').filter({ hasText: 'Photo updated' })).toBeVisible();
  // At the right end the share of blue is 0. After 12 steps back it is 0.24, so a step moves the
  // crop by 0.02 of its width.
  await expect.poll(() => shownPhoto(page)).toEqual({ width: 512, blue: 0.24 });

  await page.getByRole('button', { name: 'Remove', exact: true }).click();
  const removed = page.getByRole('status').filter({ hasText: 'Photo removed' });
  await expect(page.getByRole('button', { name: 'Add photo' })).toBeVisible();
  await removed.getByRole('button', { name: 'Undo' }).click();
  await expect(page.getByRole('button', { name: 'Replace' })).toBeVisible();
  // The same numbers as before the removal show that the cropped photo came back, not another cut
  // of the picture.
  await expect.poll(() => shownPhoto(page)).toEqual({ width: 512, blue: 0.24 });
});

test("a photo that finishes saving late doesn't close what was opened since", async ({
  signedIn: page,
}) => {
  const uploads: Route[] = [];
  // Uploads are kept unanswered until the test lets them go on. The void drops the number that
  // push returns.
  await page.route('**/me/avatar', (route) => void uploads.push(route));
  await page.goto('/profile');
  const addPhoto = page.getByRole('button', { name: 'Add photo' });
  await addPhoto.click();
  const dialog = page.getByRole('dialog');
  await dialog.locator('input[type=file]').setInputFiles(await picture(page, 600, 600));
  await dialog.getByRole('button', { name: 'Save photo' }).click();
  await expect.poll(() => uploads.length).toBe(1);
  // The dialog is closed and opened again while the upload is still on its way, so the late answer
  // meets a dialog it doesn't belong to.
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await addPhoto.click();
  await uploads[0]?.continue();
  await expect(page.getByText('Photo updated')).toBeVisible();
  await expect(dialog).toBeVisible();
});

test("a file dropped beside its drop area doesn't replace the page", async ({ signedIn: page }) => {
  await page.goto('/profile');
  const goesOn = await page.locator('main').evaluate((page) => {
    const dataTransfer = new DataTransfer();
    dataTransfer.items.add(new File(['x'], 'x.png', { type: 'image/png' }));
    // dispatchEvent returns false when a listener has called preventDefault. Without that, a
    // browser opens a dropped file in place of the page.
    return page.dispatchEvent(
      new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer }),
    );
  });
  expect(goesOn).toBe(false);
});

test('a phone selects its photo from a sheet @phone', async ({ signedIn: page }) => {
  await page.goto('/profile/profile');
  await page.getByRole('button', { name: 'Change photo' }).click();
  const sheet = page.getByRole('dialog', { name: 'Profile photo' });
  // There is no photo yet, so there is nothing to remove.
  await expect(sheet.getByRole('button', { name: 'Remove photo' })).toBeHidden();
  await expectAccessible(page);
  // Awaited before the click, since the file chooser opens during it.
  const chosen = page.waitForEvent('filechooser');
  await sheet.getByRole('button', { name: 'Choose from gallery' }).click();
  await (await chosen).setFiles(await picture(page, 600, 600));
  await page.getByRole('dialog', { name: 'Crop your photo' }).getByLabel('Zoom').fill('2');
  await page.getByRole('button', { name: 'Save photo' }).click();
  // Zooming keeps the middle of the picture in the middle, so the border between the colours still
  // halves the photo.
  await expect.poll(() => shownPhoto(page)).toEqual({ width: 512, blue: 0.5 });
});

test('a new email address is only used once its link was opened @everywhere', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/account');
  await page.getByRole('button', { name: 'Change', exact: true }).click();
  const form = page.getByRole('form', { name: 'Change email' });
  await expect(form.getByLabel('New email')).toBeFocused();
  // The address lacks its domain and the password is empty, so one attempt has to bring both
  // messages.
  await form.getByLabel('New email').fill('anna@');
  await form.getByRole('button', { name: 'Send link' }).click();
  await expect(form).toContainText('Enter a valid email address');
  await expect(form).toContainText('Enter your current password');
  // The spaces around the address are dropped: the status further down names it without them.
  await form.getByLabel('New email').fill(' anna@example.com ');
  await form.getByLabel('Current password', { exact: true }).fill('wrong');
  await form.getByRole('button', { name: 'Send link' }).click();
  await expect(form.getByLabel('Current password', { exact: true })).toHaveAccessibleDescription(
    'This is not your current password',
  );
  await form.getByLabel('Current password', { exact: true }).fill('demo');
  await form.getByLabel('Current password', { exact: true }).press('Enter');

  const pending = page.getByRole('status').filter({ hasText: 'Link sent to' });
  await expect(pending).toHaveText(
    'Link sent to anna@example.com. You keep signing in with your current email until you open it. The link expires in 2 days.',
  );
  await expect(page.getByText('Confirmation link sent')).toBeVisible();
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Resend' }).click();
  await expect(page.getByText('Link sent again')).toBeVisible();
  await page.getByRole('button', { name: 'Cancel change' }).click();
  await expect(pending).toBeHidden();
  await expect(page.getByRole('button', { name: 'Change', exact: true })).toBeVisible();
});

test('a new password signs out the other devices', async ({ signedIn: page }) => {
  await page.goto('/profile#devices');
  const devices = page.getByRole('region', { name: 'Devices' });
  await expect(devices).toBeInViewport();
  // Pressed by keyboard, since the focus would be lost when this row disappears with its button.
  await devices.getByRole('button', { name: 'Sign out Firefox on Windows' }).press('Enter');
  await expect(page.getByText('Signed out of Firefox on Windows')).toBeVisible();
  await expect(devices.getByRole('button', { name: /^Sign out Firefox/ })).toBeHidden();
  // The keyboard goes on in the next row, but not on its button, which one more Enter would press.
  await expect(devices.locator(':focus')).toContainText('Ostrel Android app');
  await page.keyboard.press('Tab');
  await expect(devices.getByRole('button', { name: 'Sign out Ostrel Android app' })).toBeFocused();

  await page.getByRole('button', { name: 'Change password' }).click();
  const dialog = page.getByRole('dialog', { name: 'Change password' });
  await expect(dialog).toContainText('Your other device will be signed out.');
  // Labels are matched exactly, because "New password" is otherwise also found within "Repeat new
  // password".
  const [current, next, repeated] = ['Current password', 'New password', 'Repeat new password'].map(
    (label) => dialog.getByLabel(label, { exact: true }),
  );
  // Array items may be undefined for the type checker; after this line all three are fields.
  if (!current || !next || !repeated) throw new Error('No fields.');
  await current.fill('demo');
  // This password is too short and also differs from the repeated one. The length is said first,
  // and the mismatch not until the length is right.
  await next.fill('short');
  await repeated.fill('other');
  await repeated.press('Enter');
  await expect(dialog).toContainText('Password must be at least 8 characters');
  await expect(dialog).not.toContainText('The passwords do not match');
  await next.fill('longer-than-8');
  await repeated.press('Enter');
  await expect(dialog).toContainText('The passwords do not match');
  await repeated.fill('longer-than-8');
  await repeated.press('Enter');
  await expect(dialog).toBeHidden();
  await expect(devices.getByText('Last active')).toHaveCount(0);
  await expect(page.getByText('Password changed. Other devices were signed out')).toBeVisible();
});

test('an account, address or password whose answer was lost is not said to have failed', async ({
  signedIn: page,
  timers,
}) => {
  // Set before the page is opened and kept for both the address and the password, which match the
  // same pattern.
  await loseAnswers(page, 'POST /iam/user/me/*');
  await page.goto('/profile/account');
  await page.getByRole('button', { name: 'Change', exact: true }).click();
  await page.getByLabel('New email').fill('anna@example.com');
  await page.getByLabel('Current password', { exact: true }).fill('demo');
  await page.getByRole('button', { name: 'Send link' }).click();
  // The page can tell by the pending address that the request went through, so it shows the normal
  // result.
  await expect(page.getByText('Link sent to anna@example.com.')).toBeVisible();

  await page.getByRole('button', { name: 'Change password' }).click();
  const dialog = page.getByRole('dialog', { name: 'Change password' });
  await dialog.getByLabel('Current password', { exact: true }).fill('demo');
  for (const label of ['New password', 'Repeat new password'])
    await dialog.getByLabel(label, { exact: true }).fill('longer-than-8');
  await dialog.getByRole('button', { name: 'Change password' }).click();
  // Here nothing on the page tells whether the change was made, so the message leaves it open.
  await expect(dialog.getByRole('alert')).toContainText('Your password may have been changed');
  // Closed by hand, it isn't said again above the page.
  await timers.hold();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(dialog).toBeHidden();
  // A hidden notice proves something only after the time in which it could have appeared.
  await timers.pass(3000);
  await expect(page.getByRole('region', { name: 'Not saved' })).toBeHidden();
  await timers.release();

  await loseAnswers(page, 'POST /iam/auth/password/*');
  await page.goto('/register');
  await page.getByLabel('Username').fill('anna');
  await page.getByLabel('Email').fill('anna.new@example.com');
  await page.getByLabel('Password', { exact: true }).fill('secret123');
  await page.getByRole('button', { name: 'Create Account' }).click();
  await expect(page.getByRole('alert')).toContainText('Your account may have been created');
});

test('switches pressed quickly keep their state, however late the answers arrive', async ({
  signedIn: page,
}) => {
  const waiting: Route[] = [];
  await page.route('**/me/notification-settings', (route) => {
    if (route.request().method() === 'GET') return route.continue();
    // Nothing is returned or answered, so the save stays open until the test continues or fulfils
    // it.
    waiting.push(route);
  });
  await page.goto('/profile/notifications');
  const chat = page.getByRole('switch', { name: 'Email chat follow-ups' });
  const exercise = page.getByRole('switch', { name: 'Email exercise reminders' });
  await chat.click();
  await exercise.click();
  // Two switches were pressed but one request is out: the second save waits for the first answer.
  await expect.poll(() => waiting.length).toBe(1);
  await waiting[0]?.continue();
  await expect.poll(() => waiting.length).toBe(2);
  await expect(exercise).toBeChecked();
  // The first save has succeeded by now, so this refusal concerns the second switch alone.
  await waiting[1]?.fulfill({ status: 500 });
  await expect(page.getByRole('alert')).toContainText("Couldn't save.");
  await expect(exercise).toBeChecked();
  // Switches that were changed elsewhere in the meantime stay as they are there.
  const email_copies = { 'chat-followup': false, 'fitness-reminder': false };
  // Turns both switches off on the server, so the retry has to start from these values and not
  // from those on the page.
  await requestElsewhere(page, 'PUT /iam/user/me/notification-settings', { email_copies });
  await page.getByRole('button', { name: 'Retry' }).click();
  await expect.poll(() => waiting.length).toBe(3);
  // The chat switch stays off, as it was set elsewhere, and just the switch that failed is turned
  // on.
  expect(waiting[2]?.request().postDataJSON()).toEqual({
    email_copies: { ...email_copies, 'fitness-reminder': true },
  });
});

test('after a switch that failed to save was left, the shell reports it @phone', async ({
  signedIn: page,
}) => {
  let tries = 0;
  await page.route('**/me/notification-settings', (route) => {
    if (route.request().method() === 'GET') return route.continue();
    tries += 1;
    return route.abort();
  });
  await page.goto('/profile');
  const row = page.getByRole('link', { name: 'Notifications' });
  await expect(row).toContainText('Inbox only');
  await row.click();
  await page.getByRole('switch', { name: 'Email chat follow-ups' }).click();
  await expect(page.getByRole('alert')).toContainText("Couldn't save.");
  await page.goBack();
  await expect(page.getByRole('region', { name: 'Not saved' })).toContainText(
    'Could not save which messages are sent by email.',
  );
  // The row goes by what is stored, so it must not show the setting that failed to save.
  await expect(row).toContainText('Inbox only');
  // One switch makes two attempts in all: the save is tried once more, but not over and over.
  expect(tries).toBe(2);
});

test('a profile that failed to load can be reloaded; the web has no app section', async ({
  signedIn: page,
}) => {
  await page.route(profilePath, (route) => route.fulfill({ status: 500 }));
  // The web has no such section, so the address is replaced by that of the whole page.
  await page.goto('/profile/app');
  await expect(page).toHaveURL('/profile');
  await expect(page.getByText("Couldn't load your profile.")).toBeVisible();
  await page.unroute(profilePath);
  await page.getByRole('button', { name: 'Try again' }).click();
  const links = page.getByRole('navigation', { name: 'Profile and settings sections' });
  const headings = page.getByRole('main').getByRole('heading', { level: 2 });
  // The links below are read just once, without waiting, so the list has to be filled by then.
  await expect(links).toContainText('Devices');
  // Compared as a list, so the headings must match the links in number and in order.
  await expect(headings).toHaveText(await links.getByRole('link').allTextContents());
  await expect(links).not.toContainText('This app');
  await expectAccessible(page);
});

test('a link opens a section that an app adds, even if it loads late', async ({
  signedIn: page,
}) => {
  await page.goto('/profile/health');
  // Being present isn't enough: the page has to scroll to the section even if it is added after
  // the first drawing. The check repeats until then.
  await expect(page.getByRole('heading', { name: 'Health', level: 2 })).toBeInViewport();
});

test('the phone app has its own section @phone', async ({ page, openShell }) => {
  // Opened through the phone shell, because this section is missing on the web.
  await openShell('phone', '/profile');
  await page.getByRole('link', { name: 'This phone' }).click();
  await expect(page).toHaveTitle('This phone — Ostrel');
  await expect(page.getByRole('region', { name: 'This phone' })).toContainText('Android app');
  await page.getByRole('link', { name: 'Back to Profile & settings' }).click();
  await expect(page).toHaveURL('/profile');
});
