import type { Node } from '@milkdown/kit/prose/model';
import { ReplaceStep } from '@milkdown/kit/prose/transform';

/** Brings into `mine` what has changed from `base` to `theirs`; undefined if both have changed the same place. */
export function changeBeside(base: Node, mine: Node, theirs: Node): ReplaceStep | undefined {
  const own = changeOf(base, mine);
  const { from, to, end } = changeOf(base, theirs);
  if (to > own.from && from < own.to) return;
  const shift = to > own.from ? mine.content.size - base.content.size : 0;
  return new ReplaceStep(from + shift, to + shift, theirs.slice(from, end));
}

/** The part that differs: where it begins, and where it ends in each. */
function changeOf({ content }: Node, after: Node) {
  const from = content.findDiffStart(after.content) ?? content.size;
  const { a, b } = content.findDiffEnd(after.content) ?? { a: from, b: from };
  // What was repeated counts at both ends.
  const twice = Math.max(0, from - Math.min(a, b));
  return { from, to: a + twice, end: b + twice };
}
