/** What other apps can do with Notes: find a page, create one, and link to it. */
export { useCreateNote, useNoteSearch } from '../client.ts';
export { notePath } from '../paths.ts';
export type { NoteSearchHit } from '../records.ts';
