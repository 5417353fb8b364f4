import { parserCtx, remarkCtx } from '@milkdown/kit/core';
import { isTextOnlySlice } from '@milkdown/kit/prose';
import { Slice } from '@milkdown/kit/prose/model';
import { Plugin } from '@milkdown/kit/prose/state';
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
          if ($from.parent.type.spec.code) return false;
          if (clipboardData?.getData('text/html')) {
            // Words from a web page have lost the spaces around them.
            const words = isTextOnlySlice(slice);
            if (!words || words.text === copied || words.text !== copied.trim()) return false;
            view.dispatch(view.state.tr.insertText(copied));
            return true;
          }
          const isAtEnd = $to.parentOffset === $to.parent.content.size;
          const within = $from.node(-1)?.type.name ?? '';
          const isOneLine = !copied.trim().includes('\n');
          const isText = isOneLine || /^\p{L}/u.test(copied);
          let isInSentence = $from.parentOffset > 0 || (isText && !isAtEnd);
          if (isOneLine && /^(list_item|table_)/.test(within))
            isInSentence ||= !isOwnMarker($from, copied);
          const read = (text: string) => ctx.get(remarkCtx).parse(text) as MarkdownNode;
          if (isInSentence && isAtEnd && !isOneLine && !within.startsWith('table_')) {
            // After a sentence, a whole list or page begins on a line of its own. Indented lines are no code there.
            const first = read(copied).children?.[0]?.type ?? '';
            isInSentence = /^(paragraph|table)$/.test(first) || /^(\t| {4}|\p{L})/u.test(copied);
            const enter = new KeyboardEvent('keydown', { key: 'Enter' });
            if (!isInSentence) view.someProp('handleKeyDown', (handle) => handle(view, enter));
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

/**
 * Within a sentence nothing begins a list, a quote or a heading. Numbers that don't count up are dates or amounts,
 * which a list would number anew, and an asterisk after a word or a figure is none of emphasis.
 */
function escaped(text: string, page: MarkdownNode, isInSentence: boolean): string {
  const signs = everyNode(page).flatMap((node) => {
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
    if (!isFirst && (countsUp || !node.ordered)) return [];
    return items.map((item) => item + text.slice(item).search(/\D/));
  });
  return [...new Set(signs)]
    .sort((one, next) => next - one)
    .reduce((rest, sign) => `${rest.slice(0, sign)}\\${rest.slice(sign)}`, text);
}
