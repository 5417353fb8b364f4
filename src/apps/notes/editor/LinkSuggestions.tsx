/*
 * Draws the list of pages offered for a link and places it next to the brackets being typed. The
 * pages, the selected index and the callback for a choice all come in through `suggestions`, and a
 * click on an option hands its page to that callback.
 */
import { useLayoutEffect, useRef } from 'react';
import { NoteIcon } from '../NoteIcon.tsx';
import styles from './NoteEditor.module.css';
import type { Suggestions } from './wikiLinkAutocomplete.ts';

/** The pages suggested after "[[". Focus stays in the text, which handles the keys. */
export function LinkSuggestions({ id, suggestions }: { id: string; suggestions: Suggestions }) {
  const { pages, selected, brackets, choose } = suggestions;
  const list = useRef<HTMLDivElement>(null);

  useLayoutEffect(() => {
    // `brackets()` is measured against the viewport like this frame, so subtracting the frame's
    // edges gives offsets within the parent.
    const frame = list.current?.parentElement?.getBoundingClientRect();
    if (!list.current || !frame) return;
    const { offsetWidth: width, offsetHeight: height, style } = list.current;
    const { left, top, bottom } = brackets();
    const roomBelow = (window.visualViewport?.height ?? window.innerHeight) - bottom;
    // With a list 200 high, 100 left below and the brackets' top at 680, 100 < 216 and 680 > 312
    // hold, so it goes above, at 680 - 200 - 4 = 476.
    const standsAbove = roomBelow < height + 16 && top > height + 112;
    style.left = `${Math.min(left - frame.left, frame.width - width)}px`;
    style.top = `${(standsAbove ? top - height - 4 : bottom + 4) - frame.top}px`;
  }, [brackets]);

  return (
    <div ref={list} id={id} role="listbox" aria-label="Link a note" className={styles.suggestions}>
      {pages.map((page, index) => (
        // biome-ignore lint/a11y/useKeyWithClickEvents: the editor handles the keys.
        <div
          key={page.id}
          id={`${id}-${index}`}
          role="option"
          tabIndex={-1}
          aria-selected={index === selected}
          className={styles.option}
          onMouseDown={(event) => event.preventDefault()}
          onClick={() => choose(page)}
        >
          <NoteIcon page={page} />
          <span className={styles.name}>{page.name}</span>
          <small>{page.path}</small>
        </div>
      ))}
    </div>
  );
}
