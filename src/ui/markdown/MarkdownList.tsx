/*
 * Turns a parsed list into `ul` and `ol` elements. A nested list goes through the same component,
 * inside the item above it.
 */
import type { CSSProperties } from 'react';
import type { MarkdownListBlock } from './blocks.ts';
import { drawEach } from './drawEach.tsx';
import { type InlineHooks, parseInlineMarkdown } from './inlineContent.tsx';
import styles from './MarkdownView.module.css';

interface MarkdownListProps {
  list: MarkdownListBlock;
  inline?: InlineHooks | undefined;
}

export function MarkdownList({ list, inline }: MarkdownListProps) {
  const items = drawEach(list.items, ({ text, children }) => {
    // "[x] Buy milk" becomes a ticked checkbox with the text "Buy milk". `task[1]` is the
    // character between the brackets: a space means open, "x" or "X" done.
    const task = list.ordered ? null : /^\[([ xX])\]\s+/.exec(text);
    return (
      <li className={task ? styles.task : undefined}>
        {task ? (
          <label className={styles.taskLabel}>
            <input type="checkbox" disabled checked={task[1] !== ' '} />
            <span>{parseInlineMarkdown(text.slice(task[0].length), inline)}</span>
          </label>
        ) : (
          parseInlineMarkdown(text, inline)
        )}
        {children && <MarkdownList list={children} inline={inline} />}
      </li>
    );
  });
  if (!list.ordered) return <ul className={styles.list}>{items}</ul>;

  // Leaves space for the longest number, so that none is cut off at the edge.
  const digits = String(list.start + list.items.length - 1).length;
  // A list of 5 items that starts at 98 ends at 102, so `--digits` is 3. The cast is needed
  // because `CSSProperties` doesn't know custom properties.
  return (
    <ol className={styles.list} start={list.start} style={{ '--digits': digits } as CSSProperties}>
      {items}
    </ol>
  );
}
