/*
 * Shows a growing thought in a scrollable box that stays at its newest lines until the reader
 * scrolls up, and follows them again once the reader is back near the end.
 */
import { type UIEvent, useLayoutEffect, useRef, useState } from 'react';
import { classes } from '#/ui/kit/classes.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import styles from './thoughts.module.css';

/** The last lines of a thought that is still growing. */
export function LiveThinking({ text }: { text: string }) {
  const box = useRef<HTMLElement>(null);
  const follows = useRef(true);
  const [scrolled, setScrolled] = useState(false);

  useLayoutEffect(() => {
    if (text && follows.current) box.current?.scrollTo({ top: box.current.scrollHeight });
  }, [text]);

  const onScroll = ({ currentTarget: { scrollTop, scrollHeight, clientHeight } }: UIEvent) => {
    // Up to 24 pixels from the end still counts as the end: with heights of 500 and 200, a
    // scrollTop of 280 leaves 20, so the next text scrolls the box down again.
    follows.current = scrollHeight - clientHeight - scrollTop <= 24;
    setScrolled(scrollTop > 0);
  };

  return (
    <section
      ref={box}
      className={classes(styles.box, styles.live, scrolled && styles.fadesAbove)}
      aria-label="Thinking so far"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: scrollable by keyboard.
      tabIndex={0}
      onScroll={onScroll}
    >
      <MarkdownView source={text} />
    </section>
  );
}
