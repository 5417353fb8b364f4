import { parserCtx, remarkCtx } from '@milkdown/kit/core';
import { isTextOnlySlice } from '@milkdown/kit/prose';
import { InputRule } from '@milkdown/kit/prose/inputrules';
import { Slice } from '@milkdown/kit/prose/model';
import { Plugin } from '@milkdown/kit/prose/state';
import type { MarkdownNode } from '@milkdown/kit/transformer';
import { $inputRule, $prose } from '@milkdown/kit/utils';
import { everyNode } from './keepUnseenLinks.ts';

/** An item has its marker already: the same one typed there adds nothing, and another number is text. */
export const markerTypedAgain = $inputRule(
  () =>
    new InputRule(
      /^\s*([-+*]|\d+\.|\[[ x]\])\s$/,
      ({ doc, tr }, { 0: typed, 1: marker = '' }, from, to) => {
        const $from = doc.resolve(from);
        const item = $from.depth > 2 ? $from.node(-1) : undefined;
        if (item?.type.name !== 'list_item' || $from.index(-1) > 0) return null;
        if (marker.startsWith('[')) {
          if (item.attrs.checked === null) return null;
          const checked = marker === '[x]';
          return tr.delete(from, to).setNodeAttribute($from.before(-1), 'checked', checked);
        }
        const number = $from.node(-2).attrs.order + $from.index(-2);
        const isText = /\d/.test(marker) && Number.parseInt(marker, 10) !== number;
        if (isText) return tr.insertText(typed.slice(-1), from + typed.length - 1, to);
        return tr.delete(from, to);
      },
      { undoable: false },
    ),
);

/** Pasted text is read as Markdown, except where it only looks like that. */
export const pasteAsCopied = $prose(
  (ctx) =>
    new Plugin({
      props: {
        handlePaste: ({ state, dispatch }, { clipboardData }) => {
          const copied = clipboardData?.getData('text/plain') ?? '';
          const { parent } = state.selection.$from;
          if (clipboardData?.getData('text/html') || parent.type.spec.code) return false;
          const text = escaped(
            copied,
            ctx.get(remarkCtx).parse(copied) as MarkdownNode,
            parent.content.size > 0,
          );
          if (text === copied) return false;
          const slice = Slice.maxOpen(ctx.get(parserCtx)(text).content);
          const words = isTextOnlySlice(slice);
          dispatch(words ? state.tr.replaceSelectionWith(words) : state.tr.replaceSelection(slice));
          return true;
        },
      },
    }),
);

/**
 * Within a sentence nothing begins a list, a quote or a heading, and spaces at the ends count. Numbers that don't
 * count up are dates or amounts: a list would number them anew.
 */
function escaped(text: string, page: MarkdownNode, isInSentence: boolean): string {
  const signs = everyNode(page).flatMap((node) => {
    const isFirst = isInSentence && node === page.children?.[0];
    const start = node.position?.start.offset ?? 0;
    if (node.type !== 'list') return isFirst && /[#>-]/.test(text.charAt(start)) ? start : [];
    const items = (node.children ?? []).map((item) => item.position?.start.offset ?? 0);
    const numbers = items.map((item) => Number.parseInt(text.slice(item), 10));
    const countsUp = numbers.every((number, index) => number === (numbers[0] ?? 0) + index);
    if (!isFirst && (countsUp || !node.ordered)) return [];
    return items.map((item) => item + text.slice(item).search(/\D/));
  });
  const written = signs
    .sort((one, next) => next - one)
    .reduce((rest, sign) => `${rest.slice(0, sign)}\\${rest.slice(sign)}`, text);
  return isInSentence
    ? written.replace(/^[ \t]|[ \t]$/g, (space) => `&#${space.charCodeAt(0)};`)
    : written;
}
