import { Plugin } from '@milkdown/kit/prose/state';
import type { NodeSchema } from '@milkdown/kit/transformer';

/** A line break within a paragraph is shown as one, as everywhere else that Markdown is rendered. */
export const lineBreak = (spec: NodeSchema): NodeSchema => ({
  ...spec,
  toDOM: ({ attrs: { isInline } }) => ['br', { 'data-is-inline': isInline }],
  parseDOM: [
    { tag: 'br[data-is-inline="true"]', getAttrs: () => ({ isInline: true }) },
    ...(spec.parseDOM ?? []),
  ],
});

/**
 * Handles Shift+Enter in a paragraph that ends in a line break. There the editor takes the cursor to
 * be after that break, and would replace the letter before it.
 */
export const breakBeforeLast = () =>
  new Plugin({
    props: {
      handleKeyDown: ({ state, dispatch }, { key, shiftKey }) => {
        const { $from, empty } = state.selection;
        const last = $from.parent.lastChild;
        if (key !== 'Enter' || !shiftKey || !empty || last?.type.name !== 'hardbreak') return false;
        if ($from.nodeBefore === last) return false;
        dispatch(state.tr.replaceSelectionWith(last.type.create(), false).scrollIntoView());
        return true;
      },
    },
  });
