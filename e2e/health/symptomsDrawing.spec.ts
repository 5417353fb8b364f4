/*
 * Drives a browser through placing, starting, drawing, photographing and deleting episodes, many
 * times with the network off, held back or failing. Each test gets a signed-in page, acts on it
 * through `button` and `draw`, and often checks the stored result with `requestElsewhere`, which
 * goes around the page's own state. Order matters throughout: a hold or a failure is set up before
 * the action whose request it has to catch, and the function it returns is called later to let
 * requests through again. The expected numbers of strokes and photos build on what the sample
 * already holds for the flare on the hand.
 */
import type { Page } from '@playwright/test';
import { drawPng } from '#server/drawnFiles.ts';
import {
  failRequests,
  holdRequests,
  keptSaves,
  loseAnswers,
  requestElsewhere,
  sentBodies,
} from '../requests.ts';
import { expect, expectAccessible, test } from '../test.ts';
import { button, eczema, handFlare, headache, mainOf, todaysHeadache } from './symptomsSample.ts';

/**
 * A real PNG of 8 by 8 pixels in one colour. The test of a rejected photo swaps only the buffer
 * and keeps this name and type, so that the content alone makes the difference.
 */
const photo = {
  name: 'palm.png',
  mimeType: 'image/png',
  buffer: Buffer.from(drawPng(8, 8, () => [200, 90, 90])),
};

/**
 * The locator is looked up anew on each use, so it can be called before and after a change of
 * page.
 */
const surface = (page: Page) => page.getByRole('img', { name: / drawing$/ });

/** Draws through points that are given as shares of the picture's width and height. */
async function draw(page: Page, ...places: [number, number][]) {
  // Measured once per call, in pixels of the viewport, so the picture must not move or change its
  // size during a stroke.
  const box = await surface(page).boundingBox();
  if (!box) throw new Error('There is nothing to draw on.');
  // One call makes one stroke: [0.3, 0.6], [0.7, 0.6] gives a line, a single place gives a dot.
  for (const [index, [x, y]] of places.entries()) {
    await page.mouse.move(box.x + x * box.width, box.y + y * box.height, { steps: 4 });
    // Pressed only after the first move, or else the stroke would begin wherever the pointer was
    // left before.
    if (index === 0) await page.mouse.down();
  }
  await page.mouse.up();
}

test('Back from a flare that was started offline leads to no second start at the same place', async ({
  signedIn: page,
}) => {
  await page.goto(eczema);
  await button(page, 'New flare').click();
  await button(page, 'Neck').click();
  const start = button(page, 'Start the flare');
  await start.waitFor();
  // What the page needs for the next steps has to be loaded before the network goes away.
  await page.waitForLoadState('networkidle');
  await page.context().setOffline(true);
  await start.click();
  // The map shows the new flare although its start can't have reached the server yet.
  await expect(button(page, 'Neck Day 1')).toBeVisible();
  await page.goBack();
  // With `place=` still in the address, going back would land on the form that starts a flare at
  // the neck once more.
  expect(page.url()).not.toContain('place=');
});

test('a flare is placed step by step, drawn and started @everywhere', async ({
  signedIn: page,
}) => {
  // Both lists are set up before the first step and polled at the end, since they fill while the
  // page sends.
  const starts = sentBodies(page, 'POST /health/events');
  const drawings = sentBodies(page, 'PUT /health/events/*/drawing');
  await page.goto(eczema);
  await button(page, 'New flare').click();
  await button(page, 'Right hand Day 7').click();
  await expectAccessible(page);
  // A place with a flare in progress leads to that flare, while the palm of the same hand, which
  // has none, leads to the form for a new one.
  await button(page, 'Back of hand Day 7').click();
  await expect(page).toHaveURL(handFlare);
  await page.goBack();
  await button(page, 'Palm').click();
  await expect(page).toHaveURL(`${eczema}/new?part=hand-right&place=palm-right`);

  // A stroke that was undone starts nothing.
  await draw(page, [0.5, 0.5]);
  await button(page, 'Undo').click();
  await page.goBack();
  await button(page, 'Palm').click();

  await draw(page, [0.3, 0.6], [0.7, 0.6]);
  await button(page, 'Eraser').click();
  // The eraser crosses the line at y 0.6 and leaves the picture at 1.05, which has to be stored as
  // 1, the lower edge.
  await draw(page, [0.5, 0.5], [0.5, 1.05]);
  await button(page, 'Pencil').click();
  await draw(page, [0.5, 0.6]);
  // The line was there before the eraser and is masked by it. The dot at [0.5, 0.6] lies on the
  // erased path but was drawn later, so it must stay outside the masked group: one element, not
  // two.
  await expect(surface(page).locator('g[mask] > *')).toHaveCount(1);
  await expectAccessible(page);
  await button(page, 'Start the flare').click();

  await expect(page.getByRole('link', { name: 'Draw Right palm' })).toBeVisible();
  // An array has to match in length too, so a second start, such as one from the undone stroke,
  // would fail here.
  await expect
    .poll(() => starts)
    .toMatchObject([{ details: { place: { key: 'palm-right', name: 'Right palm' } } }]);
  // Each move is made in 4 steps, yet a straight stroke has to arrive with just its two ends. An
  // empty object stands for a point whose values don't matter here, but the number of points still
  // counts.
  const strokes = [
    {
      tool: 'pencil',
      width: 0.04,
      points: [{ x: expect.closeTo(0.3) }, { x: expect.closeTo(0.7) }],
    },
    { tool: 'eraser', width: 0.07, points: [{}, { y: 1 }] },
    { tool: 'pencil', points: [{}] },
  ];
  await expect.poll(() => drawings).toMatchObject([{ strokes }]);
});

test('an episode on the body map begins only after the last one has ended', async ({
  signedIn: page,
}) => {
  const path = `/health${headache}` as const;
  const symptom = await requestElsewhere<object>(page, `GET ${path}`);
  // The whole symptom is sent back with only its map changed, before the page is opened, so that
  // the page loads it with the face as its map.
  await requestElsewhere(page, `PUT ${path}`, { ...symptom, map: 'face' });
  await page.goto(todaysHeadache);
  // Holds back the end of the running headache, so that the new episode is started while the old
  // one is still open on the server.
  const end = await holdRequests(page, 'PATCH /health/events/*');
  await button(page, "It's over").click();
  await page.getByRole('link', { name: 'Headache', exact: true }).first().click();
  await button(page, 'New episode').click();
  await button(page, 'Start the episode').click();
  end();
  await expect(page.getByRole('link', { name: 'Draw Face' })).toBeVisible();
  const { open_episodes } = await requestElsewhere<{ open_episodes: object[] }>(
    page,
    `GET ${path}`,
  );
  // Exactly one open episode may be left, the new one. Had its start overtaken the held end, the
  // server would still have had today's headache open.
  expect(open_episodes).toMatchObject([{ details: { place: { key: 'face' } } }]);
});

test('while the photo of a new episode is sent, other saves go on', async ({ signedIn: page }) => {
  await page.goto(`${eczema}/new?place=neck`);
  // This hold is not released: archiving the symptom has to get through while the upload is still
  // under way.
  await holdRequests(page, 'POST /health/events/*/photos');
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  await page.getByRole('link', { name: 'Eczema', exact: true }).first().click();
  await page.getByRole('link', { name: 'Set up Eczema' }).click();
  await page.getByRole('switch', { name: 'Archive symptom' }).click();
  await expect
    .poll(() => requestElsewhere(page, `GET /health${eczema}`))
    .toMatchObject({ archived: true });
});

test('a flare that begins with a photo is listed once while its page is read again', async ({
  signedIn: page,
}) => {
  await page.goto(`${eczema}/new?place=neck`);
  const upload = await holdRequests(page, 'POST /health/events/*/photos');
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  await page.getByRole('link', { name: 'Eczema', exact: true }).first().click();
  const flares = mainOf(page).locator('a', { hasText: 'Neck' });
  await expect(mainOf(page)).toContainText('flares in 6 months');
  // Set only once the page shows its content, so that it catches the later reading of the history.
  // As it stays held, the list has to get by without the fresh answer.
  await holdRequests(page, 'GET /health/symptoms/*/history');
  upload();
  // Waits for a link that can be used, since the count alone could also be met by one that is
  // still inert.
  await expect(flares.and(page.locator(':not([inert])'))).toBeVisible();
  await expect(flares).toHaveCount(1);
});

/**
 * The last part of the page's path is the id of the event, so `/symptoms/…/episodes/<id>` becomes
 * `/health/events/<id>`.
 */
const flareEvent = `/health/events/${handFlare.split('/').at(-1)}` as const;
const strokeElsewhere = { tool: 'pencil', width: 0.04, points: [{ x: 0.1, y: 0.1 }] };

/**
 * Takes the last drawing in the list as the current one, and gives an empty list when there is
 * none.
 */
async function storedStrokes(page: Page): Promise<object[]> {
  const { drawings } = await requestElsewhere<{ drawings: { strokes: object[] }[] }>(
    page,
    `GET ${flareEvent}/media`,
  );
  return drawings.at(-1)?.strokes ?? [];
}

/**
 * Reads the stored strokes and writes them back with one more. The two requests are separate, so a
 * save by the page in between would be overwritten: call it while the page has none on its way.
 */
const drawElsewhere = async (page: Page) =>
  requestElsewhere(page, `PUT ${flareEvent}/drawing`, {
    strokes: [...(await storedStrokes(page)), strokeElsewhere],
  });

test('a drawing that had to wait keeps what another device has drawn since, and brings back nothing undone', async ({
  signedIn: page,
}) => {
  const stored = () => storedStrokes(page);
  await page.goto(`${handFlare}/draw`);
  await surface(page).waitFor();
  await draw(page, [0.5, 0.5]);
  // It is saved with the photo.
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  // One stroke from the sample and the dot just drawn.
  await expect.poll(stored).toHaveLength(2);
  await expect(button(page, 'Undo')).toBeEnabled();
  await page.context().setOffline(true);
  await button(page, 'Undo').click();
  await draw(page, [0.3, 0.6], [0.7, 0.6]);
  await button(page, 'Done').click();
  // The server now has the old stroke, the dot and this one, while the page has undone the dot and
  // drawn a line. Once online, the result must be the old stroke, the line with its two points,
  // and this one. Sending the page's own list would lose the last, and merely adding to the stored
  // list would bring back the dot.
  await drawElsewhere(page);
  await page.context().setOffline(false);
  // The first one is of an earlier day, with which it began.
  await expect.poll(stored).toMatchObject([{}, { points: [{}, {}] }, strokeElsewhere]);
});

test('a photo that was added without a network goes with its flare, which was deleted then', async ({
  signedIn: page,
}) => {
  await page.goto(handFlare);
  await button(page, 'Delete flare').waitFor();
  await page.context().setOffline(true);
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  await button(page, 'Delete flare').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  // The photo and the deletion are both waiting.
  const notice = page.getByText('(2 changes)');
  await expect(notice).toBeVisible();
  // Slows each request to an event by 300 ms, so that the waiting changes don't finish at once,
  // then passes it on to the next handler or the network.
  await page.route('**/health/events/**', async (route) => {
    await new Promise((goOn) => setTimeout(goOn, 300));
    await route.fallback();
  });
  await page.context().setOffline(false);
  await expect(notice).toBeHidden();
  // A count of no alerts is met at once, so it means something only after the requests have come
  // to rest.
  await page.waitForLoadState('networkidle');
  await expect(page.getByRole('alert')).toHaveCount(0);
});

test('a drawing that was refused and is saved on leaving keeps what another device has drawn since', async ({
  signedIn: page,
}) => {
  await page.goto(handFlare);
  await page.getByRole('link', { name: 'Draw Right back of hand' }).click();
  // Nothing can be undone in an editor that has just opened, so this also shows that it is there
  // before the stroke is drawn.
  await expect(button(page, 'Undo')).toBeDisabled();
  await draw(page, [0.5, 0.5]);
  const mend = await failRequests(page, 'PUT /health/events/*/drawing', { status: 500 });
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  await expect(page.getByRole('alert')).toBeVisible();
  // The page's save was refused, so the server holds the old stroke and now this one. Leaving the
  // editor saves again, and the dot has to come between them.
  await drawElsewhere(page);
  mend();
  await page.goBack();
  await expect.poll(() => storedStrokes(page)).toMatchObject([{}, {}, strokeElsewhere]);
});

test('a drawing that has arrived is saved, though its answers are lost', async ({
  signedIn: page,
}) => {
  await page.goto(`${handFlare}/draw`);
  await surface(page).waitFor();
  await loseAnswers(page, 'PUT /health/events/*/drawing');
  await draw(page, [0.5, 0.5]);
  await button(page, 'Done').click();
  await expect(page).toHaveURL(handFlare);
});

test('a save resumes where it failed, and skips a photo that is rejected', async ({
  signedIn: page,
}) => {
  const sent: string[] = [];
  page.on('request', (request) => {
    // Keeps the last word of the path: `/health/events/<id>/photos` becomes `photos`.
    if (request.method() !== 'GET') sent.push(request.url().replace(/.*\/(\w+).*/, '$1'));
  });
  await page.goto(`${eczema}/new?place=neck`);
  await draw(page, [0.5, 0.6]);
  const mend = await failRequests(page, 'POST /health/events/*/photos', { status: 500 });
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  await expect(page.getByRole('alert')).toHaveText('Could not save. Try again.');

  mend();
  await page.getByLabel('Choose a photo').setInputFiles({ ...photo, buffer: Buffer.from('text') });
  await expect(page.getByRole('alert')).toHaveText('Choose a photo.');
  await button(page, 'Start the flare').click();
  await expect(button(page, 'Photo Mon 9 Mar')).toHaveCount(1);
  // The flare and its drawing are sent once each, though saving was tried several times. Of the
  // three photo requests, one met the failure and one photo is stored in the end.
  expect(sent).toEqual(['events', 'drawing', 'photos', 'photos', 'photos']);
});

test('a photo that is too large has no "Retry", and is over once another one is chosen', async ({
  signedIn: page,
}) => {
  await page.goto(handFlare);
  // Created in the page: sending it from here takes a busy machine very long.
  const choice = page.getByLabel('Choose a photo');
  const chooseLarge = async () => {
    // The files of an input can be set only from a file list, which `DataTransfer` provides.
    // Setting them fires no event, so `change` is dispatched by hand.
    await choice.evaluate((input: HTMLInputElement) => {
      const chosen = new DataTransfer();
      const type = 'image/jpeg';
      // 21 MiB, or 22,020,096 bytes, which is 1 MiB over the limit.
      chosen.items.add(new File([new Uint8Array(21 * 2 ** 20)], 'hand.jpg', { type }));
      input.files = chosen.files;
      input.dispatchEvent(new Event('change', { bubbles: true }));
    });
    await expect(page.getByRole('alert')).toHaveText('Choose a photo up to 20 MiB.');
  };
  await chooseLarge();
  await choice.setInputFiles(photo);
  await expect(page.getByRole('button', { name: 'Photo Mon 9 Mar' })).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);
  await chooseLarge();
  // With such large files, a busy machine still keeps the first one for a while.
  const kept = async () => JSON.parse(await keptSaves(page)).length;
  // Two photos were too large, but the first was done with once a good one followed it. Waiting
  // for this also makes sure the second is kept before the page is left.
  await expect.poll(kept).toBe(1);
  await page.goBack();
  // This loads the page afresh, so the notice has to come from the save that was kept.
  await page.goto(eczema);
  const notice = page.getByRole('region', { name: 'Not saved' });
  await expect(notice).toContainText('Could not save the photo. Choose a photo up to 20 MiB.');
  await expect(button(page, 'Retry')).toHaveCount(0);
});

test("a drawing that can't be saved on leaving is kept in a notice", async ({ signedIn: page }) => {
  await page.goto(handFlare);
  await page.getByRole('link', { name: 'Draw Right back of hand' }).click();
  await expect(button(page, 'Undo')).toBeDisabled();
  await draw(page, [0.4, 0.7]);
  const mend = await failRequests(page, 'PUT /health/events/*/drawing');
  await page.goBack();
  await expect(page.getByText('Could not save the drawing of Right back of hand.')).toBeVisible();
  // A stroke of one point is shown as a circle. The unsaved one must not appear in the picture as
  // if it were stored.
  await expect(surface(page).locator('circle')).toHaveCount(0);
  mend();
  await button(page, 'Retry').click();
  await expect(surface(page).locator('circle')).toHaveCount(1);

  await button(page, 'How it changed').click();
  // Both captions have to match in this order: the sample's earlier drawing, then the one just
  // saved.
  await expect(page.getByRole('dialog').locator('figcaption')).toHaveText(['Tue 3 Mar', 'Today']);
  await expectAccessible(page);
  await button(page, 'Close').click();

  await button(page, 'Photo Tue 3 Mar').click();
  await expect(page.getByRole('dialog').locator('img')).toBeVisible();
  await button(page, 'Delete photo').click();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  await expect(page.getByRole('button', { name: /^Photo / })).toHaveCount(2);
});

test('an editor never starts from an older drawing than the last one saved', async ({
  signedIn: page,
}) => {
  const dots = surface(page).locator('circle');
  await page.goto(handFlare);
  const editor = page.getByRole('link', { name: 'Draw Right back of hand' });
  await editor.click();
  await expect(button(page, 'Undo')).toBeDisabled();
  await draw(page, [0.4, 0.7]);
  const go = await holdRequests(page, 'PUT /health/events/*/drawing');
  // Leaving the editor sends the drawing, which is held, so the editor opened next has to take the
  // dot from the save under way.
  await page.goBack();
  await editor.click();
  await expect(button(page, 'Undo')).toBeDisabled();
  await expect(dots).toHaveCount(1);

  // Anything loaded after that save was drawn on another device since.
  const read = await holdRequests(page, 'GET /health/events/*/media');
  // Awaited only after `go()`, but set up before it, so that the response can't be missed.
  const saved = page.waitForResponse('**/drawing?*');
  go();
  await saved;
  // Two dots that replace the whole stored drawing. The editor must then show these 2: 1 would be
  // its own older state, and 3 a mixture of both.
  const strokes = [0.2, 0.8].map((x) => ({ tool: 'pencil', width: 0.04, points: [{ x, y: 0.5 }] }));
  const drawing = `/health/events/${handFlare.split('/').at(-1)}/drawing` as const;
  await requestElsewhere(page, `PUT ${drawing}`, { strokes });
  read();
  await expect(dots).toHaveCount(2);
});

test('while a photo that failed is sent again, one goes on from the newest drawing', async ({
  signedIn: page,
}) => {
  const dots = surface(page).locator('circle');
  const drawDot = async (place: [number, number]) => {
    await page.getByRole('link', { name: 'Draw Right back of hand' }).click();
    await expect(button(page, 'Undo')).toBeDisabled();
    await draw(page, place);
  };
  const photos = 'POST /health/events/*/photos';
  await page.goto(handFlare);
  await drawDot([0.2, 0.2]);
  const mend = await failRequests(page, photos, { status: 500 });
  // Choosing a photo saves the drawing too, so the first dot is stored while the photo fails.
  await page.getByLabel('Choose a photo').setInputFiles(photo);
  await expect(page.getByRole('alert')).toBeVisible();
  await page.goBack();
  await expect(button(page, 'Retry')).toBeVisible();
  mend();
  await drawDot([0.8, 0.8]);
  await button(page, 'Done').click();
  await expect(page).toHaveURL(handFlare);
  await holdRequests(page, photos);
  // Set up before the click, so that the third dot is drawn while the repeated upload is surely on
  // its way.
  const sent = page.waitForRequest('**/photos');
  await button(page, 'Retry').click();
  await sent;
  await drawDot([0.5, 0.5]);
  // An editor that began from the drawing of the failed save would know only the first dot and
  // show 2.
  await expect(dots).toHaveCount(3);
});

test('drawings that could not be read are not shown as empty while they are asked for again', async ({
  signedIn: page,
}) => {
  const media = 'GET /health/events/*/media';
  await failRequests(page, media, { status: 500 });
  await page.goto(handFlare);
  const failure = page.getByText('Could not load drawings and photos.');
  await expect(failure).toBeVisible();
  // The first reading has failed. The next one is held, which keeps the page in the state between
  // question and answer.
  await holdRequests(page, media);
  const asked = page.waitForRequest('**/media*');
  await page.getByRole('button', { name: 'Stress' }).click();
  await asked;
  // Another change while the answer is still out must not replace the failure with an empty list
  // either.
  await page.getByRole('button', { name: 'Wool' }).click();
  await expect(failure).toBeVisible();
});

test("an episode in progress doesn't block the way back", async ({ signedIn: page }) => {
  const path = `/health${headache}` as const;
  const symptom = await requestElsewhere<object>(page, path);
  await requestElsewhere(page, `PUT ${path}`, { ...symptom, map: 'body' });
  await page.goto(`${headache}/new?place=scalp`);
  // The sample's headache of today is still open, so the server refuses this start, and the
  // drawing has nowhere to go.
  await draw(page, [0.5, 0.3]);
  await button(page, 'Start the episode').click();
  await expect(page.getByRole('alert')).toContainText('already has an open episode');
  await button(page, 'Back').click();
  await expect(button(page, 'Scalp')).toBeVisible();
  // The refused drawing is named together with its reason, so leaving the form doesn't drop it
  // silently.
  await expect(page.getByRole('alert')).toContainText(/drawing of Scalp.*already has an open/);
});

test('a place outside the body has a name and photos, but no drawing', async ({
  signedIn: page,
}) => {
  await page.goto(`${eczema}/new`);
  await button(page, 'Somewhere else').click();
  await expect(button(page, 'Eyelids')).toBeVisible();
  // Without a place on the map, the flare needs a name before it can start.
  await expect(button(page, 'Start the flare')).toBeDisabled();
  await page.getByLabel('Name').fill(' Behind the ear ');
  await button(page, 'Start the flare').click();
  await expect(page).toHaveTitle('Flare · day 1 — Ostrel');
  const uploads = 'POST /health/events/*/photos';
  await loseAnswers(page, uploads);
  const addPhoto = () => page.getByLabel('Choose a photo').setInputFiles(photo);
  // This upload arrives but its answer is lost, and the photo still has to be listed once.
  await addPhoto();
  const photos = button(page, 'Photo Mon 9 Mar');
  await expect(photos).toContainText('Today');
  // It can be pressed once it is saved.
  await photos.click({ trial: true });
  // One that never arrived is not found in the next one.
  const mend = await failRequests(page, uploads);
  await addPhoto();
  await expect(page.getByRole('alert')).toBeVisible();
  mend();
  // The same file for the third time, so its content can't tell the uploads apart. The second
  // failed and must not be taken for this one: 2 photos are listed, and 3 after its retry.
  await addPhoto();
  await expect(photos).toHaveCount(2);
  await button(page, 'Retry').click();
  await expect(photos).toHaveCount(3);
  await expect(surface(page)).toHaveCount(0);

  // Opening the editor by its address must give a message, as there is no picture for this place.
  await page.goto(`${page.url()}/draw`);
  await expect(mainOf(page)).toContainText('Drawing unavailable.');
});
