/*
 * Finds wiki links in the text, matches their names with live pages, and either decorates them in
 * the editor or replaces them with link marks in a copy. Both ways go through resolvedWikiLinks,
 * which adds page ids to what wikiLinksIn found. The found links are kept per node without ids, so
 * other entries can resolve them differently without a new search.
 */
import type { Mark, Node } from '@milkdown/kit/prose/model';
import { Plugin } from '@milkdown/kit/prose/state';
import { Transform } from '@milkdown/kit/prose/transform';
import { Decoration, DecorationSet } from '@milkdown/kit/prose/view';
import { perNotebook } from '../ancestors.ts';
import { isLivePage, type Notebook, noteAddress } from '../records.ts';
import styles from './body.module.css';
import { type OpenNote, wantsNewTab } from './links.ts';

/** "[[name]]" or "[[name|label]]", with its position in its parent's content. */
interface WikiLink {
  from: number;
  to: number;
  name: string;
  shown: string;
  marks: readonly Mark[];
}

/** Shows wiki links that match a page as links. The text itself stays as typed. */
export function wikiLinkDecorations(entries: () => Notebook, openNote: OpenNote) {
  const follow = (event: MouseEvent | KeyboardEvent) => {
    const link = event.target instanceof Element ? event.target.closest('[data-note]') : null;
    const id = link?.getAttribute('data-note');
    if (!id) return false;
    event.preventDefault();
    event.stopPropagation();
    openNote(id, wantsNewTab(event));
    return true;
  };
  const hidden = { class: styles.brackets, 'aria-hidden': 'true' };
  return new Plugin({
    props: {
      decorations: ({ doc }) => {
        const pieces = resolvedWikiLinks(doc, entries()).flatMap(({ from, to, shown, id }) => {
          // The shown part ends right before the closing brackets. For "[[Home|start]]" from 10 to
          // 24, the hidden pieces are 10 to 17 and 22 to 24, and "start" between them is the link.
          const [start, end] = [to - 2 - shown.length, to - 2];
          return [
            Decoration.inline(from, start, hidden),
            Decoration.inline(start, end, { role: 'link', tabindex: '0', 'data-note': id }),
            Decoration.inline(end, to, hidden),
          ];
        });
        return DecorationSet.create(doc, pieces);
      },
      handleDOMEvents: {
        click: (_view, event) => follow(event),
        keydown: (_view, event) => event.key === 'Enter' && follow(event),
      },
    },
  });
}

/** Returns a copy in which every wiki link that matches a page is a stored link. */
export function convertWikiLinks(doc: Node, entries: Notebook): Node {
  const { schema } = doc.type;
  const change = new Transform(doc);
  // From last to first, because a replacement can change the length and would shift the positions
  // after it.
  for (const { from, to, shown, marks, id } of resolvedWikiLinks(doc, entries).reverse()) {
    const link = schema.mark('link', { href: noteAddress(id) });
    change.replaceWith(from, to, schema.text(shown, link.addToSet(marks)));
  }
  return change.doc;
}

export function resolvedWikiLinks(node: Node, entries: Notebook): (WikiLink & { id: string })[] {
  return wikiLinksIn(node).flatMap((link) => {
    const id = idsByName(entries).get(link.name.trim().toLowerCase());
    return id ? { ...link, id } : [];
  });
}

/** If two pages have the same name, the first one wins. */
const idsByName = perNotebook((entries) => {
  const ids = new Map<string, string>();
  // Reversed, so the first page with a name is set last and overwrites the others.
  for (const { id, name } of entries.filter(isLivePage).reverse()) ids.set(name.toLowerCase(), id);
  return ids;
});

const wikiLink = /\[\[([^\]|\n]+)(?:\|([^\]\n]+))?\]\]/g;

/** Nodes that an edit didn't touch are the same objects afterwards, and aren't searched again. */
const searched = new WeakMap<Node, WikiLink[]>();

function wikiLinksIn(node: Node): WikiLink[] {
  const known = searched.get(node);
  if (known) return known;
  const links: WikiLink[] = [];
  node.forEach((child, offset) => {
    const { text, marks, type } = child;
    // Text in code stays literal, and text that already is a link isn't linked twice.
    if (type.spec.code || marks.some((mark) => /^(link|inlineCode)$/.test(mark.type.name))) return;
    if (text === undefined) {
      for (const link of wikiLinksIn(child)) {
        // A child's links count from the start of its content, which is one past its opening, so
        // its offset and 1 are added. The copy leaves the child's stored links as they are, for
        // when the child is reused at another position.
        links.push({ ...link, from: link.from + offset + 1, to: link.to + offset + 1 });
      }
    } else if (text.includes(']]')) {
      // A text node has one set of marks, so a wiki link that is bold in part spans several nodes
      // and isn't found. Without a label, the name is shown.
      for (const { 0: whole, 1: name = '', 2: shown = name, index } of text.matchAll(wikiLink)) {
        links.push({ from: offset + index, to: offset + index + whole.length, name, shown, marks });
      }
    }
  });
  searched.set(node, links);
  return links;
}
