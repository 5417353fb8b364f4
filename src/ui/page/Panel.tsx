import { ArrowRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { classes } from '#/ui/kit/classes.ts';
import styles from './Panel.module.css';

export interface PanelProps {
  name: string;
  /** For assistive technology, where the name alone is not unique on the page. */
  label?: string;
  /** The page that the panel sums up. */
  href?: string | undefined;
  /** The panel's main figure; 0 is shown too. */
  value?: ReactNode;
  icon?: ReactNode;
  compactHeader?: boolean;
  framed?: boolean;
  /** Hides the name visually. */
  hideName?: boolean;
  children?: ReactNode;
}

/** A block with its name in small capitals and an optional figure. */
export function Panel({
  name,
  label = name,
  href,
  value,
  icon,
  compactHeader = false,
  framed = true,
  hideName = false,
  children,
}: PanelProps) {
  const heading = (
    <>
      {icon}
      {name}
    </>
  );
  return (
    <section className={classes(styles.panel, framed && styles.framed)} aria-label={label}>
      <div className={classes(styles.header, compactHeader && styles.compact)}>
        {!hideName && (
          <h2 className={styles.name}>
            {href ? (
              <Link to={href} className={styles.link} aria-label={`Open ${name} page`}>
                {heading}
                <ArrowRight size={12} aria-hidden="true" />
              </Link>
            ) : (
              heading
            )}
          </h2>
        )}
        {value !== undefined && value !== null && <div className={styles.value}>{value}</div>}
      </div>
      {children}
    </section>
  );
}
