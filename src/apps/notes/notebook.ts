import { isDocument, isLivePage, type Notebook, type NotebookEntry } from './records.ts';

/** The tree and the views of it, all derived from the server's flat list. */

export const noPages: Notebook = [];

/** Derives something once for each list, however many rows ask for it. */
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

/** "Projects / Garden" for a page under Garden. */
export const ancestorNames = (entries: Notebook, id: string) =>
  listNoteAncestors(entries, id)
    .map(({ name }) => name)
    .join(' / ');

/** By name; null gives the top level. */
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

/** The pages whose name holds the query, or in whose text the server found it. */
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

/** The matches, each with the pages above it, so that it can be reached from the top level. */
export function filterNoteTree(entries: Notebook, filter: string, hitIds?: readonly string[]) {
  const pages = documents(entries);
  if (!filter.trim()) return pages;
  const index = byId(pages);
  const kept = new Set<NotebookEntry>();
  for (const match of matchNotes(pages, filter, hitIds)) {
    let page: NotebookEntry | undefined = match;
    for (; page && !kept.has(page); page = index.get(page.parent_id)) kept.add(page);
  }
  return pages.filter((page) => kept.has(page));
}

/** Where a page can be moved: under any page outside its own branch. */
export function listMoveTargets(entries: Notebook, id: string): Notebook {
  const branch = new Set([id]);
  for (const inside of branch) {
    for (const child of byParent(entries).get(inside)?.pages ?? []) branch.add(child.id);
  }
  return entries.filter((entry) => isDocument(entry) && !branch.has(entry.id));
}

/** The pages outside the trash, the one edited last first. */
export const newestFirst = perNotebook<Notebook>((entries) =>
  entries
    .filter(isLivePage)
    .sort(
      ({ updated_at: one }, { updated_at: other }) => Number(one < other) - Number(one > other),
    ),
);
