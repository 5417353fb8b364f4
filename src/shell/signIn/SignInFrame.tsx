import { type FormEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { flushSync } from 'react-dom';
import { useWindowTitle } from '#/ui/frame/pageTitle.tsx';
import { LogoMark } from '#/ui/kit/LogoMark.tsx';
import styles from './SignInFrame.module.css';

interface SignInFrameProps {
  title: string;
  line?: string;
  children: ReactNode;
}

/** The layout shared by the sign-in screens. */
export function SignInFrame({ title, line, children }: SignInFrameProps) {
  const heading = useRef<HTMLHeadingElement>(null);
  useWindowTitle(title);
  // The pressed link disappeared with the previous page: start at the heading of this one.
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new title means a new page.
  useLayoutEffect(() => {
    if (document.activeElement === document.body) heading.current?.focus();
  }, [title]);
  return (
    <main className={styles.page}>
      <div className={styles.card}>
        <LogoMark size={40} className={styles.mark} />
        <div className={styles.heading}>
          <h1 ref={heading} tabIndex={-1}>
            {title}
          </h1>
          {line && <p>{line}</p>}
        </div>
        {children}
      </div>
    </main>
  );
}

/** Focuses the first invalid field if the form can't be submitted. */
export function SignInForm({ onSend, children }: { onSend: () => void; children: ReactNode }) {
  const send = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const form = event.currentTarget;
    // Render first, which marks the invalid fields.
    flushSync(onSend);
    form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus();
  };
  return (
    <form className={styles.form} onSubmit={send} noValidate>
      {children}
    </form>
  );
}
