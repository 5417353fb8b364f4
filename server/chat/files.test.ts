/*
 * Uploads files through the same client functions that the screens use and checks what the server
 * makes of them: text, pages, size and pictures. Every test starts its own server and signs in
 * before the first upload. Pictures are judged by their pixels and dimensions, so the drawing code
 * really runs.
 */
import sharp from 'sharp';
import { expect, test } from 'vitest';
import { type Answer, apiRequest } from '#/api/apiRequest.ts';
import {
  chatFilePath,
  getChatFilePage,
  getChatFilePreview,
  getChatFileText,
  listChatFiles,
} from '#/ui/files/client.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { drawPdf } from '../drawnFiles.ts';
import { connectToTestServer, signIn } from '../testBed.ts';

/**
 * Returns the promise unawaited, so a test can also expect an upload to be refused.
 */
function upload(name: string, content: string | Uint8Array) {
  const data = new FormData();
  data.set('file', new File([Buffer.from(content)], name));
  return apiRequest<Answer<ChatFile>>({ url: '/api/v1/ai/chat/files', method: 'POST', data });
}

/**
 * Wraps the answer in sharp, which can read its size and colours.
 */
const opened = async (picture: Promise<Blob>) => sharp(await (await picture).arrayBuffer());

test('keeps an uploaded file, its text and its note, and finds it by its path', async () => {
  connectToTestServer();
  await signIn();

  // The ending alone decides here, as the content is harmless text.
  await expect(upload('tool.exe', 'x')).rejects.toMatchObject({ status: 415 });
  const { data: file } = await upload('Ideas.md', 'A boat');
  // "A boat" is six characters of one byte each.
  expect(file).toMatchObject({ kind: 'text', size_bytes: 6, text_state: 'read', note: null });
  expect((await getChatFileText(file.id)).data).toEqual({ text: 'A boat', truncated: false });

  await apiRequest({ url: chatFilePath(file.id), method: 'PATCH', data: { note: 'For May' } });
  // An empty search text matches every name, so only the path narrows the list, and the sample
  // files drop out.
  expect((await listChatFiles('', file.path)).data.files).toMatchObject([
    { id: file.id, note: 'For May' },
  ]);
});

test('reads and renders the pages of a PDF', { timeout: 60_000 }, async () => {
  connectToTestServer({ sample: false });
  await signIn();
  // Two pages, the second without any lines, which gives the blank page that is compared below.
  const { data: pdf } = await upload('Letter.pdf', drawPdf([['Dear Sam,', 'the van'], []]));
  expect(pdf).toMatchObject({ pages: 2, text_state: 'read', has_preview: true });
  expect((await getChatFileText(pdf.id)).data.text.trim()).toBe('Dear Sam,\nthe van');

  // The lowest value of the first colour channel: 0 is black and 255 is white.
  const darkest = async (page: number) =>
    (await (await opened(getChatFilePage(pdf.id, page))).stats()).channels[0]?.min;
  // Dark pixels prove that the letters were drawn. A minimum of 255 on the second page means that
  // it is entirely white there.
  expect(await darkest(1)).toBeLessThan(100);
  expect(await darkest(2)).toBe(255);
  // One past the end: the PDF has two pages.
  await expect(getChatFilePage(pdf.id, 3)).rejects.toMatchObject({ status: 404 });
});

test('serves a photo upright and small', { timeout: 60_000 }, async () => {
  connectToTestServer({ sample: false });
  await signIn();
  // Orientation 6 tells viewers to turn the picture by 90 degrees, so a stored 2000 by 1000 is
  // meant to be seen as 1000 by 2000.
  const onItsSide = sharp({
    create: { width: 2000, height: 1000, channels: 3, background: 'teal' },
  })
    .withMetadata({ orientation: 6 })
    .jpeg();
  const { data: photo } = await upload('Door.jpg', await onItsSide.toBuffer());
  expect(photo).toMatchObject({ width: 1000, height: 2000, text_state: 'none', has_preview: true });
  // The longer side shrinks from 2000 to 800, and the other by the same factor from 1000 to 400.
  const preview = await opened(getChatFilePreview(photo.id));
  expect(await preview.metadata()).toMatchObject({ width: 400, height: 800 });
});

// An accepted ending with content that isn't a PDF or photo: the upload succeeds, but the record
// has no pages, size or preview.
test.for(['Broken.pdf', 'Phone.heic'])(
  "keeps %s, which it can't open",
  { timeout: 60_000 },
  async (name) => {
    connectToTestServer({ sample: false });
    await signIn();
    const { data: file } = await upload(name, 'something else');
    expect(file).toMatchObject({
      pages: null,
      width: null,
      text_state: 'none',
      has_preview: false,
    });
    // The preview is refused as not found rather than as damaged, because `has_preview` is checked
    // before anything is drawn.
    await expect(getChatFilePreview(file.id)).rejects.toMatchObject({ status: 404 });
  },
);
