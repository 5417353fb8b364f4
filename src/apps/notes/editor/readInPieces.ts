import { Fragment, type Node } from '@milkdown/kit/prose/model';
import { nextFrame } from '#/platform/nextFrame.ts';
import { canBeCut, nextCut } from './cuts.ts';

/** Roughly how many characters of Markdown are parsed per frame. */
export const pieceLength = 3000;

/** Returns the same as `read`, but spreads the work over several frames for a long page. */
export async function readInPieces(
  read: (markdown: string) => Node,
  markdown: string,
  length = pieceLength,
): Promise<Node> {
  const blocks: Node[] = [];
  const isWhole = !canBeCut(markdown);
  const isLong = markdown.length > length;
  // The parser is slow the first time, so the first chunk is smaller.
  let [from, least] = [0, isLong ? length >> 3 : length];
  for (;;) {
    if (isLong) await nextFrame();
    const to = isWhole ? undefined : nextCut(markdown, from + least);
    if (to === undefined) break;
    // A word added after the chunk is a paragraph of its own, unless the cut is inside code or HTML.
    const { children } = read(`${markdown.slice(from, to)}end`);
    const last = children.at(-1);
    if (last?.type.name === 'paragraph' && last.firstChild?.text === 'end') {
      blocks.push(...children.slice(0, -1));
      [from, least] = [to, length];
    } else least = 2 * (to - from);
  }
  const rest = read(markdown.slice(from));
  return rest.copy(Fragment.fromArray(blocks).append(rest.content));
}
