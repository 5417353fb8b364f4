/*
 * Follows the text between "[[" and the cursor and offers live pages whose names contain it. A
 * change of document or selection runs suggest, which finds the query and passes the pages, or
 * undefined to close the list, through show to onSuggestions. The key handler works on the same
 * open suggestions, and choosing a page replaces brackets and query with a link. Escape keeps the
 * query in dismissed, so the list stays shut until the query differs.
 */
import { type EditorState, Plugin } from '@milkdown/kit/prose/state';
import type { EditorView } from '@milkdown/kit/prose/view';
import { isLivePage, type Notebook, type NotebookEntry, noteAddress } from '../records.ts';

export interface Suggestions {
  pages: Notebook;
  selected: number;
  /** Where the "[[" is in the window. */
  brackets: () => { left: number; top: number; bottom: number };
  choose: (page: NotebookEntry) => void;
}

/** The range from the two brackets to the cursor. */
interface Query {
  from: number;
  to: number;
  text: string;
}

const mostPages = 8;

/** Suggests pages after "[[", in the list with the id `listId`. */
export function wikiLinkAutocomplete(
  entries: () => Notebook,
  onSuggestions: (suggestions: Suggestions | undefined) => void,
  listId: string,
) {
  let open: Suggestions | undefined;
  let dismissed: Query | undefined;

  const show = ({ dom }: EditorView, suggestions?: Suggestions) => {
    if (!open && !suggestions) return;
    open = suggestions;
    dom.setAttribute('aria-controls', open ? listId : '');
    // The options in the list need ids of this form, with 0 for the first page.
    dom.setAttribute('aria-activedescendant', open ? `${listId}-${open.selected}` : '');
    onSuggestions(open);
  };

  const suggest = (view: EditorView) => {
    const query = queryAt(view.state);
    if (!query || (query.to === dismissed?.to && query.text === dismissed.text)) return show(view);
    dismissed = undefined;
    const wanted = query.text.toLowerCase();
    const pages = entries()
      .filter((entry) => isLivePage(entry) && entry.name.toLowerCase().includes(wanted))
      .slice(0, mostPages);
    if (!pages.length) return show(view);
    show(view, {
      pages,
      selected: 0,
      // A function, so that the place is measured when it is asked for and still fits after
      // scrolling.
      brackets: () => view.coordsAtPos(query.from),
      choose: (page) => insertNoteLink(view, query, page),
    });
  };

  return new Plugin({
    view: () => ({
      update: (view, { doc, selection }) => {
        if (view.state.doc !== doc || !view.state.selection.eq(selection)) suggest(view);
      },
    }),
    props: {
      handleDOMEvents: { blur: (view) => show(view) },
      handleKeyDown: (view, { key, isComposing }) => {
        const page = open?.pages[open.selected];
        // While an input method composes text, Enter and the arrow keys belong to it.
        if (!open || !page || isComposing || view.composing) return false;
        const { pages, selected } = open;
        if (key === 'Escape') {
          dismissed = queryAt(view.state);
          show(view);
        } else if (key === 'ArrowDown' || key === 'ArrowUp') {
          // Up adds one less than the length, which wraps around without going negative: with 8
          // pages, 0 becomes 7, and 3 becomes 10 % 8 = 2.
          const step = key === 'ArrowDown' ? 1 : pages.length - 1;
          show(view, { ...open, selected: (selected + step) % pages.length });
        } else if (key === 'Enter' || key === 'Tab') open.choose(page);
        else return false;
        return true;
      },
    },
  });
}

function queryAt({ selection: { empty, $from } }: EditorState): Query | undefined {
  const { parent, parentOffset, pos } = $from;
  const inCode =
    parent.type.spec.code || $from.marks().some(({ type }) => type.name === 'inlineCode');
  if (!empty || inCode) return undefined;
  // A leaf such as an image counts as one line break, so text offsets match document positions and
  // a query can't reach across it. With "[[ab" before position 10, from is 10 - 2 - 2 = 6.
  const text = /\[\[([^\]\n]*)$/.exec(parent.textBetween(0, parentOffset, null, '\n'))?.[1];
  return text === undefined ? undefined : { from: pos - text.length - 2, to: pos, text };
}

function insertNoteLink(view: EditorView, { from, to }: Query, page: NotebookEntry): void {
  const { schema, tr } = view.state;
  const link = schema.mark('link', { href: noteAddress(page.id) });
  view.dispatch(tr.replaceWith(from, to, schema.text(page.name, [link])));
  view.focus();
}
