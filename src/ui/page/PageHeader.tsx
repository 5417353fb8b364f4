import type { ReactNode, Ref } from 'react';
import { BackLink } from './BackLink.tsx';
import styles from './PageHeader.module.css';
import { PartsLine } from './PartsLine.tsx';
import { useRoom } from './rooms.ts';

export interface PageHeaderProps {
  title: ReactNode;
  /**
   * The line below the title. If it is present but undefined, it is still loading and its space is
   * reserved.
   */
  summary?: ReactNode;
  /** The line above the title. */
  eyebrow?: ReactNode;
  actions?: ReactNode;
  /** The link to the parent page, for windows too narrow for the breadcrumbs. */
  back?: { to: string; label: string };
  /** For a page that focuses its heading. */
  titleRef?: Ref<HTMLHeadingElement>;
}

/** The top of a page: its only level-1 heading, and the actions for the whole page. */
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
