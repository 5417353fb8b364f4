import * as z from 'zod/mini';
import { drawPage } from '../drawnFiles.ts';
import { found, Refusal, type Request, type Routes } from '../family.ts';
import { readBody, readUpload, userOf } from '../requests.ts';
import { chatFilesOf, receiveFile, recordOf } from './files.ts';

/** The files that the user sent to the assistant, and those that it made. */
export const fileRoutes: Routes = (api, services) => {
  const { store, now } = services;
  const mine = (c: Request) => chatFilesOf(store, userOf(c));
  const fileOf = (c: Request) => found(mine(c).get(c.req.param('id') ?? ''), 'File');
  const bytesOf = (c: Request) => {
    const { type, bytes } = found(store.file(fileOf(c).id), 'Content');
    return c.body(bytes, 200, { 'Content-Type': type });
  };

  api.get('/', (c) => {
    const files = mine(c).list().map(recordOf).reverse();
    const text = (c.req.query('q') ?? '').toLowerCase();
    const path = c.req.query('path');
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
    const changed = {
      ...fileOf(c),
      ...(await readBody(c, noteBody)),
      updated_at: now().toISOString(),
    };
    return c.json({ data: recordOf(mine(c).save(changed.id, changed)) });
  });
  api.get('/:id/text', (c) => {
    const text = fileOf(c).page_texts.join('\n\n');
    const truncated = text.length > longestText;
    return c.json({ data: { text: text.slice(0, longestText), truncated } });
  });
  api.get('/:id/content', bytesOf);
  api.get('/:id/preview', bytesOf);
  api.get('/:id/pages/:page', (c) => {
    const { name, pages, page_texts } = fileOf(c);
    const page = Number(c.req.param('page'));
    if (!(page >= 1 && page <= (pages ?? 1))) throw new Refusal(404, 'Page not found');
    // An uploaded PDF is not read here: its pages only say what they are.
    const text = page_texts[page - 1] ?? `${name}\nPage ${page}`;
    return c.body(drawPage(text.split('\n')), 200, { 'Content-Type': 'image/svg+xml' });
  });
};

const noteBody = z.object({ note: z.string() });
const longestText = 20_000;
