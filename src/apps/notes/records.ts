import type { ColorValue } from '#/ui/icons/palette.ts';

export interface NotebookEntry {
  id: string;
  name: string;
  /** "document" for a page. */
  entry_type: string;
  parent_id: string | null;
  /** Its location, as the server saves it; empty at the top level. */
  path: string;
  icon: string | null;
  color: ColorValue;
  /** The beginning of its Markdown. */
  snippet: string;
  updated_at: string;
  deleted_at: string | null;
}

export type Notebook = readonly NotebookEntry[];

export interface NewNote {
  /** Null for the top level. */
  parentId: string | null;
  /** Without a title, the page keeps the server's "Untitled". */
  title?: string | undefined;
  /** The id that it has on this device until then. */
  begunAs?: string;
  /** The list in which another app keeps its link to the page. */
  linkedAt?: string;
}

/** The editable parts of a page. */
export interface NoteContent {
  title: string;
  body: string;
}

export interface NoteDraft extends NoteContent {
  /** A save sends the version it is based on, and is refused if that is no longer the latest. */
  version: number;
  saved_at: string;
  revision_number: number;
}

export interface NoteRevision {
  id: string;
  revision_number: number;
  created_at: string;
}

export interface NoteLink {
  id: string;
  source_entry_id: string;
  /** Null if the link's target doesn't exist. */
  target_entry_id: string | null;
  canonical_uri: string;
  anchor: string | null;
}

export interface NoteSearchHit {
  entry_id: string;
  entry_type: string;
  name: string;
  snippet: string | null;
}

export const longestTitle = 512;

export const isDocument = (entry: { entry_type: string }) => entry.entry_type === 'document';

export const isLivePage = (entry: NotebookEntry) => isDocument(entry) && !entry.deleted_at;

/** Whether a page still has the server's default name. */
export const isUntitled = (title: string) => /^Untitled( \d+)?$/.test(title);

export const isSameContent = (one: NoteContent, other: NoteContent) =>
  one.title === other.title && one.body === other.body;

/** The address used in links between pages. */
export const noteAddress = (id: string) => `kb://doc/${id}`;

export const noteIdInAddress = (address: string) =>
  /^kb:\/\/doc\/([0-9a-f-]{36})$/i.exec(address)?.[1];
