import { useOnTheirWay } from '#/api/useOnTheirWay.ts';
import { textOf } from './page/keptTexts.ts';
import type { NewNote, NotebookEntry } from './records.ts';
import { newNotesPath, useNotebook, useSpace } from './useNotebook.ts';

/** The notebook as lists show it: with the new pages that the server has yet to create, and can't open before. */
export function useListedNotebook() {
  const { data, ...read } = useNotebook();
  const space = useSpace();
  const url = newNotesPath(space);
  const coming = useOnTheirWay(url).added<NewNote>(url, data ?? []);
  if (!data || coming.length === 0) return { ...read, data };
  const pages = coming.map(({ id, values, pressedAt }) => {
    const { begunAs = id, parentId, title = 'Untitled' } = values;
    const { title: name, body: snippet } = textOf(space, begunAs) ?? { title, body: '' };
    const updated_at = new Date(pressedAt).toISOString();
    return { ...newEntry(begunAs, name, parentId), snippet, updated_at };
  });
  return { ...read, data: [...data, ...pages] };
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
