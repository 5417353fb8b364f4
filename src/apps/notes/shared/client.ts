/** What other apps may do with Notes: find a page, make one, and lead to it. */
export { useCreateNote, useNoteSearch } from '../client.ts';
export { type NoteSearchHit, notePath } from '../records.ts';
