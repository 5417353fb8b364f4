import { InputRule } from '@milkdown/kit/prose/inputrules';
import type { ResolvedPos } from '@milkdown/kit/prose/model';
import { liftListItem } from '@milkdown/kit/prose/schema-list';
import { $inputRule } from '@milkdown/kit/utils';

/** An item has its marker already: the same one typed there adds nothing, and any other is text. */
export const markerTypedAgain = $inputRule(() => {
  let takenAt = -1;
  return new InputRule(
    /^\s*([-+*]|\d+\.|\[[ x]\]) $|\n$/,
    (state, { 0: typed, 1: marker = '' }, from, to) => {
      // After its line's marker, a number is part of a date: "24. 12." The first marker has put it in a new list.
      const isInDate = /\d/.test(marker) && [0, 2].includes(from - takenAt);
      // Enter begins another line.
      takenAt = marker ? from : -1;
      if (!marker) return null;
      const $from = state.doc.resolve(from);
      const item = $from.depth > 2 ? $from.node(-1) : undefined;
      if (item?.type.name !== 'list_item' || $from.index(-1) > 0) return null;
      if (marker.startsWith('[')) {
        if (item.attrs.checked === null) return null;
        const checked = marker === '[x]';
        return state.tr.delete(from, to).setNodeAttribute($from.before(-1), 'checked', checked);
      }
      if (isInDate) return state.tr.insertText(typed, from, to);
      const list = $from.node(-2);
      // Many write "1." before every item.
      const isOneAgain = marker === '1.' && list.attrs.order === 1;
      if (isOneAgain || isOwnMarker($from, marker)) return state.tr.delete(from, to);
      // The first marker of a list within an item says which kind it is.
      const isFirstWithin = list.childCount === 1 && $from.node(-3).type === item.type;
      if (isFirstWithin && /^([-+*]|1\.)$/.test(marker)) {
        const listType = marker === '1.' ? 'ordered' : 'bullet';
        return state.tr
          .delete(from, to)
          .setNodeMarkup($from.before(-2), state.schema.nodes[`${listType}_list`])
          .setNodeAttribute($from.before(-1), 'listType', listType);
      }
      let { tr } = state;
      // At a list's end, a number that doesn't go on from the last one is a date or an amount: its line leaves the list.
      const isAtEnd = $from.end(1) - to === 2;
      if (isAtEnd && list.type.name === 'ordered_list' && /\d/.test(marker)) {
        liftListItem(item.type)(state, (lifted) => {
          tr = lifted;
        });
      }
      return tr.insertText(typed, tr.mapping.map(from), tr.mapping.map(to));
    },
    { undoable: false },
  );
});

/** Whether the item around this position has the marker that this text begins with. */
export function isOwnMarker($at: ResolvedPos, text: string): boolean {
  if ($at.depth < 3) return false;
  const list = $at.node(-2);
  if (list.type.name === 'bullet_list') return /^\s*[-+*]/.test(text);
  return Number.parseInt(text, 10) === list.attrs.order + $at.index(-2);
}
