/*
 * Checks the rules for picked files and the life of an entry in the store, from adding to sending,
 * removal or sign-out. Uploads are replaced by promises that each test settles by hand, so it
 * decides when and in which order they end. Results are read from scope "a", and "b" stands for
 * another chat.
 */
import { expect, test, vi } from 'vitest';
import { ApiError } from '#/api/ApiError.ts';
import type { ChatFile } from '#/ui/files/records.ts';
import { UnreadableFileError } from '#/ui/files/uploadChatFile.ts';
import { attachmentRefusal, maxAttachmentBytes } from './attachmentRules.ts';
import { createAttachmentStore } from './attachmentStore.ts';

const picked = (name: string) => new File(['x'], name);
const onServer = (id: string) => ({ id, name: `${id}.pdf` }) as ChatFile;

/** A store whose uploads finish when the test lets them. */
function heldStore() {
  // In the order in which uploads started; rejected files never get here.
  const uploads: { signal?: AbortSignal; end(file: ChatFile): void; fail(why: unknown): void }[] =
    [];
  const store = createAttachmentStore(
    (_file, _onProgress, signal) => new Promise((end, fail) => uploads.push({ signal, end, fail })),
  );
  // The reason wins over the status, so a rejected entry reads as its reason.
  const states = () => store.get('a').map((entry) => entry.reason ?? entry.status);
  return { store, uploads, states };
}

// Size is tested before the name: "Plan.pages" gets the size message, though its extension would
// be refused too.
test.each([
  ['Scan.PDF', maxAttachmentBytes, null],
  ['Scan.pdf', maxAttachmentBytes + 1, '20 MB, the limit is 20 MB'],
  ['Plan.pages', 25_000_000, '23.8 MB, the limit is 20 MB'],
  ['Costs.NUMBERS', 1, 'Export it as PDF first'],
  ['Scan.pdf.exe', 1, 'Ostrel cannot read this kind of file'],
])('%s of %i bytes: %s', (name, size, reason) => {
  expect(attachmentRefusal({ name, size })).toBe(reason);
});

test('up to ten files are added, without counting rejected ones, and none twice', () => {
  const { store, uploads, states } = heldStore();
  const limit = '10 files a message is the limit';
  // Ten records with "1" twice give nine entries.
  store.reuse('a', [...'123456789', '1'].map(onServer));
  // "Talk.key" is rejected and takes no place, "Tenth.pdf" takes the tenth, and "More.pdf" is over
  // the limit.
  store.add('a', ['Talk.key', 'Tenth.pdf', 'More.pdf'].map(picked));
  // The first "late" is rejected but keeps its record, so the second counts as a duplicate.
  store.reuse('a', ['late', 'late'].map(onServer));
  expect(states().slice(9)).toEqual(['Export it as PDF first', 'uploading', limit, limit]);
  expect(uploads).toHaveLength(1);

  store.consume('a', [...'123456789'].map(onServer));
  expect(states()).toHaveLength(4);
  expect(store.get('b')).toEqual([]);
});

test.each([
  [new UnreadableFileError(), 'Could not open this file. Save it to your device first'],
  [new ApiError('', 413, 'Too many pages'), 'Too many pages'],
  [new ApiError('', 415, null), 'Ostrel cannot read this kind of file'],
  [new ApiError('', 500, 'Disk full'), 'failed'],
  [new ApiError('', 404, null), 'failed'],
])('an upload that fails with %o is "%s"', async (failure, state) => {
  const { store, uploads, states } = heldStore();
  store.add('a', [picked('Scan.pdf')]);
  uploads[0]?.fail(failure);
  await vi.waitFor(() => expect(states()).toEqual([state]));
});

test('an upload is cancelled and forgotten when it is removed or the user signs out', async () => {
  const { store, uploads, states } = heldStore();
  store.add('a', ['Gone.pdf', 'Kept.pdf', 'Slow.pdf'].map(picked));
  store.remove('a', store.get('a')[0]?.key ?? '');
  // The entry is already gone, so the finished upload finds nothing to change.
  uploads[0]?.end(onServer('gone'));
  uploads[1]?.end(onServer('kept'));
  await vi.waitFor(() => expect(states()).toEqual(['ready', 'uploading']));

  store.clear();
  expect(states()).toEqual([]);
  // The finished upload gave up its controller, so clearing aborts only the one still running.
  expect(uploads.map(({ signal }) => signal?.aborted)).toEqual([true, false, true]);
});

test('an upload continues after its chat is given an id', async () => {
  const { store, uploads } = heldStore();
  store.add('a', [picked('Slow.pdf')]);
  // The upload finds its entry by key in whichever list holds it, so it need not know about the
  // move.
  store.move('a', 'b');
  uploads[0]?.end(onServer('slow'));
  await vi.waitFor(() => expect(store.get('b')).toMatchObject([{ status: 'ready' }]));
  expect(store.get('a')).toEqual([]);
});
