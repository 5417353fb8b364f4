import { type ReactNode, useState } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './FloatingNotice.module.css';

let stack: HTMLElement | undefined;

/**
 * At the bottom of the window, on top of everything open, even if a row, a widget or a sheet renders
 * it. Only a dialog that is opened later covers it.
 */
export function FloatingNotice({ children }: { children: ReactNode }) {
  const [place] = useState(raiseStack);
  return createPortal(children, place);
}

function raiseStack(): HTMLElement {
  stack ??= document.createElement('div');
  stack.className = styles.stack ?? '';
  // This also keeps an open sheet from hiding it from assistive technology.
  stack.setAttribute('aria-live', 'polite');
  if (document.body.lastElementChild !== stack) document.body.append(stack);
  return stack;
}

interface FloatingFailureProps {
  onDismiss: () => void;
  children: ReactNode;
}

export function FloatingFailure({ onDismiss, children }: FloatingFailureProps) {
  return (
    <FloatingNotice>
      <Notice tone="error" className={styles.failure}>
        <div className={styles.line}>
          {children}
          <Button variant="ghost" size="sm" onClick={onDismiss}>
            Dismiss
          </Button>
        </div>
      </Notice>
    </FloatingNotice>
  );
}
