/*
 * Serves a user's chat files: the list, uploads, notes, extracted text, the stored bytes and JPEG
 * pictures of them. Each request finds the record in the user's own list first, and only its id
 * leads to the content in the store. PDFs and photos are drawn when asked for, and a failed
 * drawing becomes a 422.
 */
import * as z from 'zod/mini';
import { found, Refusal, type Request, type Routes } from '../family.ts';
import { readBody, readUpload, userOf } from '../requests.ts';
import { chatFilesOf, receiveFile, recordOf } from './files.ts';
import { drawPdfPage } from './pdfs.ts';
import { shrinkPhoto } from './photos.ts';

/** The files that the user sent to the assistant, and those that it created. */
export const fileRoutes: Routes = (api, services) => {
  const { store, now } = services;
  const mine = (c: Request) => chatFilesOf(store, userOf(c));
  const fileOf = (c: Request) => found(mine(c).get(c.req.param('id') ?? ''), 'File');
  // Goes through `fileOf`, so the bytes can't be reached by an id that isn't in the user's list.
  const contentOf = (c: Request) => found(store.file(fileOf(c).id), 'Content');

  api.get('/', (c) => {
    // Reversed, so the last file in the stored list comes first.
    const files = mine(c).list().map(recordOf).reverse();
    const text = (c.req.query('q') ?? '').toLowerCase();
    const path = c.req.query('path');
    // The empty default text matches every name. `total` below counts all files, so a screen can
    // tell an empty search from an empty list.
    const matching = files.filter(
      (file) =>
        file.name.toLowerCase().includes(text) && (path === undefined || file.path === path),
    );
    return c.json({ data: { files: matching, total: files.length } });
  });
  api.post('/', async (c) => {
    const file = await readUpload(c);
    const record = await receiveFile(services, userOf(c), file);
    return c.json({ data: record }, 201);
  });
  api.get('/:id', (c) => c.json({ data: recordOf(fileOf(c)) }));
  api.patch('/:id', async (c) => {
    // The file is looked up before the body is read, so an unknown id is a 404 whatever was sent.
    // The note and the time come last to replace the old ones.
    const changed = {
      ...fileOf(c),
      ...(await readBody(c, noteBody)),
      updated_at: now().toISOString(),
    };
    return c.json({ data: recordOf(mine(c).save(changed.id, changed)) });
  });
  api.get('/:id/text', (c) => {
    const text = fileOf(c).page_texts.join('\n\n');
    // Measured on the full text, so exactly 20,000 characters don't count as truncated.
    const truncated = text.length > longestText;
    return c.json({ data: { text: text.slice(0, longestText), truncated } });
  });
  api.get('/:id/content', (c) => {
    const { type, bytes } = contentOf(c);
    return c.body(bytes, 200, { 'Content-Type': type });
  });
  api.get('/:id/preview', async (c) => {
    const { kind, has_preview } = fileOf(c);
    // Checked before the content is read, so files that can't be drawn never reach the drawing
    // code.
    if (!has_preview) throw new Refusal(404, 'Preview not found');
    const { bytes } = contentOf(c);
    return asPicture(
      c,
      kind === 'pdf' ? drawPdfPage(bytes, 1, previewSide) : shrinkPhoto(bytes, previewSide),
    );
  });
  api.get('/:id/pages/:page', async (c) => {
    const page = Number(c.req.param('page'));
    // Pages count from 1. Text such as `abc` becomes NaN and 1.5 isn't whole, so both give a 404,
    // as does every page of a file whose `pages` is null.
    const exists = Number.isInteger(page) && page >= 1 && page <= (fileOf(c).pages ?? 0);
    if (!exists) throw new Refusal(404, 'Page not found');
    return asPicture(c, drawPdfPage(contentOf(c).bytes, page, pageSide));
  });
};

/**
 * Takes the drawing as a promise, so that one catch covers PDFs and photos alike.
 */
async function asPicture(c: Request, drawing: Promise<Uint8Array<ArrayBuffer>>) {
  const jpeg = await drawing.catch(() => {
    throw new Refusal(422, 'This file is damaged');
  });
  return c.body(jpeg, 200, { 'Content-Type': 'image/jpeg' });
}

/**
 * Trimmed before it is measured. An empty note is allowed, which is how one is cleared.
 */
const noteBody = z.object({
  note: z.string().check(z.trim(), z.maxLength(500, 'These words are too long')),
});
const longestText = 20_000;
const previewSide = 800;
const pageSide = 1800;
