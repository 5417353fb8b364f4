/*
 * Renders a skill's Markdown and, on a narrow screen, clips it behind a button when it is too
 * tall. The height is measured after layout and again whenever the text or the window changes
 * size. Once the user has asked for everything, the text stays whole until the component is
 * mounted anew.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { Button } from '#/ui/kit/Button.tsx';
import { useNarrowScreen } from '#/ui/kit/useWidth.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import styles from './SkillBody.module.css';

/** A skill's instructions. On a narrow screen long ones are cut short, to keep the uses in reach. */
export function SkillBody({ body }: { body: string }) {
  const text = useRef<HTMLDivElement>(null);
  const [isLong, setLong] = useState(false);
  const [showsAll, setShowsAll] = useState(false);
  const isClipped = useNarrowScreen() && isLong && !showsAll;

  useLayoutEffect(() => {
    const element = text.current;
    if (!element) return;
    // Measures the inner element, not the wrapper that gets the clipping class, so that clipping
    // does not feed back into the result. In a window 800 pixels high, text counts as long above
    // 1600.
    const measure = () => setLong(element.offsetHeight > 2 * window.innerHeight);
    const observer = new ResizeObserver(measure);
    measure();
    observer.observe(element);
    window.addEventListener('resize', measure);
    return () => {
      observer.disconnect();
      window.removeEventListener('resize', measure);
    };
  }, []);

  return (
    <div>
      <h2 className="visuallyHidden">Instructions</h2>
      <div className={isClipped ? styles.clipped : undefined}>
        <div ref={text}>
          <MarkdownView source={body} />
        </div>
      </div>
      {isClipped && (
        <Button variant="ghost" fullWidth onClick={() => setShowsAll(true)}>
          Show all · {body.split('\n').length} lines
        </Button>
      )}
    </div>
  );
}
