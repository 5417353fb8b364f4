import type { ReactNode, Ref } from 'react';
import { BackLink } from './BackLink.tsx';
import styles from './PageHeader.module.css';
import { PartsLine } from './PartsLine.tsx';
import { useRoom } from './rooms.ts';

export interface PageHeaderProps {
  title: ReactNode;
  /** The line under the title. Given as undefined it is still being read, and has its room. */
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
export function PageHeader(props: PageHeaderProps) {
  const { title, eyebrow, actions, back, titleRef } = props;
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
          {'summary' in props && <Summary>{props.summary}</Summary>}
        </div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </header>
    </>
  );
}

function Summary({ children }: { children: ReactNode }) {
  const { height, contents } = useRoom('summary');
  if (children === undefined) {
    return <p className={styles.summary} style={{ height: height ?? '1lh' }} />;
  }
  return (
    children && (
      <p ref={contents} className={styles.summary}>
        {typeof children === 'string' ? <PartsLine parts={children.split(' · ')} /> : children}
      </p>
    )
  );
}
