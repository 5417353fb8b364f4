import type { remarkStringifyOptionsCtx } from '@milkdown/kit/core';
import type { MarkdownNode } from '@milkdown/kit/transformer';
import { $remark } from '@milkdown/kit/utils';

/**
 * In a table's cell, code between backticks can't hold "\\|": the backslash would go, or the cell
 * end there. Such code is saved between the tags that mean the same.
 */
export const barInCode = /\\\|/;

type Handlers = NonNullable<(typeof remarkStringifyOptionsCtx._defaultValue)['handlers']>;

export const writeCodeWithBars: NonNullable<Handlers['text']> = (node, parent, state, info) =>
  state.stack.includes('tableCell')
    ? `<code>${state.safe(node.value, { ...info, before: '>', after: '<' })}</code>`
    : state.handle({ type: 'inlineCode', value: node.value }, parent, state, info);

export const codeWithBars = $remark('codeWithBars', () => () => (tree) => {
  const read = ({ type, children = [] }: MarkdownNode) => {
    for (const child of children) read(child);
    if (type !== 'tableCell') return;
    for (let start = 0; start < children.length; start += 1) {
      if (children[start]?.value !== '<code>') continue;
      const end = children.findIndex(({ value }, at) => at > start && value === '</code>');
      const value = children
        .slice(start + 1, end)
        .map(textOf)
        .join('');
      if (end < 0 || !barInCode.test(value)) continue;
      children.splice(start, end - start + 1, { type: 'inlineCode', value } as MarkdownNode);
    }
  };
  read(tree as MarkdownNode);
});

/** An address in it has been read as a link. */
const textOf = ({ value, children = [] }: MarkdownNode): string =>
  typeof value === 'string' ? value : children.map(textOf).join('');
