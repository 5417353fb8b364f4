/*
 * Serves the files of a user's chat: upload, list, note, text, bytes and drawn pages. An upload
 * passes `receiveFile`, which settles its kind and text, then `addChatFile`, which stores the
 * bytes and the record under one id; the sample files take the second step directly. Handlers find
 * a file through the signed-in user's records before they touch its bytes. The stored record
 * carries the page texts, and `recordOf` strips them from the records that clients receive.
 */
import { randomUUID } from 'node:crypto';
import * as z from 'zod/mini';
import type { ChatFile } from '#/ui/files/records.ts';
import { drawPage, drawPdf, drawPng } from './drawnFiles.ts';
import { type Family, found, Refusal, type Request, readBody, type Services } from './family.ts';
import type { Store } from './store.ts';

/** The files that the user sent to the assistant, and those that it made. */
export const chatFiles: Family = {
  name: 'ai/chat/files',
  routes: (api, services) => {
    const { store, now } = services;
    const mine = (c: Request) => chatFilesOf(store, c.get('signedIn').userId);
    const fileOf = (c: Request) => found(mine(c).get(c.req.param('id') ?? ''), 'File');
    // The store finds bytes by id alone, so the owner is checked first: `fileOf` refuses an id
    // that is not among the user's records.
    const bytesOf = (c: Request) => {
      const { type, bytes } = found(store.file(fileOf(c).id), 'Content');
      return c.body(bytes, 200, { 'Content-Type': type });
    };

    api.get('/', (c) => {
      const files = mine(c).list().map(recordOf).reverse();
      // An empty `q` matches every name, while `path` must be equal in full. `total` counts the
      // files before this filter.
      const text = (c.req.query('q') ?? '').toLowerCase();
      const path = c.req.query('path');
      const matching = files.filter(
        (file) =>
          file.name.toLowerCase().includes(text) && (path === undefined || file.path === path),
      );
      return c.json({ data: { files: matching, total: files.length } });
    });
    api.post('/', async (c) => {
      const { file } = await c.req.parseBody();
      if (!(file instanceof File)) throw new Refusal(422, 'Send one file.');
      const record = await receiveFile(services, c.get('signedIn').userId, file);
      return c.json({ data: record }, 201);
    });
    api.get('/:id', (c) => c.json({ data: recordOf(fileOf(c)) }));
    api.patch('/:id', async (c) => {
      // The order matters: an unknown id is refused before the body is read, and the new note and
      // time replace the old ones from the record.
      const changed = {
        ...fileOf(c),
        ...(await readBody(c, noteBody)),
        updated_at: now().toISOString(),
      };
      return c.json({ data: recordOf(mine(c).save(changed.id, changed)) });
    });
    api.get('/:id/text', (c) => {
      // Joined as in `addChatFile`, so `text_chars` gives the full length even where this answer
      // is cut at 20,000.
      const text = fileOf(c).page_texts.join('\n\n');
      const truncated = text.length > longestText;
      return c.json({ data: { text: text.slice(0, longestText), truncated } });
    });
    api.get('/:id/content', bytesOf);
    api.get('/:id/preview', bytesOf);
    api.get('/:id/pages/:page', (c) => {
      const { name, pages, page_texts } = fileOf(c);
      // `Number` turns a word into NaN, which fails both comparisons, so the negated test refuses
      // it too. A file with no page count has one page.
      const page = Number(c.req.param('page'));
      if (!(page >= 1 && page <= (pages ?? 1))) throw new Refusal(404, 'Page not found');
      // An uploaded PDF is not read here: its pages only say what they are.
      const text = page_texts[page - 1] ?? `${name}\nPage ${page}`;
      return c.body(drawPage(text.split('\n')), 200, { 'Content-Type': 'image/svg+xml' });
    });
  },
  sample: writeSampleFiles,
};

/** Beside the record, the text of each page. */
type StoredFile = ChatFile & { page_texts: string[] };

const chatFilesOf = (store: Store, owner: string) => store.records<StoredFile>('chat-files', owner);

const recordOf = ({ page_texts: _, ...file }: StoredFile): ChatFile => file;

const noteBody = z.object({ note: z.string() });
const longestText = 20_000;
const mostBytes = 20 * 1024 * 1024;

type NewFile = Pick<ChatFile, 'name' | 'kind' | 'content_type'> & Partial<StoredFile>;

/** Keeps a file and gives its record. */
function addChatFile(
  { store, now }: Services,
  owner: string,
  file: NewFile,
  bytes: Uint8Array,
): ChatFile {
  const id = randomUUID();
  const moment = now().toISOString();
  const texts = file.page_texts ?? [];
  const origin = file.origin ?? 'uploaded';
  // The bytes go first: if this throws, no record is left that points to missing content.
  store.saveFile(id, file.content_type, bytes);
  // `file` is spread last, so its fields win over these defaults, as the sample's dates and page
  // counts do. Part of the id in the path keeps two uploads of one name apart: `Ideas.md` with an
  // id that starts with `3f2a9c1e` gets `/workspace/uploads/3f2a9c1e/Ideas.md`.
  const record = chatFilesOf(store, owner).save(id, {
    id,
    origin,
    path: `/workspace/${origin === 'made' ? '' : `uploads/${id.slice(0, 8)}/`}${file.name}`,
    size_bytes: bytes.length,
    pages: null,
    width: null,
    height: null,
    text_state: texts.length ? 'read' : 'none',
    text_chars: texts.join('\n\n').length,
    has_preview: file.kind === 'image',
    note: null,
    source: null,
    created_at: moment,
    updated_at: moment,
    sent_in: null,
    page_texts: texts,
    ...file,
  });
  return recordOf(record);
}

/**
 * Only the end of the name decides, in upper or lower case: `Trip.HEIC` is an image,
 * `notes.pdf.zip` is refused.
 */
const kinds: [ending: RegExp, kind: ChatFile['kind']][] = [
  [/\.(jpe?g|png|webp|hei[cf])$/i, 'image'],
  [/\.pdf$/i, 'pdf'],
  [/\.docx$/i, 'word'],
  [/\.(txt|md|markdown)$/i, 'text'],
];

async function receiveFile(services: Services, owner: string, file: File): Promise<ChatFile> {
  const kind = kinds.find(([ending]) => ending.test(file.name))?.[1];
  if (!kind) throw new Refusal(415, 'Ostrel cannot read this kind of file');
  // Checked before `arrayBuffer` copies the content. Exactly 20,971,520 bytes still pass.
  if (file.size > mostBytes) throw new Refusal(413, 'The limit is 20 MB');
  const bytes = new Uint8Array(await file.arrayBuffer());
  const record: NewFile = {
    name: file.name,
    kind,
    content_type: file.type || 'application/octet-stream',
  };
  // A text file is one page. Bytes that are not UTF-8 become replacement characters instead of an
  // error, and an empty file still counts as read, with 0 characters.
  if (kind === 'text') record.page_texts = [new TextDecoder().decode(bytes)];
  // The pattern's word boundary counts `/Type /Page` but not `/Type /Pages`, the tree above them.
  if (kind === 'pdf') record.pages = countPages(bytes);
  return addChatFile(services, owner, record, bytes);
}

/** Null where the list of pages is packed. */
const countPages = (pdf: Uint8Array) =>
  Buffer.from(pdf)
    .toString('latin1')
    .match(/\/Type\s*\/Page\b/g)?.length ?? null;

function writeSampleFiles(services: Services, userId: string): void {
  const daysAgo = (days: number) =>
    new Date(services.now().getTime() - days * 86_400_000).toISOString();
  const add = (days: number, file: NewFile, bytes: Uint8Array) => {
    const dates = { created_at: daysAgo(days), updated_at: daysAgo(days) };
    addChatFile(services, userId, { ...dates, ...file }, bytes);
  };
  const addPdf = (days: number, name: string, pages: string[][], rest: Partial<NewFile> = {}) => {
    const page_texts = pages.map((lines) => lines.join('\n'));
    const pdf = {
      name,
      kind: 'pdf',
      content_type: 'application/pdf',
      pages: pages.length,
    } as const;
    add(days, { ...pdf, page_texts, ...rest }, drawPdf(pages));
  };
  const flat = { session_id: randomUUID(), title: 'The flat at the harbour', sent_at: daysAgo(6) };

  addPdf(20, 'Bicycle manual.pdf', bicycleManual);
  addPdf(6, 'Rental agreement.pdf', rentalAgreement, { sent_in: flat });
  const picture = {
    name: 'Harbour at dusk.png',
    kind: 'image',
    content_type: 'image/png',
    path: '/workspace/uploads/harbour-at-dusk.png',
    width: 480,
    height: 320,
    note: 'The view from the balcony',
    sent_in: flat,
  } as const;
  add(6, picture, drawPng(picture.width, picture.height, harbourAtDusk));
  const list = { name: 'Moving list.md', kind: 'text', content_type: 'text/markdown' } as const;
  const bytes = new TextEncoder().encode(movingList);
  add(2, { ...list, origin: 'made', page_texts: [movingList] }, bytes);
}

const bicycleParts = ['Frame', 'Saddle', 'Handlebar', 'Brakes', 'Gears', 'Wheels', 'Lights'];
/**
 * Parts repeat every 7 pages and torques every 4: page 42 has index 41, so it shows `Lights` and 6
 * Nm.
 */
const bicycleManual = Array.from({ length: 42 }, (_, index) => [
  `${index + 1}. ${bicycleParts[index % bicycleParts.length]}`,
  '',
  'Check the bolts before the first ride and again after 100 km.',
  'Clean with a soft cloth and warm water. Never use a pressure washer.',
  `Torque: ${5 + (index % 4)} Nm`,
]);

const rentalAgreement = [
  [
    'RENTAL AGREEMENT',
    '',
    'Flat 3, Quay Street 12',
    'Two rooms, kitchen, bathroom, balcony; 58 square metres',
    '',
    '1. The tenancy begins on 1 May and has no fixed end.',
    '2. The rent is 890.00 a month, paid by the third working day.',
    '3. Heating and water are paid for in advance with 120.00 a month.',
  ],
  [
    '4. The deposit is two months of rent. It may be paid in three parts.',
    '5. Bicycles stand in the yard, not in the stairwell.',
    '6. Either side gives notice of three months, in writing.',
  ],
];

const movingList = `# Moving list

- Give notice for the old flat
- Ask Sam for the van
- 20 boxes, tape, a marker
- Register the new address
- Read the electricity meter on the last day
`;

/** A low sun over water, with its light on the waves. */
function harbourAtDusk(x: number, y: number): [number, number, number] {
  const horizon = 0.62;
  // The picture is 480 by 320, so the factor 1.5 keeps the sun round, with a radius of about 22
  // pixels.
  const sun = Math.hypot((x - 0.68) * 1.5, y - 0.5) < 0.07;
  if (sun) return [255, 236, 190];
  if (y < horizon) return [90 + 160 * y, 80 + 110 * y, 150 - 40 * y];
  const wave = Math.sin(y * 260) * Math.cos(x * 9 + y * 40);
  // The light is full below the sun and gone a seventh of the width to either side; troughs keep
  // 0.3 of it. At x 0.75 a crest gets 1 - 0.07 * 7 = 0.51.
  const glow = Math.max(0, 1 - Math.abs(x - 0.68) * 7) * (wave > 0 ? 1 : 0.3);
  return [40 + 190 * glow, 52 + 120 * glow, 96 + 40 * glow];
}
