import { useLayoutEffect, useRef, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { classes } from '#/ui/kit/classes.ts';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import styles from './FoldedText.module.css';

/** A text by the user, cut to a few lines until "Show all" is pressed. */
export function FoldedText({ text }: { text: string }) {
  const { element, lines, folded, expand } = useLongTextFold(text);
  return (
    <div>
      <p
        ref={element}
        className={classes(styles.text, folded && styles.folded)}
        style={lines ? { maxHeight: `${lines}lh` } : undefined}
      >
        {text}
      </p>
      {folded && (
        <Button variant="link" size="sm" onClick={expand}>
          Show all
        </Button>
      )}
    </div>
  );
}

function useLongTextFold(text: string) {
  const element = useRef<HTMLParagraphElement>(null);
  const mostLines = useNarrowScreen() ? 4 : 8;
  const [isLong, setIsLong] = useState(false);
  const [expanded, setExpanded] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another text has another height
  useLayoutEffect(() => {
    const box = element.current;
    if (!box || expanded) return;
    // Also called once at the start, after the layout, so that a long chat isn't laid out per message.
    const observer = new ResizeObserver(() => {
      const lineHeight = Number.parseFloat(getComputedStyle(box).lineHeight) || 16 * 1.625;
      setIsLong(box.scrollHeight > lineHeight * mostLines + 1);
    });
    observer.observe(box);
    return () => observer.disconnect();
  }, [text, mostLines, expanded]);

  return {
    element,
    lines: expanded ? null : mostLines,
    folded: isLong && !expanded,
    expand: () => setExpanded(true),
  };
}
