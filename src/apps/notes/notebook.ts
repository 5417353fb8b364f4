import { findNote, listNoteAncestors, perNotebook } from './ancestors.ts';
import { isDocument, isLivePage, type Notebook, type NotebookEntry } from './records.ts';

/** The tree and other views of the notebook, all derived from the server's flat list. */

export const noPages: Notebook = [];

const byParent = perNotebook((entries) => {
  const index = new Map<string | null, { pages: NotebookEntry[]; isSorted: boolean }>();
  for (const entry of entries.filter(isDocument)) {
    const siblings = index.get(entry.parent_id);
    if (siblings) siblings.pages.push(entry);
    else index.set(entry.parent_id, { pages: [entry], isSorted: false });
  }
  return index;
});

const lowerNames = perNotebook((entries) => entries.map(({ name }) => name.toLocaleLowerCase()));

const collator = new Intl.Collator();

/** "Projects / Garden" for a page under Garden. */
export const ancestorNames = (entries: Notebook, id: string) =>
  listNoteAncestors(entries, id)
    .map(({ name }) => name)
    .join(' / ');

/** Sorted by name. Null returns the top level. */
export function listChildNotes(entries: Notebook, parentId: string | null): Notebook {
  const children = byParent(entries).get(parentId);
  if (children?.isSorted === false) {
    children.pages.sort((one, other) => collator.compare(one.name, other.name));
    children.isSorted = true;
  }
  return children?.pages ?? noPages;
}

export const countChildNotes = (entries: Notebook, parentId: string) =>
  byParent(entries).get(parentId)?.pages.length ?? 0;

/** The pages whose name contains the query, and those in whose text the server found it. */
export function matchNotes(entries: Notebook, query: string, hitIds: readonly string[] = []) {
  const wanted = query.trim().toLocaleLowerCase();
  const names = lowerNames(entries);
  const hits = new Set(hitIds);
  return entries.filter(
    (entry, index) => isDocument(entry) && (names[index]?.includes(wanted) || hits.has(entry.id)),
  );
}

const documents = perNotebook((entries) =>
  entries.every(isDocument) ? entries : entries.filter(isDocument),
);

/** The matches with all of their ancestors, so that each can be reached from the top level. */
export function filterNoteTree(entries: Notebook, filter: string, hitIds?: readonly string[]) {
  const pages = documents(entries);
  if (!filter.trim()) return pages;
  const kept = new Set<NotebookEntry>();
  for (const match of matchNotes(pages, filter, hitIds)) {
    let page: NotebookEntry | undefined = match;
    for (; page && !kept.has(page); page = findNote(pages, page.parent_id)) kept.add(page);
  }
  return pages.filter((page) => kept.has(page));
}

/** The pages that a page can be moved to: all except itself and its descendants. */
export function listMoveTargets(entries: Notebook, id: string): Notebook {
  const branch = new Set([id]);
  for (const inside of branch) {
    for (const child of byParent(entries).get(inside)?.pages ?? []) branch.add(child.id);
  }
  return entries.filter((entry) => isDocument(entry) && !branch.has(entry.id));
}

/** The pages outside the trash, the last edited first. */
export const newestFirst = perNotebook<Notebook>((entries) =>
  entries
    .filter(isLivePage)
    .sort(
      ({ updated_at: one }, { updated_at: other }) => Number(one < other) - Number(one > other),
    ),
);
