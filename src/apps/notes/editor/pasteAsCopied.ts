import { parserCtx, remarkCtx } from '@milkdown/kit/core';
import { isTextOnlySlice } from '@milkdown/kit/prose';
import { type Node, Slice } from '@milkdown/kit/prose/model';
import { Plugin, Selection, type Transaction } from '@milkdown/kit/prose/state';
import type { MarkdownNode } from '@milkdown/kit/transformer';
import { $prose } from '@milkdown/kit/utils';
import { everyNode } from './keepUnseenLinks.ts';
import { isOwnMarker } from './listMarkers.ts';

/** Pasted text is read as Markdown, except where it only looks like that. */
export const pasteAsCopied = $prose(
  (ctx) =>
    new Plugin({
      props: {
        handlePaste: (view, { clipboardData }, slice) => {
          const plain = clipboardData?.getData('text/plain') ?? '';
          const copied = plain.replace(/^[\r\n]+|[\r\n]+$/g, '');
          const { $from, $to } = view.state.selection;
          if (!$from.parent.inlineContent || $from.parent.type.spec.code) return false;
          if (clipboardData?.getData('text/html')) {
            // Words from a web page have lost the spaces around them.
            const words = isTextOnlySlice(slice);
            if (!words || words.text === copied || words.text !== copied.trim()) return false;
            view.dispatch(view.state.tr.insertText(copied));
            return true;
          }
          const within = $from.node(-1)?.type.name ?? '';
          const isAtEnd = $to.parentOffset === $to.parent.content.size;
          const isOneLine = !copied.trim().includes('\n');
          // Indented lines are no code beside others.
          const isText = isOneLine || /^(\t| {4}|\p{L})/u.test(copied);
          let isInSentence = $from.parentOffset > 0 || (isText && !isAtEnd);
          // An item has its own marker, which would replace a number.
          if (/^(list_item|table_)/.test(within) && (isOneLine || Number.parseInt(copied, 10) > 1))
            isInSentence ||= !isOwnMarker($from, copied);
          const read = (text: string) => ctx.get(remarkCtx).parse(text) as MarkdownNode;
          if ($from.parentOffset > 0 && isAtEnd && !isText && !within.startsWith('table_')) {
            const page = read(copied);
            if (page.children?.[0]?.type !== 'paragraph') {
              const whole = ctx.get(parserCtx)(escaped(copied, page, false));
              view.dispatch(insertedBelow(view.state.tr.deleteSelection(), whole));
              return true;
            }
          }
          const [, before = '', body = copied, after = ''] =
            (isInSentence && /^([ \t]*)(.*?)([ \t]*)$/s.exec(copied)) || [];
          const text = escaped(body, read(body), isInSentence);
          if (text === copied) return false;
          const { tr } = view.state;
          if (before) tr.insertText(before);
          const pasted = Slice.maxOpen(ctx.get(parserCtx)(text).content);
          const words = isTextOnlySlice(pasted);
          if (words) tr.replaceSelectionWith(words);
          else tr.replaceSelection(pasted);
          view.dispatch(after ? tr.insertText(after) : tr);
          return true;
        },
      },
    }),
);

/** After a sentence, a whole list or page begins on a line of its own. In a list of its kind it goes on with that. */
function insertedBelow(tr: Transaction, page: Node): Transaction {
  const { $to } = tr.selection;
  const list = page.childCount === 1 ? page.firstChild : undefined;
  const isSameList = $to.node(-1)?.type.name === 'list_item' && $to.node(-2).type === list?.type;
  const items = isSameList && (list?.attrs.order ?? 1) === 1 ? list : undefined;
  const at = $to.after(items && -1);
  const left = tr.doc.content.size - at;
  tr.insert(at, (items ?? page).content);
  return tr.setSelection(Selection.near(tr.doc.resolve(tr.doc.content.size - left), -1));
}

/**
 * Within a sentence nothing begins a list, a quote or a heading. Numbers that don't count up are dates or amounts,
 * which a list would number anew, and an asterisk after a word or a figure is none of emphasis.
 */
function escaped(text: string, page: MarkdownNode, isInSentence: boolean): string {
  const nodes = everyNode(page);
  // A marker right after another is part of a date, as in "24. 12."
  const dates = nodes.flatMap(({ type, children }) => (type === 'listItem' && children?.[0]) || []);
  const signs = nodes.flatMap((node) => {
    const isFirst = isInSentence && node === page.children?.[0];
    const [start = 0, end = 0] = [node.position?.start.offset, node.position?.end.offset];
    if (node.type === 'emphasis' || node.type === 'strong') {
      const length = node.type === 'strong' ? 2 : 1;
      const isWord =
        !/[\p{L}\p{N}\p{Pe}\p{Sc}]/u.test(text.charAt(start - 1)) &&
        !/[\p{Pe},.;:]/u.test(text.charAt(start + length)) &&
        (length === 2 || !/[\p{L}\p{N}]/u.test(text.charAt(end)));
      return isWord ? [] : [start, start + length - 1, end - length, end - 1];
    }
    if (node.type !== 'list')
      return isFirst && node.type !== 'paragraph' && /[#>*_-]/.test(text.charAt(start))
        ? start
        : [];
    const items = (node.children ?? []).map((item) => item.position?.start.offset ?? 0);
    const numbers = items.map((item) => Number.parseInt(text.slice(item), 10));
    const countsUp = numbers.every((number, index) => number === (numbers[0] ?? 0) + index);
    const isList = !node.ordered || (countsUp && !dates.includes(node));
    if (!isFirst && isList) return [];
    // After points within it, the next line would belong to the last of them.
    const isBelowPoints = (index: number) =>
      Number(node.children?.[index - 1]?.children?.length) > 1;
    return items.flatMap((item, index) => [
      item + text.slice(item).search(/\D/),
      ...(isBelowPoints(index) ? [item] : []),
    ]);
  });
  return [...new Set(signs)]
    .sort((one, next) => next - one)
    .reduce((rest, sign) => {
      const line = rest.slice(rest.lastIndexOf('\n', sign - 1) + 1, sign);
      const added = /\d/.test(rest.charAt(sign)) ? `\n${line}` : '\\';
      return rest.slice(0, sign) + added + rest.slice(sign);
    }, text);
}
