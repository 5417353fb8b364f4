import type { Node } from '@milkdown/kit/prose/model';
import { nextFrame } from '#/platform/nextFrame.ts';
import type { Notebook } from '../records.ts';
import { convertWikiLinks, resolvedWikiLinks } from './wikiLinks.ts';

/** How long `prepare` works in each frame, in milliseconds. */
const slice = 6;

/** Writes a page as Markdown, and of its blocks only those that have changed. */
export function markdownWriter(serialize: (doc: Node) => string, entries: () => Notebook) {
  const written = new WeakMap<Node, { blocks: Node[]; targets: string; text: string }>();

  const textOf = (doc: Node, blocks: Run) => {
    // An unchanged block reads differently once a page exists that one of its wiki links names.
    const targets = blocks
      .flatMap((block) => resolvedWikiLinks(block, entries()))
      .map(({ from, id }) => `${from} ${id}`)
      .join();
    const known = written.get(blocks[0]);
    const isSame = known?.blocks.length === blocks.length && known.targets === targets;
    if (isSame && blocks.every((block, index) => block === known.blocks[index])) return known.text;
    const text = serialize(convertWikiLinks(doc.type.create(null, blocks), entries()));
    written.set(blocks[0], { blocks, targets, text });
    return text;
  };

  return {
    write: (doc: Node) =>
      runsOf(doc)
        .map((blocks) => textOf(doc, blocks))
        .filter((text) => text.trim())
        .join('\n'),

    /** Makes the first, whole pass in small pieces, before the first key. Gives its end. */
    prepare(doc: Node): () => void {
      const waiting = runsOf(doc);
      const work = async () => {
        while (waiting.length) {
          await nextFrame();
          const until = performance.now() + slice;
          for (let blocks = waiting.pop(); blocks; blocks = waiting.pop()) {
            textOf(doc, blocks);
            if (performance.now() > until) break;
          }
        }
      };
      // The frame that shows the page has enough to do.
      nextFrame().then(work);
      return () => void waiting.splice(0);
    },
  };
}

type Run = [Node, ...Node[]];

/** Neighbouring lists are written together, or they would be read back as one. */
function runsOf(doc: Node): Run[] {
  const runs: Run[] = [];
  for (const block of doc.children) {
    if (block.type.name === 'paragraph' && !block.childCount) continue;
    const run = runs.at(-1);
    if (run?.[0].type === block.type && block.type.name.endsWith('_list')) run.push(block);
    else runs.push([block]);
  }
  return runs;
}
