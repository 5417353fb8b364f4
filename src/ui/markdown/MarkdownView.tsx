/*
 * Draws Markdown source as React elements. The text is parsed into blocks, cut short for a
 * preview, and each block goes through a memoized view that picks the element by the block's type;
 * quotes send their inner blocks through the same view. Inline marks stay in the blocks' text and
 * are parsed only when a block is drawn, with the `inline` hooks handed down to that point.
 */
import { memo, useMemo } from 'react';
import { ChartBlock } from '#/ui/charts/ChartBlock.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import { type MarkdownBlock, parseMarkdownBlocks, previewBlocks } from './blocks.ts';
import { drawEach } from './drawEach.tsx';
import { type InlineHooks, parseInlineMarkdown } from './inlineContent.tsx';
import { MarkdownList } from './MarkdownList.tsx';
import styles from './MarkdownView.module.css';
import { SideScroller } from './SideScroller.tsx';

export interface MarkdownViewProps {
  source: string;
  /** Renders only the first blocks, as a preview. */
  maxBlocks?: number;
  /**
   * The memo checks compare this by identity, so pass the same object on each render: a new one
   * draws every block again.
   */
  inline?: InlineHooks;
}

/** Renders Markdown text. */
export const MarkdownView = memo(function MarkdownView({
  source,
  maxBlocks,
  inline,
}: MarkdownViewProps) {
  // Depends on the source alone, so a change of `maxBlocks` or `inline` doesn't parse the text
  // again.
  const blocks = useMemo(() => parseMarkdownBlocks(source), [source]);
  return (
    <div className={classes(styles.view, styles.blocks)}>
      {drawEach(previewBlocks(blocks, maxBlocks), (block) => (
        <MarkdownBlockView block={block} inline={inline} />
      ))}
    </div>
  );
});

interface MarkdownBlockViewProps {
  block: MarkdownBlock;
  inline?: InlineHooks | undefined;
}

/** While a reply arrives, its text is parsed again and again; only changed blocks are re-rendered. */
export const MarkdownBlockView = memo(
  DrawnBlock,
  (before, after) =>
    before.inline === after.inline && JSON.stringify(before.block) === JSON.stringify(after.block),
);

/**
 * There is no default case, so a new type of block needs its own case here.
 */
function DrawnBlock({ block, inline }: MarkdownBlockViewProps) {
  switch (block.type) {
    case 'paragraph':
      return <p>{parseInlineMarkdown(block.text, inline)}</p>;
    // Level 1 becomes h3 and level 4 becomes h6. Levels 5 and 6 stay at h6, the lowest that HTML
    // has.
    case 'heading': {
      // The page's own title and section headings rank above those of the text.
      const Heading = `h${Math.min(block.level + 2, 6)}` as 'h3' | 'h4' | 'h5' | 'h6';
      return (
        <Heading className={styles.heading}>{parseInlineMarkdown(block.text, inline)}</Heading>
      );
    }
    case 'code':
      // Until the closing fence has arrived, the source of a chart may break off anywhere, so the
      // chart is told that it is incomplete.
      if (block.language === 'chart') {
        return <ChartBlock source={block.code} incomplete={!block.complete} />;
      }
      // A fence without a language gives an empty string, not undefined, so `??` would not fall
      // back to "text" here.
      return <CodeFrame language={block.language || 'text'} code={block.code} />;
    case 'rule':
      return <hr className={styles.rule} />;
    case 'quote':
      return (
        <blockquote className={classes(styles.quote, styles.blocks)}>
          {drawEach(block.blocks, (quoted) => (
            <MarkdownBlockView block={quoted} inline={inline} />
          ))}
        </blockquote>
      );
    case 'table':
      return <Table header={block.header} rows={block.rows} inline={inline} />;
    case 'list':
      return <MarkdownList list={block} inline={inline} />;
  }
}

/**
 * The header stands outside the scroller, so the language and the button stay in place while long
 * lines are scrolled sideways.
 */
function CodeFrame({ language, code }: { language: string; code: string }) {
  return (
    <div className={styles.frame}>
      <div className={styles.codeHeader}>
        <span>{language}</span>
        <CopyButton text={code} label="Copy code" showLabel />
      </div>
      <SideScroller>
        <pre className={styles.code}>{code}</pre>
      </SideScroller>
    </div>
  );
}

interface TableProps {
  header: string[];
  /**
   * Rows keep the cells they were split into; they are neither filled up nor cut to the length of
   * the header.
   */
  rows: string[][];
  inline: InlineHooks | undefined;
}

/**
 * One new row makes the whole block differ, so this runs again; the rows then skip their own
 * rendering if their cells are unchanged. Comparing cells joined by "|" is exact, because they
 * were split at that character and can't contain it.
 */
function Table({ header, rows, inline }: TableProps) {
  return (
    <div className={styles.frame}>
      <SideScroller>
        <table className={styles.table}>
          <thead>
            <tr>
              {drawEach(header, (cell) => (
                <th scope="col">{parseInlineMarkdown(cell, inline)}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {drawEach(rows, (row) => (
              <TableRow cells={row} inline={inline} />
            ))}
          </tbody>
        </table>
      </SideScroller>
    </div>
  );
}

/** While a table is still arriving, only its last row is re-rendered. */
const TableRow = memo(
  ({ cells, inline }: { cells: string[]; inline: InlineHooks | undefined }) => (
    <tr>
      {drawEach(cells, (cell) => (
        <td>{parseInlineMarkdown(cell, inline)}</td>
      ))}
    </tr>
  ),
  (before, after) =>
    before.inline === after.inline && before.cells.join('|') === after.cells.join('|'),
);
