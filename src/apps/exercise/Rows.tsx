import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { Button, type ButtonProps } from '#/ui/kit/Button.tsx';
import { Text } from '#/ui/kit/Text.tsx';
import { PartsLine } from '#/ui/page/PartsLine.tsx';
import list from '#/ui/page/sectionList.module.css';
import styles from './Rows.module.css';

/** Rows for a card, and the small elements used in and between them. */

interface RowProps {
  title: ReactNode;
  /** Turns the title into a link. */
  to?: string;
  detail?: ReactNode;
  /** On its way: nothing can be done with it yet. */
  inert?: boolean;
  /** Shown at the end of the row. */
  children?: ReactNode;
}

export function Row({ title, to, detail, inert, children }: RowProps) {
  return (
    <li className={styles.row} inert={inert}>
      <div className={list.sectionRowMain}>
        <span className={list.sectionRowTitle}>
          {to ? (
            <Link to={to} className={list.sectionRowLink}>
              {title}
            </Link>
          ) : (
            title
          )}
        </span>
        {detail && (
          <div className={styles.detail}>
            {typeof detail === 'string' ? <PartsLine parts={detail.split(' · ')} /> : detail}
          </div>
        )}
      </div>
      {children && <div className={styles.end}>{children}</div>}
    </li>
  );
}

/** Buttons and links side by side. `apart` moves them to opposite ends. */
export function Actions({ apart, children }: { apart?: boolean; children: ReactNode }) {
  return <div className={apart ? styles.apart : styles.actions}>{children}</div>;
}

export function SmallLink({ to, children }: { to: string; children: ReactNode }) {
  return (
    <Link to={to} className={list.sectionAction}>
      {children}
    </Link>
  );
}

export function ButtonLink({
  to,
  children,
  ...look
}: { to: string } & Pick<ButtonProps, 'variant' | 'size' | 'children'>) {
  return (
    <Button asChild {...look}>
      <Link to={to}>{children}</Link>
    </Button>
  );
}

export function Quiet({ children }: { children: ReactNode }) {
  return (
    <Text color="subtle" size="sm" className={styles.quiet}>
      {children}
    </Text>
  );
}
