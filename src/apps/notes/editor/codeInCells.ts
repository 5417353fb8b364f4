import type { remarkStringifyOptionsCtx } from '@milkdown/kit/core';
import type { MarkdownNode } from '@milkdown/kit/transformer';
import { $remark } from '@milkdown/kit/utils';
import { everyNode } from './keepUnseenLinks.ts';

/**
 * Inline code in a table cell can't contain "\\|": either the backslash would be lost, or the cell
 * would end there. Such code is saved in `<code>` tags, which mean the same.
 */
export const barInCode = /\\\|/;

type Handlers = NonNullable<(typeof remarkStringifyOptionsCtx._defaultValue)['handlers']>;

export const writeCodeWithBars: NonNullable<Handlers['text']> = (node, parent, state, info) =>
  state.stack.includes('tableCell')
    ? `<code>${state.safe(node.value, { ...info, before: '>', after: '<' })}</code>`
    : state.handle({ type: 'inlineCode', value: node.value }, parent, state, info);

export const codeWithBars = $remark('codeWithBars', () => () => (tree) => {
  for (const { type, children = [] } of everyNode(tree as MarkdownNode)) {
    if (type !== 'tableCell') continue;
    for (let start = 0; start < children.length; start += 1) {
      if (children[start]?.value !== '<code>') continue;
      const end = children.findIndex(({ value }, at) => at > start && value === '</code>');
      const content = children.slice(start + 1, end);
      const value = content.map(textOf).join('');
      if (end < 0 || !barInCode.test(value)) continue;
      children.splice(start, end - start + 1, { type: 'inlineCode', value } as MarkdownNode);
    }
  }
});

/** Includes nested text: an address in the code was parsed as a link. */
const textOf = ({ value, children = [] }: MarkdownNode): string =>
  typeof value === 'string' ? value : children.map(textOf).join('');
