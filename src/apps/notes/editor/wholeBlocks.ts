import { selectNodeBackward, selectNodeForward } from '@milkdown/kit/prose/commands';
import type { Node } from '@milkdown/kit/prose/model';
import { type Command, NodeSelection, Plugin } from '@milkdown/kit/prose/state';
import { addParagraph } from './roomAtEdges.ts';

/** A chart, table or rule can only be deleted whole, by Backspace or Delete while it is selected. */
export function wholeBlocks() {
  return new Plugin({
    props: {
      // A typed letter would replace the block.
      handleTextInput: (view, _from, _to, text) => {
        const { selection } = view.state;
        if (!(selection instanceof NodeSelection) || !selection.node.isBlock) return false;
        addParagraph(view, selection.to);
        view.dispatch(view.state.tr.insertText(text));
        return true;
      },
      // Next to a chart, these keys would merge its hidden source with the text.
      handleKeyDown: ({ state, dispatch }, { key }) => {
        const { $from, empty } = state.selection;
        const { content } = $from.parent;
        if (!empty || !content.size || $from.depth < 1) return false;
        const beside = (step: number) => $from.node(-1).maybeChild($from.index(-1) + step);
        if (key === 'Backspace' && $from.parentOffset === 0 && isChart(beside(-1)))
          return selectNodeBackward(state, dispatch);
        if (key === 'Delete' && $from.parentOffset === content.size && isChart(beside(1)))
          return selectNodeForward(state, dispatch);
        return false;
      },
    },
  });
}

const isChart = (node: Node | null) => node?.attrs.language === 'chart';

/** Inserting a block inside a table would split the table, so it goes below instead. */
export const belowTable =
  (insert: Command): Command =>
  (state, dispatch, view) => {
    const { $from } = state.selection;
    for (let depth = $from.depth; view && depth > 0; depth -= 1) {
      if ($from.node(depth).type.name === 'table') addParagraph(view, $from.after(depth));
    }
    return insert(view?.state ?? state, dispatch, view);
  };
