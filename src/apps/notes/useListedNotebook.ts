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
  const made = ({ id, values, pressedAt }: Addition<NewNote>): NotebookEntry => {
    const { begunAs = id, parentId, title = 'Untitled' } = values;
    const { title: name, body: snippet } = textOf(space, begunAs) ?? { title, body: '' };
    const updated_at = new Date(pressedAt).toISOString();
    return { ...newEntry(begunAs, name, parentId), snippet, updated_at };
  };
  return { ...read, data: data && list(data, { at, made }) };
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
