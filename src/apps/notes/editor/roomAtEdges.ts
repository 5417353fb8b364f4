/*
 * Turns a click or arrow key that goes past the outermost block into a new paragraph with the
 * cursor in it. The handlers test the gesture first and call addFirst or addLast at the end,
 * because those change the document as they answer. When they return false, nothing was added and
 * the editor's default stays in force.
 */
import type { Node } from '@milkdown/kit/prose/model';
import { Plugin, Selection, TextSelection } from '@milkdown/kit/prose/state';
import type { EditorView } from '@milkdown/kit/prose/view';

/**
 * Enter can't leave a code block, table or rule. If one is first or last on the page, an arrow key or a
 * click beyond it adds a paragraph there.
 */
export function roomAtEdges() {
  return new Plugin({
    props: {
      handleDOMEvents: {
        mousedown: (view, event) => {
          const end = view.dom.lastElementChild?.getBoundingClientRect().bottom ?? 0;
          if (event.target !== view.dom || event.clientY <= end || !addLast(view)) return false;
          event.preventDefault();
          return true;
        },
      },
      handleKeyDown: (view, { key, shiftKey }) => {
        if (shiftKey) return false;
        const { doc, selection } = view.state;
        const leaves = (way: 'up' | 'down') => !selection.empty || view.endOfTextblock(way);
        if (key === 'ArrowUp') {
          const isAtStart = selection.$from.start() <= Selection.atStart(doc).$from.start();
          // A selected top-level block sits directly in the document, whose start is 0 wherever
          // the block is, so the index must also show that it is the first.
          return isAtStart && selection.$from.index(0) === 0 && leaves('up') && addFirst(view);
        }
        if (key !== 'ArrowDown') return false;
        return selection.to >= Selection.atEnd(doc).$to.start() && leaves('down') && addLast(view);
      },
    },
  });
}

const isClosed = (block: Node | null) => /^(code_block|table|hr)$/.test(block?.type.name ?? '');

const addFirst = (view: EditorView) => isClosed(view.state.doc.firstChild) && addParagraph(view, 0);

const addLast = (view: EditorView) =>
  isClosed(view.state.doc.lastChild) && addParagraph(view, view.state.doc.content.size);

export function addParagraph(view: EditorView, position: number): true {
  const { schema, tr } = view.state;
  tr.insert(position, schema.node('paragraph'));
  // The text of the new paragraph starts one past its own position: inserted at 0, it takes the
  // cursor at 1.
  view.dispatch(tr.setSelection(TextSelection.create(tr.doc, position + 1)).scrollIntoView());
  view.focus();
  return true;
}
