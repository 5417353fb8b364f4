import type { ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { Button } from '#/ui/kit/Button.tsx';
import { Notice } from '#/ui/kit/Notice.tsx';
import styles from './FloatingNotice.module.css';

let stack: HTMLElement | undefined;

/** At the window's bottom and over everything, also when a row, a widget or a sheet draws it. */
export function FloatingNotice({ children }: { children: ReactNode }) {
  stack ??= addStack();
  return createPortal(children, stack);
}

function addStack(): HTMLElement {
  const element = document.createElement('div');
  element.className = styles.stack ?? '';
  // Also keeps an open sheet from hiding it from assistive technology.
  element.setAttribute('aria-live', 'polite');
  return document.body.appendChild(element);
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
