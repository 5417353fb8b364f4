import type { Node } from '@milkdown/kit/prose/model';
import { nextFrame } from '#/platform/nextFrame.ts';
import type { Notebook } from '../records.ts';
import { convertWikiLinks, resolvedWikiLinks } from './wikiLinks.ts';

/** How long `prepare` works per frame, in milliseconds. */
const slice = 6;

/** Serializes a page to Markdown, but only those of its blocks that have changed. */
export function markdownWriter(serialize: (doc: Node) => string, entries: () => Notebook) {
  const written = new WeakMap<Node, { blocks: Node[]; targets: string; text: string }>();

  const textOf = (doc: Node, blocks: Run) => {
    // An unchanged block is written differently once one of its wiki links matches a new page.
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

    /** Does the first full pass in small steps, before the first key. Returns a function that stops it. */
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
      // The frame that shows the page has enough work already.
      nextFrame().then(work);
      return () => void waiting.splice(0);
    },
  };
}

type Run = [Node, ...Node[]];

/** Adjacent lists are written together, or they would be parsed as one list. */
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
