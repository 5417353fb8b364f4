import { type Addition, useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { textOf } from './page/keptTexts.ts';
import type { NewNote, NotebookEntry } from './records.ts';
import { newNotesPath, useNotebook, useSpace } from './useNotebook.ts';

/** The notebook as lists show it: with the new pages that the server has yet to create, and can't open before. */
export function useListedNotebook() {
  const { data, ...read } = useNotebook();
  const space = useSpace();
  const at = newNotesPath(space);
  const { list } = useOnTheirWay(at);
  const made = ({ id, values, pressedAt }: Addition<NewNote>) =>
    entryOf(space, values.begunAs ?? id, values, pressedAt);
  return { ...read, data: data && list(data, { at, made }) };
}

/** A new page with what was typed in it. */
export function entryOf(space: string, id: string, note: NewNote, madeAt = Date.now()) {
  const { begunAs = id, parentId, title = 'Untitled' } = note;
  const { title: name, body: snippet } = textOf(space, begunAs) ?? { title, body: '' };
  const updated_at = new Date(madeAt).toISOString();
  return { ...newEntry(id, name, parentId), snippet, updated_at };
}

export const newEntry = (id: string, name: string, parent_id: string | null): NotebookEntry => ({
  id,
  name,
  entry_type: 'document',
  parent_id,
  path: '',
  icon: null,
  color: null,
  snippet: '',
  updated_at: '',
  deleted_at: null,
});
