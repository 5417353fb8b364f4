import type { Notebook, NotebookEntry } from './records.ts';

/** The part of the tree that the first script needs, for the phone's navigation sheet. */

export const findNote = (entries: Notebook, id: string | null | undefined) => byId(entries).get(id);

/** From the top level down, without the page itself. */
export function listNoteAncestors(entries: Notebook, id: string | undefined): NotebookEntry[] {
  const index = byId(entries);
  const ancestors: NotebookEntry[] = [];
  let parent = index.get(index.get(id)?.parent_id);
  while (parent && parent.id !== id && !ancestors.includes(parent)) {
    ancestors.unshift(parent);
    parent = index.get(parent.parent_id);
  }
  return ancestors;
}

/** Computes a value once per list, however many rows ask for it. */
export function perNotebook<Derived>(derive: (entries: Notebook) => Derived) {
  const known = new WeakMap<Notebook, Derived>();
  return (entries: Notebook): Derived => {
    const derived = known.get(entries) ?? derive(entries);
    known.set(entries, derived);
    return derived;
  };
}

const byId = perNotebook((entries) => {
  const index = new Map<string | null | undefined, NotebookEntry>();
  for (const entry of entries) index.set(entry.id, entry);
  return index;
});
