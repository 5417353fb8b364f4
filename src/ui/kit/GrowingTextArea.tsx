import { type ComponentPropsWithRef, type CSSProperties, useLayoutEffect } from 'react';
import { classes } from './classes.ts';
import forms from './forms.module.css';
import styles from './GrowingTextArea.module.css';
import { useCaretAtEnd } from './useCaretAtEnd.ts';

export interface GrowingTextAreaProps extends Omit<ComponentPropsWithRef<'textarea'>, 'onChange'> {
  value: string;
  onChange: (value: string) => void;
  /** Longer texts scroll. */
  maxHeight?: CSSProperties['maxHeight'];
  /** Without a frame: for a title, or a box inside a card that shows the focus. */
  bare?: boolean;
}

/** Without support for `field-sizing`, the box is measured at every change of its text. */
const growsByStyle = CSS.supports('field-sizing', 'content');

/** A text box that grows with its text and shows at least `rows` lines. */
export function GrowingTextArea({
  ref,
  value,
  onChange,
  maxHeight,
  bare = false,
  rows = 1,
  className,
  style,
  ...rest
}: GrowingTextAreaProps) {
  const box = useCaretAtEnd(ref);

  // biome-ignore lint/correctness/useExhaustiveDependencies: they change the height that is measured
  useLayoutEffect(() => {
    if (!growsByStyle) fitToText(box.current);
  }, [value, rows, maxHeight]);
  useLayoutEffect(() => {
    if (!box.current || growsByStyle) return;
    let frame = 0;
    // Lines wrap differently at another width. Deferred a frame: an observer must not resize what it
    // watches.
    const observer = new ResizeObserver(() => {
      frame = requestAnimationFrame(() => fitToText(box.current));
    });
    observer.observe(box.current);
    return () => {
      observer.disconnect();
      cancelAnimationFrame(frame);
    };
  }, [box]);

  return (
    <textarea
      {...rest}
      ref={box}
      rows={rows}
      value={value}
      className={classes(bare ? styles.bare : `${forms.textControl} ${styles.framed}`, className)}
      style={{ ...style, ...{ '--rows': rows }, maxHeight, resize: 'none' }}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}

function fitToText(box: HTMLTextAreaElement | null): void {
  if (!box || box.offsetWidth === 0) return;
  const { style, scrollTop } = box;
  const { marginBottom } = style;
  // Keeps the page's height while the box is measured, or a page scrolled to its end would jump.
  style.marginBottom = `${box.offsetHeight}px`;
  style.overflowY = 'hidden';
  style.height = 'auto';
  style.height = `${box.scrollHeight + box.offsetHeight - box.clientHeight}px`;
  style.marginBottom = marginBottom;
  if (box.scrollHeight > box.clientHeight + 1) style.overflowY = 'auto';
  box.scrollTop = scrollTop;
}
