/*
 * Draws finished thoughts that fold one by one or all together. FoldAllScope passes a revision and
 * a wanted state down through context, and each ThoughtBlock keeps its own state with the revision
 * in which it was set. Comparing the two tells which press came last, so the scope needs no list
 * of its blocks. A folded block is a short preview below a button that covers it, while an open
 * one measures its box to offer scrolling and a fade.
 */
import { Brain } from 'lucide-react';
import {
  createContext,
  type MouseEvent,
  type ReactNode,
  type Ref,
  useContext,
  useEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { classes } from '#/ui/kit/classes.ts';
import { MarkdownView } from '#/ui/markdown/MarkdownView.tsx';
import { CopyButton } from '#/ui/page/CopyButton.tsx';
import styles from './thoughts.module.css';

/**
 * Also the default of the context. A thought outside a scope always sees revision 0 and so follows
 * only its own presses.
 */
const allFolded = { revision: 0, expanded: false };
const FoldAllContext = createContext(allFolded);

/** Offers to fold or unfold all thoughts inside it if there are at least two. */
export function FoldAllScope({ count, children }: { count: number; children: ReactNode }) {
  const [all, setAll] = useState(allFolded);
  return (
    <FoldAllContext value={all}>
      {count >= 2 && (
        <button
          type="button"
          className={styles.foldAll}
          onClick={() => setAll({ revision: all.revision + 1, expanded: !all.expanded })}
        >
          {all.expanded ? 'Fold all' : 'Unfold all'}
        </button>
      )}
      {children}
    </FoldAllContext>
  );
}

/** A finished thought, folded to two lines or whole. The last press counts, on it or on "all". */
export function ThoughtBlock({ text, initiallyOpen }: { text: string; initiallyOpen: boolean }) {
  const all = useContext(FoldAllContext);
  // Starting at the current revision lets `initiallyOpen` decide for a block that mounts after
  // "all" was pressed.
  const [own, setOwn] = useState({ revision: all.revision, open: initiallyOpen });
  // A block opened by hand at revision 0 holds 0 and true. Pressing "all" makes the revision 1, so
  // the shared state counts. A press on the block then stores 1 with its new state, which counts
  // until "all" makes the revision 2.
  const open = own.revision === all.revision ? own.open : all.expanded;
  const button = useRef<HTMLButtonElement>(null);
  const toggle = () => {
    // The folded and the open form have different buttons. Rendering at once puts the new one into
    // the ref before the next line, which would otherwise focus the button that is about to go,
    // and keyboard users would lose their place.
    flushSync(() => setOwn({ revision: all.revision, open: !open }));
    button.current?.focus({ preventScroll: true });
  };

  if (open) {
    return <OpenThought text={text} unlimited={all.expanded} button={button} onFold={toggle} />;
  }
  // The preview is inert, so links in it can't be focused or pressed, and the button is the only
  // control.
  return (
    <div className={styles.folded}>
      <div className={styles.thought} inert>
        <span className={styles.lead}>{brain}</span>
        <MarkdownView source={text} maxBlocks={2} />
      </div>
      <button
        ref={button}
        type="button"
        className={styles.cover}
        aria-label="Unfold thought"
        aria-expanded={false}
        onClick={toggle}
      />
    </div>
  );
}

const brain = <Brain size={16} strokeWidth={1.75} aria-hidden="true" />;

interface OpenThoughtProps {
  text: string;
  unlimited: boolean;
  button: Ref<HTMLButtonElement>;
  onFold: () => void;
}

function OpenThought({ text, unlimited, button, onFold }: OpenThoughtProps) {
  const { box, isLong, goesOn } = useOverflow();
  // A click anywhere in the text folds it, with exceptions: one that ends a selection in this box,
  // one on a control, and one that reaches the handler through React from an element outside the
  // box. The fold button counts as a control, as its click bubbles up here and would otherwise
  // call `onFold` twice.
  const foldByClick = ({ target, currentTarget }: MouseEvent) => {
    const selection = window.getSelection();
    const selects = selection?.toString() && currentTarget.contains(selection.anchorNode);
    const isControl = (target as Element).closest('a, button, input, textarea, select, label');
    if (!selects && !isControl && currentTarget.contains(target as Element)) onFold();
  };
  return (
    <section aria-label="Thinking">
      <div
        ref={box}
        className={classes(styles.box, !unlimited && styles.limited, goesOn && styles.fadesBelow)}
        {...(isLong && { tabIndex: 0, role: 'group', 'aria-label': 'Thinking text' })}
        {...{ onClick: foldByClick }}
      >
        <div className={styles.thought}>
          <button
            ref={button}
            type="button"
            className={styles.lead}
            aria-label="Fold thought"
            aria-expanded
            onClick={onFold}
          >
            {brain}
          </button>
          <MarkdownView source={text} />
        </div>
      </div>
      <div className={styles.copy}>
        <CopyButton text={text} label="Copy thinking" showLabel />
      </div>
    </section>
  );
}

/** Whether a box has more content than it shows, and whether some of it is below. */
function useOverflow() {
  const box = useRef<HTMLDivElement>(null);
  const [isLong, setIsLong] = useState(false);
  const [goesOn, setGoesOn] = useState(false);
  useEffect(() => {
    const element = box.current;
    if (!element) return;
    const measure = () => {
      // With 600 pixels of content in a box of 400, 200 are hidden. At a scrollTop of 150 there is
      // more below; at 200 there isn't, but the box is still long. The tolerance of 1 absorbs
      // rounding, as scrollTop can be a fraction while the heights are whole numbers.
      const hidden = element.scrollHeight - element.clientHeight;
      setIsLong(hidden > 1);
      setGoesOn(hidden - element.scrollTop > 1);
    };
    // The observer reports once when it starts, which gives the first measurement. The children
    // are observed too, because a box at its height limit keeps its size when its content grows.
    const sizes = new ResizeObserver(measure);
    for (const part of [element, ...element.children]) sizes.observe(part);
    element.addEventListener('scroll', measure);
    return () => {
      sizes.disconnect();
      element.removeEventListener('scroll', measure);
    };
  }, []);
  return { box, isLong, goesOn };
}
