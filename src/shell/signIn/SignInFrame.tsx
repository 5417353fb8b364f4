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

/** The quiet page outside the app that the sign-in screens share. */
export function SignInFrame({ title, line, children }: SignInFrameProps) {
  const heading = useRef<HTMLHeadingElement>(null);
  useWindowTitle(title);
  // What was pressed has gone with the last page: the next one is read from its heading on.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another title is another page.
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

/** A form that was refused puts the cursor into its first broken field. */
export function SignInForm({ onSend, children }: { onSend: () => void; children: ReactNode }) {
  const send = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    const form = event.currentTarget;
    // The broken fields are marked once this is drawn.
    flushSync(onSend);
    form.querySelector<HTMLElement>('[aria-invalid="true"]')?.focus();
  };
  return (
    <form className={styles.form} onSubmit={send} noValidate>
      {children}
    </form>
  );
}
