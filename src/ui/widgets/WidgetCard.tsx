import { type ReactNode, useContext } from 'react';
import { Link } from 'react-router';
import type { AppEntry } from '#/ui/app/app.ts';
import { Button } from '#/ui/kit/Button.tsx';
import { ErrorBoundary } from '#/ui/page/ErrorBoundary.tsx';
import { useRoom } from '#/ui/page/rooms.ts';
import styles from './WidgetCard.module.css';
import { WidgetContext } from './widgetContext.ts';

export interface WidgetCardProps {
  app: AppEntry;
  /** A short text or number at the end of the header. */
  figure?: ReactNode;
  /** The first requests are in progress. */
  loading?: boolean;
  /** What the user can do about it, if anything. */
  failed?: ReactNode;
  /** Quick actions, shown unless the user has hidden them: buttons, links, and after each what it opens. */
  actions?: ReactNode;
  children?: ReactNode;
}

/** The frame of every widget. */
export function WidgetCard({ app, figure, loading, failed, actions, children }: WidgetCardProps) {
  const { name, option = name, usualHeight } = useContext(WidgetContext);
  const { height = usualHeight, contents } = useRoom(`${app.id} ${option}`);
  const title = name || app.label;
  const Icon = app.icon;
  return (
    <article
      ref={loading || failed ? null : contents}
      className={styles.card}
      style={loading ? { height } : failed ? { minHeight: height } : undefined}
      aria-label={title === app.label ? app.label : `${app.label} · ${title}`}
    >
      <header className={styles.header}>
        <h2 className={styles.title}>
          <Link to={app.path} title={`Open ${app.label}`}>
            <Icon size={16} strokeWidth={1.75} aria-hidden="true" />
            <span className={styles.name}>{title}</span>
          </Link>
        </h2>
        {figure !== undefined && <span className={styles.figure}>{figure}</span>}
      </header>
      <div className={styles.body}>
        {failed ? (
          <p className={styles.failure}>
            Could not load {app.label}. {failed}
          </p>
        ) : loading ? (
          <div className={styles.loading} role="status" aria-label={`Loading ${app.label}`}>
            <span className={styles.bar} />
            <span className={styles.bar} />
          </div>
        ) : (
          children
        )}
      </div>
      {actions && (
        <WidgetActions>
          <div className={styles.actions}>{actions}</div>
        </WidgetActions>
      )}
    </article>
  );
}

/** For actions that a widget positions itself: hidden together with the frame's own. */
export function WidgetActions({ children }: { children: ReactNode }) {
  return useContext(WidgetContext).actions && children;
}

/** A widget that fails to render leaves the others intact. */
export function WidgetErrorBoundary({ app, children }: { app: AppEntry; children: ReactNode }) {
  const reload = (
    <Button variant="link" size="sm" onClick={() => window.location.reload()}>
      Reload
    </Button>
  );
  return (
    <ErrorBoundary fallback={<WidgetCard app={app} failed={reload} />}>{children}</ErrorBoundary>
  );
}
