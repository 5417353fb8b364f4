import {
  Activity,
  type MouseEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { classes } from '#/ui/kit/classes.ts';
import { focusFirstText } from '#/ui/kit/firstText.ts';
import { hasTouchScreen } from '#/ui/kit/useDeviceClass.ts';
import styles from './Disclosure.module.css';

export interface DisclosureProps {
  /** The words that open and close it: "+ Add money". */
  summary: ReactNode;
  /** For a parent that closes it itself. Without it, it starts closed and keeps its own state. */
  open?: boolean;
  onOpenChange?: (open: boolean) => void;
  className?: string | undefined;
  children: ReactNode;
}

/** Content that is rarely needed, behind a short label. */
export function Disclosure({ summary, open, onOpenChange, className, children }: DisclosureProps) {
  const details = useRef<HTMLDetailsElement>(null);
  const [isOpen, setOpen] = useState(open ?? false);
  useLayoutEffect(() => {
    const { current } = details;
    // Keeps the focus here when the parent closes it, for example after submitting a form inside.
    if (open === false && current?.contains(document.activeElement)) {
      current.querySelector('summary')?.focus();
    }
  }, [open]);
  const follow = ({ open, children }: HTMLDetailsElement) => {
    // The browser also tells of what a press has done, not only of what it opened itself, to show a match.
    if (open === isOpen) return;
    flushSync(() => {
      setOpen(open);
      onOpenChange?.(open);
    });
    const [label, ...opened] = children;
    // On a touch screen, the keyboard would cover what has just opened.
    const isTypedNext = open && document.activeElement === label && !hasTouchScreen();
    if (isTypedNext) focusFirstText(opened);
  };
  const toggle = (event: MouseEvent) => {
    const { current } = details;
    if (!current) return;
    // The browser would tell of it only after the first keys.
    event.preventDefault();
    current.open = !current.open;
    follow(current);
  };
  return (
    <details
      ref={details}
      className={classes(styles.disclosure, className)}
      open={open}
      onToggle={({ currentTarget }) => follow(currentTarget)}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it is a control, also for the keyboard. */}
      <summary onClick={toggle}>{summary}</summary>
      {/* What is folded away tells nobody why something failed: then the shell does. */}
      <Activity mode={isOpen ? 'visible' : 'hidden'}>{children}</Activity>
    </details>
  );
}
