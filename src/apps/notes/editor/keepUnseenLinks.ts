import type { MarkdownNode } from '@milkdown/kit/transformer';
import { $remark } from '@milkdown/kit/utils';

/**
 * The editor's document can't represent a link without text or an unused definition, and would drop
 * them at the next save. They are kept as raw Markdown.
 */
export const keepUnseenLinks = $remark('keepUnseenLinks', () => () => (tree) => {
  const nodes = everyNode(tree as MarkdownNode);
  const used = new Set(
    nodes.filter(({ type }) => /^(link|image)Reference$/.test(type)).map((node) => node.identifier),
  );
  for (const node of nodes) {
    if (node.type === 'link' && !node.children?.length) keepAs(node, `[](${targetOf(node)})`);
    if (node.type === 'definition' && !used.has(node.identifier)) {
      keepAs(node, `[${escaped(node.label, /[[\]\\]/g)}]: ${targetOf(node)}`);
    }
  }
});

export function everyNode(root: MarkdownNode): MarkdownNode[] {
  const nodes = [root];
  for (const node of nodes) for (const child of node.children ?? []) nodes.push(child);
  return nodes;
}

function keepAs(node: MarkdownNode, value: string): void {
  Object.assign(node, { type: 'html', value, children: undefined });
}

function targetOf({ url, title }: MarkdownNode): string {
  const address = /^[^\s<>()\\]+$/.test(String(url)) ? url : `<${escaped(url, /[<>\\]/g)}>`;
  return title ? `${address} "${escaped(title, /["\\]/g)}"` : String(address);
}

const escaped = (text: unknown, signs: RegExp) => String(text).replace(signs, '\\$&');
