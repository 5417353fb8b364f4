import type { ReactNode, Ref } from 'react';
import { BackLink } from './BackLink.tsx';
import styles from './PageHeader.module.css';

export interface PageHeaderProps {
  title: ReactNode;
  /** The line under the title. */
  summary?: ReactNode;
  /** The line above the title. */
  eyebrow?: ReactNode;
  actions?: ReactNode;
  /** The way up, for windows too narrow for the trail. */
  back?: { to: string; label: string };
  /** For a page that gives its heading the focus. */
  titleRef?: Ref<HTMLHeadingElement>;
}

/** The head of a page: its one level-1 heading, and what can be done with the whole page. */
export function PageHeader({ title, summary, eyebrow, actions, back, titleRef }: PageHeaderProps) {
  return (
    <>
      {back && (
        <BackLink to={back.to} className={styles.back}>
          {back.label}
        </BackLink>
      )}
      <header className={styles.header}>
        <div className={styles.titleBlock}>
          {eyebrow && <p className={styles.eyebrow}>{eyebrow}</p>}
          <h1 ref={titleRef} tabIndex={titleRef ? -1 : undefined} className={styles.title}>
            {title}
          </h1>
          {summary && <p className={styles.summary}>{summary}</p>}
        </div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </header>
    </>
  );
}
