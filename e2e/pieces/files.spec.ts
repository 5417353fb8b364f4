/*
 * Opens files from the page's list and checks the viewer against the server's files, with single
 * requests replaced where an error or a changed file is needed. The session is stored before each
 * test, but the tests open the page themselves, because many routes and scripts have to be in
 * place before the first request. Handlers that read a variable see its value at the time of the
 * request, so a test can change the answer midway.
 */
import type { Page } from '@playwright/test';
import { keepTokens, openSession } from '../test.ts';
import { expect, expectAccessible, test } from './test.ts';

const files = '**/api/v1/ai/chat/files';

test.beforeEach(async ({ page, server }) => keepTokens(page, await openSession(page, server)));

/**
 * The dialog bears the name of its file, so the same text finds the button and then the viewer.
 */
const open = async (page: Page, name: string) => {
  await page.getByRole('button', { name }).click();
  return page.getByRole('dialog', { name });
};

test('shows a picture beside its details @everywhere', async ({ page, openPieces, isMobile }) => {
  await openPieces('files');
  const viewer = await open(page, 'Harbour at dusk.png');
  await expect(viewer.getByRole('img', { name: 'Harbour at dusk.png' })).toBeVisible();
  const details = viewer.getByRole('region', { name: 'What Ostrel read from it' });
  await expect(details).toContainText('No text found');
  // The label and the text are separate elements, and their contents are joined without a space.
  await expect(details).toContainText('You saidThe view from the balcony');
  await expect(viewer.getByRole('region', { name: 'Sent in' })).toHaveCount(isMobile ? 0 : 1);
  await expectAccessible(page);

  // The wait starts before the click and is awaited after it, as the download could otherwise
  // begin unnoticed.
  const download = page.waitForEvent('download');
  await viewer.getByRole('link', { name: 'Download' }).click();
  expect((await download).suggestedFilename()).toBe('Harbour at dusk.png');

  await page.keyboard.press('Escape');
  await expect(viewer).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Harbour at dusk.png' })).toBeFocused();
});

test('loads the pages of a PDF as they scroll into view', async ({ page, openPieces }) => {
  const fetched: string[] = [];
  await page.route(`${files}/*/pages/*`, (route) => {
    // The last part of the address is the page number, so an address ending in pages/3 gives '3'.
    // That page gets an error, the others come from the server.
    const number = route.request().url().split('/').pop() ?? '';
    fetched.push(number);
    return number === '3' ? route.fulfill({ status: 500 }) : route.continue();
  });
  await openPieces('files');
  const viewer = await open(page, 'Bicycle manual.pdf');
  await expect(viewer.getByRole('img', { name: 'Page 1' })).toBeVisible();
  // All 30 places exist from the start, while the pictures in them are fetched later: page 30 must
  // not have been asked for yet.
  await expect(viewer.getByRole('group', { name: /^Page/ })).toHaveCount(30);
  await expect(viewer.getByText('12 more pages')).toBeAttached();
  expect(fetched).not.toContain('30');
  await expectAccessible(page);

  // Without `exact` the name would also match page 30.
  await viewer.getByRole('group', { name: 'Page 3', exact: true }).scrollIntoViewIfNeeded();
  await expect(viewer.getByText('Could not load page 3')).toBeVisible();
  await viewer.getByRole('group', { name: 'Page 30' }).scrollIntoViewIfNeeded();
  await expect(viewer.getByRole('img', { name: 'Page 30' })).toBeVisible();
});

test('reports an error for each part of the viewer', async ({ page, openPieces }) => {
  await openPieces('files');
  await expect(page.getByRole('img', { name: 'The harbour' })).toBeVisible();
  // Set only once the list and the picture are there, so that just the requests of the viewer
  // fail.
  await page.route(`${files}/**`, (route) => route.fulfill({ status: 500 }));
  const viewer = await open(page, 'Moving list.md');
  // A list expects exactly these alerts in this order, so an extra one fails as well.
  await expect(viewer.getByRole('alert')).toHaveText([
    'Could not load the file details.',
    'Could not load the text.',
  ]);
  await expect(viewer).toContainText('/workspace/Moving list.md');
});

test("shows an error if the browser can't display the file", async ({ page, openPieces }) => {
  // The answer succeeds and claims to be a PNG, but its body can't be decoded. The error thus
  // shows up when the browser draws it, not in the status.
  const noPicture = { contentType: 'image/png', body: 'no picture' };
  await page.route(`${files}/*/{content,pages/*}`, (route) => route.fulfill(noPicture));
  await openPieces('files');
  await expect(page.getByText('The harbour')).toBeVisible();
  const manual = await open(page, 'Bicycle manual.pdf');
  await expect(manual.getByText('Could not load page 1')).toBeVisible();
  await page.keyboard.press('Escape');
  const picture = await open(page, 'Harbour at dusk.png');
  await expect(picture.getByRole('alert')).toHaveText('Could not load this picture.');
});

test('shows a picture that was replaced at the same path', async ({ page, openPieces }) => {
  let version = '2026-03-01T08:00:00Z';
  const contentReads: string[] = [];
  await page.route(`${files}?*`, async (route) => {
    const answer = await (await route.fetch()).json();
    // The files are the server's own, only their time of change is set by the test.
    for (const file of answer.data.files) file.updated_at = version;
    await route.fulfill({ json: answer });
  });
  await page.route(`${files}/*/content`, (route) => {
    // Notes which version was current at each read of the content, so the list shows both how
    // often and when it was read.
    contentReads.push(version);
    return route.continue();
  });
  const picture = page.getByRole('img', { name: 'The harbour' });
  // Waits until the old image is gone, then for the new one's lookup by path. Without that wait
  // the picture could be seen before its version had been compared.
  const drawAgain = async () => {
    await page.getByRole('button', { name: 'Pictures' }).click();
    await expect(picture).toHaveCount(0);
    const read = page.waitForResponse((answer) => answer.url().includes('harbour-at-dusk'));
    await page.getByRole('button', { name: 'Pictures' }).click();
    await read;
    await expect(picture).toBeVisible();
  };

  await openPieces('files');
  await expect(picture).toBeVisible();
  await expect(page.getByText('No picture lies here')).toBeVisible();
  await drawAgain();
  // The time of change is the same, so the picture is drawn again without a second read.
  expect(contentReads).toHaveLength(1);
  version = '2026-03-09T08:00:00Z';
  await drawAgain();
  await expect.poll(() => contentReads).toEqual(['2026-03-01T08:00:00Z', version]);
});

test('saves through a phone shell, and shares if the browser can', async ({ page, openPieces }) => {
  // Runs before the page's own code, which then finds a browser that offers sharing. The share
  // fails with a TypeError and not an AbortError, so it counts as a failure and not as a cancelled
  // share.
  await page.addInitScript(() => {
    Object.assign(navigator, {
      canShare: () => true,
      share: () => Promise.reject(new TypeError('Broken')),
    });
  });
  await openPieces('files');
  const save = page.getByRole('button', { name: 'Save on phone' });
  await save.click();
  await expect(page.getByRole('alert')).toHaveText('Could not save this file. Try again.');
  // The second attempt is cancelled by the user, which is no failure: the count reaches 2 and the
  // alert goes away.
  await save.click();
  await expect(page.getByText('2 saves')).toBeVisible();
  await expect(page.getByRole('alert')).toHaveCount(0);

  await page.setViewportSize({ width: 800, height: 600 });
  const viewer = await open(page, 'Moving list.md');
  await viewer.getByRole('button', { name: 'Share' }).click();
  await expect(viewer.getByRole('alert')).toHaveText('Could not share this file. Try again.');
  // Where sharing is offered, it stands in place of the download link.
  await expect(viewer.getByRole('link', { name: 'Download' })).toHaveCount(0);
  await expect(viewer.getByRole('button', { name: 'Close file' })).toBeInViewport({ ratio: 1 });
});

test("a file in its own tab can't act for the user", async ({ page, context, openPieces }) => {
  // If it runs with access to the storage, it leaves an id on the root element, even when the
  // storage is empty and the id is 0. No id means that it didn't run or couldn't read the storage.
  const script = '<script>document.documentElement.id = localStorage.length</script>';
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${script}</svg>`;
  let answer = { contentType: 'image/svg+xml', body: drawing };
  await page.route(`${files}/*/content`, (route) => route.fulfill(answer));
  await openPieces('files');
  const viewer = await open(page, 'Harbour at dusk.png');
  const picture = viewer.getByRole('img', { name: 'Harbour at dusk.png' });
  const tab = await context.newPage();
  // Scripts in an SVG don't run inside an image, so the address has to be opened as a page of its
  // own for this to tell anything.
  await tab.goto((await picture.getAttribute('src')) ?? '');
  await expect(tab.locator('svg')).not.toHaveAttribute('id');

  await page.keyboard.press('Escape');
  answer = { contentType: 'text/html', body: script };
  const list = await open(page, 'Moving list.md');
  const address = await list.getByRole('link', { name: 'Download' }).getAttribute('href');
  // Playwright rejects a navigation that turns into a download. Here that is the wanted outcome:
  // the HTML is saved and not shown as a page.
  await expect(tab.goto(address ?? '')).rejects.toThrow('Download is starting');
});
