/*
 * Keeps one user's pages, their revisions and their trash in the store. Changes to text, place or
 * icon pass through a lookup that refuses trashed pages, then a version check where the caller
 * sends a version, and end in the save of a new page record. Revisions lie in a separate
 * collection for each page and are written when a page is created, checkpointed or restored.
 * Paths, snippets, links and search hits are not stored but worked out from the pages, with
 * readingOf parsing the Markdown.
 */
import { randomUUID } from 'node:crypto';
import {
  isSameContent,
  type NotebookEntry,
  type NoteContent,
  type NoteDraft,
  type NoteLink,
  type NoteRevision,
  type NoteSearchHit,
  noteAddress,
} from '#/apps/notes/records.ts';
import { found, Refusal, type Services } from '../family.ts';
import type { Records } from '../store.ts';
import { excerpt, readingOf } from './reading.ts';

interface Page extends NoteDraft, Pick<NotebookEntry, 'id' | 'parent_id' | 'icon' | 'deleted_at'> {
  color: number | null;
  /** The page that was moved to the trash and took this one with it: itself, or one above it. */
  trashed_with: string | null;
}

export type NewPage = Partial<Pick<Page, 'id' | 'parent_id' | 'title' | 'body' | 'icon' | 'color'>>;

/** A user's notebook. Other families create pages through it too. */
export class Notes {
  private readonly pages: Records<Page>;
  private readonly revisionsOf: (id: string) => Records<NoteRevision & NoteContent>;
  private readonly now: () => string;

  constructor({ store, now }: Pick<Services, 'store' | 'now'>, owner: string) {
    this.pages = store.records('notes-pages', owner);
    this.revisionsOf = (id) => store.records(`notes-revisions/${id}`, owner);
    // ISO strings in UTC sort by time as text, which the orders in list and search rely on.
    this.now = () => now().toISOString();
  }

  /** The pages in the order in which they were created, or those in the trash, last deleted first. */
  list(trash = false): NotebookEntry[] {
    const entries = this.pages
      .list()
      .filter((page) => Boolean(page.deleted_at) === trash)
      .map((page) => this.entryOf(page));
    return entries.sort((one, other) => other.deleted_at?.localeCompare(one.deleted_at ?? '') ?? 0);
  }

  /** The given text becomes its first revision. */
  addPage(given: NewPage): NotebookEntry {
    if (given.parent_id) this.live(given.parent_id);
    // Starts at revision 0 because keepRevision adds 1, so a new page has version 1 and revision
    // 1.
    const page = this.keepRevision({
      parent_id: null,
      body: '',
      icon: null,
      color: null,
      ...given,
      id: given.id ?? randomUUID(),
      title: given.title ?? this.freeName(),
      version: 1,
      saved_at: this.now(),
      revision_number: 0,
      deleted_at: null,
      trashed_with: null,
    });
    return this.entryOf(page);
  }

  draft(id: string): NoteDraft {
    const { title, body, version, saved_at, revision_number } = this.live(id);
    return { title, body, version, saved_at, revision_number };
  }

  saveDraft(id: string, { title, body }: NoteContent, expectedVersion: number): NoteDraft {
    const page = atVersion(this.live(id), expectedVersion);
    // Saves a new object instead of changing the old one: readingOf caches by object and would
    // otherwise go on returning the links and words of the old text.
    this.pages.save(id, { ...page, title, body, version: page.version + 1, saved_at: this.now() });
    return this.draft(id);
  }

  /** Returns the number of the latest revision, which is only new if something has changed. */
  checkpoint(id: string, expectedVersion: number): number {
    // Accepts a page in the trash, unlike saveDraft.
    const page = atVersion(this.page(id), expectedVersion);
    const latest = this.revisionsOf(id).list().at(-1);
    if (latest && isSameContent(latest, page)) return page.revision_number;
    return this.keepRevision(page).revision_number;
  }

  revisions(id: string): NoteRevision[] {
    return this.revisionsOf(this.page(id).id)
      .list()
      .map(({ title: _title, body: _body, ...revision }) => revision)
      .reverse();
  }

  restore(id: string, revisionId: string): NoteDraft {
    const { version } = this.live(id);
    // Looked up before the first write, so an unknown revision changes nothing.
    const revision = found(this.revisionsOf(id).get(revisionId), 'Revision');
    // Keeps a revision of what another device may have just written.
    this.checkpoint(id, version);
    // A checkpoint leaves the version as it was, so the same number still passes the check here.
    this.saveDraft(id, revision, version);
    // Not a checkpoint: this adds a revision even if the restored text equals the latest one.
    this.keepRevision(this.page(id));
    return this.draft(id);
  }

  move(id: string, parentId: string | null): void {
    const page = this.live(id);
    // Counts the page itself as part of its branch. A loop of parents would make ancestorsOf run
    // forever.
    if (parentId && this.isInBranch(this.live(parentId), id)) {
      throw new Refusal(422, 'A page cannot be moved into itself or one of its sub-pages.');
    }
    this.pages.save(id, { ...page, parent_id: parentId });
  }

  setIcon(id: string, icon: string | null, color?: number | null): void {
    const page = this.live(id);
    // Undefined keeps the current color, while null removes it.
    this.pages.save(id, { ...page, icon, color: color === undefined ? page.color : color });
  }

  trash(id: string): void {
    // One time and one id for the whole branch, so that recover can tell these pages from
    // sub-pages that were trashed earlier by themselves.
    const trashed = { deleted_at: this.now(), trashed_with: this.live(id).id };
    for (const page of this.livePages()) {
      // Still finds sub-pages after their parent was trashed in this loop, because ancestorsOf
      // also follows pages in the trash.
      if (this.isInBranch(page, id)) this.pages.save(page.id, { ...page, ...trashed });
    }
  }

  /** Restores its sub-pages too, at the top level if its parent is still in the trash. */
  recover(id: string): void {
    const { trashed_with, parent_id } = this.page(id);
    if (!trashed_with) return;
    for (const page of this.pages.list()) {
      // If A was trashed with B and C below it, recovering B restores B and C: they carry A's id,
      // but A is not in the branch of B.
      if (page.trashed_with !== trashed_with || !this.isInBranch(page, id)) continue;
      this.pages.save(page.id, { ...page, deleted_at: null, trashed_with: null });
    }
    // Comes after the loop because move refuses a page that is still in the trash.
    if (parent_id && !this.isLive(parent_id)) this.move(id, null);
  }

  links(id: string): NoteLink[] {
    return [...readingOf(this.page(id)).links].map(([target, anchor]) => ({
      id: `${id}:${target}`,
      source_entry_id: id,
      target_entry_id: this.isLive(target) ? target : null,
      canonical_uri: noteAddress(target),
      anchor,
    }));
  }

  backlinks(id: string): NoteLink[] {
    const address = noteAddress(this.page(id).id);
    return this.livePages()
      .filter((page) => readingOf(page).links.has(id))
      .flatMap((page) => this.links(page.id).filter((link) => link.canonical_uri === address));
  }

  /** Pages with the query in their title first, then the others, each sorted by last edit. */
  search(query: string, limit: number): NoteSearchHit[] {
    // The words of a page have single spaces, so the query gets them too. A page found by title
    // alone has place -1, and its excerpt starts at the beginning.
    const wanted = query.toLowerCase().replace(/\s+/g, ' ');
    return this.livePages()
      .map((page) => ({
        page,
        inTitle: Number(page.title.toLowerCase().includes(wanted)),
        place: readingOf(page).words.toLowerCase().indexOf(wanted),
      }))
      .filter(({ inTitle, place }) => inTitle || place >= 0)
      .sort((a, b) => b.inTitle - a.inTitle || b.page.saved_at.localeCompare(a.page.saved_at))
      .slice(0, limit)
      .map(({ page, place }) => ({
        entry_id: page.id,
        entry_type: 'document',
        name: page.title,
        snippet: excerpt(readingOf(page).words, place) || null,
      }));
  }

  private entryOf(page: Page): NotebookEntry {
    const { id, title, parent_id, icon, color, saved_at, deleted_at } = page;
    const names = this.ancestorsOf(page).map((ancestor) => ancestor.title);
    return {
      id,
      name: title,
      entry_type: 'document',
      parent_id,
      path: names.join(' / '),
      icon,
      color,
      snippet: excerpt(readingOf(page).words),
      updated_at: saved_at,
      deleted_at,
    };
  }

  private keepRevision(page: Page): Page {
    const { title, body } = page;
    const revision_number = page.revision_number + 1;
    const id = randomUUID();
    this.revisionsOf(page.id).save(id, {
      id,
      revision_number,
      created_at: this.now(),
      title,
      body,
    });
    return this.pages.save(page.id, { ...page, revision_number });
  }

  private freeName(): string {
    const taken = new Set(this.livePages().map(({ title }) => title));
    let name = 'Untitled';
    // Fills gaps: with Untitled and Untitled 3 taken, the next name is Untitled 2. Titles in the
    // trash count as free.
    for (let number = 2; taken.has(name); number += 1) name = `Untitled ${number}`;
    return name;
  }

  private ancestorsOf(page: Page): Page[] {
    const ancestors: Page[] = [];
    for (let id = page.parent_id; id; id = this.page(id).parent_id)
      ancestors.unshift(this.page(id));
    return ancestors;
  }

  private isInBranch(page: Page, id: string): boolean {
    return page.id === id || this.ancestorsOf(page).some((ancestor) => ancestor.id === id);
  }

  private livePages(): Page[] {
    return this.pages.list().filter((page) => !page.deleted_at);
  }

  private isLive(id: string): boolean {
    return this.pages.get(id)?.deleted_at === null;
  }

  private live(id: string): Page {
    const page = this.page(id);
    if (page.deleted_at) throw new Refusal(404, 'This page is in the trash.');
    return page;
  }

  private page(id: string): Page {
    return found(this.pages.get(id), 'Page');
  }
}

/**
 * If two devices both loaded version 1, the first save makes it 2, and the second is refused
 * instead of overwriting it.
 */
function atVersion(page: Page, version: number): Page {
  if (page.version !== version) throw new Refusal(409, 'This page was changed somewhere else.');
  return page;
}
