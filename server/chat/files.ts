/*
 * Takes an upload from the checks on its name and size, through reading its text or measurements,
 * to a saved file and a record in the owner's 'chat-files' records. The bytes and the record are
 * saved separately under the same id. The page texts stay in the stored record and are taken out
 * of what callers get back, which carries their joined length as text_chars instead.
 */
import { randomUUID } from 'node:crypto';
import type { ChatFile } from '#/ui/files/records.ts';
import { Refusal, type Services } from '../family.ts';
import type { Store } from '../store.ts';
import { readPdfPages } from './pdfs.ts';
import { measurePhoto } from './photos.ts';

/** The record together with the text of each page. */
type StoredFile = ChatFile & { page_texts: string[] };

export const chatFilesOf = (store: Store, owner: string) =>
  store.records<StoredFile>('chat-files', owner);

export const recordOf = ({ page_texts: _, ...file }: StoredFile): ChatFile => file;

const mostBytes = 20 * 1024 * 1024;

export type NewFile = Pick<ChatFile, 'name' | 'kind' | 'content_type'> & Partial<StoredFile>;

/** Stores a file and returns its record. */
export function addChatFile(
  { store, now }: Services,
  owner: string,
  file: NewFile,
  bytes: Uint8Array,
): ChatFile {
  const id = randomUUID();
  const moment = now().toISOString();
  const texts = file.page_texts ?? [];
  // Pages that hold nothing but white space trim to an empty text, so such a file gets the text
  // state 'none' and a length of 0.
  const text = texts.join('\n\n').trim();
  const origin = file.origin ?? 'uploaded';
  store.saveFile(id, file.content_type, bytes);
  // The given fields are spread last, so a has_preview of false or a page count from lookInto
  // replaces the default here.
  const record = chatFilesOf(store, owner).save(id, {
    id,
    origin,
    path: `/workspace/${origin === 'made' ? '' : `uploads/${id.slice(0, 8)}/`}${file.name}`,
    size_bytes: bytes.length,
    pages: null,
    width: null,
    height: null,
    text_state: text ? 'read' : 'none',
    text_chars: text.length,
    has_preview: file.kind === 'image' || file.kind === 'pdf',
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

const kinds: [ending: RegExp, kind: ChatFile['kind']][] = [
  [/\.(jpe?g|png|webp|hei[cf])$/i, 'image'],
  [/\.pdf$/i, 'pdf'],
  [/\.docx?$/i, 'word'],
  [/\.(txt|md|markdown)$/i, 'text'],
];

export async function receiveFile(
  services: Services,
  owner: string,
  file: File,
): Promise<ChatFile> {
  // The ending of the name alone decides, ignoring case: photo.HEIC is an image whatever content
  // type the client sent.
  const kind = kinds.find(([ending]) => ending.test(file.name))?.[1];
  if (!kind) throw new Refusal(415, 'Ostrel cannot read this kind of file');
  // Checked before the contents are copied into memory. A file of exactly 20,971,520 bytes still
  // passes.
  if (file.size > mostBytes) throw new Refusal(413, 'The limit is 20 MB');
  const bytes = new Uint8Array(await file.arrayBuffer());
  const record: NewFile = {
    name: file.name,
    kind,
    content_type: file.type || 'application/octet-stream',
    ...(await lookInto(kind, bytes)),
  };
  return addChatFile(services, owner, record, bytes);
}

/** Files that can't be opened are kept too, without text or preview. */
async function lookInto(kind: ChatFile['kind'], bytes: Uint8Array): Promise<Partial<StoredFile>> {
  // Without the fatal option, malformed UTF-8 becomes replacement characters instead of an error.
  if (kind === 'text') return { page_texts: [new TextDecoder().decode(bytes)] };
  if (kind === 'image') return (await measurePhoto(bytes)) ?? { has_preview: false };
  const pages = kind === 'pdf' ? await readPdfPages(bytes) : undefined;
  // Word files arrive here without pages, so they are kept with neither text nor preview, like a
  // PDF that yields no pages.
  return pages?.length ? { pages: pages.length, page_texts: pages } : { has_preview: false };
}
