/*
 * Adds an empty paragraph after a closing code block, table or rule when the pointer or cursor
 * goes beyond it. Both handlers test the gesture first and call addParagraph last, since it
 * changes the document and its false leaves the event to the editor.
 */
import { Plugin, Selection } from '@milkdown/kit/prose/state';
import type { EditorView } from '@milkdown/kit/prose/view';

/** Below a last block that Enter does not leave, a click or the Down key begins a paragraph. */
export function roomAtEnd() {
  return new Plugin({
    props: {
      handleDOMEvents: {
        mousedown: (view, event) => {
          const end = view.dom.lastElementChild?.getBoundingClientRect().bottom ?? 0;
          if (event.target !== view.dom || event.clientY <= end || !addParagraph(view))
            return false;
          event.preventDefault();
          return true;
        },
      },
      handleKeyDown: (view, { key, shiftKey }) => {
        if (key !== 'ArrowDown' || shiftKey) return false;
        const { doc, selection } = view.state;
        const isAtEnd = selection.to >= Selection.atEnd(doc).$to.start();
        // A cursor has to be on the last visual line of its text block, so Down still moves
        // through a longer code block.
        return isAtEnd && (!selection.empty || view.endOfTextblock('down')) && addParagraph(view);
      },
    },
  });
}

function addParagraph(view: EditorView): boolean {
  const { doc, schema, tr } = view.state;
  if (!/^(code_block|table|hr)$/.test(doc.lastChild?.type.name ?? '')) return false;
  tr.insert(doc.content.size, schema.node('paragraph'));
  view.dispatch(tr.setSelection(Selection.atEnd(tr.doc)).scrollIntoView());
  view.focus();
  return true;
}
