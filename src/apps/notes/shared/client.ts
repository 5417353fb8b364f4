/** What other apps may do with Notes: find a page, make one, and lead to it. */
export { useCreateNote, useNoteSearch } from '../client.ts';
export { notePath } from '../paths.ts';
export type { NoteSearchHit } from '../records.ts';
